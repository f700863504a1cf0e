#include "frontend/field/ZoneBuilder.h"

#include "client/Session/Client.h"
#include "client/Session/Globals.h"

namespace ZoneBuilder {

bool IsReady() { return ClientLib::Globals::Client().ZoneId() > 0; }
Str State() { return ""; }
float Progress() { return 1; }

}  // namespace ZoneBuilder

#include "zone/Objects/FocWarper.h"

namespace ZoneServerLib {

Vec2 FocWarper::DestPos() const { return {}; }
Vec2 FocWarper::DestDir() const { return {}; }
void FocWarper::Click(FieldObject& sender) {}

}  // namespace ZoneServerLib

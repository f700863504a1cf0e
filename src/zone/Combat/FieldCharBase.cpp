#include "zone/Combat/FieldCharBase.h"

namespace ZoneServerLib::Scripting::FieldCharBase {

void SetFieldCharCP(IFieldChar& fc) {}
void SetFieldCharBaseProperty(IFieldChar& fc) {}
void HPUpdate(IFieldChar& fc) {}
void MPUpdate(IFieldChar& fc) {}

}  // namespace ZoneServerLib::Scripting::FieldCharBase

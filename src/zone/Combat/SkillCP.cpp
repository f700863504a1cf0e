#include "zone/Combat/SkillCP.h"

namespace ZoneServerLib::Scripting::SkillCP {

void Bind(IES::IESObject& skill) {}

}  // namespace ZoneServerLib::Scripting::SkillCP

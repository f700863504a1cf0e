/*
 * Turns a hit into a short label, type and name joined by a dot.
 */
#include "zone/Contracts/Messages/HitMessage.h"

#include "base/Format.h"

namespace ZoneServerLib::Messages {

Str HitMessage::ToString() const {
  // Tested first, so a skill's hit that also names a buff shows only the buff.
  if (!buffName.empty()) return Format("{0}.{1}", buffType, buffName);
  if (SkillName.empty()) return "Unknown HitMessage";
  return Format("{0}.{1}", SkillType, SkillName);
}

}  // namespace ZoneServerLib::Messages

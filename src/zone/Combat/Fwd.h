// What characters fight with, for headers that only pass it on.
#pragma once

#include "zone/Objects/Fwd.h"

namespace ZoneServerLib {

class AbilityInstance;
class BuffInstance;
class SkillData;
class SkillInstance;
class StanceInstance;
namespace NonFieldObject {
class JobInstance;
}
using NonFieldObject::JobInstance;

namespace Messages {
struct DamageMessage;
struct DOTMessage;
struct HitMessage;
struct ItemHealMessage;
struct KnockbackMessage;
struct KnockbackMessage_Direction;
struct KnockbackMessage_Location;
}  // namespace Messages

}  // namespace ZoneServerLib

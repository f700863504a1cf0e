// Words that skill and buff tables use.
#pragma once

#include <string_view>

#include "rules/Names.h"

namespace GameCommon {

// The stat properties that buffs add to or multiply.
namespace BuffPropNames {
NAMES(AddStrength, AddIntelligence, AddDexterity, AddConstitution, AddWillpower, AddAgility, MulAttackPower, AddDefense, MulDefense,
      AddAccuracy, MulAccuracy, AddDodge, MulDodge, AddBlockingIgnore, MulBlockingIgnore, AddBlocking, MulBlocking, AddCriticalHit,
      MulCriticalHit, AddCriticalResist, MulCriticalResist, AddCriticalTrueDamage, MulCriticalDamageRate, AddMaxHP, MulMaxHP,
      MulAttackSpeed, MulMoveSpeed, MulAddDamage, MulDOTDamageBoost, MulDropRate);
}  // namespace BuffPropNames

namespace EasingFuncStr {
NAMES(Linear, Sin, SinHalf, Cos, CosHalf);
}  // namespace EasingFuncStr

namespace HitCheckConditionStr {
NAMES(immediate, collision, arrived, collecting);
}  // namespace HitCheckConditionStr

// How a skill object moves.
namespace MoveTypeStr {
NAMES(arrive, move, appear, fire, none, attach, chain);
}  // namespace MoveTypeStr

// How a skill is aimed.
namespace ActiveConditionStr {
NAMES(lookdir, ground, groundwait, target);
}  // namespace ActiveConditionStr
// At a place that the player shows; while a skill with "groundwait" goes on, he may show another one.
inline bool IsAimedAtGround(std::string_view condition) { return condition == "ground" || condition == "groundwait"; }
inline bool IsAimedOn(std::string_view condition) { return condition == "groundwait"; }

namespace AreaShapeStr {
NAMES(none, circle, rectangle, fan, circledir, rectangledir, fandir);
}  // namespace AreaShapeStr

// Signals that end a waiting script step.
namespace SignalStr {
NAME(Cancel, "cancel");
NAME(DialogEnd, "dialog_end");
NAME(MovieEnd, "movie_end");
NAME(VideoEnd, "video_end");
}  // namespace SignalStr

}  // namespace GameCommon

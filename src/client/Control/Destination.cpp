#include "client/Control/Destination.h"

#include <algorithm>

#include "client/Control/Acting.h"
#include "client/Control/AutoMode.h"
#include "client/Control/Movement.h"
#include "client/Control/PlayerInput.h"
#include "client/Control/SkillManager.h"
#include "client/Control/Targeting.h"
#include "client/Control/VirtualInput.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldObject.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/MATH.h"
#include "navigation/PathFinder/NavInfo.h"

namespace ClientLib {

using Util::Vec2;
namespace MATH = Util::MATH;

// Taps.

namespace {

// The object whose rim is nearest to the tap.
Ptr<FieldObject> TouchedBy(const Client& client, Vec2 tap, double radius) {
  Ptr<FieldObject> nearest;
  double best = radius;
  for (const auto& [handle, fo] : client.GetFieldObjectList()) {
    const double distance = fo->Position().DistanceTo(tap) - fo->Radius();
    if (distance > best || (nearest && distance == best) || fo->IsMyPlayer() || fo->IgnoreTargeting()) continue;
    nearest = fo;
    best = distance;
  }
  return nearest;
}

}  // namespace

bool OnDestTouch(Client& client, const NavigationPoint& dest, bool justMove, bool clearMainTargetBeforeMove, bool useRoundabout) {
  if (!client.Player || !client.Player->IsAlive()) return false;
  const Ref<FieldObject> player = client.Player;
  VirtualInput& input = *client.VirtualPlayerInput;
  if (client.AutoPlay->IsOn()) input.SetPlayerInputTimestamp(client.Clock->Now());
  if (client.AutoPlay->IsFollowing()) client.AutoPlay->Fight(dest.Point2D());
  if (input.CurrentInputMode() == VirtualInput::InputMode::AIMode) {
    if (!player->CurrentAttackInstance) {
      input.OnDestTouch();
    } else if (const auto slot = client.SkillManager->FindSkillSlotActivateInfo(player->CurrentAttackInstance->ClassId())) {
      input.SetButtonPressed(slot->KeyBinding, false, VirtualInput::InputMode::TouchMode);
    }
  }
  client.Targets->Touch(0);
  client.SkillManager->ReservedSkill = nullptr;
  if (clearMainTargetBeforeMove) client.Targets->Choose(0);

  if (const double radius = player->BaseClass->GetOrDefault("RadiusOfTouchCircle"); !justMove && radius > 0)
    if (const auto touched = TouchedBy(client, dest.Point2D(), radius); touched && ClickOnTarget(client, touched)) return true;
  client.Movement->GoTo(dest, useRoundabout);
  client.Acting->CancelCharge();
  return false;
}

// Places.

namespace {

bool IsAhead(const FieldObject& player, const FieldObject& target, const NavigationPoint& place) {
  return (place.Point2D() - player.Position()).Normalize() * (target.Position() - player.Position()).Normalize() >= 0;
}

std::nullopt_t NoPlace() {
  Logger::Log::Error("Client", "Invalid Position");
  return std::nullopt;
}

}  // namespace

std::optional<NavigationPoint> PlaceAround(Client& client, const FieldObject& target, double reach) {
  NavigationPoint place;
  const NavigationPoint center(target.Position(), 0);
  if (client.NavInfo->FindRandomPointAroundCircle(center, reach, place) && IsAhead(*client.Player, target, place)) return place;
  if (client.NavInfo->CalcNearNavPoint(center, place, true) && IsAhead(*client.Player, target, place)) return place;
  return NoPlace();
}

std::optional<NavigationPoint> CalcArrivePos(Client& client, FieldObject& target) {
  const FieldObject& player = *client.Player;
  constexpr double kShort = 0.25;  // a walk may end so far before its goal, and has to count as an arrival all the same
  const double reach = std::min(player.Radius() + target.Radius() / 2, std::max(player.Radius() + target.Radius() - kShort, 0.));
  if (target.IdSpace() != "StaticNpc") return PlaceAround(client, target, reach);
  NavigationPoint place;
  const Vec2 center = target.Position();
  const Vec2 nearSide = center + (player.Position() - center).Normalize() * reach;
  if (client.NavInfo->CalcNearNavPoint({nearSide, 0}, place, true) && IsAhead(player, target, place)) return place;
  if (client.NavInfo->FindRandomPointAroundCircle({center, 0}, reach, place) && IsAhead(player, target, place)) return place;
  return NoPlace();
}

bool Arrived(Client& client, FieldObject& target) {
  return MATH::IsInRadialRange(client.Player->Position(), target.Position(), target.Radius() + client.Player->Radius());
}

std::optional<NavigationPoint> CalcProperPos(Client& client, Vec2 playerPos, Vec2 targetPos, double targetRadius,
                                             const SkillInstance& skill) {
  constexpr double kMargin = 0.5;
  constexpr int kAttempts = 10;
  const double distance = playerPos.DistanceTo(targetPos);
  const double min = skill.AutoUseTargetRange.min + targetRadius, max = skill.AutoUseTargetRange.max + targetRadius;
  if (min <= distance && distance <= max) return std::nullopt;
  const bool isAtFarEnd = distance > max || skill.ActiveType == GameCommon::CasterState::Walkshot;
  Vec2 direction = (playerPos - targetPos).Normalize();
  if (direction == Vec2::zero) direction = LookDir(client);

  NavigationPoint place;
  const PathFinder::NavInfo& ground = *client.NavInfo;
  bool isFound = ground.CalcNearNavPointUnsafe({targetPos + direction * (isAtFarEnd ? max - kMargin : min + kMargin), 0}, place);
  for (int i = 0; !isFound && i < kAttempts; ++i)
    isFound = ground.FindRandomPointAroundCircle({targetPos, 0}, skill.AutoUseTargetRange.max, place);
  if (!isFound || (!client.AutoPlay->IsFollowing() && !MATH::IsInRange(client.Targets->Center(), place.Point2D(), Targets::kArea)))
    return std::nullopt;
  return place;
}

bool NeedToMove(Vec2 pcPos, Vec2 targetPos, double targetRadius, Util::Range<double> skillRange) {
  const double distance = pcPos.DistanceTo(targetPos) - targetRadius;
  return !skillRange.Inside(distance) && !(skillRange.min == 0 && distance <= 0);
}

bool NeedToAttack(Vec2 pcPos, Vec2 targetPos, double targetRadius, Util::Range<double> skillRange) {
  constexpr double kTolerance = 1;
  return !NeedToMove(pcPos, targetPos, targetRadius, {skillRange.min, skillRange.max + kTolerance});
}

double CollectArriveRange(double maxTargetRange) { return MATH::Clamp(0.9f * maxTargetRange, 0.06f, maxTargetRange); }

}  // namespace ClientLib

/*
 * Tells automatic play where to go and what to act on for its kinds of steps. FindCheckPoints
 * lists places from the step's own data, and GetNearestProgressTarget picks an object in the
 * world, or null if nothing fits now. Kinds differ in how they choose among several class names:
 * KillGroup and CollectStack search for all of them at once, GatherStack goes by their order, and
 * Annihilation by the distance to its event position.
 */
#include "client/Quests/ProgressTypes.h"

#include "client/Control/Targeting.h"
#include "client/Quests/AutoProgressManager.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "foundation/Logger/Log.h"

namespace ClientLib::Shared::ProgressTypes {
namespace {

std::vector<Util::Vec2> AllOf(const Places& places) {
  std::vector<Util::Vec2> all;
  for (const auto& [className, positions] : places) all.insert(all.end(), positions.begin(), positions.end());
  return all;
}

Ptr<FieldObject> NearestOfAny(const Client& client, const Places& places) {
  std::vector<Str> classNames;
  for (const auto& [className, positions] : places) classNames.push_back(className);
  return GetNearestAliveTarget(client, classNames);
}

}  // namespace

std::vector<Util::Vec2> TriggerNpc::FindCheckPoints() const {
  if (!TriggerNpcInfo.second) return {};
  return {*TriggerNpcInfo.second};
}

Ptr<FieldObject> TriggerNpc::GetNearestProgressTarget(const Client& client) const {
  if (!TargetZoneId) {
    Logger::Log::Error("TriggerNpc", "Invalid Data: Target Zone Not Specified");
    return {};
  }
  if (*TargetZoneId != client.ZoneId()) {
    const auto current = client.AutoProgressManager->CurrentAutoProgressStatus();
    // From another zone the NPC is sought only when the current step needs no crossing; then the
    // class name alone counts, and DialogExtend is passed over.
    if (!current || current->NeedToCrossZone(client.ZoneId())) return {};
  } else if (!DialogExtend.empty()) {
    if (const auto target = GetNearTargetWithDialogExtend(client, DialogExtend)) return target;
  }
  return GetNearestTarget(client, TriggerNpcInfo.first);
}

// The anchors play no part in this choice; they serve as check points.
Ptr<FieldObject> KillAny::GetNearestProgressTarget(const Client& client) const { return NearestCommonEliteHostileTarget(client); }

Ptr<FieldObject> KillZone::GetNearestProgressTarget(const Client& client) const {
  // A step without a target zone never matches, because an empty optional equals no id.
  const bool isThere = client.CurrentFieldMap && TargetZoneId == client.CurrentFieldMap->ClassId();
  return isThere ? KillAny::GetNearestProgressTarget(client) : Ptr<FieldObject>();
}

Ptr<FieldObject> KillNpc::GetNearestProgressTarget(const Client& client) const { return GetNearestAliveTarget(client, TargetInfo.first); }

std::vector<Util::Vec2> KillGroup::FindCheckPoints() const { return AllOf(TargetInfos); }
Ptr<FieldObject> KillGroup::GetNearestProgressTarget(const Client& client) const { return NearestOfAny(client, TargetInfos); }

std::vector<Util::Vec2> GatherStack::FindCheckPoints() const { return AllOf(KillTargetInfos); }
Ptr<FieldObject> GatherStack::GetNearestProgressTarget(const Client& client) const {
  // The first kind with a living target wins, even when one of another kind is closer.
  for (const auto& [className, positions] : KillTargetInfos) {
    if (const auto target = GetNearestAliveTarget(client, className)) return target;
  }
  return {};
}

Ptr<FieldObject> GatherItem::GetNearestProgressTarget(const Client& client) const {
  const auto item = GetNearestAliveTarget(client, ItemClassName);
  return item ? item : GatherStack::GetNearestProgressTarget(client);
}

std::vector<Util::Vec2> CollectStack::FindCheckPoints() const { return AllOf(CollectTargetInfos); }
Ptr<FieldObject> CollectStack::GetNearestProgressTarget(const Client& client) const { return NearestOfAny(client, CollectTargetInfos); }

Ptr<FieldObject> Annihilation::GetNearestProgressTarget(const Client& client) const {
  if (EventPositions.empty()) return {};
  Ptr<FieldObject> best;
  double bestDistance = 0;
  for (const Str& name : TargetNames) {
    const auto target = name == "_" ? Ptr<FieldObject>() : GetNearestAliveTarget(client, name);
    if (!target) continue;
    // Measured from the event position, not from the player. If three names are at squared
    // distances 16, 9 and 9, the second is taken: a tie keeps the earlier name.
    const double distance = target->Position().SqrDistanceTo(EventPositions[0]);
    if (best && distance >= bestDistance) continue;
    best = target;
    bestDistance = distance;
  }
  return best;
}

Ptr<FieldObject> ActiveNpc::GetNearestProgressTarget(const Client& client) const { return GetNearestAliveTarget(client, TargetName); }

}  // namespace ClientLib::Shared::ProgressTypes

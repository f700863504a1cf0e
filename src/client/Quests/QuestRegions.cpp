/*
 * Checks where the player is against the regions of quest objectives and reports the result in two
 * ways. Coming near or going away is told to the front end once per change, with near_ as the
 * memory; being inside a region is sent as a quest request on each check. The derived classes
 * decide which checkers are theirs and which regions count now. Init must set the zone name before
 * QuestProcess can find anything.
 */
#include "client/Quests/QuestRegions.h"

#include <algorithm>

#include "base/Format.h"
#include "client/Quests/ClientMessages.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/QuestRequests.h"
#include "client/Session/Client.h"
#include "data/IES/IPropertyViewExtensions.h"

namespace ClientLib::Quest {

using Util::Vec2;
using Util::Vec3;
using Type = Shared::AutoProgressData::AutoProgressType;
namespace MsgID = Shared::QuestMsgID;

namespace {

constexpr double kPeriod = 0.1;  // seconds

bool IsWithin(Vec2 position, const Vec3& region, double distance) {
  // The border itself is outside: with a distance of 10, a player 9 away gives 81 < 100 and is
  // within, one exactly 10 away is not.
  return position.SqrDistanceTo({region.X, region.Y}) < distance * distance;
}

}  // namespace

bool IsPlayerInTheArea(Vec2 playerPos, const Vec3& region) { return IsWithin(playerPos, region, region.Z); }

void RegionObjectives::Tell(Client& client, const char* msgId, const ProgressChecker& checker, const Str& data) const {
  const auto message = Ref<Shared::QuestMessage>::New();
  message->msgId = msgId;
  message->classId = checker.ClassId();
  message->questType = questType_;
  message->data = data;
  client.MsgQueue.push_back(message);
}

void RegionObjectives::QuestProcess(double deltaTime, const std::vector<Ref<ProgressChecker>>& checkers, Vec2 playerPosition,
                                    Client& client) {
  updateDelay_ += deltaTime;
  // Runs once more than 0.1 seconds have added up, then starts again from 0.
  if (!(updateDelay_ > kPeriod)) return;
  updateDelay_ = 0;
  std::erase_if(near_, [&](const auto& checker) {
    const bool isGone = std::ranges::find(checkers, checker) == checkers.end();
    // An objective that has ended gets ClearQuest, while one that the player merely leaves gets
    // AwayFromQuestRegion.
    if (isGone) Tell(client, MsgID::ClearQuest, *checker);
    return isGone;
  });
  for (const auto& checker : checkers) {
    if (!IsMine(*checker) || checker->GetStringOrDefault("Zone") != zoneName_) continue;
    const Seq<Vec3> regions = RegionsOf(*checker);
    // Takes the first region in list order that is within the near distance, which need not be the
    // closest.
    const auto nearest = std::ranges::find_if(regions, [&](const Vec3& region) { return IsWithin(playerPosition, region, nearDistance_); });
    const auto known = std::ranges::find(near_, checker);
    if (nearest == regions.end()) {
      if (known != near_.end()) {
        near_.erase(known);
        Tell(client, MsgID::AwayFromQuestRegion, *checker);
      }
    } else if (known == near_.end()) {
      // While the checker stays in near_, no further message is sent, even if the player moves on
      // to another of its regions.
      near_.push_back(checker);
      Tell(client, MsgID::ApproachQuestRegion, *checker, Format("({0})", nearest->ToString()));
    }
    // Uses each region's own radius, independent of the near distance above.
    for (const Vec3& region : regions)
      if (IsPlayerInTheArea(playerPosition, region)) SendQuestPks_EnterRegion(client, checker->IdSpace(), checker->ClassId());
  }
}

void RegionObjectives::OnFieldMapRemoved(Client& client) {
  // The list is emptied first, so that the player's return counts as a new approach.
  for (const auto& checker : std::exchange(near_, {})) Tell(client, MsgID::AwayFromQuestRegion, *checker);
}

bool Quest_EnterRegion::IsMine(const ProgressChecker& checker) const {
  const auto type = checker.GetTriggerType();
  return type == Type::EnterRegion || type == Type::WarpRegion;
}
Seq<Vec3> Quest_EnterRegion::RegionsOf(const ProgressChecker& checker) const { return IES::GetVec3Array(checker, "EventPosition"); }

bool Quest_EscortNpc::IsMine(const ProgressChecker& checker) const { return checker.GetTriggerType() == Type::EscortNpc; }
Seq<Vec3> Quest_EscortNpc::RegionsOf(const ProgressChecker& checker) const {
  const auto regions = IES::GetVec3Array(checker, "EventPosition");
  // Value is the index of the region that is next: with three regions, 1 gives the second and 3
  // gives none. A negative value becomes a huge number in the cast and also gives none.
  const auto next = static_cast<size_t>(checker.GetIntOrDefault("Value"));
  return next < regions.size() ? Seq<Vec3>{regions[next]} : Seq<Vec3>();
}

}  // namespace ClientLib::Quest

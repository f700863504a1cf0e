// An objective of a quest: its row, and its progress as the zone reports it.
#pragma once

#include <optional>

#include "client/Quests/AutoProgressData.h"
#include "client/World/IESProxy.h"

namespace ClientLib {

class ProgressChecker final : public IESProxy {
 public:
  static constexpr char CustomTableSuffix[] = "_AutoCreatedCustomTable";  // of the idspace of steps that the client made

  const Str QuestType;

  ProgressChecker(Ptr<IESClass> cls, int32_t handle, const Seq<Packet::Message::PKS_ZC_PROPERTY>& props, Client& client);

  WebGameService::Contracts::Models::Quest::ProgressCheckerState State() const {
    return WebGameService::Contracts::Models::Quest::ProgressCheckerState{GetIntOrDefault("Status")};
  }
  // The objective's subject: the name of an NPC, an item, a dungeon ...
  Str Trigger() const;
  // Whether it ends with that dungeon's victory.
  bool WantsCleared(const IESClass& dungeon) const;
  std::optional<int32_t> GetTargetZoneId() const;
  // None for objectives that automatic play can't help with. InvalidOperationError for rows that are no quests.
  std::optional<Shared::AutoProgressData::AutoProgressType> GetTriggerType() const;
  // The step of automatic play for it. Null, with a line in the log, if the tables don't say enough.
  Ref<Shared::AutoProgressData> GenerateAutoProgressData() const;

 private:
  Client& client_;
};

// The first one that fits, or null.
template <class Fits>
Ptr<ProgressChecker> First(const std::vector<Ref<ProgressChecker>>& checkers, Fits fits) {
  for (const auto& checker : checkers)
    if (fits(*checker)) return checker;
  return nullptr;
}

namespace ProgressCheckerFactory {

// Of "Quest" or "CraftQuest". Null, with a line in the log, if the row is missing.
Ref<ProgressChecker> CreateInstance(const Str& idspace, int32_t classId, int32_t handle, const Seq<Packet::Message::PKS_ZC_PROPERTY>& props,
                                    Client& client);
// The step that the client makes for a quest: to gather and craft, or to go to a dungeon. Null if there is nothing to do.
Ref<ProgressChecker> CreateLocalInstance(const Str& rootIdspace, int32_t rootClassId, Client& client);
// Whether quests of that kind have such steps.
bool IsLocalInstAddable(const ProgressChecker& rootQuest);

}  // namespace ProgressCheckerFactory

}  // namespace ClientLib

// One objective of a quest: a row, and what the zone reports of its progress.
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
  std::optional<int32_t> GetTargetZoneId() const { return {}; }
  std::optional<Shared::AutoProgressData::AutoProgressType> GetTriggerType() const { return {}; }
  // What the player has to do for it, or null.
  Ref<Shared::AutoProgressData> GenerateAutoProgressData() { return {}; }

 private:
  Client& client_;
};

namespace ProgressCheckerFactory {
// Null if the row is missing.
Ref<ProgressChecker> CreateInstance(const Str& idspace, int32_t classId, int32_t handle, const Seq<Packet::Message::PKS_ZC_PROPERTY>& props,
                                    Client& client);
}  // namespace ProgressCheckerFactory

}  // namespace ClientLib

// Extends a step that has a group of quests of its own: an escort, waves of monsters,
// NPCs to protect.
#pragma once

#include <memory>

#include "zone/Contracts/IProgressCheckerExtender.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::NonFieldObjects::Quest {

class ProgressCheckerExtender final : public IProgressCheckerExtender {
 public:
  ProgressCheckerExtender(FieldObject& owner, const IESClass& quest);
  ~ProgressCheckerExtender();

  void OnStart();
  void OnUpdate(double elapsedTime);
  void OnRecvMessage(std::string_view msgId, Ptr<MessageBase> msgBody);
  // Ends the group's quests, which may begin again on the next map.
  void Dispose();

  std::optional<Vec3> GetQuestPosition(std::string_view questName, int32_t index) override;
  double GetEscortRange(std::string_view questName, int32_t index) override;

 private:
  struct Managers;

  std::unique_ptr<Managers> managers_;  // null if the group has no quests
};

}  // namespace ZoneServerLib::NonFieldObjects::Quest

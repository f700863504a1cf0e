// The step of a craft quest: the player's count of one material.
#pragma once

#include "base/Dict.h"
#include "zone/Quests/ProgressCheckerCommon.h"

namespace ZoneServerLib::NonFieldObjects {

class ProgressCheckerCraft final : public ProgressCheckerCommon {
 public:
  ProgressCheckerCraft(const Ref<IESClass>& row, FieldObject& owner, const Script& script, bool isNew);

  int32_t CraftId() const;
  DbIESObject GetDbIESObject() const;
  // Restores the stored progress.
  void UpdateProgressValue(const Dict<Str, int32_t>& props);

  bool Start();
  void Update();
  void OnRecvMessage(std::string_view triggerType, Ptr<MessageBase> msgBody);
  // Also tells the client.
  void Complete();
  void Cancel();
};

}  // namespace ZoneServerLib::NonFieldObjects

// A craft's step: how much the player holds of one material that it needs.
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
  // The client is told, too.
  void Complete();
  void Cancel();
};

}  // namespace ZoneServerLib::NonFieldObjects

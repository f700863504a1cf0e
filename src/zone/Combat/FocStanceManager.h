// A player's stances. The job has sets of them; weapons and riding decide which set is used.
#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "base/OrderedMap.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocStanceManager : public FOComponent {
 public:
  FocStanceManager();
  ~FocStanceManager();

  void Load();
  // Has the next frame choose the set anew.
  void CheckStanceSet() { invalidateStance_ = true; }
  // Null without a stance, or without a set.
  Ptr<StanceInstance> CurrentStance() const { return currentStance_; }
  Str CurrentStanceName() const;
  Ptr<IESClass> CurrentStanceSet() const { return currentStanceSet_; }
  Seq<Ptr<StanceInstance>> GetStanceList() const;

  void ChangeStance(int32_t classId);
  void ChangeStance(Ptr<StanceInstance> stance);
  // False without such a stance in the current set.
  bool ChangeStanceByIndex(int32_t index);
  bool ChangeStanceByName(std::string_view name);
  void SetStanceByClassId(int32_t classId);
  // Whether there is a set for the player's present weapons.
  bool HasEquipInfoStance(bool isRide);

  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;
  void OnUpdate(double deltaTime) override;

 private:
  // The stances of the current set; none without a set.
  const std::vector<StanceInstance*>& CurrentStances() const;
  // The first set for the player's present weapons; null if there is none.
  IESClass* FindSet(bool isRide) const;
  void InitStanceSet();
  bool UpdateStanceSet();
  bool OnChangedStance(Ptr<StanceInstance> prevStance, Ptr<StanceInstance> nextStance);

  std::vector<std::pair<IESClass*, std::vector<StanceInstance*>>> characterStanceSet_;  // by the set's row
  OrderedMap<Str, std::shared_ptr<StanceInstance>> charStanceTable_;
  StanceInstance* currentStance_ = nullptr;
  IESClass* currentStanceSet_ = nullptr;
  bool invalidateStance_ = false, enteringInit_ = false;
};

}  // namespace ZoneServerLib::Components::Basic

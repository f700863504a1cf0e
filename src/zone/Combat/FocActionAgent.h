// What an object is doing: its action states, of which one is current.
#pragma once

#include <memory>

#include "foundation/Util/StateMachine.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocActionAgent : public FOComponent {
 public:
  using StateMachine = Util::StateMachine<FieldObject, GameCommon::ACTIONFSMSTATE>;

  // Null until the component belongs to an object.
  StateMachine* ActionFsm() const { return actionFsm_.get(); }
  void OnAdded() override;

  // The states that a player, an NPC or a resource can be in.
  void SetState_PC() {}
  void SetState_NPC() {}
  void SetState_Resource() {}

 private:
  std::unique_ptr<StateMachine> actionFsm_;
};

}  // namespace ZoneServerLib::Components::Basic

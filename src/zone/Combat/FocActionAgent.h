// An object's action states, of which one is current.
#pragma once

#include <memory>
#include <optional>

#include "foundation/Util/StateMachine.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocActionAgent : public FOComponent {
 public:
  using StateMachine = Util::StateMachine<FieldObject, GameCommon::ACTIONFSMSTATE>;

  FocActionAgent();
  ~FocActionAgent();

  // Null until the component belongs to an object.
  StateMachine* ActionFsm() { return actionFsm_ ? &*actionFsm_ : nullptr; }
  const StateMachine* ActionFsm() const { return actionFsm_ ? &*actionFsm_ : nullptr; }
  // Create the states of a player, an NPC or a resource. Once for each object.
  void SetState_PC();
  void SetState_NPC();
  void SetState_Resource();

  void OnAdded() override;
  void OnUpdate(double elapsedTime) override;
  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;

 private:
  struct States;
  struct CharacterStates;
  struct PlayerStates;
  struct NpcStates;
  struct ResourceStates;

  std::optional<StateMachine> actionFsm_;
  std::unique_ptr<States> states_;
};

}  // namespace ZoneServerLib::Components::Basic

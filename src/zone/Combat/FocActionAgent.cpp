#include "zone/Combat/FocActionAgent.h"

#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Objects/ActionStates.h"
#include "zone/Objects/AttackState.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components::Basic {

using enum GameCommon::ACTIONFSMSTATE;

struct FocActionAgent::States {
  virtual ~States() = default;
};

struct FocActionAgent::CharacterStates : States {
  State_FieldCharIdle idle;
  State_FieldCharAttack attack;
  State_FieldCharFlinch flinch;
  State_FieldCharMove move;
  State_FieldCharKnockBack quickMove, knockBack;
  State_FieldCharFreeze freeze;
  State_FieldCharStun stun;
  State_FieldCharAttached attached;

  explicit CharacterStates(StateMachine& fsm) {
    fsm.AddState(IDLE, idle);
    fsm.AddState(ATTACK, attack);
    fsm.AddState(FLINCH, flinch);
    fsm.AddState(MOVE, move);
    fsm.AddState(QUICKMOVE, quickMove);
    fsm.AddState(KNOCKBACK, knockBack);
    fsm.AddState(FREEZE, freeze);
    fsm.AddState(STUN, stun);
    fsm.AddState(ATTACHED, attached);
  }
};

struct FocActionAgent::PlayerStates final : CharacterStates {
  State_FieldCharJump jump;
  State_PlayerDead dead;

  explicit PlayerStates(StateMachine& fsm) : CharacterStates(fsm) {
    fsm.AddState(JUMP, jump);
    fsm.AddState(DEAD, dead);
  }
};

struct FocActionAgent::NpcStates final : CharacterStates {
  State_FieldCharBorn born;
  State_NonPlayerCharDead dead;

  explicit NpcStates(StateMachine& fsm) : CharacterStates(fsm) {
    fsm.AddState(BORN, born);
    fsm.AddState(DEAD, dead);
  }
};

struct FocActionAgent::ResourceStates final : States {
  State_FieldCharIdle idle;
  State_ResourceHit hit;
  State_ResourceDead dead;

  explicit ResourceStates(StateMachine& fsm) {
    fsm.AddState(IDLE, idle);
    fsm.AddState(FLINCH, hit);
    fsm.AddState(DEAD, dead);
  }
};

FocActionAgent::FocActionAgent() = default;
FocActionAgent::~FocActionAgent() = default;

void FocActionAgent::SetState_PC() { states_ = std::make_unique<PlayerStates>(*actionFsm_); }
void FocActionAgent::SetState_NPC() { states_ = std::make_unique<NpcStates>(*actionFsm_); }
void FocActionAgent::SetState_Resource() { states_ = std::make_unique<ResourceStates>(*actionFsm_); }

void FocActionAgent::OnAdded() { actionFsm_.emplace(*Parent()); }

void FocActionAgent::OnUpdate(double elapsedTime) { actionFsm_->Update(elapsedTime); }

void FocActionAgent::OnReceiveMsg(Ptr<IMessageTarget>, std::string_view msgId, Ptr<MessageBase>) {
  if (msgId == ServerMsg::enteringMap && !actionFsm_->ChangeState(BORN)) actionFsm_->ChangeState(IDLE);
}

}  // namespace ZoneServerLib::Components::Basic

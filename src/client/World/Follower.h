// An object that only the client has: a companion or kupole that follows its owner, steered by a tree of its own.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "client/World/BuffInstance.h"
#include "foundation/Util/StateMachine.h"
#include "foundation/Util/Vec2.h"
#include "navigation/PathFinder/NavigationPoint.h"
#include "rules/GameCommon/ActionFSMRule.h"

namespace BehaviorTree {
class BTObject;
}

namespace ClientLib {

class FieldObject;
class Follower;

struct FollowerInfo {
  GameCommon::EIdspace Idspace{};
  Ptr<IESClass> BaseClass;
  int32_t Handle = 0, OwnerHandle = 0;
  Util::Vec2 StartPos;
  Seq<Packet::Message::PKS_ZC_PROPERTY> Properties;
};

// The object's action state machine, and the tables of its animations.
class FOC_CharFSM {
 public:
  using ACTIONFSMSTATE = GameCommon::ACTIONFSMSTATE;
  using StateMachine = Util::StateMachine<Follower, ACTIONFSMSTATE>;

  // Looks the preset up in "ActorPresetList".
  FOC_CharFSM(Follower& parent, const Str& presetName);
  ~FOC_CharFSM();

  StateMachine ActionFSM;
  base::Event<> OnChangedJumpState, OnChangedWalkshotDirection;
  GameCommon::CasterState PrevCasterState{};
  Ptr<IESClass> AnimList;
  Ptr<IESTable> AnimEventTable;

  ACTIONFSMSTATE CurrentAction() const { return ActionFSM.StateKey(); }
  double StateElapsedTime() const { return ActionFSM.StateElapsedTime(); }
  // Asks for a state, which is entered in the next frame if it may follow the current one.
  void SetStateTrigger(ACTIONFSMSTATE state) { actTriggers_.Request(state); }
  void ResetTriggers() { actTriggers_.Reset(); }
  void Update(double elapsedTime);

  GameCommon::CasterState CasterState() const { return casterState_; }
  void CasterState(GameCommon::CasterState value);
  ClientLib::JumpState JumpState() const { return jumpState_; }
  void JumpState(ClientLib::JumpState value);
  ClientLib::WalkshotDirection WalkshotDirection() const { return walkshotDirection_; }
  void WalkshotDirection(ClientLib::WalkshotDirection value);

 private:
  struct States;
  const std::unique_ptr<States> states_;
  GameCommon::TransitionRequests actTriggers_;
  GameCommon::CasterState casterState_{};
  ClientLib::JumpState jumpState_{};
  ClientLib::WalkshotDirection walkshotDirection_{};
};

// How it walks over the zone's mesh. Once its agent is removed, it stays where it was: it is still seen while its zone is left.
class FOC_Navigator {
 public:
  FOC_Navigator(Follower& parent, Util::Vec2 startPos);

  Ref<PathFinder::PathAgent> PathAgent;
  Util::Vec2 LookDirection;  // while it moves, the agent's velocity

  // The same place again is ignored.
  void SetMoveDest(Util::Vec2 dest);
  void SetMoveDest(const PathFinder::NavigationPoint& dest);
  void SetMoveDestSpeed(double speed);
  void SetPosition(Util::Vec2 pos);
  void StopMove();
  bool IsArrived(double range);
  bool IsDestArrived() { return IsArrived(0.001); }
  Util::Vec2 Position() const;
  Util::Vec2 MoveDestination() const;
  void LateUpdate();
  void RemoveAgent();

 private:
  Follower& parent_;
  bool isDestArrived_ = true;
  std::optional<Util::Vec2> lastMoveDestGoal_;
  Util::Vec2 leftAt_;
};

// Of kupoles.
class FOC_CharBuffInventory {
 public:
  explicit FOC_CharBuffInventory(int32_t ownerHandle) : ownerHandle_(ownerHandle) {}

  std::vector<Ref<BuffInstance>> BuffList;
  base::Event<const Events::FieldObjectBuffEventArgs&> OnRemoveBuff;

  bool UnableToAttack() const { return Any(&BuffInstance::UnableToAttack); }
  bool UnableToActiveSkill() const { return Any(&BuffInstance::UnusableActiveSkill); }
  bool UnableToMove() const { return Any(&BuffInstance::UnableToMove); }
  bool IgnoreAttached() const { return Any(&BuffInstance::IgnoreAttached); }
  bool IgnoreTargeting() const { return Any(&BuffInstance::IgnoreTargeting); }
  bool IsHiding() const { return Any(&BuffInstance::IsHiding); }
  bool HasBuff(std::string_view className) const;
  bool HasBuff(int32_t classId) const;
  void RemoveAllBuff();

 private:
  bool Any(bool (BuffInstance::*flag)() const) const;

  const int32_t ownerHandle_;
};

class Follower final : public IESProxy {
 public:
  using ACTIONFSMSTATE = GameCommon::ACTIONFSMSTATE;

  static Ref<Follower> CreateInstance(ClientLib::Client& client, const FollowerInfo& info);
  // A row without "ActorPreset" is an error.
  Follower(ClientLib::Client& client, const FollowerInfo& info);
  ~Follower();

  const int32_t OwnerHandle;
  // Companions and kupoles have them all, but for the buffs; other objects none.
  std::unique_ptr<FOC_CharFSM> CharActionFSM;
  std::unique_ptr<FOC_Navigator> Navigator;
  std::unique_ptr<FOC_CharBuffInventory> CharBuffInventory;
  Ref<BehaviorTree::BTObject> BT;  // absent without a tree

  ClientLib::Client& Client() const { return client_; }
  bool IsMine() const;
  Util::Vec2 Position() const;
  Util::Vec2 LookDirection() const;
  Util::Vec2 MoveDestination() const;

  ACTIONFSMSTATE CurrentAction() const { return CharActionFSM ? CharActionFSM->CurrentAction() : ACTIONFSMSTATE::IDLE; }
  bool IsAlive() const { return CurrentAction() != ACTIONFSMSTATE::DEAD; }
  bool IsInAttack() const { return CurrentAction() == ACTIONFSMSTATE::ATTACK; }
  bool IsInJump() const { return CurrentAction() == ACTIONFSMSTATE::JUMP; }
  bool IsInKnockback() const { return CurrentAction() == ACTIONFSMSTATE::KNOCKBACK || CurrentAction() == ACTIONFSMSTATE::QUICKMOVE; }
  bool IsFreeze() const { return CurrentAction() == ACTIONFSMSTATE::FREEZE || CurrentAction() == ACTIONFSMSTATE::FLINCH; }
  bool IsStun() const { return CurrentAction() == ACTIONFSMSTATE::STUN; }
  bool IsAbleToMove() const;

  void Update(double elapsedTime);
  void Dispose();
  void SetStateTrigger(ACTIONFSMSTATE state) {
    if (CharActionFSM) CharActionFSM->SetStateTrigger(state);
  }

 private:
  void InitBehavior();

  ClientLib::Client& client_;
  Ref<IES::IESObject> blackboard_;  // of BT
};

}  // namespace ClientLib

/*
 * Gives a field object its behaviour in each action state: a state is told when it starts, updates
 * and ends, and asks for the next one through SetStateTrigger. Attack, jump and knock-back share
 * the object's FixedMoveInfo and begin their course with StartFixedMove. In the player's own
 * attack the skill passes from NextAttackInstance to CurrentAttackInstance at the start and is
 * taken out again at the end. StatesOf holds the state objects and registers them, and
 * ActionStates::New picks the attack that suits the owner.
 */
#include "client/World/ActionStates.h"

#include "client/Control/AutoMode.h"
#include "client/Control/Movement.h"
#include "client/Control/SkillManager.h"
#include "client/Control/SkillRequests.h"
#include "client/Control/Targeting.h"
#include "client/Session/WorldClock.h"
#include "foundation/Util/Clock.h"
#include "navigation/PathFinder/PathAgent.h"
#include "rules/GameCommon/CombatNames.h"

namespace ClientLib {
namespace {

using GameCommon::ACTIONFSMSTATE;
using GameCommon::CasterState;
using MovementType = GameCommon::MovementData::MovementType;
using ActionState = FieldObject::ActionStates::StateBase;

// Stops it where it is.
void HoldAgent(FieldObject& fo) {
  if (!fo.PathAgent) return;
  fo.PathAgent->ResetMove();
  fo.PathAgent->SetPosition(fo.PathAgent->CurrentNavigationPoint());
}

// False if the mesh has cut the move.
bool FollowFixedMove(FieldObject& fo, double time) {
  Util::Vec2 pos;
  const bool isClear = fo.FixedMoveCalculation(time, pos);
  fo.MoveTo(pos);
  return isClear;
}

// In these the client only shows the object.
struct State_FieldObjectBorn final : ActionState {};
struct State_FieldObjectIdle final : ActionState {};
struct State_FieldObject_Attached final : ActionState {};

class State_FieldObjectMove final : public ActionState {
 public:
  void OnStart(FieldObject&, const ACTIONFSMSTATE&) override { clock_.Reset(); }
  void OnUpdate(FieldObject& fo, double step) override {
    // Both must hold: no move under way, and a last step shorter than 0.0001. An object that still
    // slides stays in MOVE until a later tick of the clock.
    if (clock_.Update(step) && !fo.IsInMove() && fo.LastMoveLen < 0.0001) fo.SetStateTrigger(ACTIONFSMSTATE::IDLE);
  }

 private:
  Util::Clock clock_{0.1};
};

class State_FieldObjectAttack : public ActionState {
 public:
  void OnStart(FieldObject& fo, const ACTIONFSMSTATE&) override {
    if (!fo.CurrentAttackInstance) return;
    SkillInstance& skill = *fo.CurrentAttackInstance;
    // Only an attack that comes from caster state None sets these up. A start from another caster
    // state keeps the animation time, the area and the progress of the movement.
    if (fo.PrevCasterState == CasterState::None) {
      skill.AnimTime = fo.LastAnimUsageTime;
      if (!GameCommon::IsAimedOn(skill.ActiveCondition)) fo.InitSkillArea();
      if (skill.MovementData) movement_ = MovementType::Start;
      prevMove_ = fo.LastProcessed;
    }
    if (skill.ActiveType == CasterState::Walkshot) {
      fo.WalkshotDirection(WalkshotDirection::None);
      fo.InitWalkshot();
      clock_.Reset();
    }
  }

  void OnUpdate(FieldObject& fo, double step) override {
    if (!fo.CurrentAttackInstance) return;
    if (fo.CasterState() == CasterState::Walkshot) {
      if (HasStartedOrStopped(fo, step)) fo.InitWalkshot();
      if (fo.IsInMove() && ElapsedTime > 1.3 * fo.DelayedAnimEvent.AttackHoldDuration) fo.SetStateTrigger(ACTIONFSMSTATE::MOVE);
    } else if (fo.CasterState() == CasterState::Charge) {
      if (HasStartedOrStopped(fo, step)) fo.ChangeActionState();
    }
    if (const auto data = fo.CurrentAttackInstance->MovementData) Move(fo, *data);
  }

  // Needs CurrentAttackInstance, so a subclass has to call this before it clears the skill.
  // Setting Start again readies movement_ for the next attack.
  void OnEnd(FieldObject& fo, const ACTIONFSMSTATE&) override {
    if (!fo.CurrentAttackInstance || !fo.CurrentAttackInstance->MovementData) return;
    movement_ = MovementType::Start;
    fo.EndFixedMove();
  }

 private:
  // A change between two ticks is not lost: prevMove_ stays as it was until a tick compares it. A
  // start and a stop within the same interval cancel out and go unseen.
  bool HasStartedOrStopped(const FieldObject& fo, double step) {
    if (!clock_.Update(step) || fo.LastProcessed.state == prevMove_.state) return false;
    clock_.Reset();
    prevMove_ = fo.LastProcessed;
    return true;
  }

  // Some skills move their user.
  void Move(FieldObject& fo, const GameCommon::MovementData& data) {
    if (movement_ == MovementType::Start) {
      if (!(ElapsedTime > data.MoveAfterDelay)) return;
      movement_ = MovementType::Update;
      fo.StartFixedMove();
    } else if (movement_ == MovementType::Update) {
      const double time = fo.Client().Clock->Now() - fo.FixedMoveInfo.StartTime;
      if (time == 0) return;
      // The step comes before the test of Duration, so the frame that runs past the end still
      // places the object. None then stops further steps until Start is set again.
      const bool isClear = FollowFixedMove(fo, time);
      if (!isClear || time > fo.FixedMoveInfo.Duration) movement_ = MovementType::None;
    }
  }

  Util::Clock clock_{0.1};
  MovementType movement_{};
  Models::MoveInfo prevMove_;
};

// The player's own attack begins here: the skill that the zone has confirmed becomes the current one.
class State_MyPlayerAttack final : public State_FieldObjectAttack {
 public:
  void OnStart(FieldObject& fo, const ACTIONFSMSTATE& previous) override {
    if (!fo.NextAttackInstance) return;
    // Taken out, so that a second start cannot begin the same skill again. CurrentAttackInstance
    // has to hold it before the base OnStart runs, which reads it there.
    const Ref<SkillInstance> skill = std::exchange(fo.NextAttackInstance, nullptr);
    SkillManager& skills = *fo.Client().SkillManager;
    fo.CurrentAttackInstance = skill;
    skills.CurrentSkillInstance(skill);
    if (skills.ReservedSkill && skills.ReservedSkill->ClassName() == skill->ClassName()) skills.ReservedSkill = nullptr;
    if (skill->CooldownActivateType() == GameCommon::ECooldownActivateType::Start) skill->SetCooldownStamp(fo.LastAnimUsageTime);
    SkillUsage::IsAimingAtGroundSkill = GameCommon::IsAimedOn(skill->ActiveCondition);
    State_FieldObjectAttack::OnStart(fo, previous);
  }

  // The base goes first because it reads CurrentAttackInstance, which is emptied below. A skill
  // whose cooldown starts at End gets its stamp here instead of in OnStart.
  void OnEnd(FieldObject& fo, const ACTIONFSMSTATE& next) override {
    State_FieldObjectAttack::OnEnd(fo, next);
    if (!fo.CurrentAttackInstance) return;
    const Ref<SkillInstance> skill = std::exchange(fo.CurrentAttackInstance, nullptr);
    if (skill->CooldownActivateType() == GameCommon::ECooldownActivateType::End) skill->SetCooldownStamp(fo.LastAnimUsageTime);
    if (GameCommon::IsAimedOn(skill->ActiveCondition)) SkillUsage::IsAimingAtGroundSkill = false;
    skill->Reset();
  }
};

// Ends with the zone's next state.
class State_FieldObjectJump final : public ActionState {
 public:
  void OnStart(FieldObject& fo, const ACTIONFSMSTATE&) override {
    Client& client = fo.Client();
    if (fo.IsMyPlayer()) {
      client.Movement->NoteJump();
    }
    isRising_ = true;
    fo.FixedMoveInfo.Duration = m_jumpDuration;
    fo.FixedMoveInfo.DistY = m_jumpPower;
    fo.StartFixedMove();
    fo.JumpState(JumpState::Start);
  }
  void OnUpdate(FieldObject& fo, double) override {
    // isRising_ lets this pass once. Fall is set only if the state is still Start, so a JumpState
    // set elsewhere meanwhile is kept.
    if (!isRising_ || ElapsedTime < AnimCheckTime) return;
    isRising_ = false;
    if (fo.JumpState() == JumpState::Start) fo.JumpState(JumpState::Fall);
  }
  void OnEnd(FieldObject& fo, const ACTIONFSMSTATE&) override { fo.JumpState(JumpState::None); }

 private:
  // AnimCheckTime comes to 0.8 * 0.8 = 0.64, so the fall begins in the last fifth of the jump.
  static constexpr float m_jumpDuration = 0.8f, m_jumpPower = 2.2f, AnimCheckTime = m_jumpDuration * 0.8f;
  bool isRising_ = false;
};

class State_FieldObjectFlinch final : public ActionState {
 public:
  void OnStart(FieldObject& fo, const ACTIONFSMSTATE&) override {
    if (fo.IsMyPlayer()) fo.Client().SkillManager->Reset();
    fo.PredictMoveDestStop();
  }
};

// Pushed by a blow, or dashing.
class State_FieldObject_KnockBack final : public ActionState {
 public:
  void OnStart(FieldObject& fo, const ACTIONFSMSTATE&) override {
    if (fo.IsMyPlayer()) fo.Client().SkillManager->Reset();
    HoldAgent(fo);
    fo.StartFixedMove();
    isMoving_ = true;
  }
  void OnUpdate(FieldObject& fo, double) override {
    const auto time = static_cast<float>(fo.Client().Clock->Now() - fo.FixedMoveInfo.StartTime);
    if (time <= 0) return;
    // Ends by time alone. If the mesh cuts a push of 0.5 at 0.2, isMoving_ turns false and no
    // further steps are made, yet the object stays in this state until 0.5 has passed.
    if (time > fo.FixedMoveInfo.Duration) {
      fo.SetStateTrigger(ACTIONFSMSTATE::IDLE);
    } else if (isMoving_) {
      isMoving_ = FollowFixedMove(fo, time);
    }
  }
  void OnEnd(FieldObject& fo, const ACTIONFSMSTATE&) override { fo.EndFixedMove(); }

 private:
  bool isMoving_ = false;
};

// The player's own death stops targeting, auto play, skills and movement. An Npc other than a
// Fellow sheds the buffs that are not marked IsMaintainOnDead.
class State_FieldObjectDead final : public ActionState {
 public:
  void OnStart(FieldObject& fo, const ACTIONFSMSTATE&) override {
    if (fo.IsMyPlayer()) {
      Client& client = fo.Client();
      client.Targets->Clear();
      client.AutoPlay->Stop();
      client.SkillManager->Reset();
      client.SkillRequests->EndWaits();
      client.Movement->Stop();
      fo.PredictMoveDestStop();
    } else if (fo.IdSpace() == "Npc" && fo.GetStringOrDefault("NpcType") != "Fellow") {
      const auto buffs = fo.BuffList;
      for (const auto& buff : buffs)
        if (!buff->GetBoolOrDefault("IsMaintainOnDead")) fo.RemoveBuff(buff);
    }
  }
};

// All states of one object, in one block.
template <class Attack>
struct States {
  State_FieldObjectBorn born;
  State_FieldObjectDead dead;
  Attack attack;
  State_FieldObjectJump jump;
  State_FieldObjectFlinch flinch;
  // Two objects of one type, so that a dash and a push each keep their own isMoving_.
  State_FieldObject_KnockBack quickMove, knockBack;
  State_FieldObjectMove move;
  State_FieldObject_Attached attached;
  State_FieldObjectIdle idle, freeze, stun, active, activeLoop;
};

// States comes first among the bases: the state objects exist before the constructor registers
// them, and outlive the ActionStates part at destruction. An enum value added here needs a member
// in States and a higher ActionStates::Count.
template <class Attack>
struct StatesOf final : private States<Attack>, FieldObject::ActionStates {
  explicit StatesOf(FieldObject& owner) : ActionStates(owner) {
    using enum ACTIONFSMSTATE;
    AddState(BORN, this->born);
    AddState(DEAD, this->dead);
    AddState(ATTACK, this->attack);
    AddState(JUMP, this->jump);
    AddState(FLINCH, this->flinch);
    AddState(QUICKMOVE, this->quickMove);
    AddState(KNOCKBACK, this->knockBack);
    AddState(MOVE, this->move);
    AddState(IDLE, this->idle);
    AddState(FREEZE, this->freeze);
    AddState(ATTACHED, this->attached);
    AddState(STUN, this->stun);
    AddState(ACTIVE, this->active);
    AddState(ACTIVELOOP, this->activeLoop);
  }
};

}  // namespace

// Asked once, at creation: the owner must already know that it is the player's own, or it gets the
// attack that does not take up NextAttackInstance.
Ref<FieldObject::ActionStates> FieldObject::ActionStates::New(FieldObject& owner) {
  if (owner.IsMyPlayer()) return Ref<StatesOf<State_MyPlayerAttack>>::New(owner);
  return Ref<StatesOf<State_FieldObjectAttack>>::New(owner);
}

}  // namespace ClientLib

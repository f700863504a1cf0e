/*
 * Runs a follower of its owner: a state machine for its actions, a navigator that walks it, a
 * behaviour tree if it has one, and buffs for a "Vidaru". In each Update the state machine first
 * acts on the triggers gathered so far, then the tree decides, and the navigator last takes the
 * look direction from the agent. What the tree asks for therefore reaches the state machine in the
 * next Update. The navigator's arrival flag links the two, since a new goal clears it and asks for
 * MOVE, and the move state goes back to IDLE once it is set. Followers of other id spaces get none
 * of these parts, so their use is guarded.
 */
#include "client/World/Follower.h"

#include <algorithm>

#include "behavior/BehaviorTree/BTObject.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "navigation/Meshwalk/AgentParams.h"
#include "navigation/PathFinder/NavInfo.h"
#include "navigation/PathFinder/PathAgent.h"

namespace ClientLib {

using GameCommon::ACTIONFSMSTATE;
using IES::IESTableManager::GetClass;
using PathFinder::NavigationPoint;
using Util::Vec2;

// States.

namespace {

constexpr char kEmotion[] = "VidaruEmotionClassId";

using State = FOC_CharFSM::StateMachine::StateBase;

struct State_Move_ClientNpc final : State {
  void OnUpdate(Follower& fo, double) override {
    // A stun or the like ends the walk at once instead of waiting for the goal.
    if (!fo.IsAbleToMove()) {
      fo.Navigator->StopMove();
      fo.SetStateTrigger(ACTIONFSMSTATE::IDLE);
    }
    if (fo.Navigator->IsDestArrived()) fo.SetStateTrigger(ACTIONFSMSTATE::IDLE);
  }
  // However the state is left, the agent is halted, or it would walk on beneath the next action.
  void OnEnd(Follower& fo, const ACTIONFSMSTATE&) override { fo.Navigator->StopMove(); }
};

// A kupole shows a feeling.
struct State_Attack_VidaruEmotion final : State {
  void OnStart(Follower& fo, const ACTIONFSMSTATE&) override {
    const int32_t classId = fo.GetIntOrDefault(kEmotion);
    emotion_ = GetClass("VidaruEmotion", classId);
    if (!emotion_) {
      Logger::Log::Warn("State_Attack_VidaruEmotion", "not found vidaruEmotion : {0}", classId);
      return;
    }
    const auto animations = fo.CharActionFSM->AnimList;
    // The length stands in the animator's row under "length_" and the animation's name. Without a
    // row it is 0, and the state ends as soon as any time has passed.
    animLength_ = animations ? animations->GetOrDefault(Format("length_{0}", emotion_->GetStringOrDefault("EmotionAnimName"))) : 0;
    fo.Set("EmotionClassId", emotion_->ClassId());
  }
  void OnUpdate(Follower& fo, double) override {
    if (emotion_ && ElapsedTime > animLength_) fo.SetStateTrigger(ACTIONFSMSTATE::IDLE);
  }
  void OnEnd(Follower& fo, const ACTIONFSMSTATE& next) override {
    // If another ATTACK follows, the id is kept, because the next OnStart reads it to find its
    // emotion.
    if (next != ACTIONFSMSTATE::ATTACK) fo.Set(kEmotion, 0);
  }

 private:
  Ptr<IESClass> emotion_;
  double animLength_ = 0;  // seconds
};

}  // namespace

struct FOC_CharFSM::States {
  // Plain states without handlers of their own.
  State idle, dead;
  State_Move_ClientNpc move;
  State_Attack_VidaruEmotion emotion;
};

FOC_CharFSM::FOC_CharFSM(Follower& parent, const Str& presetName)
    : ActionFSM(parent, ACTIONFSMSTATE::IDLE, 4), states_(std::make_unique<States>()) {
  ActionFSM.AddState(ACTIONFSMSTATE::DEAD, states_->dead);
  ActionFSM.AddState(ACTIONFSMSTATE::MOVE, states_->move);
  ActionFSM.AddState(ACTIONFSMSTATE::ATTACK, states_->emotion);
  ActionFSM.AddState(ACTIONFSMSTATE::IDLE, states_->idle);
  // The way goes from the preset to its animator, and from there to the lengths of the animations
  // and the table "event_" plus the animator's name. If the preset is missing, AnimList stays
  // empty too and the error below is logged.
  if (const auto preset = GetClass("ActorPresetList", presetName)) {
    const Str animator = preset->GetStringOrDefault("Animator");
    AnimList = GetClass("AnimList", animator);
    AnimEventTable = IES::IESTableManager::GetTable(Format("event_{0}", animator));
  }
  if (!AnimList)
    Logger::Log::Error("Init", "{0} {1} AnimList에 {2}가 없습니다. The figure's Animator has no row in \"AnimList\".", parent.IdSpace(),
                       parent.Name(), presetName);
  actTriggers_.Reset();
}

// Defined here, where States is complete, as the unique_ptr needs for deleting it.
FOC_CharFSM::~FOC_CharFSM() = default;

void FOC_CharFSM::Update(double elapsedTime) {
  // Several triggers may have come since the last call; the rule picks one next state for the
  // current action. All are cleared, even if it answers NONE, so a refused request isn't tried
  // again later.
  if (actTriggers_.IsAny()) {
    const ACTIONFSMSTATE next = GameCommon::ActionFSMRule::NextStateRequest(CurrentAction(), actTriggers_);
    if (next != ACTIONFSMSTATE::NONE) ActionFSM.ChangeState(next);
    ResetTriggers();
  }
  // A state entered just above gets its first update in the same frame.
  ActionFSM.Update(elapsedTime);
}

void FOC_CharFSM::CasterState(GameCommon::CasterState value) {
  // Setting the same value again must change nothing, or PrevCasterState would be overwritten with
  // the current state.
  if (value != casterState_) PrevCasterState = std::exchange(casterState_, value);
}
void FOC_CharFSM::JumpState(ClientLib::JumpState value) {
  // The new value is stored before the handler is called, and an unchanged one calls nothing.
  if (std::exchange(jumpState_, value) != value) OnChangedJumpState();
}
void FOC_CharFSM::WalkshotDirection(ClientLib::WalkshotDirection value) {
  if (std::exchange(walkshotDirection_, value) != value) OnChangedWalkshotDirection();
}

// Moves.

FOC_Navigator::FOC_Navigator(Follower& parent, Vec2 startPos) : parent_(parent) {
  // Without a mesh there is no agent. Moves then count as arrived at once, and the position is
  // leftAt_.
  if (const auto& mesh = parent.Client().NavInfo)
    PathAgent = mesh->CreatePathAgent({startPos, 0}, PathFinder::NavInfo::GetDefaultAgentParam());
}

void FOC_Navigator::SetMoveDest(Vec2 dest) {
  // The same goal given frame after frame doesn't ask for a new path each time. The overload for a
  // NavigationPoint has no such test.
  if (lastMoveDestGoal_ == dest) return;
  lastMoveDestGoal_ = dest;
  SetMoveDest(NavigationPoint(dest, 0));
}
void FOC_Navigator::SetMoveDest(const NavigationPoint& dest) {
  if (PathAgent) PathAgent->RequestMoveTarget(dest, "");
  // Cleared before MOVE is asked for, as that state would end at once on a flag left over from the
  // last walk.
  isDestArrived_ = false;
  parent_.SetStateTrigger(ACTIONFSMSTATE::MOVE);
}
void FOC_Navigator::SetMoveDestSpeed(double speed) {
  if (PathAgent) PathAgent->SetMaxSpeed(speed);
}
void FOC_Navigator::SetPosition(Vec2 pos) {
  if (PathAgent) PathAgent->SetPosition({pos, 0});
}

void FOC_Navigator::StopMove() {
  if (PathAgent) {
    PathAgent->ResetMove();
    PathAgent->SetPosition(PathAgent->CurrentNavigationPoint());
  }
  // From here on LateUpdate leaves LookDirection alone, so the follower goes on facing the way it
  // last walked.
  isDestArrived_ = true;
}

bool FOC_Navigator::IsArrived(double range) {
  // Once true it stays so until the next SetMoveDest, and range is no longer looked at.
  if (!isDestArrived_) isDestArrived_ = !PathAgent || PathAgent->IsArrived(range);
  return isDestArrived_;
}

Vec2 FOC_Navigator::Position() const { return PathAgent ? PathAgent->AgentPos() : leftAt_; }
Vec2 FOC_Navigator::MoveDestination() const { return PathAgent ? PathAgent->AgentDest().XZ() : Vec2(); }

void FOC_Navigator::LateUpdate() {
  // Only on the way: an agent that has halted has no velocity to take a direction from.
  if (!isDestArrived_) LookDirection = PathAgent ? PathAgent->AgentVel() : Vec2();
}

void FOC_Navigator::RemoveAgent() {
  if (!PathAgent) return;
  // Kept before the agent goes, since Position() asks the agent as long as there is one. A second
  // call returns above and doesn't touch it.
  leftAt_ = Position();
  PathAgent->RemoveAgent();
  PathAgent = nullptr;
}

// Buffs.

bool FOC_CharBuffInventory::Any(bool (BuffInstance::*flag)() const) const {
  // flag is one of BuffInstance's own questions, put to the buffs in turn until one says yes. An
  // empty list gives false.
  return std::ranges::any_of(BuffList, [flag](const auto& buff) { return ((*buff).*flag)(); });
}
bool FOC_CharBuffInventory::HasBuff(std::string_view className) const {
  return std::ranges::any_of(BuffList, [&](const auto& buff) { return buff->ClassName() == className; });
}
bool FOC_CharBuffInventory::HasBuff(int32_t classId) const {
  return std::ranges::any_of(BuffList, [&](const auto& buff) { return buff->ClassId() == classId; });
}

void FOC_CharBuffInventory::RemoveAllBuff() {
  // The list is emptied before the first handler runs, so handlers find no buffs left, and
  // whatever they do to BuffList can't disturb this loop.
  for (const auto& buff : std::exchange(BuffList, {})) {
    // Inside the loop, so that a handler that throws doesn't keep the remaining buffs from being
    // reported.
    try {
      OnRemoveBuff({.OwnerHandle = ownerHandle_, .BuffInstance = buff});
    } catch (const std::exception& error) {
      Logger::Log::Error("FieldObject", "RemoveAllBuff event callback error. {0}", error.what());
    }
  }
}

// The object.

Ref<Follower> Follower::CreateInstance(ClientLib::Client& client, const FollowerInfo& info) { return Ref<Follower>::New(client, info); }

Follower::Follower(ClientLib::Client& client, const FollowerInfo& info)
    : IESProxy(info.BaseClass, info.Handle), OwnerHandle(info.OwnerHandle), client_(client) {
  const bool isVidaru = IdSpace() == "Vidaru";
  if (!isVidaru && IdSpace() != "Companion") return;
  // Comes before the state machine and the behaviour, which are set up from properties. A "Vidaru"
  // takes its preset from its own properties, a companion from its base class.
  LoadProperties(info.Properties);
  CharActionFSM = std::make_unique<FOC_CharFSM>(*this, isVidaru ? GetString("ActorPreset") : BaseClass->GetString("ActorPreset"));
  InitBehavior();
  Navigator = std::make_unique<FOC_Navigator>(*this, info.StartPos);
  if (isVidaru) CharBuffInventory = std::make_unique<FOC_CharBuffInventory>(Handle);
}

Follower::~Follower() = default;

void Follower::InitBehavior() {
  BT = CreateBehavior(GetStringOrDefault("BTFileName"));
  // Without a tree the follower still has its states and its navigator; Update just skips the
  // deciding.
  if (!BT) return;
  blackboard_ = Ref<IES::IESObject>::New(BaseClass);
  BT->DataTable(blackboard_);
}

bool Follower::IsMine() const { return client_.PlayerHandle == OwnerHandle; }
Vec2 Follower::Position() const { return Navigator ? Navigator->Position() : Vec2(); }
Vec2 Follower::LookDirection() const { return Navigator ? Navigator->LookDirection : Vec2(); }
Vec2 Follower::MoveDestination() const { return Navigator ? Navigator->MoveDestination() : Vec2(); }

bool Follower::IsAbleToMove() const {
  return IsAlive() && !IsStun() && !IsFreeze() && !IsInKnockback() && !(CharBuffInventory && CharBuffInventory->UnableToMove()) &&
         !IsInAttack();
}

void Follower::Update(double elapsedTime) {
  if (CharActionFSM) CharActionFSM->Update(elapsedTime);
  if (BT) {
    // The tree starts afresh in each frame instead of going on from the last result.
    BT->ResetState();
    BT->Behave(this, elapsedTime);
  }
  if (Navigator) Navigator->LateUpdate();
}

void Follower::Dispose() {
  // The position can still be asked for afterwards: it is the last one the agent had.
  if (Navigator) Navigator->RemoveAgent();
  if (CharBuffInventory) CharBuffInventory->RemoveAllBuff();
}

}  // namespace ClientLib

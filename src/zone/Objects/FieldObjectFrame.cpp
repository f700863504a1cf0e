// FieldObject: the frame, and messages.
#include <typeinfo>

#include "foundation/ChromeProfileAspect/ChromeProfileManager.h"
#include "foundation/Logger/Log.h"
#include "zone/Ai/FocBTHost.h"
#include "zone/Ai/FocNpcGimmick.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/FocActionAgent.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Combat/FocNavigator.h"
#include "zone/Combat/FocSkillCaster.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/ScriptMessages.h"
#include "zone/Contracts/Scripting/IFieldObjectCollision.h"
#include "zone/Contracts/Scripting/IPlayerScript.h"
#include "zone/Engine/Client.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FocSynchronize.h"
#include "zone/Quests/FocQuestCraft.h"
#include "zone/Quests/FocQuestMain.h"
#include "zone/Quests/FocQuestSub.h"

namespace ZoneServerLib {

using GameCommon::ACTIONFSMSTATE;

namespace {

constexpr std::string_view kLogger = "FieldObject";
const Sym kUpdateInterval{"UpdateInterval"}, kPosX{"PosX"}, kPosY{"PosY"};

// Seconds until an object falls asleep after its map last needed it.
constexpr double kGraceTime = 2;

// In the order in which the script is told of them.
constexpr std::string_view kRecalculations[] = {ScriptMsg::recalcStat, ScriptMsg::recalcSkillBase};

}  // namespace

// "FocAggro", for the profiler alone: the last part of what the compiler calls its class.
static std::string_view NameOf(const FOComponent& comp) {
  // With the profiler off no name is built, since this runs in the update loops for one component
  // after another.
  if (!ChromeProfileAspect::ChromeProfileManager::Enabled()) return {};
  std::string_view name = typeid(comp).name();
  if (name.ends_with('E')) name.remove_suffix(1);
  // A typeid name such as N13ZoneServerLib8FocAggroE loses its E, and what follows the last digit
  // is FocAggro. Without a digit npos + 1 wraps to 0 and the whole name is returned.
  return name.substr(name.find_last_of("0123456789") + 1);
}

template <class F>
void FieldObject::ForEachComp(const std::vector<FOComponent*>& comps, const F& call) {
  // Counts the passes that are running, nested ones included; the destructor lowers the count even
  // if a component throws.
  struct Pass {
    int32_t& count;
    explicit Pass(int32_t& passes) : count(passes) { ++count; }
    ~Pass() { --count; }
  } pass(compPasses_);
  for (FOComponent* comp : comps) call(*comp);
}

void FieldObject::PostUpdate() {
  if (!hot_.positionChanged) return;
  if (map_) {
    map_->UpdateSector(*this);
    if (ActionAgent())
      if (auto sync = Synchronize()) sync->IsPosInSync = false;
  }
  if (auto host = BTHost()) {
    host->SetDataTable(kPosX, hot_.position.X);
    host->SetDataTable(kPosY, hot_.position.Y);
  }
  // Cleared even without a map, so a move made off the map is not replayed to UpdateSector later.
  hot_.positionChanged = false;
}

bool FieldObject::IsAwake(bool needToUpdate) const {
  // An object stays awake for less than 2 seconds after it was last needed: at time 10 with
  // lastChecked 8.5 it is awake, at 10.5 it no longer is. While its time is still at most 2, only
  // needToUpdate counts.
  return needToUpdate || (hot_.time > kGraceTime && hot_.time - hot_.lastChecked < kGraceTime);
}

void FieldObject::FallAsleep() {
  // The flag lets the work below run once per sleep. Update and the enteredMap message clear it.
  if (hot_.asleep) return;
  hot_.asleep = true;
  if (auto navigator = Navigator()) navigator->Enabled(false);
  if (auto host = BTHost()) host->Sleep();
}

void FieldObject::Update(double dtSec, bool needToUpdate) {
  const ChromeProfileAspect::ChromeProfileAttribute profile("FieldObject", "Update");
  hot_.time += dtSec;
  // Time runs on during sleep, and lastChecked has to be set before IsAwake compares the two.
  if (needToUpdate) hot_.lastChecked = hot_.time;
  if (!IsAwake(needToUpdate)) return FallAsleep();
  hot_.asleep = false;

  if (auto host = BTHost()) BTEnabled ? host->Awake() : host->Sleep();
  if (auto navigator = Navigator()) navigator->Enabled(true);
  UpdateScript(dtSec);
  if (CheckRange() != 0 && rangeClock_.Update(dtSec)) CheckFieldObjectsInRange();
  // Comes after the script and the range check, so that triggers they set are handled in this same
  // tick, before the components update.
  UpdateStateTransition();
  ForEachComp(updated_, [&](FOComponent& comp) {
    const ChromeProfileAspect::ChromeProfileAttribute span(NameOf(comp), "OnUpdate");
    comp.OnUpdate(dtSec);
  });
  // The transition above may have just set isResurrected_; the script then hears of it in the same
  // tick, after the components have updated.
  AfterResurrection();
}

void FieldObject::LateUpdate(double dtSec, bool needToUpdate) {
  // Requests in recalculations_ wait while the object sleeps and are done once it is awake.
  if (!IsAwake(needToUpdate)) return;
  // Also does the recalculations that are requested meanwhile: abilities that grow with their owner request some each time.
  for (size_t i = 0; recalculations_ >> i; ++i) {
    // Bit i stands for kRecalculations[i]: the value 3 runs recalcStat, then recalcSkillBase.
    // RecalcByQueue must set no bit beyond the array's end.
    if (!(recalculations_ >> i & 1)) continue;
    try {
      OnReceiveScriptMsg(kRecalculations[i]);
    } catch (const std::exception& error) {
      Logger::Log::Error(kLogger, "{0}: {1} - {2}", ClassName(), kRecalculations[i], error.what());
    }
  }
  // Also drops a request for a step that has already run in this loop, so handlers that keep
  // asking cannot make it endless.
  recalculations_ = 0;
  ForEachComp(lateUpdated_, [&](FOComponent& comp) {
    const ChromeProfileAspect::ChromeProfileAttribute span(NameOf(comp), "OnLateUpdate");
    comp.OnLateUpdate(dtSec);
  });
}

void FieldObject::UpdateScript(double dtSec) {
  if (!updateScriptEnabled_ || !script_) return;
  const double interval = Watch(&Watched::updateInterval, kUpdateInterval).Get();
  // With an interval of 0 the script gets no OnUpdate, and no time is added up for it.
  if (interval == 0) return;
  scriptClock_.TickTime(interval);
  // Adds up the ticks between two calls, so the script gets the whole time that passed: if the
  // clock fires on the third tick of 0.2 seconds, it gets 0.6.
  scriptDeltaTime_ += dtSec;
  if (!scriptClock_.Update(dtSec)) return;
  try {
    script_->OnUpdate(scriptDeltaTime_);
  } catch (const std::exception& error) {
    StopScript(
        "name:{0},{1} - 스크립트 OnUpdate를 수행하다가 예외가 발생했습니다. 더 이상 스크립트를 수행하지 않습니다. 예외메세지 : {2}. The "
        "script has failed and is stopped.",
        "Update_Scripts", error);
  }
  scriptDeltaTime_ = 0;
}

void FieldObject::AfterResurrection() {
  if (!isResurrected_ || !updateScriptEnabled_ || !script_) return;
  auto* player = dynamic_cast<Scripting::IPlayerScript*>(script_.get());
  if (!player) return;
  try {
    player->AfterResurrection();
    // Cleared only after the call succeeds. An object whose script is no IPlayerScript returns
    // above and keeps the flag.
    isResurrected_ = false;
  } catch (const std::exception& error) {
    StopScript(
        "name:{0},{1} - 스크립트 AfterResurrection을 수행하다가 예외가 발생했습니다. 더 이상 스크립트를 수행하지 않습니다. 예외메세지 : "
        "{2}. The script has failed and is stopped.",
        "Update_Scripts_After_Resurrection", error);
  }
}

void FieldObject::StopScript(std::string_view format, std::string_view step, const std::exception& error) {
  Logger::Log::Error(kLogger, format, ClassName(), step, error.what());
  // Ends the calls of OnUpdate and AfterResurrection, but script_ stays bound and still receives
  // messages.
  updateScriptEnabled_ = false;
}

void FieldObject::UpdateStateTransition() {
  if (!triggers_.IsAny()) return;
  auto agent = ActionAgent();
  auto* fsm = agent ? agent->ActionFsm() : nullptr;
  // Without a state machine the triggers stay requested.
  if (!fsm) return;

  const ACTIONFSMSTATE current = fsm->StateKey();
  if (current == ACTIONFSMSTATE::IDLE && !triggers_.IsRequested(ACTIONFSMSTATE::IDLE)) Set("Peaceful", 0);
  const ACTIONFSMSTATE next = GameCommon::ActionFSMRule::NextStateRequest(current, triggers_);
  // The rule has read the triggers; they are cleared here so that those found after ChangeState
  // can only have been set during that call.
  triggers_.Reset();
  if (next == ACTIONFSMSTATE::NONE) return;

  if (next != ACTIONFSMSTATE::FLINCH) HitDelay = 0;
  const bool changed = fsm->ChangeState(next);
  // Drops the triggers that the states set on the way, except DEAD after a jump, which nothing would request again.
  const bool dies = triggers_.IsRequested(ACTIONFSMSTATE::DEAD);
  triggers_.Reset();
  if (dies) triggers_.Request(ACTIONFSMSTATE::DEAD);
  // A refused change stops here: nothing is synced and no resurrection is noted.
  if (!changed) return;
  if (auto sync = Synchronize()) sync->SyncActionFsm();
  if (current == ACTIONFSMSTATE::DEAD && next == ACTIONFSMSTATE::IDLE) isResurrected_ = true;
}

void FieldObject::SetStateTrigger(ACTIONFSMSTATE state) { triggers_.Request(state); }

void FieldObject::CheckFieldObjectsInRange() {
  // The cast of a null pointer gives null, so this also covers an object without a script.
  auto* script = dynamic_cast<Scripting::IFieldObjectCollision*>(script_.get());
  if (!script) return;
  const Seq<Ptr<FieldObject>> current = GetFieldCharInRange(CollisionRelation(), CheckRange());
  const auto isIn = [&](const FieldObject* fo) {
    for (const auto other : current)
      if (other == fo) return true;
    return false;
  };

  // The script's functions may change anything, so both lists are complete before the first call.
  std::vector<std::shared_ptr<FieldObject>> left, entered;
  // Known objects are weak references: one that is destroyed or has handle 0 is dropped without a
  // call to the script. The lists left and entered hold strong ones, so their objects live until
  // the calls are over.
  std::erase_if(fieldCharsInRange_, [&](const std::weak_ptr<FieldObject>& known) {
    const auto fo = known.lock();
    if (fo && isIn(fo.get())) return false;
    if (fo && fo->Handle() != 0) left.push_back(fo);
    return true;
  });
  for (const auto other : current) {
    const auto fo = other->shared_from_this();
    bool isKnown = false;
    for (const auto& known : fieldCharsInRange_) isKnown |= known.lock() == fo;
    if (!isKnown) entered.push_back(fo);
  }
  // The list is brought up to date before the script runs, so a call that comes back here compares
  // against the new state.
  fieldCharsInRange_.insert(fieldCharsInRange_.end(), entered.begin(), entered.end());
  for (const auto& fo : left) script->OnLeaveInRange(fo.get());
  for (const auto& fo : entered) script->OnEnterInRange(fo.get());
}

Seq<Ptr<FieldObject>> FieldObject::GetFieldCharInRange(std::string_view collisionRelation, double checkRange) {
  return EnumerateFieldCharByRelation(checkRange, collisionRelation.empty() ? "All" : collisionRelation);
}

void FieldObject::RecalcByQueue(const Seq<Str>& msgId) {
  if (msgId.IsNull() || StopSend) return;
  for (const Str& id : msgId) {
    if (id == ScriptMsg::recalcStat) {
      // Setting a bit twice changes nothing, so a message queued several times leads to one
      // recalculation in LateUpdate.
      recalculations_ |= 1;
    } else if (id == ScriptMsg::recalcSkillBase) {
      recalculations_ |= 2;
    } else {
      Logger::Log::Error("CollectRecalcMessageQueue", "Recalc MsgId is Invalid - Current MsgId:{0}", id);
    }
  }
}

// Messages.

void FieldObject::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (msgId == ServerMsg::enteredMap) {
    AlreadySaved = false;
    hot_.asleep = false;
    if (script_) script_->OnEnteredMap();
  } else if (msgId == ServerMsg::leavingmap) {
    // Loops over a copy, because the script's function may change fieldCharsInRange_.
    if (auto* script = dynamic_cast<Scripting::IFieldObjectCollision*>(script_.get()))
      for (const auto& known : std::vector(fieldCharsInRange_))
        if (const auto fo = known.lock(); fo && fo->Handle() != 0) script->OnLeaveInRange(fo.get());
    if (auto buffs = Buffs()) {
      // Names are gathered first, since removing buffs would change the list being walked.
      Seq<Str> names{empty};
      for (const auto buff : buffs->GetEnumerator())
        if (!buff->Save()) names.Add(buff->ClassName());
      if (!names.empty()) buffs->RemoveBuffs(names);
    }
  }
  // Components hear the message after the script and the buffs, so on leaving a map the removal of
  // unsaved buffs has already been asked for.
  ForEachComp(receivers_, [&](FOComponent& comp) { comp.HandleMsg(sender, msgId, msgBody); });
}

void FieldObject::OnReceiveBattleMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (auto battle = Battle()) battle->OnReceiveBattleMsg(sender, msgId, msgBody);
}

void FieldObject::OnReceiveQuestMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (auto quests = QuestMain()) quests->HandleMsg(sender, msgId, msgBody);
  if (auto quests = QuestSub()) quests->HandleMsg(sender, msgId, msgBody);
  if (auto quests = QuestCraft()) quests->HandleMsg(sender, msgId, msgBody);
}

void FieldObject::OnReceiveScriptMsg(std::string_view msgId) { OnReceiveScriptMsg(this, msgId); }
void FieldObject::OnReceiveScriptMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<ScriptMsgBase> msgBody) {
  if (script_) script_->OnReceiveScriptMsg(sender, msgId, msgBody);
}

void FieldObject::ScriptClass(std::shared_ptr<Scripting::IFieldObjectScript> value) {
  ClearMsg();  // the old one may have set the handler
  script_ = std::move(value);
  if (script_) OnChangedParentScript();
}

void FieldObject::OnChangedParentScript() {
  for (const auto& comp : comps_) comp->OnChangedParentScript();
}

// Creation.

void FieldObject::FOCreated() {
  if (auto sync = Synchronize()) sync->FOCreated();
  if (auto gimmick = NpcGimmick()) gimmick->FOCreated();
}

void FieldObject::FOInitialized() {
  if (auto host = BTHost()) host->FOInitialized();
  if (auto caster = SkillCaster()) caster->InitAnimControllerInfo();
}

// Packets.

bool FieldObject::SendPacket(const Packet::PKS_BASE& pks) {
  // True means that a client was there to take the packet, not that it arrived.
  if (!client_) return false;
  client_->SendPacket(pks);
  return true;
}

void FieldObject::BroadcastPacket(const Packet::PKS_BASE& pks) {
  if (map_) map_->BroadcastPacket(pks);
}

bool FieldObject::BroadcastPacket_InRange(const Packet::PKS_BASE& pks) {
  if (map_) map_->BroadcastPacket_InRange(pks, *this);
  return map_;
}

}  // namespace ZoneServerLib

#include "zone/Quests/ProgressChecker.h"

#include "base/DateTime.h"
#include "base/Numbers.h"
#include "data/IES/IESObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/Idspace.h"
#include "rules/ServiceCommon/PropNames.h"
#include "services/WebGameService/QuestNames.h"
#include "services/WebGameService/StoredItem.h"
#include "wire/Packet/Message/Quest.h"
#include "zone/Contracts/Messages/MapMessages.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Quests/FocFollowNpcManager.h"
#include "zone/Quests/FocQuestCommon.h"
#include "zone/Quests/ProgressCheckerExtender.h"

namespace ZoneServerLib::NonFieldObjects {

using namespace ServiceCommon::IESNames;
using enum ProgressCheckerState;
using GameCommon::EPropId;
using Packet::Message::PKS_ZC_PLAYER_QUEST_END;

constexpr char kLogger[] = "ProgressChecker";

ProgressChecker::ProgressChecker(IESClass& row, FieldObject& owner, const Script& script)
    : ProgressCheckerCommon(&row, owner, script, GameCommon::EIdspace::Quest) {
  if (row.ContainsKey(PropNames::QuestExtend)) m_extender = std::make_unique<Quest::ProgressCheckerExtender>(owner, row);
}
ProgressChecker::~ProgressChecker() = default;

ProgressCheckerSub::ProgressCheckerSub(IESClass& row, FieldObject& owner, const Script& script, const Dict<Str, int32_t>& startProps)
    : ProgressChecker(row, owner, script) {
  for (const auto& [name, value] : startProps) Set(name, value);
}

void ProgressChecker::Dispose() {
  if (m_extender) m_extender->Dispose();
}

Ptr<IProgressCheckerExtender> ProgressChecker::Extender() { return m_extender.get(); }
Str ProgressChecker::QuestType() const { return GetStringOrDefault(PropNames::QuestType); }
bool ProgressChecker::SaveDB() const { return GetBoolOrDefault(PropNames::SaveDB, true); }
bool ProgressChecker::HasRemoveItemKey() const { return ContainsKey(PropNames::RemoveItem); }

// Clients aren't told of these two states.
bool ProgressChecker::IsConditionFulfilled(EPropId propId, double value) const {
  const auto state = static_cast<ProgressCheckerState>(ToInt(value));
  return propId != EPropId::Status || (state != Canceling && state != WaitingForCompletion_2);
}

bool ProgressChecker::HasRemoveItem() const {
  for (const auto& [name, count] : GetStringIntDictionary(*this, PropNames::RemoveItem)) {
    const int32_t held = m_ownerPC.ItemCount(name);
    if (held == 0 || held < count) return false;
  }
  return true;
}

DbIESObject ProgressChecker::GetDbIESObject() {
  DbIESObject record;
  record.ClassId = ClassId();
  record.Idspace = IES()->IdSpace();
  record.Props.Set("Status", static_cast<int32_t>(State()));
  record.Props.Set("Value", Value());
  return record;
}

// From the start to the completion.

bool ProgressChecker::Start(bool toLoad) {
  if (!m_script || (State() != NeverStarted && State() != WaitingForStart)) return false;
  State(Started);
  if (!toLoad && !m_script->OnStart(&m_ownerPC, this)) {
    Logger::Log::Debug(kLogger, "Failed to start");
    return false;
  }
  if (m_extender) m_extender->OnStart();
  return true;
}

void ProgressChecker::UpdateProgressValue(Sym key, int32_t value) {
  if (State() != Canceled && State() != WaitingForCompletion_1) Set(key, value);
}

void ProgressChecker::Update(double elapsedTime) {
  if (State() != Started) return;
  const bool isFull = Value() >= CompleteValue;
  if (isFull && !HasRemoveItemKey()) {
    ChangeStateToWaitingForCompletion1();
    return;
  }
  _updateDelay += elapsedTime;
  if (_updateDelay > 1) {
    _updateDelay = 0;
    if (isFull && HasRemoveItem()) {
      ChangeStateToWaitingForCompletion1();
      return;
    }
    if (QuestType() == "WaitTime") NotifyIfOver(PropNames::WaitTime);
    if (QuestType() == "ProtectNpc" && ContainsKey("ProtectNpc")) NotifyIfOver(Sym("ProtectTime"));
  }
  if (m_extender) m_extender->OnUpdate(elapsedTime);
}

// The script has set the time in UTC ticks.
void ProgressChecker::NotifyIfOver(Sym time) {
  if (!ContainsKey(time) || GetLongOrDefault(time) >= DateTime::UtcNow().Ticks()) return;
  NotifyProgressMessage message;
  message.ClassNameOfTarget = ClassName();
  m_ownerPC.OnReceiveQuestMsg(this, QuestMsg::NotifyWaitTime, &message);
}

bool ProgressChecker::ChangeStateToWaitingForCompletion1() {
  const auto state = State();
  // A step whose completion is under way can't be completed once more.
  if (IsCancel() || state == WaitingForCompletion_2 || state == Completed) return false;
  const auto map = m_ownerPC.CurrentMap();
  if (!map) return false;
  if (map->IsInstanceZone() && state != WaitLeaveDungeonForComplete && !GetBoolOrDefault("CompletableInDungeon")) {
    State(WaitLeaveDungeonForComplete);
    return true;
  }
  if (state == WaitingForCompletion_1) return false;
  State(WaitingForCompletion_1);
  return true;
}

void ProgressChecker::CheckWaitLeaveDungeonForCompleteQuest() {
  if (State() == WaitLeaveDungeonForComplete) State(LoadedWaitLeaveDungeon);
}

void ProgressChecker::Cancel(Ptr<Components::FocQuestCommon> caller) {
  const auto self = shared_from_this();
  State(Canceled);
  if (caller) caller->OnRemoveProgressChecker(ClassId());
  if (auto followers = m_ownerPC.FollowNpcManager()) followers->CanceledQuestAction(ClassId());
  SendDbIESObjectRemovePacket(PKS_ZC_PLAYER_QUEST_END::RESULT::INCOMPLETE);
  if (QuestType() == "EscortNpc" || QuestType() == "ProtectNpc")
    m_ownerPC.OnReceiveQuestMsg(&m_ownerPC, QuestMsg::groupQuestRestart, nullptr);
  Dispose();
}

// Messages.

void ProgressChecker::OnRecvMessage(Ptr<IMessageTarget> sender, std::string_view triggerType, Ptr<MessageBase> msgBody) {
  if (!m_script || State() != Started) return;
  // Deaths are only for the script and the quests of a group.
  if (triggerType != "Npc_Dead") OnProgressChange(sender, triggerType, msgBody);
  if (State() == Started) m_script->OnReceiveMsg(&m_ownerPC, Row(), triggerType, msgBody);
}

void ProgressChecker::OnRecvMessageEx(std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (m_extender) m_extender->OnRecvMessage(msgId, msgBody);
}

void ProgressChecker::OnProgressChange(Ptr<IMessageTarget> sender, std::string_view triggerType, Ptr<MessageBase> msgBody) {
  if (m_script->OnNext(&m_ownerPC, Row(), triggerType, msgBody)) {
    if (IsRefusedHere()) return;
    Value(NextValue(triggerType, msgBody));
  }
  if (Value() < CompleteValue) return;
  TriggerSenderHandle = sender ? sender->Handle() : 0;
  if (triggerType == "Warp_Region") WarpDest();
}

int32_t ProgressChecker::NextValue(std::string_view triggerType, Ptr<MessageBase> msgBody) const {
  const bool isChange = triggerType == "Gather_Item", isCheck = triggerType == "Have_Item";
  // Of a recipe the condition has counted the materials: none is missing.
  if (const Str type = QuestType(); (isChange || isCheck) && type.view().starts_with("Craft") && type != "Craft") return CompleteValue;
  if (isCheck) return CountTriggerItem();
  if (isChange) {
    const auto change = As<ItemCountUpdateMessage>(msgBody);
    return Value() + (change ? change->AddCount : 0);
  }
  if (triggerType == "Escort_Npc") {
    const auto escort = As<NotifyEscortNpcMessage>(msgBody);
    return escort ? escort->CheckIndex.value_or(0) : 0;
  }
  return Value() + 1;
}

void ProgressChecker::WarpDest() {
  if (!ContainsKey(PropNames::Target)) return Logger::Log::Error(kLogger, "Warp Dest Value Is Empty");
  const Vec2 place = GetVec2(*this, PropNames::Target), look = m_ownerPC.LookDirection();
  WarpDestMessage message;
  message.x = place.X, message.y = place.Y;
  message.lookX = look.X, message.lookY = look.Y;
  m_ownerPC.Warp(&message, false);
}

void ProgressChecker::RegionQuestCheck() {
  const auto map = m_ownerPC.CurrentMap();
  if (State() != Started || !map || map->ClassName() != GetStringOrDefault(PropNames::Zone)) return;
  const Str type = QuestType();
  if (type == "EnterRegion" || type == "WarpRegion") {
    NotifyRegionMessage message;
    message.CharacterPosition = m_ownerPC.Position();
    m_ownerPC.OnReceiveQuestMsg(this, type == "EnterRegion" ? QuestMsg::NotifyEnteredRegion : QuestMsg::NotifyWarpRegion, &message);
  } else if (type == "EscortNpc") {
    const Str npc = GetStringOrDefault(PropNames::trigger);
    for (const auto object : map->GetFieldObjects()) {
      if (object->ClassName() != npc) continue;
      NotifyEscortNpcMessage message;
      message.CharacterPosition = m_ownerPC.Position();
      message.NpcPosition = object->Position();
      message.CheckIndex = object->GetIntOrDefault("IndexOfQuestPos");
      m_ownerPC.OnReceiveQuestMsg(this, QuestMsg::NotifyEscortNpc, &message);
    }
  }
}

}  // namespace ZoneServerLib::NonFieldObjects

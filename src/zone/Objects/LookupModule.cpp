/*
 * Turns the data tables into lookups when the engine raises AfterInit, and answers queries from
 * them afterwards. The queries only read the members, so Initialize has to come first. For quests
 * the data is turned round: a message leads straight to the quests that it may start, and
 * TryGetStartableSubQuests tests just these with the given checker. For sight, the ids of objects
 * that no quest affects are collected per category, in the order of kHideable.
 */
#include "zone/Objects/LookupModule.h"

#include <algorithm>

#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "rules/ServiceCommon/PropNames.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Quests/SubQuestEventChecker.h"

namespace ZoneServerLib::Modules {

using namespace Components::Quest::SubQuestEventCheckerHelper;

// A condition in a quest's row for its start, and the messages after which it may have become true.
struct LookupModule::Condition {
  // A quest has this condition if its row contains the property, whatever the value; isMet gets
  // the whole row to judge by.
  Sym property;
  Check* isMet;
  std::vector<MsgId> messages;
};

// The conditions point into the static array of InitSubQuestList_FocQuestSub, so the copies of a
// quest under several messages share them.
struct LookupModule::StartableQuest {
  int32_t classId;
  std::vector<const Condition*> conditions;
};

namespace {

// Messages may share a type, as NotifyItemAdded and NotifyItemCountUpdated both give Gather_Item,
// but a message should stand here once, because GetTriggerType stops at the first match.
constexpr std::pair<MsgId, std::string_view> kTriggerTypes[] = {
    {QuestMsg::NotifyNpcKill, "Kill_Npc"},
    {QuestMsg::NotifyNpcDead, "Npc_Dead"},
    {QuestMsg::NotifyTriggerNpc, "Trigger_Npc"},
    {QuestMsg::NotifySkillUsed, "Use_Skill"},
    {QuestMsg::NotifyItemAdded, "Gather_Item"},
    {QuestMsg::NotifyItemCountUpdated, "Gather_Item"},
    {QuestMsg::NotifyHaveItemCheck, "Have_Item"},
    {QuestMsg::NotifyHaveItemClearVerification, "Have_Item"},
    {QuestMsg::NotifyItemUsed, "Use_Item"},
    {QuestMsg::NotifyItemEquipped, "Equip_Item"},
    {QuestMsg::NotifyItemEnchanted, "Enchant_Item"},
    {QuestMsg::NotifyItemTranscendence, "Transcendence_Item"},
    {QuestMsg::NotifyItemFusion, "Fusion_Item"},
    {QuestMsg::NotifyItemLevelUp, "Reinforce_Item"},
    {QuestMsg::NotifyItemCrafted, "Craft_Item"},
    {QuestMsg::NotifyCraftQuestStarted, "Craft_Quest_Start"},
    {QuestMsg::NotifyCraftGroupStarted, "Craft_Group_Start"},
    {QuestMsg::NotifyLevelUp, "LevelChanged_Myself"},
    {QuestMsg::NotifyEnteredMap, "Enter_Zone"},
    {QuestMsg::NotifyEnteredRegion, "Enter_Region"},
    {QuestMsg::NotifyEscortNpc, "Escort_Npc"},
    {QuestMsg::NotifyJobChanged, "Job_Change"},
    {QuestMsg::NotifyDungeonClear, "Dungeon_Clear"},
    {QuestMsg::NotifyCollecting, "Collect_Stack"},
    {QuestMsg::completedQuest, "Quest_Clear"},
    {QuestMsg::startedQuest, "Quest_Start"},
    {QuestMsg::NotifyWaitTime, "Time_Wait"},
    {QuestMsg::NotifyVidaruEquiped, "Equip_Vidaru"},
    {QuestMsg::NotifyDialogEnd, "Dialog_Show"},
    {QuestMsg::NotifyWarpRegion, "Warp_Region"},
    {QuestMsg::NotifyOpenUI, "Open_UI"},
    {QuestMsg::NotifyQuestUnlocked, "Quest_Unlock"},
};

// Idspaces and categories of objects that quests can hide.
constexpr std::pair<std::string_view, std::string_view> kHideable[] = {
    {"Npc", "FollowApc"},         {"Npc", "Monster_Village"},          {"Npc", "Quest_Object"},
    {"StaticNpc", "Warp"},        {"StaticNpc", "StaticNPC"},          {"StaticNpc", "Quest_Board"},
    {"StaticNpc", "Hint_Board"},  {"StaticNpc", "HiddenQuestTrigger"}, {"StaticNpc", "JobDungeon_StaticNPC"},
    {"StaticNpc", "Warp_statue"}, {"StaticNpc", "OffMeshLink"},
};

const Sym kHiding[] = {Sym("DefaultVisibleState"), Sym("EndQuestVisibleState"), Sym("EndSubQuestVisibleState")};

// Only the presence of a property counts: a row with DefaultVisibleState is treated as one that
// can be hidden, whatever state is written there.
bool IsHidden(const IESClass& row) {
  for (const Sym property : kHiding)
    if (row.ContainsKey(property)) return true;
  return false;
}

}  // namespace

LookupModule::LookupModule() = default;
// Defined here, where StartableQuest is complete, since destroying the vectors in startableQuests_
// needs the full type.
LookupModule::~LookupModule() = default;

void LookupModule::OnAdded(GameEngine& engine) {
  afterInit_ = engine.AfterInit.Subscribe([this] { Initialize(); });
}

void LookupModule::Initialize() {
  for (const auto row : IES::IESTableManager::GetTable("Achievement")->Rows())
    if (row->GetString("SourceType") == "CharProperty") charProperties_.Add(row->GetString("SourceValue"));
  InitProperties();
  InitSubQuestList_FocQuestSub();
  InitObjectVisibleState();
}

// Quests.

void LookupModule::InitSubQuestList_FocQuestSub() {
  // Static, because the quests keep pointers to these elements for as long as the module lives.
  static const Condition conditions[] = {
      {Sym("Event_Collecting"), EventCheck_Collecting, {QuestMsg::NotifyCollecting}},
      {Sym("Event_ItemUse"), EventCheck_ItemUse, {QuestMsg::NotifyItemUsed}},
      {Sym("Event_NpcKill"), EventCheck_NpcKill, {QuestMsg::NotifyNpcKill}},
      {Sym("Event_NpcTrigger"), EventCheck_TriggerNpc, {QuestMsg::NotifyClick}},
      {Sym("Event_QuestComplete"), EventCheck_QuestComplete, {QuestMsg::completedQuest}},
      {Sym("Event_EnterRegion"), EventCheck_EnterRegion, {QuestMsg::enterRegion}},
      {Sym("TempState_Collecting"), TempStateCheck_Collecting, {QuestMsg::NotifyCollecting}},
      {Sym("TempState_CollectingGroup"), TempStateCheck_CollectingGroup, {QuestMsg::NotifyCollecting}},
      {Sym("TempState_NpcKill"), TempStateCheck_NpcKill, {QuestMsg::NotifyNpcKill}},
      {Sym("TempState_NpcKillGroup"), TempStateCheck_NpcKillGroup, {QuestMsg::NotifyNpcKill}},
      {Sym("TempState_NpcTrigger"), TempStateCheck_TriggerNpc, {QuestMsg::NotifyClick}},
      {Sym("TempState_ItemUse"), TempStateCheck_ItemUse, {QuestMsg::NotifyItemUsed}},
      {Sym("TempState_ItemGet"), TempStateCheck_ItemGet, {QuestMsg::NotifyItemAdded}},
      {Sym("State_ItemHave"),
       StateCheck_ItemHave,
       {QuestMsg::NotifyItemAdded, QuestMsg::NotifyItemCountUpdated, QuestMsg::NotifyHaveItemCheck}},
      {Sym("State_Level"), StateCheck_Level, {QuestMsg::NotifyLevelUp}},
      {Sym("State_JobLevel"), StateCheck_JobLevel, {QuestMsg::jobLevelUp}},
      {Sym("State_QuestComplete"), StateCheck_QuestComplete, {QuestMsg::completedQuest}},
      {Sym("State_QuestProgress"), StateCheck_QuestProgress, {QuestMsg::startedQuest}},
      {Sym("State_Unlock"), StateCheck_Unlock, {QuestMsg::unlock}},
      {Sym("State_Zone"), StateCheck_Zone, {QuestMsg::NotifyEnteredMap}},
      {Sym("State_AtLeast_QuestComplete"), StateAtLeastCheck_QuestComplete, {QuestMsg::completedQuest}},
      {Sym("State_AtLeast_JobLevel"), StateCheckAtLeast_JobLevel, {QuestMsg::jobLevelUp}},
  };
  const auto table = IES::IESTableManager::GetTable("Quest");
  for (const Str& category : table->GetCategoryList()) {
    const std::string_view name = category;
    // Either word may stand anywhere in the name, so a category called Quest_Sub_Town would pass
    // and Quest_Main wouldn't.
    if (name.find("Quest_Sub") == name.npos && name.find("Dungeon") == name.npos) continue;
    for (const auto row : table->GetByCategory(category)) {
      StartableQuest quest{row->ClassId(), {}};
      // A row with none of the properties gets no conditions, so the next loop files it under no
      // message and it never comes up as startable.
      for (const Condition& condition : conditions)
        if (row->ContainsKey(condition.property)) quest.conditions.push_back(&condition);
      // The whole quest is copied under each message. One with State_ItemHave and State_Level is
      // filed four times: under three messages for the item and one for the level. When
      // NotifyLevelUp comes, both conditions are tested, not just the one that belongs to it.
      for (const Condition* condition : quest.conditions)
        for (const MsgId message : condition->messages) startableQuests_[message].push_back(quest);
    }
  }
}

void LookupModule::TryGetStartableSubQuests(Components::Quest::SubQuestEventChecker& checker, std::string_view msgId,
                                            Ptr<MessageBase> msgBody, Seq<int32_t>& quests) const {
  // Drops what the caller had in the list, so the result is empty, not stale, when no quest waits
  // for the message.
  quests = Seq<int32_t>(empty);
  const auto* candidates = startableQuests_.Find(msgId);
  if (!candidates) return;
  const auto table = IES::IESTableManager::GetTable("Quest");
  for (const StartableQuest& quest : *candidates) {
    if (checker.IsKnown(quest.classId)) continue;
    IESClass& row = *table->Get(quest.classId);
    const auto isMet = [&](const Condition* condition) { return condition->isMet(checker, msgId, msgBody, row); };
    // The conditions must hold together, and all_of stops at the first that fails. The job check
    // comes last and applies whatever conditions the quest has.
    if (std::all_of(quest.conditions.begin(), quest.conditions.end(), isMet) && JobCheck_AtLeastOne(checker, row))
      quests.Add(quest.classId);
  }
}

Str LookupModule::GetTriggerType(std::string_view msgId) const {
  for (const auto& [message, type] : kTriggerTypes)
    if (message == msgId) return type;
  return {};
}

// Sight.

void LookupModule::InitObjectVisibleState() {
  // Quests of all categories count here, and the zone and the flag are ignored: an object that a
  // quest names for one zone is left out of the visible set for all zones.
  OrderedSet<Str> inQuests;  // whom a quest hides or shows while it is under way
  for (const auto& row : IES::IESTableManager::GetTable("Quest")->Rows())
    for (const auto& [zone, npc, isVisible] : GetStringBoolTupleArray(*row, ServiceCommon::IESNames::PropNames::NpcVisibleState))
      inQuests.Add(npc);
  for (const auto& [idspace, category] : kHideable) {
    // One set is added per entry of kHideable, even if it stays empty, because
    // IsConstVisibleObject pairs the two by index. A second run would break that match.
    auto& visible = constVisible_.emplace_back();
    for (const auto row : IES::IESTableManager::GetTable(idspace)->GetByCategory(category))
      if (!IsHidden(*row) && !inQuests.contains(row->ClassName())) visible.Add(row->ClassId());
  }
}

// Finds the pair in kHideable, then looks for the id in the set with the same index. An Npc of
// Quest_Object that a quest names gives false. A pair that isn't listed gives true, since quests
// aren't expected to hide such objects.
bool LookupModule::IsConstVisibleObject(std::string_view idspace, std::string_view category, int32_t classId) const {
  for (size_t i = 0; i < constVisible_.size(); ++i)
    if (kHideable[i].first == idspace && kHideable[i].second == category) return constVisible_[i].contains(classId);
  return true;
}

}  // namespace ZoneServerLib::Modules

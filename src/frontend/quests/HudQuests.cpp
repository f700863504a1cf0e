#include "frontend/quests/HudQuests.h"

#include <algorithm>

#include "base/Numbers.h"
#include "base/Text.h"
#include "client/Account/FamilyInfo.h"
#include "client/Quests/CurrentQuest.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/ProgressCheckers.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/TryGet.h"
#include "foundation/Logger/Log.h"
#include "foundation/Stowlet/DefinitionWord.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "frontend/hud/HudState.h"
#include "frontend/items/Icon.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Tables.h"
#include "frontend/quests/QuestState.h"
#include "frontend/quests/QuestTypes.h"
#include "frontend/session/Events.h"
#include "frontend/system/TimerPopup.h"
#include "frontend/tools/RecordPlayData.h"
#include "frontend/tutorials/Tutorials.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIGlobal.h"
#include "rules/GameCommon/Idspace.h"
#include "services/WebGameService/QuestNames.h"
#include "wire/Packet/Message/DataObject.h"

using ClientLib::ProgressChecker, IES::IESClass, IES::IESTableManager::GetClass;
using WebGameService::Contracts::Models::Quest::ProgressCheckerState;

namespace {

constexpr QuestKind kKinds[] = {
    {.Type = "KillZone", .Target = "Zone", .Color = MonTagColor, .Icon = "icon_sword"},
    {.Type = "Kill", .Target = "Npc", .Color = MonTagColor, .Icon = "icon_sword"},
    {.Type = "KillGroup", .Target = "caption", .Color = MonTagColor, .Icon = "icon_sword"},
    {.Type = "UseSkill", .Target = "Skill", .Icon = "icon_sword"},
    {.Type = "GatherItem", .Target = "Item", .Color = ItemTagColor, .Icon = "icon_sword"},
    {.Type = "GatherQuestItem", .Target = "Item", .Color = ItemTagColor, .Icon = "icon_sword"},
    {.Type = "GatherStack", .Target = "caption", .Color = ItemTagColor, .Icon = "icon_sword"},
    {.Type = "CollectStack", .Icon = "icon_box"},
    {.Type = "HaveItem", .Target = "Item", .Color = ItemTagColor, .Icon = "icon_box"},
    {.Type = "HaveItemCraft", .Target = "Item", .Color = ItemTagColor, .Icon = "icon_box"},
    {.Type = "HaveItemShop", .Target = "Item", .Color = ItemTagColor, .Icon = "icon_box"},
    {.Type = "EquipItem", .Target = "Item", .Color = ItemTagColor},
    {.Type = "UseItem", .Target = "Item", .Color = ItemTagColor, .Way = QuestWay::Inventory},
    {.Type = "ItemLevelUp", .Target = "Item", .Progress = "Reinforce_Item_Status", .Way = QuestWay::Upgrade},
    {.Type = "Enchant", .Target = "Item", .Progress = "Enchant_Item_Status", .Way = QuestWay::Upgrade},
    {.Type = "Fusion", .Target = "Item", .Way = QuestWay::None},
    {.Type = "Transcendence", .Target = "Item", .Way = QuestWay::Upgrade},
    {.Type = "Craft", .Target = "Item", .Progress = "Craft_Item_Status", .Icon = "icon_hammer", .Way = QuestWay::Craft},
    {.Type = "CraftQuestStart", .Target = "Item", .Progress = "Craft_Item_Status", .Way = QuestWay::Craft},
    {.Type = "CraftQuestHaveItem", .Target = "Item", .Progress = "Craft_Item_Status", .Way = QuestWay::Craft},
    {.Type = "CraftGroup", .Progress = "Craft_Item_Status", .Icon = "icon_hammer", .Way = QuestWay::CraftGroup},
    {.Type = "CraftGroupStart", .Progress = "Craft_Item_Status", .Way = QuestWay::CraftGroup},
    {.Type = "CraftGroupHaveItem", .Progress = "Craft_Item_Status", .Way = QuestWay::CraftGroup},
    {.Type = "Trigger", .Target = "Npc", .Color = NpcTagColor, .Icon = "icon_chat"},
    {.Type = "WarpZone", .Icon = "icon_map"},
    {.Type = "EnterZone", .Icon = "icon_map"},
    {.Type = "EnterRegion", .Icon = "icon_map"},
    {.Type = "DungeonClear", .Icon = "icon_skull", .Way = QuestWay::Dungeon},
    {.Type = "JobChange", .Way = QuestWay::Job},
    {.Type = "GatherEquipItem"},
    {.Type = "ItemLevel", .Way = QuestWay::LevelUp},
    {.Type = "Quest"},
    {.Type = "QuestClear", .Way = QuestWay::Quest},
    {.Type = "QuestStart", .Way = QuestWay::Quests},
    {.Type = "EquipVidaru", .Way = QuestWay::Partner},
    {.Type = "OpenUI", .Way = QuestWay::Told},
};

Stowlet::Kv7InternalStorage& Settings() { return ClientLib::Globals::Stowlet(); }

void RefreshHud(const char* reason) {
  questState().IsUpdateQuestMsgList = {.reason = reason, .updateRequested = true};
  PlayerQuestListChanged();
}

Ptr<ProgressChecker> CheckerOf(int32_t questId, const Str& idspace, const char* logger, const char* error) {
  const auto checker = FindProgressChecker(client(), idspace, questId);
  if (!checker) Logger::Log::Error(logger, error, questId);
  return checker;
}

// What the player is to kill, to get, to talk to.
Str TargetName(const QuestKind& kind, const IESClass& questType, const Str& trigger, const Str& caption) {
  const std::string_view table = kind.Target;
  if (table == "caption") return caption;
  auto row = table.empty() || trigger.empty() ? nullptr : IES::IESTableManager::TryGetClass(table, trigger);
  if (kind.Type == std::string_view("Trigger"))
    if (const auto standing = IES::IESTableManager::TryGetClass("StaticNpc", trigger)) row = standing;
  if (!row) return questType.GetStringOrDefault("TargetName");
  return table == "Zone" ? Str(Format("{0} {1}", IES::GetName(*row), Text(715))) : IES::GetName(*row);
}

QuestCategoryInfo& CategoryOf(const Str& category, const Str& name) {
  auto& list = questState().PlayerQuestList;
  const auto found = std::ranges::find_if(list, [&](const auto& each) { return each->category == category; });
  if (found != list.end()) return **found;
  list.push_back(Ref<QuestCategoryInfo>::New());
  list.back()->category = category;
  list.back()->name = name;
  return *list.back();
}
Ref<QuestInfo> Find(const QuestCategoryInfo& category, const Str& idspace, int32_t classId) {
  for (const auto& quest : category.questList)
    if (quest->checkerId == classId && quest->idspace == idspace) return quest;
  return nullptr;
}

void TellProgress(const QuestInfo& quest, const Str& color, const Str& target, const Str& suffix) {
  if (!target.empty() && quest.MaxValue > 1 && quest.currentValue < quest.MaxValue)
    SystemMsgPopup(Format("[{0}{1}[-]] {2} ({3} / {4})", color, target, suffix, quest.currentValue, quest.MaxValue));
}

bool IsDaily(const IESClass& quest) { return quest.Category() == "Daily" || quest.Category() == "Weekly"; }

// New ones are marked until somebody looks at them, and followed until the player wishes otherwise.
void MarkNew(ProgressChecker& checker, std::string_view kind) {
  const Str category = GetIsNewCategory(checker.Category());
  if (!(category == kind)) return;
  if (CheckIsNew(category, checker.ClassId())) return checker.Set("IsNew", 1.0);
  if (checker.GetIntOrDefault("IsNew") != 1) return;
  SetQuestNew(category, checker.ClassName());
  const auto root = GetRootProgressChecker(client(), checker.IdSpace(), checker.ClassId());
  const Str name = root ? root->ClassName() : checker.ClassName();
  Seq<Str> followed = Settings().GetStringList(Stowlet::EKeyType::Object, Stowlet::DefinitionWord::Quest::BookMark);
  if (followed.Contains(name)) return;
  followed.Add(name);
  Settings().Set(Stowlet::EKeyType::Object, Stowlet::DefinitionWord::Quest::BookMark, followed);
  Settings().Save();
}

Str NewKey(const Str& category) { return Format("QuestNew_{0}", category); }

// The part that all entries have in common, from the quest's row.
Ref<QuestInfo> Entry(const IESClass& row, const Ref<ProgressChecker>& checker) {
  auto quest = Ref<QuestInfo>::New();
  quest->idspace = row.Idspace();
  quest->checkerId = row.ClassId();
  quest->baseClass = checker->BaseClass.get();
  quest->checker = checker;
  quest->questType = GetClass("QuestType", checker->GetStringOrDefault("QuestType"));
  quest->MaxValue = checker->GetIntOrDefault("trigger_count");
  quest->targetZone = checker->GetStringOrDefault("Zone");
  quest->OpenUI = checker->GetStringOrDefault("OpenUI");
  quest->OpenUIArg = checker->GetStringOrDefault("OpenUIArg");
  return quest;
}
Ref<QuestInfo> QuestEntry(const IESClass& row, const Ref<ProgressChecker>& checker) {
  auto quest = Entry(row, checker);
  const QuestTexts texts = GetQuestFormattedCaption(row, checker.get());
  quest->category = GetCategoryString(row.Category());
  quest->title = texts.Title;
  quest->caption = texts.Caption;
  quest->TargetClassName = GetTargetClassName(row);
  quest->lastQuest = IsLastQuest(row);
  quest->mainQuest = row.GetBoolOrDefault("MainQuest");
  for (const Util::Vec3& place : IES::GetVec3ArraySafe(row, "EventPosition")) quest->QuestPoint.Add({place.X, place.Y});
  return quest;
}

// Where a material comes from, for quests to craft something.
Str PlaceOf(const ProgressChecker& checker, const Str& type, const IESClass& item) {
  if (type == "HaveItemShop") {
    for (const Str& place : IES::GetStringArray(item, "ObtainPlace"))
      if (const auto tip = Contains(place, "Shop") ? GetClass("ItemToolTip", place) : nullptr)
        return Format(tip->GetStringOrDefault("OpenUIArg"), item.ClassName());
  } else if (type == "HaveItemCraft") {
    const auto recipe = OpenUI::RecipeOf(item.ClassName());
    const auto tip = GetClass("ItemToolTip", "Craft");
    if (recipe && tip) return Format(tip->GetStringOrDefault("OpenUIArg"), recipe->ClassName());
  } else if (const auto dungeon = GetClass("Dungeon", checker.GetIntOrDefault("dungeonId"))) {
    return Format("{{UIWindow_ContentView, Dungeon, Adventure>{0}>{1}>{2}}}", dungeon->Category(), dungeon->SubCategory(),
                  dungeon->ClassName());
  }
  return "";
}

}  // namespace

const QuestKind& QuestKindOf(const Str& questType) {
  static constexpr QuestKind kOther{.Type = ""};
  const auto found = std::ranges::find_if(kKinds, [&](const QuestKind& kind) { return questType == kind.Type; });
  return found == std::end(kKinds) ? kOther : *found;
}
void SetQuestIcon(const Use<Sprite>& sprite, const Str& questType) {
  if (sprite) sprite->Name = QuestKindOf(questType).Icon;
}

void UpdateQuestByIESPks(int32_t questId, const Str& idspace) {
  if (!client().Player) return Logger::Log::Error("SessionUI-UpdateQuest", "player is null");
  const Ref<ProgressChecker> checker(CheckerOf(questId, idspace, "SessionUI-UpdateQuest", "Not found quest id {0}").get());
  if (!checker) return;
  const IESClass& row = *checker->BaseClass;
  const Str type = checker->GetStringOrDefault("QuestType");
  const auto typeRow = GetClass("QuestType", type);
  if (!typeRow) return Logger::Log::Error("SessionUI-UpdateQuest", "Invalid Quest Type, {0}, {1}", questId, type);

  const QuestKind& kind = QuestKindOf(type);
  const Str category = GetCategoryString(row.Category()), color = GetQuestTextColorCode(row);
  QuestCategoryInfo& list =
      CategoryOf(category, Contains(category, "Quest_Main") ? checker->GetStringOrDefault("CategoryName") : GetQuestTitleByJob(row));
  Ref<QuestInfo> quest = Find(list, idspace, questId);
  const bool isNew = !quest;
  if (isNew) quest = list.questList.emplace_back(QuestEntry(row, checker));
  quest->checker = checker;
  const int32_t before = std::exchange(quest->currentValue, std::min(checker->GetIntOrDefault(kind.Progress), quest->MaxValue));
  quest->tagColor = *kind.Color ? kind.Color : QuestTagColor;
  quest->caption = GetQuestFormattedCaption(row, checker.get()).Caption;
  if (!isNew) {
    // After a gate the zone tells of all quests once more.
    if (quest->currentValue != before && !IsDaily(row))
      TellProgress(*quest, color, TargetName(kind, *typeRow, checker->Trigger(), quest->caption), QuestSuffix(type));
  } else if (!UIGlobal::IsOpen("UIWindow_ZoneLoading") && (!IsDaily(row) || (client().IsDungeon() && category == "DungeonQuest"))) {
    SystemMsgPopup(Format("[{0}{1}[-]] {2}", color, quest->title, quest->caption));
  }
  using enum ProgressCheckerState;
  if (const auto state = checker->State();
      state == WaitingForCompletion_1 || state == WaitingForCompletion_2 || state == WaitLeaveDungeonForComplete)
    quest->caption = Format("{0} ({1})", quest->caption, Text(140));
  if (questState().ReservedAutoPlayId == questId) SetCurrQuest(client(), questId, idspace);
  RefreshHud("UpdateQuestByIESPks");
  if (isNew) MarkNew(*checker, "Sub");
}

void UpdateCraftQuestByIESPks(int32_t questId, bool isNewQuest) {
  const Ref<ProgressChecker> checker(CheckerOf(questId, "CraftQuest", "UpdateCraftQuestByIESPks", "Not found craft quest id {0}").get());
  if (!checker) return;
  const IESClass& row = *checker->BaseClass;
  const Str type = checker->GetStringOrDefault("QuestType");
  const auto typeRow = GetClass("QuestType", type);
  const auto craft = GetClass("Craft", checker->GetIntOrDefault("CraftId"));
  const auto material = GetClass("Item", checker->GetStringOrDefault("trigger"));
  if (const Str place = material ? PlaceOf(*checker, type, *material) : Str(""); !place.empty()) {
    if (type == "HaveItem" || type == "GatherItem") checker->Set("OpenUI", Str("Dungeon"));
    checker->Set("OpenUIArg", place);
  }

  const Str result = craft ? CraftResultName(*craft) : Text(1436);
  QuestCategoryInfo& list = CategoryOf(Format("{0}_{1}", checker->Category(), result), Format("{0} {1}", result, Text(518)));
  Ref<QuestInfo> quest = Find(list, "CraftQuest", questId);
  const bool isNew = !quest;
  if (isNew) {
    quest = list.questList.emplace_back(Entry(row, checker));
    quest->category = checker->Category();
    quest->title = list.name;
    quest->caption = GetQuestFormattedCaption(row, checker.get()).Caption;
    quest->TargetClassName = checker->GetStringOrDefault("Target");
    quest->mainQuest = false;
    quest->lastQuest = true;
    quest->resultItemId = checker->GetIntOrDefault("CraftId");
  }
  const bool counts = type == "HaveItem" || type == "GatherItem" || type == "HaveItemShop" || type == "HaveItemCraft";
  quest->checker = checker;
  quest->currentValue = counts ? std::min(checker->GetIntOrDefault("Value"), quest->MaxValue) : 0;
  if (!isNew && !client().IsDungeon()) {
    const bool isNamed = material && (type == "HaveItem" || type == "GatherItem");
    const Str target = isNamed ? IES::GetName(*material) : typeRow ? typeRow->GetStringOrDefault("TargetName") : Str("");
    TellProgress(*quest, type == "HaveItem" ? ItemTagColor : MonTagColor, target, QuestSuffix(type));
  } else if (isNew && isNewQuest && !client().IsDungeon()) {
    hudState().NoticeList.push_back({.noticeType = NoticeInfo::NoticeType::QuestStart,
                                     .textMsg = Format("[[fffb8b]{0}[-]] [f2eae5]{1} {2}[-]", result, Text(717), Text(718))});
  }
  RefreshHud("UpdateCraftQuestByIESPks");
  if (isNew) MarkNew(*checker, "Craft");
}

void CheckQuestTypeWhenAddQuestByIESPks(int32_t questId, const Str& idspace) {
  const auto checker = CheckerOf(questId, idspace, "SessionUI", "Not found quest id {0}");
  if (checker && checker->GetStringOrDefault("QuestType") == "ProtectNpc") StartTimer(checker->GetIntOrDefault("Target"), 10);
}

// The end of a quest.
namespace {

// Tells the player what the quest has unlocked for his family.
void TellUnlocked(const IESClass& quest) {
  Seq<Str> rewards = IES::GetStringArray(quest, "RewardUnlock");
  if (rewards.empty()) rewards = IES::GetStringArray(quest, "RewardFamilyProperty");
  for (const Str& reward : rewards) {
    const Str name = Split(reward, ':')[0];
    const auto unlock = GetClass("Unlock", name);
    if (!unlock || client().FamilyData->GetBool(name)) continue;
    if (unlock->SubCategory() == "TutorialTip") {
      TutorialTipPopup(unlock->GetStringOrDefault("UITutorialTip"), true);
    } else {
      UnlockPopup(name);
    }
  }
}

void TellEnd(const IESClass& quest) {
  RecordPlayData::SaveCharInfo(GetQuestTitleByJob(quest), quest.GetStringOrDefault("RewardExp"),
                               quest.GetStringOrDefault("RewardGameMoney"), quest.GetStringOrDefault("RewardBonusTP"));
  SystemMsgPopup(Format("[{0}{1}[-]] {2}", GetQuestTextColorCode(quest), GetQuestFormattedCaption(quest).Caption, Text(140)));
  TellUnlocked(quest);
  if (const Str window = quest.GetStringOrDefault("OnEnd_CloseUI"); !window.empty()) UIGlobal::CloseWindow(window);
}

}  // namespace

void RemoveQuest(const Str& idspace, int32_t classId, QUEST_END_TYPE endType) {
  auto& lists = questState().PlayerQuestList;
  const auto list = std::ranges::find_if(lists, [&](const auto& each) { return !!Find(*each, idspace, classId); });
  if (list == lists.end()) {
    Logger::Log::Error("RemoveQuest", "Not found quest info, idspace:{0}, classId:{1}", idspace, classId);
    return RefreshHud("RemoveQuest");
  }
  const Ref<QuestCategoryInfo> category = *list;
  const Ref<QuestInfo> quest = Find(*category, idspace, classId);
  if (questState().selectedQuest && questState().selectedQuest->ClassId() == classId && questState().selectedQuest->Idspace() == idspace)
    questState().selectedQuest = nullptr;
  const bool isDone = endType != QUEST_END_TYPE::INCOMPLETE;
  // An unfinished quest of a dungeon stays in the list: the player may go back there.
  if (isDone || !Contains(quest->category, "Dungeon")) {
    std::erase(category->questList, quest);
    if (isDone && category->questList.empty()) std::erase(lists, category);
    if (isDone && idspace == "Quest") TellEnd(*quest->baseClass);
    if (quest->baseClass->GetStringOrDefault("QuestType") == "ProtectNpc")
      StopTimer(isDone ? Str("") : Format("{0} {1}", Text(771), Text(1413)));
  }
  RefreshHud("RemoveQuest");
}

// Looking one up.

Ref<QuestInfo> FindHudQuest(const Str& idspace, int32_t classId) {
  for (const auto& category : questState().PlayerQuestList)
    if (const auto quest = Find(*category, idspace, classId)) return quest;
  return nullptr;
}
Ptr<IESClass> CurrentQuestRow() {
  const Str idspace = client().Quests->CurrentIdspace();
  const auto table = idspace.empty() ? nullptr : IES::IESTableManager::TryGetTable(idspace);  // searches for materials have none
  return table ? table->TryGet(client().Quests->CurrentId()) : nullptr;
}
Ref<QuestInfo> GetQuestInfoFromPlayQuestList(const Str& idspace, int32_t classId) {
  if (const auto quest = FindHudQuest(idspace, classId)) return quest;
  Logger::Log::Warn("SessionUI", "Can't find questinfo from PlayerQuestList(1) : {0}:{1}", idspace, classId);
  ResetCurrQuest(client());
  return nullptr;
}

Ref<QuestInfo> QuestInfoOf(const Ref<ProgressChecker>& checker) { return QuestEntry(*checker->BaseClass, checker); }
Ref<QuestInfo> Cast(const ClientLib::QuestRecord& record) {
  if (!record.questClass) return nullptr;
  Seq<Packet::Message::PKS_ZC_PROPERTY> props{empty};
  for (const auto& [name, value] : record.props)
    if (const auto id = GameCommon::PropIdOf(Sym(name)); id != GameCommon::EPropId::None) props.Add({id, value});
  return QuestInfoOf(Ref<ProgressChecker>::New(record.questClass, 0, props, client()));
}

Seq<Util::Vec2> GetQuestCheckPoints(const QuestInfo& quest) {
  const auto status = client().AutoProgressManager->GetAutoProgressStatus(quest.idspace, quest.checkerId);
  return status ? Seq<Util::Vec2>(status->ProgressData->GetCheckPoints()) : Seq<Util::Vec2>();
}

Ptr<ProgressChecker> TryGetLocalProgressChecker(const IESClass& quest) {
  const auto checker = ClientLib::TryGetLocalProgressChecker(client(), quest);
  if (!checker) return nullptr;
  const QuestTexts texts = GetQuestFormattedCaption(*checker->BaseClass, checker);
  checker->Set("Name", texts.Title);
  checker->Set("caption", texts.Caption);
  return checker;
}

// Quests that the player hasn't looked at yet.

Str GetIsNewCategory(const Str& category) { return Contains(category, "Sub") ? "Sub" : Contains(category, "Craft") ? "Craft" : ""; }

void SetQuestNew(const Str& category, const Str& questName) {
  Seq<Str> names = Settings().GetStringList(Stowlet::EKeyType::Object, NewKey(category));
  names.Add(questName);
  Settings().Set(Stowlet::EKeyType::Object, NewKey(category), names);
}
bool CheckIsNew(const Str& category, int32_t classId) {
  const char* table = category == "Sub" ? "Quest" : category == "Craft" ? "Item" : nullptr;
  const auto row = table && client().Player ? GetClass(table, classId) : nullptr;
  return row && Settings().GetStringList(Stowlet::EKeyType::Object, NewKey(category)).Contains(row->ClassName());
}
void RemoveIsNewFromPlayerPrefs(const Str& questName, const Str& category) {
  Seq<Str> names = Settings().GetStringList(Stowlet::EKeyType::Object, NewKey(category));
  bool isChanged = false;
  while (names.Remove(questName)) isChanged = true;
  if (isChanged) Settings().Set(Stowlet::EKeyType::Object, NewKey(category), names);
}

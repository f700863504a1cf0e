// Makes the steps of quests: those that the zone tells of, and the client's own, which lead to a craft's materials.
#include <algorithm>

#include "base/Errors.h"
#include "base/Numbers.h"
#include "client/Account/ItemInventory.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/QuestLog.h"
#include "client/Quests/QuestRegions.h"
#include "client/Session/Client.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/Idspace.h"
#include "rules/Kv7Quest/Quests.h"
#include "rules/PureFormula/CraftUtil.h"
#include "services/WebGameService/QuestNames.h"
#include "wire/Packet/Message/DataObject.h"

namespace ClientLib {

using GameCommon::EPropId;
using IES::IESTableManager::GetClass;
using Packet::Message::PKS_ZC_PROPERTY;
using WebGameService::Contracts::Models::Quest::ProgressCheckerState;

namespace {

constexpr char kLogger[] = "ProgressCheckerFactory";

// A property of that row, or the default.
Str TextOf(Ptr<const IESClass> row, const char* property) { return row ? row->GetStringOrDefault(property) : Str(""); }

// Craft quests have no table: the zone tells by number what to gather, and where.
Ref<IESClass> CraftQuestRow(const IESClass& item, const Seq<PKS_ZC_PROPERTY>& props) {
  // The row takes the item's name and class id, so a craft quest is known by the class id of an
  // item.
  const auto row = Ref<IESClass>::New("CraftQuest", item.ClassName(), item.ClassId());
  row->CustomTableId = "CraftQuest";
  // Each entry says which table turns a reported number into a class name, and under which
  // property the row keeps that name.
  const struct {
    EPropId id;
    const char *table, *property;
  } names[] = {{EPropId::ZoneId, "Zone", "Zone"},
               {EPropId::trigger_id, "Item", "trigger"},
               {EPropId::QuestTypeId, "QuestType", "QuestType"},
               {EPropId::TargetId, "Npc", "Target"}};
  // Properties outside the list are skipped, and so are numbers that their table doesn't know. A
  // ZoneId of 7, for instance, puts the class name of zone 7 under Zone, where GetTargetZoneId
  // looks for it.
  for (const auto& [id, value] : props)
    for (const auto& name : names)
      if (name.id == id)
        if (const auto named = GetClass(name.table, ToInt(value))) row->ReplaceProperty(name.property, named->ClassName());
  return row;
}

}  // namespace

// For CraftQuest the class id is that of an item, and the properties serve twice: first to build
// the row, then as the checker's own. A missing row gives null, but an idspace other than these
// two throws.
Ref<ProgressChecker> ProgressCheckerFactory::CreateInstance(const Str& idspace, int32_t classId, int32_t handle,
                                                            const Seq<PKS_ZC_PROPERTY>& props, Client& client) {
  Ref<IESClass> row;
  if (idspace == "Quest") {
    row = GetClass("Quest", classId);
    if (!row) Logger::Log::Error(kLogger, "not found {0} : {1}", idspace, classId);
  } else if (idspace == "CraftQuest") {
    if (const auto item = GetClass("Item", classId)) {
      row = CraftQuestRow(*item, props);
    } else {
      Logger::Log::Error(kLogger, "not found item : {0}", classId);
    }
  } else {
    throw ArgumentError(idspace, "idspaceOfProgressChecker");
  }
  return row ? Ref<ProgressChecker>::New(row, handle, props, client) : nullptr;
}

// The client's own steps.

namespace {

// A craft takes two of them: begin to gather, and have it all.
enum class CraftStep { Start = 1, HaveItems, None };

bool HasMaterials(const Client& client, const IES::IESTable& crafts, const IESClass& craft) {
  // Having exactly the count is enough. A recipe without materials passes, since there is nothing
  // to lack.
  return std::ranges::all_of(PureFormula::CraftUtil::GetMaterialItem(crafts, craft.ClassName()), [&](const auto& material) {
    return client.ItemInventory->GetStackCountByClassName(material.first) >= material.second;
  });
}

// The step for one of the recipes, which is enough.
CraftStep GetCraftStep(const Client& client, const IES::RowList& crafts) {
  const auto table = IES::IESTableManager::GetTable("Craft");
  // This comes first, so a player who has everything for one recipe needs no step, even while a
  // craft quest is attached. With no recipes neither search finds anything, the table isn't
  // touched, and the result is Start.
  if (std::ranges::any_of(crafts, [&](const auto craft) { return HasMaterials(client, *table, *craft); })) return CraftStep::None;
  // Gathering has begun once an attached craft quest names one of these recipes in CraftId.
  const bool isStarted = std::ranges::any_of(client.Quests->Attached(), [&](const auto& checker) {
    return checker->IdSpace() == "CraftQuest" &&
           std::ranges::any_of(crafts, [id = checker->GetIntOrDefault("CraftId")](const auto craft) { return craft->ClassId() == id; });
  });
  return isStarted ? CraftStep::HaveItems : CraftStep::Start;
}

Ref<IESClass> NewRow(const IESClass& root, int32_t step, int32_t stepCount, const Str& questType, const Str& subject) {
  // For quest 120 with the class name Q, step 1 becomes row Q_auto01 with class id -120. The
  // negated id leads back from a step to its root, and LocalOf in ProgressCheckers.cpp finds steps
  // by it together with the idspace set below, so both have to keep this form.
  const auto row = Ref<IESClass>::New(root.Category(), Format("{0}_auto{1:D2}", root.ClassName(), step), -root.ClassId());
  row->CustomTableId = Format("{0}{1}", root.Idspace(), ProgressChecker::CustomTableSuffix);
  row->SetProperty("QuestType", questType);
  row->SetProperty("Name", Format("{0} ({1}/{2})", TextOf(&root, "Name"), step, stepCount));
  row->SetProperty("caption", Format("{0} {1}", subject, TextOf(GetClass("QuestType", questType), "SuffixMsg")));
  row->SetProperty("trigger_count", 1);
  row->SetProperty("ParentQuest", root.ClassName());
  row->SetProperty("MainQuest", root.GetBoolOrDefault("MainQuest"));
  return row;
}

Ref<IESClass> CraftRow(const Client& client, const IESClass& root, bool isGroup) {
  const Str target = Kv7Quest::PropertyLoader::GetTrigger(root, client.Player ? client.Player->ClassName() : Str());
  IES::RowList crafts;
  // A group brings all its recipes, and any one of them will do; a single target such as Sword has
  // just the recipe Craft_Sword.
  if (isGroup) {
    if (const auto table = IES::IESTableManager::GetTable("Craft")) crafts = table->GetByGroup(target);
  } else if (const auto craft = GetClass("Craft", Format("Craft_{0}", target))) {
    crafts.Add(craft);
  }
  const CraftStep step = GetCraftStep(client, crafts);
  if (step == CraftStep::None) return nullptr;
  const char* questType = step == CraftStep::Start ? (isGroup ? "CraftGroupStart" : "CraftQuestStart")
                                                   : (isGroup ? "CraftGroupHaveItem" : "CraftQuestHaveItem");
  // The enum's value is also the number shown, so Start gives (1/2) and HaveItems (2/2).
  const auto row =
      NewRow(root, static_cast<int32_t>(step), 2, questType, TextOf(GetClass(isGroup ? "CraftGroup" : "Item", target), "Name"));
  // Stored as it was looked up for the player's class, so the step holds the result of that
  // choice.
  row->SetProperty("trigger", target);
  return row;
}

// To the entrance, unless the player is there or inside already.
Ref<IESClass> DungeonRow(const Client& client, const IESClass& root) {
  if (!root.ContainsKey("EventPosition")) return nullptr;
  const auto dungeon = GetClass("Dungeon", TextOf(&root, "trigger"));
  // Without a player, a map or a zone in the root, presence can't be judged and the step is made.
  if (client.Player && client.CurrentFieldMap && root.ContainsKey("Zone")) {
    const auto entrances = IES::GetVec3Array(root, "EventPosition");
    const bool isThere = std::ranges::any_of(
        entrances, [&](const Util::Vec3& entrance) { return Quest::IsPlayerInTheArea(client.Player->Position(), entrance); });
    // Standing at any one entrance is enough. A dungeon missing from the table leaves only that
    // test.
    if (isThere || (dungeon && client.CurrentFieldMap->ClassName() == TextOf(dungeon, "ZoneName"))) return nullptr;
  }
  const auto row = NewRow(root, 1, 1, "EnterRegion", TextOf(GetClass("Npc", TextOf(dungeon, "BossName")), "Name"));
  for (const char* property : {"Episode", "Chapter", "Zone"}) row->SetProperty(property, TextOf(&root, property));
  row->SetProperty("EventPosition", root.GetProperty("EventPosition"));
  return row;
}

}  // namespace

Ref<ProgressChecker> ProgressCheckerFactory::CreateLocalInstance(const Str& rootIdspace, int32_t rootClassId, Client& client) {
  const auto root = GetClass(rootIdspace, rootClassId);
  if (!root || (!root->ContainsKey("trigger") && !root->ContainsKey("trigger_job"))) return nullptr;
  const Str questType = TextOf(root, "QuestType");
  const Ref<IESClass> row = questType == "Craft"          ? CraftRow(client, *root, false)
                            : questType == "CraftGroup"   ? CraftRow(client, *root, true)
                            : questType == "DungeonClear" ? DungeonRow(client, *root)
                                                          : nullptr;
  if (!row) return nullptr;
  // Local steps are made here and not reported by the zone, so their progress is filled in by
  // hand: State() reads Started from the beginning, and the handle is 0.
  const Seq<PKS_ZC_PROPERTY> props{{EPropId::Value, 0}, {EPropId::Status, static_cast<double>(ProgressCheckerState::Started)}};
  return Ref<ProgressChecker>::New(row, 0, props, client);
}

// Has to list the same types as the choice in CreateLocalInstance. A type added only there would
// be turned down by MayHaveLocal before a step is made.
bool ProgressCheckerFactory::IsLocalInstAddable(const ProgressChecker& rootQuest) {
  return rootQuest.QuestType == "DungeonClear" || rootQuest.QuestType == "Craft" || rootQuest.QuestType == "CraftGroup";
}

}  // namespace ClientLib

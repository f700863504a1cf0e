// Commands for quests, unlocks and dungeons, and for moves of the operator.
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Util/StringParserNew.h"
#include "rules/Kv7Quest/Quests.h"
#include "services/WebGameService/StoredItem.h"
#include "wire/Packet/Message/Dungeon.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Console/Cheats.h"
#include "zone/Console/SpawnPlaces.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Items/FamilyProperty.h"
#include "zone/Items/FocCraftInventory.h"
#include "zone/Maps/FieldMap_Dungeon.h"
#include "zone/Quests/FocPlayWikiChecker.h"
#include "zone/Quests/FocQuestCommon.h"
#include "zone/Quests/FocQuestMain.h"
#include "zone/Quests/FocQuestSub.h"
#include "zone/Quests/ProgressChecker.h"
#include "zone/Scripting/ScriptUtil.h"

namespace ZoneServerLib::Cheats {

using namespace Messages;
using Components::FocPlayWikiChecker;
using Components::FocQuestCommon;
using Components::FocQuestMain;
using Components::FocQuestSub;
using Components::Basic::FocCraftInventory;
using Components::Family::FamilyProperty;
using IES::IESTableManager::GetByCategory;
using IES::IESTableManager::GetClass;
using IES::IESTableManager::GetTable;
using WebGameService::Contracts::Models::Persistency::DbIESObject;

namespace {

constexpr char kDungeons[] = "DungeonConditionUnlock";

// Moves between zones.

void MoveTo(FieldObject& fo, Ptr<IESClass> zone, const Str& wanted, Vec2 position, Vec2 look) {
  // Callers pass a null zone on purpose, so that the failure is logged in this one place with the
  // name or number that was asked for.
  if (!zone) return Logger::Log::Error("OnPacketReceive(PKS_CZ_CHEAT_MOVE_ZONE)", "not found zone : {0}", wanted);
  if (const auto client = fo.Client()) client->MoveZone(zone->ClassId(), position, look, false, {}, EnterZoneType::Cheat);
}

// A zone without a position means that the zone is known but no spot in it.
struct Start {
  Str zone;
  std::optional<Vec2> position;
};

// The place of the first object on the operator's map that fits; only if `zone` is the operator's own.
Start BesideOneHere(FieldObject& fo, const Str& zone, const Func<bool(FieldObject&)>& fits) {
  // Searches the operator's map alone. A hit returns that map's name, whatever `zone` says; `zone`
  // comes back only if nothing fits, and then without a position.
  if (const auto map = fo.CurrentMap())
    if (const auto found = map->GetFieldObject(fits)) return {map->ClassName(), found->Position()};
  return {zone, std::nullopt};
}

// Works out where a quest step can be done, from its "QuestType". The cases are tried from top to
// bottom; types that none of them names fall through to the step's own "trigger" at the end.
Start StartOf(FieldObject& fo, const NonFieldObjects::ProgressChecker& step) {
  const Str zone = step.GetStringOrDefault("Zone"), type = step.GetStringOrDefault("QuestType");
  const IESClass& quest = *step.IES()->GetBaseClass();
  // The trigger can depend on the operator's current job; with no job an empty name is passed.
  const Str trigger = Kv7Quest::PropertyLoader::GetTrigger(quest, fo.CurrentJob() ? fo.CurrentJob()->ClassName() : Str());
  const Str here = fo.CurrentMap() ? fo.CurrentMap()->ClassName() : Str();
  const auto isEnemy = [&](FieldObject& each) {
    return each.HasTag(EFOTag::FieldChar) && fo.GetRelation(&each) == GameCommon::Relation::Enemy;
  };
  if (type.empty()) return {zone, std::nullopt};
  if (type == "KillAny") return BesideOneHere(fo, zone, isEnemy);
  // Here the trigger is the name of a zone. If the operator is in it, an enemy there gives the
  // position; otherwise only the zone is returned.
  if (type == "KillZone") return !trigger.empty() && trigger == here ? BesideOneHere(fo, trigger, isEnemy) : Start{trigger, std::nullopt};
  if (type == "KillGroup") {
    // Members of a group are found only among the objects on the operator's map, so a step in
    // another zone gets no position.
    if (zone != here) return {zone, std::nullopt};
    const auto names = Kv7Quest::PropertyLoader::GetTargetNames(quest);
    return BesideOneHere(fo, zone, [&](FieldObject& each) { return names.Contains(each.ClassName()); });
  }
  if (type == "Kill" || type == "BoardQuestStart" || type == "Trigger") {
    // The spawn table comes first, as it works for any zone; an object on the present map is the
    // fallback.
    if (const auto place = Console::GetGenPosition(zone, trigger)) return {zone, place};
    return BesideOneHere(fo, zone, [&](FieldObject& each) { return each.ClassName() == trigger; });
  }
  // Built once, on the first call. The views stay valid because they point at string literals.
  static const OrderedSet<std::string_view> kWithPlace = {
      "HaveItemCraft",   "ProtectNpc",      "GatherItem",   "ItemLevelUp",        "EscortNpc",    "EnterZone",    "JobChange",
      "GatherQuestItem", "GatherEquipItem", "HaveItemShop", "CraftQuestHaveItem", "CraftGroup",   "ItemLevel",    "WarpRegion",
      "HaveItem",        "Craft",           "EnterRegion",  "GatherStack",        "CollectStack", "DungeonClear", "CraftGroupHaveItem"};
  if (kWithPlace.contains(type)) {
    // These steps carry their places themselves, and the first one is used.
    const auto places = IES::GetVec3Array(step, "EventPosition");
    return {zone, places.empty() ? std::nullopt : std::optional(places[0].XY())};
  }
  const Str own = step.GetString("trigger");
  return {zone, own.empty() ? std::nullopt : Console::GetGenPosition(zone, own)};
}

// The family's properties.

void Unlock(FamilyProperty& family, const IES::RowList& rows) {
  // The class name of the row is the name of the family property, and 1 marks it as unlocked.
  for (const auto& row : rows) family.SetFamilyPropertySync(row->ClassName(), 1);
}

// Events that quest steps wait for.

void TellQuests(FieldObject& fo, std::string_view id, MessageBase& message) { fo.OnReceiveQuestMsg(&fo, id, &message); }

// Both quest components are given the record, with no test here of which one holds the quest.
void SyncValue(FieldObject& fo, const DbIESObject& quest) {
  if (auto quests = fo.QuestMain()) quests->Cheat_SyncValue(quest);
  if (auto quests = fo.QuestSub()) quests->Cheat_SyncValue(quest);
}

void SetCount(FieldObject& fo, const CheatLine& line, const Func<int32_t(const IESClass&)>& count) {
  if (line.Words.size() < 2) return;
  const auto row = GetTable("Quest")->Get(line.Words[1]);
  // Only quests that are saved and aren't children go through the service, and their values then
  // come from its answer; `count` isn't called for them.
  if (!row->GetBoolOrDefault("IsChildQuest") && row->GetBoolOrDefault("SaveDB", true)) {
    Ask<FocQuestMain>(fo, line, Always, [](FieldObject& owner, auto&, const CheatAnswer& answer) {
      for (const auto& quest : answer.Objs) SyncValue(owner, quest);
    });
    return;
  }
  // For the others a record is made up here, with the value from `count`: "setquestcount" with 5
  // gives a "Value" of 5.
  DbIESObject quest;
  quest.Idspace = "Quest";
  quest.ClassId = row->ClassId();
  quest.Props.Set("Status", 2);
  quest.Props.Set("Value", count(*row));
  SyncValue(fo, quest);
}

void TruncateAll(FieldObject& fo) {
  if (auto quests = fo.QuestMain()) quests->QuestTruncate();
  if (auto quests = fo.QuestSub()) quests->QuestTruncate();
}

}  // namespace

CHEAT(move_zone) {
  if (line.Words.size() < 2) return;
  const auto zone = GetClass("Zone", line.Int(1));
  // Zone may be null here; the defaults only fill the arguments until MoveTo logs the failure.
  const Vec2 position = zone ? IES::GetVec3(*zone, "DefaultPos").XZ() : Vec2();
  // The direction is the vector (1, 0) turned by the zone's "DefaultDir".
  MoveTo(fo, zone, Format("{0}", line.Int(1)), position, Vec2(1, 0).RotateAngle(zone ? zone->GetOrDefault("DefaultDir") : 0));
}
CHEAT(selectqueststartpos) {
  if (line.Words.size() < 2) return;
  Start start;
  // Main quests are searched before sub quests, and the first component that has the step decides.
  for (const Ptr<FocQuestCommon> quests : {Ptr<FocQuestCommon>(fo.QuestMain()), Ptr<FocQuestCommon>(fo.QuestSub())}) {
    const auto step = quests ? quests->GetProgressChecker(line.Int(1)) : nullptr;
    if (!step) continue;
    start = StartOf(fo, *step);
    break;
  }
  const auto zone = GetClass("Zone", start.zone);
  // A known zone without a position moves nobody. An unknown zone does go on to MoveTo, but only
  // to be logged.
  if (!zone || start.position) MoveTo(fo, zone, start.zone, start.position.value_or(Vec2()), fo.LookDirection());
}
CHEAT(warpdest) {
  if (line.Words.size() < 3) return;
  // Throws on text that is no number. Both coordinates are read before the warp, so a bad second
  // one moves nobody.
  const auto coordinate = [&](size_t word) {
    float value;
    if (!TryParse(line.Words[word], value)) throw FormatError(Format("{0} is no number.", line.Words[word]));
    return value;
  };
  const float x = coordinate(1), y = coordinate(2);
  ScriptLib::Util::WarpDest(&fo, {x, y}, fo.LookDirection());
}
CHEAT(clearfieldmap) {
  const auto map = fo.CurrentMap();
  if (!map) return;
  // A copy again, as RemoveFieldObject changes the list; players stay on the map.
  for (const auto& each : std::vector(map->Objects()))
    if (!each->HasTag(EFOTag::PC)) map->RemoveFieldObject(*each, true);
}

// Unlocks.

ANSWER(unlockdungeon, IfSuccess, FamilyProperty) {
  for (const auto& row : GetTable("Unlock")->Rows())
    if (row->GetStringOrDefault("Type") == "DungeonUI") self.SetFamilyPropertySync(row->ClassName(), 1);
  self.SetFamilyPropertySync(kDungeons, 1);
}
CHEAT(unlockdungeoncond) {
  if (line.Words.size() < 2) return;
  // The number is read now and captured by value, so the handler doesn't need the line when the
  // answer comes.
  Ask<FamilyProperty>(fo, line, IfSuccess,
                      [value = line.Int(1)](auto&, FamilyProperty& self, auto&) { self.SetFamilyPropertySync(kDungeons, value); });
}
ANSWER(unlock, Always, FamilyProperty) {
  // Without a number as second argument the property keeps its value.
  if (int32_t value; TryParse(line.Text(2), value)) self.SetFamilyPropertySync(line.Text(1), value);
}
ANSWER(unlockremove, Always, FamilyProperty) {
  if (line.Words.size() < 2) return;
  // Names are gathered first and removed afterwards, because removing during the walk would change
  // what is being walked. The match is any part of the name, with case: "Dun" removes each
  // property whose name contains it.
  std::vector<Sym> names;
  for (const auto& [name, value] : self.IES()->GetEnumerator())
    if (name.view().find(line.Words[1]) != std::string_view::npos) names.push_back(name);
  for (const Sym name : names) self.IES()->Remove(name);
}
ANSWER(allunlock, Always, FamilyProperty) {
  for (const char* kind : {"Function", "Barracks"}) Unlock(self, GetTable("Unlock")->GetBySubCategory("Family", kind));
  // The ids of all craft categories are collected and added in one call; without a craft inventory
  // the remaining unlocks still happen.
  Seq<int32_t> recipes{empty};
  for (const auto& row : GetTable("CraftCategory")->Rows()) recipes.Add(row->ClassId());
  if (auto crafts = fo.CraftInventory()) crafts->AddRecipe(recipes);
  self.SetFamilyPropertySync(kDungeons, 1);
}
ANSWER(dungeon_infinitedungeon_alllock, Always, FamilyProperty) { fo.SendPacket(Packet::Message::PKS_CZ_RESET_DUNGEON_CLEARED()); }
CHEAT(findallwarpstatue) {
  // The wiki gets the same message for each statue in the table, wherever the operator is.
  if (auto wiki = fo.PlayWiki())
    for (const auto& row : GetByCategory("StaticNpc", "Warp_statue")) wiki->OnReceiveWikiMsg(PlayWikiMsg::WarpStatueWiki, row->ClassName());
}

// Quests.

CHEAT(dungeonclearforce) {
  if (line.Words.size() < 2) return;
  // Only the message is sent; no dungeon has to be open or is closed by it.
  NotifyDungeonMessage message;
  message.DungeonClassName = line.Words[1];
  TellQuests(fo, QuestMsg::NotifyDungeonClear, message);
}
CHEAT(enterzoneclearforce) {
  if (line.Words.size() < 2) return;
  NotifyProgressMessage message;
  message.ClassNameOfTarget = line.Words[1];
  TellQuests(fo, QuestMsg::NotifyEnteredMap, message);
  // Quests and wiki are told separately, as they listen for different messages. The operator stays
  // where it is.
  if (auto wiki = fo.PlayWiki()) wiki->OnReceiveWikiMsg(PlayWikiMsg::ZoneWiki, line.Words[1]);
}
CHEAT(enterregionforce) {
  NotifyRegionMessage message;
  message.CharacterPosition = Util::StringParserNew::ToVec2(line.Text(1));
  TellQuests(fo, QuestMsg::NotifyEnteredRegion, message);
}
CHEAT(dungeonclear) {
  const auto dungeon = fo.CurrentMap() ? fo.CurrentMap()->AsDungeonMap() : nullptr;
  if (!dungeon) return;
  // Set before ClearDungeon, so that the rank is in place while the dungeon is being cleared.
  fo.CurrentMap()->Set("RewardRank", 1);
  dungeon->ClearDungeon(Scripting::DungeonClearReason::Normal, 0, false);
}

CHEAT(startsubquest) {
  if (line.Words.size() < 2) return;
  Ask<FocQuestSub>(fo, line, Always, [name = line.Words[1]](auto&, FocQuestSub& self, auto&) { self.Cheat_QuestStart(name); });
}
ANSWER(changequest, Always, FocQuestMain) {
  // An answer without quests changes nothing, instead of resetting to an empty list.
  if (!answer.Objs.empty()) self.Cheat_ResetQuest(answer.Objs);
}
ANSWER(truncatemainquest, Always, FocQuestMain) { self.QuestTruncate(); }
ANSWER(truncatesubquest, Always, FocQuestSub) { self.QuestTruncate(); }
// Asked through the main quests, but it empties the sub quests as well.
ANSWER(truncatequest, Always, FocQuestMain) { TruncateAll(fo); }
CHEAT(questclearforce) {
  // The count that completes the quest comes from its row: a "trigger_count" of 10 gives 10, and a
  // row without one gives 1.
  SetCount(fo, line, [](const IESClass& quest) { return quest.GetIntOrDefault("trigger_count", 1); });
}
CHEAT(setquestcount) {
  // Capturing the line by reference is enough, because SetCount calls this before it returns and
  // never hands it to the later answer.
  SetCount(fo, line, [&](const IESClass&) { return line.Int(2); });
}
CHEAT(pushquestrecord) {
  if (line.Words.size() < 2) return;
  Ask<FocQuestMain>(fo, line, IfSuccess, [](FieldObject& player, FocQuestMain& self, const CheatAnswer& answer) {
    if (answer.Objs.empty()) return;  // nothing was kept
    // The old progress goes first, so that the loaded quests replace it and don't mix with it.
    TruncateAll(player);
    Seq<DbIESObject> main{empty}, sub{empty};
    // One answer holds both kinds, while each component loads its own. A quest that is missing
    // from the table is filed with the sub quests.
    for (const auto& quest : answer.Objs) {
      const auto row = GetClass("Quest", quest.ClassId);
      (row && row->GetBoolOrDefault("MainQuest") ? main : sub).Add(quest);
    }
    self.LoadProgressChecker(main);
    if (auto quests = player.QuestSub()) quests->LoadProgressChecker(sub);
  });
}

}  // namespace ZoneServerLib::Cheats

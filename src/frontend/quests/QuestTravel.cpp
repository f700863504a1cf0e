// The ways to where quests go on: statues, warps, dungeons.
#include "client/Account/FamilyInfo.h"
#include "client/Control/AutoMode.h"
#include "client/Quests/CurrentQuest.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/ProgressCheckers.h"
#include "client/Session/PlayerRequests.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "client/World/Statues.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "frontend/dungeons/DungeonEntry.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/LabelColor.h"
#include "frontend/kit/Popups.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"
#include "frontend/quests/HudQuests.h"
#include "frontend/quests/QuestPlay.h"
#include "frontend/quests/QuestState.h"
#include "navigation/PathFinder/NavInfo.h"

using ClientLib::ProgressChecker, IES::IESClass, IES::IESTableManager::GetClass, Util::Vec2;

namespace {

// The selected quest is dropped and automatic play stopped before the request, so the hero doesn't
// go on with his old aim during the warp.
void Warp(int32_t zone, Vec2 place) {
  questState().selectedQuest = nullptr;
  client().AutoPlay->Stop();
  ReqWarpByZoneTable(client(), zone, true, place, {});
}
void Offer(const IESClass& zone, Vec2 place, const Str& question) {
  // The answer comes later, so the callback keeps the zone's id and the place, not the row.
  Ask(question, Text(145), [id = zone.ClassId(), place] { Warp(id, place); });
}

bool IsHere(const IESClass& zone) { return zone.ClassName() == ZoneBuilder::ZoneClassName(); }

// Beside that place, in this zone.
std::optional<Vec2> Beside(const PathFinder::NavigationPoint& place, double radius) {
  PathFinder::NavigationPoint found;
  // Gives nothing if there is no navigation or no point is found within the radius; callers then
  // offer no warp.
  if (!client().NavInfo || !client().NavInfo->FindRandomPointAroundCircle(place, radius, found)) return {};
  return found.Point2D();
}

// To an NPC of that zone.
void OfferWarpTo(const Str& name, const IESClass& zone) {
  // Each zone has a table under its own class name. Without a name or a table the loop below has
  // no rows and nothing is offered.
  const auto table = name.empty() ? nullptr : IES::IESTableManager::GetTable(zone.ClassName());
  for (const auto& row : table ? table->GetByCategory("StaticNpc") : IES::RowList()) {
    const Seq<Str> groups = IES::GetStringArray(*row, "AnchorList");
    // Only a row that spawns this NPC and names an anchor tells where he stands; the first anchor
    // of its first group is taken.
    if (row->GetStringOrDefault("SpawnClassName") != name || groups.empty()) continue;
    const IES::RowList anchors = table->GetByGroup(groups[0]);
    if (anchors.empty()) continue;
    const Vec2 place = IES::GetVec3(*anchors[0], "AnchorPos").XZ();
    const auto question = [](const Str& where) { return Format("[00fa41]{0}[-] {1}", where, Text(1251)); };
    // For another zone the anchor itself is the aim. Only in this one is there navigation to look
    // for a free point beside him.
    if (!IsHere(zone)) return Offer(zone, place, question(IES::GetName(zone)));
    PathFinder::NavigationPoint ground;
    // If there is no ground near this anchor, the next row is tried. Once there is, the search
    // ends, even if no point beside it is found.
    if (!client().NavInfo || !client().NavInfo->CalcNearNavPoint({place, 0}, ground)) continue;
    if (const auto beside = Beside(ground, 2)) Offer(zone, *beside, question(Text(771)));
    return;
  }
}

}  // namespace

// The id of the found statue in the quest's zone, or 0 if there is none, if the zone is unknown or
// a dungeon, or if the player is there already.
int32_t IsWarpAvailable(const IESClass& quest) {
  const Str name = quest.GetStringOrDefault("Zone");
  const auto zone = name.empty() ? nullptr : GetClass("Zone", name);
  if (!zone || zone->Category() == "Dungeon" || (client().CurrentFieldMap && client().CurrentFieldMap->ClassName() == name)) return 0;
  const auto statue = FindFoundStatue(client(), name);
  return statue ? statue->ClassId() : 0;
}

void AskWarpToQuestZone(const ClientLib::AutoProgressStatus& status) {
  const auto [idspace, id] = status.ProgressData->ProgressInfo;
  const auto checker = FindProgressChecker(client(), idspace, id);
  const auto zone = GetClass("Zone", status.ProgressData->TargetZoneId.value_or(0));
  if (!checker || !zone || !client().CurrentFieldMap) return;
  // Kept with idspace and id rather than the checker, which may have ended by the time the popup
  // is answered.
  const auto walk = [idspace, id] { OnClickProgressChecker(client(), idspace, id, true); };
  const int32_t statue = IsWarpAvailable(*checker->BaseClass);
  // Without a statue to go to there is nothing to choose, so the hero sets out without being
  // asked.
  if (statue == 0) return walk();

  const int32_t cost = GetWarpCost(client(), client().CurrentFieldMap->ClassName(), zone->ClassName()),
                money = client().FamilyData->GameMoney;
  // The warning names what is missing: with 300 of 500 it says 200. Having exactly the cost is
  // enough.
  if (money < cost) return Warn(Text(2111, AppendColor(Grouped(cost - money), LabelColorType::LightRed)));
  // The first button walks there for free, the second one asks the server for the warp to the
  // statue.
  Ask({.Message = Format("{0}\n[c][ff5c23]{1}[-][/c]{2}\n{3} {4}", Text(1203), IES::GetName(*zone), Text(1204),
                         AppendColor(Grouped(cost), LabelColorType::SkyBlue), Text(1205)),
       .Buttons = {{Text(828), walk}, {Text(2044), [statue] { ReqStatueWarp(client(), true, statue); }}}});
}

// The type decides where to: beside an NPC for Trigger and EnterZone, to the zone's default place
// for materials, to the quest's first event position for the others.
void QuestWarp(const ProgressChecker& checker, Ptr<const IESClass> zone) {
  if (!zone) return;
  const IESClass& quest = *checker.BaseClass;
  const Str type = quest.GetStringOrDefault("QuestType");
  if (type == "Trigger") return OfferWarpTo(GetTargetClassName(quest), *zone);
  if (type == "EnterZone") return OfferWarpTo(quest.GetStringOrDefault("Target"), *zone);

  Vec2 place;
  if (type == "GatherItem" || type == "HaveItem") {
    // For materials any place in the zone will do, so someone who is there already is offered
    // nothing.
    if (client().ZoneId() == zone->ClassId()) return;
    const auto item = GetClass("Item", quest.ClassId());  // quests for materials have the ids of these
    // An item that comes from an instance dungeon can't be reached by a warp to a zone, so there
    // is only a notice.
    if (item && !item->GetStringOrDefault("InstanceDungeon").empty()) return SystemNoticePopup(Text(1702), 2);
    place = IES::GetVec3(*zone, "DefaultPos").XZ();
  } else {
    const auto places = IES::GetVec3ArraySafe(quest, "EventPosition");
    if (places.empty()) return;
    // Here X and Y are taken as the place on the ground, while DefaultPos and AnchorPos give it as
    // X and Z.
    place = {places[0].X, places[0].Y};
    if (IsHere(*zone)) {
      // In the same zone a point within 1 of the place is offered, with a question that names no
      // zone; if there is none, nothing is asked.
      if (const auto beside = Beside({place, 0}, 1)) Offer(*zone, *beside, Text(513));
      return;
    }
  }
  Offer(*zone, place, Text(512, IES::GetName(*zone)));
}

void EnterMissionPopup(const Str& dungeon) {
  // Whoever is in a dungeon already isn't asked at all; that is only logged.
  if (client().IsDungeon()) return Logger::Log::Error("EnterMissionPopup", "Already mission zone");
  Ask(Text(1337, TextIn("Dungeon", dungeon, "Name")), Text(1338), [dungeon] { EnterMission(dungeon); });
}

void EnterMission(const Str& name) {
  if (!client().Player) return Logger::Log::Error("Quest", "player is null");
  const auto dungeon = GetClass("Dungeon", name);
  if (!dungeon) return Logger::Log::Error("Quest", "Not Found dungeonCls. dungeonName:{0}", name);
  // Reached only with a player and a known dungeon, as both are read here. The player goes in as
  // host and with the fee.
  GoInto({.CharName = client().Player->Name, .DungeonId = dungeon->ClassId(), .UseFee = true, .IsHost = true});
}

// The battleground: three teams fight over four sanctums, whose own scripts count the scores.
#include <algorithm>
#include <cmath>

#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Contracts/Messages/MapMessages.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/NoticeHelper.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Maps/FieldMap_Dungeon.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Quests/FocDialogManager.h"
#include "zone/Scripting/SanctumWarExtensions.h"
#include "zone/Scripting/ScriptUtil.h"
#include "zone/Scripts/Map/DungeonCommon.h"
#include "zone/Scripts/Map/SanctumWarShop.h"

namespace ZoneServerLib::Scripting::Maps {
namespace {

namespace SanctumWarExtensions = Kv7::Script::SanctumWarExtensions;

// The rest of the code is built for exactly three teams: Best compares each value with two others,
// and kTeamOfRank names only the teams 0 to 2.
constexpr int32_t kTeamCount = std::size(SanctumWarExtensions::kTeams), kSlots = 12;
// From the strongest player on: the teams take turns, back and forth.
constexpr int32_t kTeamOfRank[kSlots] = {0, 1, 2, 2, 1, 0, 0, 1, 2, 2, 1, 0};
constexpr std::string_view kAddResource = "SanctumWar_AddResource", kPlayerIndex = "SanctumWar_PlayerIndex",
                           kSequence = "SanctumWarSequence", kStartTimestamp = "SanctumWarSequence_StartTimestamp";

// The map's property for a team, such as "{0}TeamScore".
Str Of(int32_t team, std::string_view format) { return Format(format, SanctumWarExtensions::kTeams[team]); }
// Slots count from 1, so slot 3 and "HP" give SanctumPlayer_3_HP.
Str SlotName(int32_t slot, std::string_view what) { return Format("SanctumPlayer_{0}_{1}", slot, what); }
// Patterns for Of, which puts the team's name in place of {0}.
constexpr std::string_view kCount = "{0}TeamCount", kSanctums = "{0}SanctumCount", kScore = "{0}TeamScore",
                           kKills = "SanctumWar_KillPoint_{0}", kDeaths = "SanctumWar_DeathPoint_{0}", kBuffFlag = "IsTeamBuff_{0}",
                           kFaction = "{0}Sanctum", kStartPos = "{0}TeamStartPos";

// -1 if the player is in none.
int32_t TeamOf(FieldObject& player) { return SanctumWarExtensions::FindTeam(player.Faction()); }

// The team whose value is better than that of both others, or -1.
template <class Better>
int32_t Best(const int32_t (&values)[kTeamCount], Better better) {
  // Both comparisons are strict in use, so a shared best value gives no team: 30, 20, 20 gives 0,
  // but 30, 30, 10 gives -1.
  for (int32_t i = 0; i < kTeamCount; ++i)
    if (better(values[i], values[(i + 1) % kTeamCount]) && better(values[i], values[(i + 2) % kTeamCount])) return i;
  return -1;
}

struct SanctumWar : DungeonCommon {
  // StartWaitTime is tested before it is lowered, so the war starts on the eleventh update.
  // ReqEndCount delays the exit after the result has been reported.
  int32_t StartWaitTime = 10, ReqEndCount = 10;  // in updates
  double CheckPlayerPositionTimer = 0;
  // The winner's faction name, set by OnEnd and compared in Report. While empty it matches no
  // team.
  Str TeamWon = "";
  bool IsReqEndDungeon = false, isEnded = false;
  // Keeps the cooldowns of the shop, which therefore last as long as this script object.
  SanctumWarShop _sanctumWarShop;

  SanctumWar() { IsMutipleDungeon = true; }

  // Gives the counters their starting values, then names the properties to be sent in packets.
  // MaxHP, HP and Level of a slot get no value here; ShowPlayer writes them once the war runs.
  void OnCreate(Ptr<FieldMap> self) override {
    DungeonCommon::OnCreate(self);
    AfterEndCount = 1;
    for (const auto name : {"SanctumWarZone", "SanctumWarSequence", "GenSequence", "GenSequenceCount"}) self->Set(name, 0);
    self->Set("FirstAcquireTeam", "");
    for (int32_t team = 0; team < kTeamCount; ++team) {
      self->Set(Of(team, kBuffFlag), false);
      for (const auto name : {kCount, kSanctums, kScore, kKills, kDeaths}) self->Set(Of(team, name), 0);
    }
    constexpr std::string_view kSlotValues[] = {"Handle", "KillPoint", "DeathPoint", "ResourcePoint", "PositionX", "PositionY"};
    for (int32_t slot = 1; slot <= kSlots; ++slot)
      for (const auto what : kSlotValues) self->Set(SlotName(slot, what), 0);

    self->AddPacketProperty(kSequence);
    self->AddPacketProperty(kStartTimestamp);
    for (const auto name : {kCount, kScore, kKills, kDeaths})
      for (int32_t team = 0; team < kTeamCount; ++team) self->AddPacketProperty(Of(team, name));
    for (const std::string_view unit : {"Center", "OuterA", "OuterB", "OuterC"}) {
      const Str name = Format("SanctumUnit_{0}", unit);
      self->Set(name, 0);
      // The empty suffix stands for the unit's own property, next to those for its HP.
      for (const std::string_view what : {"", "_MaxHP", "_HP"}) self->AddPacketProperty(Format("{0}{1}", name, what));
    }
    for (int32_t slot = 1; slot <= kSlots; ++slot) {
      for (const auto what : kSlotValues) self->AddPacketProperty(SlotName(slot, what));
      for (const std::string_view what : {"MaxHP", "HP", "Level"}) self->AddPacketProperty(SlotName(slot, what));
    }
  }

  void OnUpdate(Ptr<FieldMap> self, double elapsedTime) override {
    const auto map = self->AsDungeonMap();
    if (!map) return;
    const int32_t sequence = map->GetIntOrDefault(kSequence);
    if (sequence == 0) {
      if (StartWaitTime == 10) NoticeHelper::SendNoticeBroadcast(self, "SanctumWar_StartCount_2");
      // Five updates before Start, which matches the number in the notice.
      if (StartWaitTime == 5) NoticeHelper::SendNoticeBroadcast(self, "SanctumWar_StartCount_3", {"5"});
      if (StartWaitTime-- < 1) Start(*map);
    } else if (sequence == 1) {
      CheckPlayerPositionTimer += elapsedTime;
      if (CheckPlayerPositionTimer >= 0.7) {
        // The rest above 0.7 is dropped, not carried over: with updates of 0.5 the players are
        // shown at every second one, that is every 1.0.
        CheckPlayerPositionTimer = 0;
        for (const auto pc : map->GetFieldPlayer()) ShowPlayer(*map, *pc);
      }
      // Called on each update, but does its work only for a team whose buff flag is set.
      for (int32_t team = 0; team < kTeamCount; ++team) UpdateBuffs(*map, team);
      if (map->GetIntOrDefault("GenSequenceCount") >= 3) map->Set("GenSequence", 1);
    }
  }

  void OnEnd(Ptr<FieldMap_Dungeon> self, DungeonClearReason) override {
    // A second call must not get through, or FindWinner would announce the result again.
    if (std::exchange(isEnded, true)) return;
    for (const auto fo : self->GetFieldObjects()) {
      if (fo->HasTag(EFOTag::PC)) {
        BuffHelper::TryRemoveBuffGroup(fo, kAddResource);
        // Players without a team stay where they are. The others keep their faction after the
        // warp, because Report still sorts them by it.
        if (const int32_t team = TeamOf(*fo); team >= 0) GoToStart(*self, *fo, team);
      } else if (fo->HasTag(EFOTag::Npc) || fo->ClassName() == "SanctumWar_MongenManager") {
        fo->Suicide();
      }
    }
    if (const int32_t winner = FindWinner(*self); winner >= 0) TeamWon = Of(winner, kFaction);
  }

  // With AfterEndCount at 1, the first call only waits. The second reports the result and begins
  // to lower ReqEndCount; after ten such calls the twelfth leaves the dungeon.
  void OnAfterEndUpdate(Ptr<FieldMap_Dungeon> self, double) override {
    if (AfterEndCount-- > 0) return;
    AfterEndCount = 0;
    if (!std::exchange(IsReqEndDungeon, true)) Report(*self);
    if (ReqEndCount > 0)
      --ReqEndCount;
    else
      self->ExitDungeon();
  }

  void OnLeave(Ptr<FieldMap> self, Ptr<FieldObject> player) override {
    using namespace SanctumWarExtensions;
    BuffHelper::TryRemoveBuffGroup(player, kAddResource);
    for (const auto name : {"SanctumWarKillPoint", "SanctumWarDeathPoint", "SanctumWarResourcePoint"}) player->Set(name, 0);
    // Only players who were there at Start have an index, and so a slot to clear.
    if (player->ContainsKey(kPlayerIndex))
      for (const std::string_view what : {"Handle", "KillPoint", "DeathPoint", "ResourcePoint"})
        self->Set(SlotName(player->GetInt(kPlayerIndex), what), 0);
    // Must come before the change to Law, since TeamOf reads the faction to find whose count to
    // lower.
    if (const int32_t team = TeamOf(*player); team >= 0) Add(*self, Of(team, kCount), -1);
    player->Faction("Law");
  }

  bool SanctumWar_ShopBuy(Ptr<FieldMap> self, Ptr<FieldObject> pc, int32_t classId) override { return _sanctumWarShop.Buy(*self, *pc, classId); }

 private:
  static void Add(FieldMap& map, const Str& name, int32_t count) { map.Set(name, map.GetIntOrDefault(name) + count); }

  static void GoToStart(FieldMap_Dungeon& map, FieldObject& pc, int32_t team) {
    if (const auto dialogs = pc.DialogManager()) dialogs->AddDialogMovie("default");
    ScriptLib::Util::WarpDest(&pc, GetVec2(*map.DungeonClass(), Of(team, kStartPos)), pc.LookDirection());
  }

  static void Start(FieldMap_Dungeon& map) {
    std::vector<std::pair<int32_t, Ptr<FieldObject>>> players;
    double levels = 0;
    for (const auto pc : map.GetFieldPlayer()) {
      players.emplace_back(pc->GetIntOrDefault("OverAllPoint"), pc);
      levels += pc->GetIntOrDefault("Level");
    }
    // Highest OverAllPoint first. Being stable, the sort leaves players with equal points in the
    // order of GetFieldPlayer.
    std::ranges::stable_sort(players, std::greater(), [](const auto& entry) { return entry.first; });
    int32_t rank = 0;
    for (const auto& [points, pc] : players) {
      if (++rank <= kSlots) {
        // With twelve players the ranks of each team add up to 26, such as 1, 6, 7 and 12 for team
        // 0, which evens out their strength.
        const int32_t team = kTeamOfRank[rank - 1];
        pc->Faction(Of(team, kFaction));
        GoToStart(map, *pc, team);
        Add(map, Of(team, kCount), 1);
      }
      // The rank doubles as the slot number. It starts at 1, so ShowPlayer can take 0 to mean that
      // a player has no slot.
      pc->Set(kPlayerIndex, rank);
      map.Set(SlotName(rank, "Handle"), pc->Handle());
      for (const std::string_view what : {"KillPoint", "DeathPoint", "ResourcePoint", "PositionX", "PositionY"})
        map.Set(SlotName(rank, what), 0);
    }
    map.Set(kSequence, 1);
    // The shop measures the AvailableTime of its items from this moment.
    map.Set(kStartTimestamp, map.GetEngine()->Timestamp());
    map.BroadcastSanctumWarStartInfo();
    // The average level of all players present: 440 and 445 give 442.5. The test keeps an empty
    // map from dividing by zero.
    if (!players.empty()) map.Set("DungeonLevel", levels / static_cast<double>(players.size()));
  }

  static void ShowPlayer(FieldMap_Dungeon& map, FieldObject& pc) {
    const int32_t slot = pc.GetIntOrDefault(kPlayerIndex);
    if (slot == 0) return;
    // To two decimals: 12.3456 becomes 12.35.
    const auto round = [](double value) { return std::nearbyint(value * 100) / 100; };
    map.Set(SlotName(slot, "PositionX"), round(pc.Position().X));
    map.Set(SlotName(slot, "PositionY"), round(pc.Position().Y));
    map.Set(SlotName(slot, "MaxHP"), pc.MaxHP());
    map.Set(SlotName(slot, "HP"), pc.HP());
    map.Set(SlotName(slot, "Level"), pc.Level());
  }

  // The buff is chosen by the number of the team's sanctums.
  static void UpdateBuffs(FieldMap_Dungeon& map, int32_t team) {
    const Str flag = Of(team, kBuffFlag);
    if (!map.GetBoolOrDefault(flag)) return;
    // The flag is a request for one refresh. Cleared here, it keeps the buffs from being taken off
    // and put on again at every update.
    map.Set(flag, false);
    const int32_t count = map.GetIntOrDefault(Of(team, kSanctums));
    if (count < 0 || count > 3) return;
    for (const auto pc : map.GetFieldPlayer()) {
      if (TeamOf(*pc) != team) continue;
      // Removed first, because a better one in place would keep the new one off.
      BuffHelper::TryRemoveBuffGroup(pc, kAddResource);
      // Two sanctums give SanctumAddResource_2. With none, the team only loses the buff it had.
      if (count > 0) BuffHelper::AddWithApply(pc, Format("SanctumAddResource_{0}", count), {.applyType = "Force"});
    }
  }

  // By score; if the best are level, by the first capture, by kills and by deaths. -1 if nobody wins.
  static int32_t FindWinner(FieldMap_Dungeon& map) {
    int32_t scores[kTeamCount], kills[kTeamCount], deaths[kTeamCount];
    for (int32_t i = 0; i < kTeamCount; ++i) {
      scores[i] = map.GetIntOrDefault(Of(i, kScore));
      kills[i] = map.GetIntOrDefault(Of(i, kKills));
      deaths[i] = map.GetIntOrDefault(Of(i, kDeaths));
    }
    // Without any score the later criteria have to decide, so a team with 0 points may win only in
    // this case.
    const bool isScoreless = std::ranges::all_of(scores, [](int32_t score) { return score == 0; });
    const auto wins = [&](int32_t team, std::string_view notice, const Seq<Str>& args) {
      // Example: with scores of 50, 50 and 0 the first capture doesn't help the third team, and
      // the decision passes on to the kills.
      if (team < 0 || (scores[team] == 0 && !isScoreless)) return false;
      const Str name = Of(team, notice);
      // The row is missing in some games' data.
      if (name != "SanctumWar_HumanWon_1" || IES::IESTableManager::GetClass("NoticeMsg", name))
        NoticeHelper::SendNoticeBroadcast(&map, name, args);
      return true;
    };
    // The arguments are built before wins gets to reject the team, so -1 has to be caught here or
    // it would read outside the array.
    const auto text = [](const int32_t(&values)[kTeamCount], int32_t team) { return Seq<Str>{Format("{0}", team < 0 ? 0 : values[team])}; };

    // Each step is tried only if the one before found no valid winner, and each has its own
    // notice, so players see what decided the war.
    int32_t team = Best(scores, std::greater());
    if (wins(team, "SanctumWar_{0}Won_1", text(scores, team))) return team;
    const Str first = map.GetStringOrDefault("FirstAcquireTeam");
    team = SanctumWarExtensions::FindTeam(first);
    if (wins(team, "SanctumWar_{0}Won_4", Seq<Str>(empty))) return team;
    team = Best(kills, std::greater());
    if (wins(team, "SanctumWar_{0}Won_2", text(kills, team))) return team;
    // Here the lowest number is the best, hence the other comparison.
    team = Best(deaths, std::less());
    if (wins(team, "SanctumWar_{0}Won_3", text(deaths, team))) return team;
    NoticeHelper::SendNoticeBroadcast(&map, "SanctumWar_Defeat");
    return -1;
  }

  void Report(FieldMap_Dungeon& map) const {
    SetRewardRank(map, 3);
    SanctumWarResultMessage result;
    for (int32_t i = 0; i < kTeamCount; ++i) {
      const auto team = result.teams[i] = Ref<SanctumWarTeam>::New();
      // The index becomes the enum value, so the order of kTeams has to agree with
      // SanctumWarTeam::Team.
      team->team = static_cast<SanctumWarTeam::Team>(i);
      team->won = Of(i, kFaction) == TeamWon;
      team->point = map.GetIntOrDefault(Of(i, kScore));
      team->kill = map.GetIntOrDefault(Of(i, kKills));
      team->death = map.GetIntOrDefault(Of(i, kDeaths));
      team->members = empty;
      // Lists the members with their own kills by family name. Players who left are missing,
      // because OnLeave set their faction to Law, but their kills remain in the team's total.
      for (const auto pc : map.GetFieldPlayer())
        if (const auto client = pc->Client(); client && TeamOf(*pc) == i)
          team->members.Set(client->FamilyName(), pc->GetIntOrDefault("SanctumWarKillPoint"));
    }
    map.HandleMsg(FieldMapMsg::endSanctumWar, &result);
  }
};
SCRIPT(SanctumWar);

}  // namespace
}  // namespace ZoneServerLib::Scripting::Maps

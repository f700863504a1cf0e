// The scripts of field maps: buffs for all players on them, war between players, and field bosses.
#include "base/Format.h"
#include "base/Numbers.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/TryGet.h"
#include "foundation/Logger/Log.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Contracts/FieldBossData.h"
#include "zone/Contracts/Messages/MapMessages.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/NoticeHelper.h"
#include "zone/Contracts/Scripting/IFieldMapScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripting/FieldMapExtensions.h"
#include "zone/Scripting/ScriptUtil.h"

// Opens the body of a script based on FieldMapCommon. An override of OnCreate, OnEnter or OnLeave
// replaces the one that handles the field buffs, so it has to call the base method itself or the
// map loses them.
#define FIELD_MAP(Name, ...) SCRIPT_CLASS(FieldMapCommon, Name, __VA_ARGS__)

namespace ZoneServerLib::Scripting::Maps {
namespace {

struct FieldMapCommon : IFieldMapScript {
  // Stays empty unless the map has a FieldBuffName property; the loops in OnEnter and OnLeave then
  // do nothing.
  Dict<Str, int32_t> fieldBuffList{empty};  // levels by name

  void OnCreate(Ptr<FieldMap> self) override {
    if (self->ContainsKey("FieldBuffName")) fieldBuffList = GetStringIntDictionary(*self, "FieldBuffName");
  }
  // Adds only the buffs the player lacks, so one that is already there keeps its level even if the
  // list names another.
  void OnEnter(Ptr<FieldMap>, Ptr<FieldObject> player) override {
    if (!player) return;
    for (const auto& [name, level] : fieldBuffList)
      if (!player->HasBuff(name)) BuffHelper::AddWithApply(player, name, {.buffLevel = level, .applyType = "Force"});
  }
  // Goes by name alone: a listed buff is removed even if the player already had it before
  // entering.
  void OnLeave(Ptr<FieldMap>, Ptr<FieldObject> player) override {
    if (!player) return;
    for (const auto& [name, level] : fieldBuffList)
      if (player->HasBuff(name)) BuffHelper::TryRemove(player, name);
  }
};

// The plain script, without further behaviour.
const ScriptClass FieldMap_script("FieldMap", static_cast<FieldMapCommon*>(nullptr));

// Players belong to the faction PVP while they are here. Leaving sets Law, whatever faction they
// had before they came.
FIELD_MAP(PvpZone) {
  void OnEnter(Ptr<FieldMap> self, Ptr<FieldObject> player) override {
    FieldMapCommon::OnEnter(self, player);
    player->Faction("PVP");
  }
  void OnLeave(Ptr<FieldMap> self, Ptr<FieldObject> player) override {
    FieldMapCommon::OnLeave(self, player);
    player->Faction("Law");
  }
};

// After enough kills of special monsters the field boss comes, and leaves again if it isn't killed in time.
FIELD_MAP(FieldBossEnableMap) {
  Str _fieldBossName = "";
  int32_t _fieldBossLevel = 1;
  Vec2 _fieldBossPosition;
  // In seconds, counted from the boss's LastGenTime.
  double _timeLimit = 0;
  // Splits OnUpdate in two: while false the phases rise and the boss is created, while true the
  // script waits for its death or the time limit.
  bool _bossGenerated = false;
  int32_t _bossHandle = 0, _fieldBossClassId = 0;
  // Empty until the first boss has been created. Reset leaves it, so it then holds the latest
  // boss.
  Str _noticeMessage = "";

  void OnCreate(Ptr<FieldMap> self) override {
    FieldMapCommon::OnCreate(self);
    FieldBossData& boss = *self->FieldBossInfo();
    if (!boss.FieldBossEnable) return;
    const auto row = IES::IESTableManager::GetClass("FieldBossSPK", self->ClassName());
    if (!row) {
      Logger::Log::Error("FieldBossEnableMap", "not found spkData : {0}", self->ClassName());
      return;
    }
    _fieldBossName = row->GetStringOrDefault("FieldBossName");
    _fieldBossLevel = row->GetIntOrDefault("FieldBossLevel", 1);
    _fieldBossPosition = GetVec2(*row, "FieldBossPosition");
    _timeLimit = row->GetOrDefault("TimeLimit");
    boss.WaitTime = row->GetOrDefault("SPKWaitTime");
    boss.SPKMaxCountPhase = GetIntArrayOrDefault(*row, "SPKMaxCount");
    // The highest phase is a row of its own in the same table, shared by all maps. A missing row
    // or value gives 5.
    const auto maxPhase = IES::IESTableManager::TryGetClass("FieldBossSPK", "MaxPhase");
    boss.MaxPhase = maxPhase ? maxPhase->GetIntOrDefault("Value", 5) : 5;
    Reset(*self);
    FieldMapExtensions::AddSPKPacketProperty(*self);
  }

  // Takes at most one step per update: wait until WaitTime has passed since LastKillTime, start
  // phase 1, call NextSPKPhase while the phase is below MaxPhase, create the boss, then watch it.
  // With a last kill at 1000 and a WaitTime of 600, nothing happens before 1600.
  void OnUpdate(Ptr<FieldMap> self, double) override {
    if (!IsActive(*self)) return;
    FieldBossData& boss = *self->FieldBossInfo();
    const double now = self->GetEngine()->Timestamp();
    if (!boss.SPKCountCheckReady) {
      if (now < boss.LastKillTime + boss.WaitTime) return;
      boss.SPKCountCheckReady = true;
      FieldMapExtensions::SetSPKPhase(*self, 1, true);
    } else if (!_bossGenerated) {
      if (boss.SPKPhase < boss.MaxPhase)
        FieldMapExtensions::NextSPKPhase(*self);
      else
        CreateBoss(*self);
    } else if (boss.Kill) {
      // The kill is tested before the time limit, so a boss killed just as time runs out doesn't
      // count as timed out.
      Reset(*self);
    } else if (now > boss.LastGenTime + _timeLimit) {
      // Has to come before Reset, which clears the handle that EndTime needs to find the boss.
      EndTime(*self);
      Reset(*self);
    }
  }

  // Tells a latecomer alone what the players on the map have already been told by broadcast.
  void OnEnter(Ptr<FieldMap> self, Ptr<FieldObject> player) override {
    FieldMapCommon::OnEnter(self, player);
    if (!IsActive(*self)) return;
    const int32_t phase = self->FieldBossInfo()->SPKPhase;
    // Phase 5 can be reached before CreateBoss has succeeded for the first time; there is no boss
    // to name then, so no notice is sent.
    if (phase == 5 && !_noticeMessage.empty())
      NoticeHelper::SendNotice_Me(player, "FieldBoss_5", {_noticeMessage});
    else if (phase == 4)
      NoticeHelper::SendNotice_Me(player, "FieldBoss_Phase4");
  }

 private:
  // Only zone servers have field bosses, not the zone in the client.
  static bool IsActive(FieldMap& self) { return !self.GetEngine()->IsLocal() && self.FieldBossInfo()->FieldBossEnable; }

  // Returns to the state before phase 1. The class id and the notice text stay, since CreateBoss
  // overwrites both with the next boss.
  void Reset(FieldMap& self) {
    _bossGenerated = false;
    _bossHandle = 0;
    FieldMapExtensions::ResetSPKPhase(self);
  }

  void CreateBoss(FieldMap& self) {
    const auto boss = ScriptLib::Util::CreateNPC(self, _fieldBossName, _fieldBossPosition, 0, _fieldBossLevel);
    if (!boss) return;  // the next update tries again
    _fieldBossClassId = boss->ClassId();
    _noticeMessage = Format("[Npc:{0}]", _fieldBossClassId);
    _bossHandle = boss->Handle();
    _bossGenerated = true;
    // Belongs to each new boss: OnUpdate adds the time limit to LastGenTime, and an old value
    // there would end the fight too early.
    FieldMapExtensions::SetSPKLastGenTime(self);
    NoticeHelper::SendNoticeBroadcast(&self, "FieldBoss_5", {_noticeMessage});
  }

  // Does nothing if the boss is no longer on the map. The message is filled before Suicide, so
  // RemainHp is what the boss had left when time ran out.
  void EndTime(FieldMap& self) {
    const auto boss = self.GetFieldObject(_bossHandle);
    if (!boss) return;
    FieldBossTimeOverMessage message;
    // The limit itself rather than a measured time, with any fraction cut off: 1800.9 becomes
    // 1800.
    message.elapsedTimeSec = static_cast<int64_t>(_timeLimit);
    message.RemainHp = ToInt(boss->HP());
    message.fieldBossHandle = _bossHandle;
    message.fieldBossId = _fieldBossClassId;
    message.fieldBossLevel = _fieldBossLevel;
    message.fieldBossPosX = static_cast<float>(boss->Position().X);
    message.fieldBossPosY = static_cast<float>(boss->Position().Y);
    boss->Suicide();
    self.HandleMsg(FieldMapMsg::fieldbossTimeOver, &message);
  }
};

// Two arenas for five players a side: one against each other, one against a boss. An NPC enrols the players for each and holds their
// handles.
FIELD_MAP(pvp_test_5vs5) {
  using Places = Vec2[5];
  // The index is the player's number less one, so number 3 of the blue team starts at (-8.827,
  // 16.793).
  static constexpr Places bluePos = {{-13.487, 11.748}, {-11.271, 14.128}, {-8.827, 16.793}, {-6.525, 19.049}, {-4.449, 21.275}},
                          redPos = {{-30.483, 27.443}, {-28.231, 29.783}, {-25.778, 32.235}, {-23.175, 34.63}, {-20.937, 36.612}},
                          pcSetPos = {{-26.198, 31.968}, {-24.593, 33.771}, {-24.89, 30.208}, {-22.38, 32.605}, {-22.451, 30.271}};
  static constexpr Vec2 kExit{35.681, 33.87};
  // Names of map properties. A sequence goes from 1 (countdown to the start) to 2 (fight) to 3
  // (countdown to the exit) and back to 0, where its arena does nothing.
  static constexpr const char *kStartTime = "StartTime", *kTeamSequence = "PVPSequence", *kBossSequence = "PVESequence";

  // An arena only moves on while its NPC is on the map, because the NPC carries the handles of the
  // players.
  void OnUpdate(Ptr<FieldMap> self, double) override {
    const auto find = [&](std::string_view name) { return self->GetFieldObject([&](FieldObject& fo) { return fo.ClassName() == name; }); };
    if (const auto npc = find("npc_5vs5_pvp_test")) TeamBattle(*self, *npc);
    if (const auto npc = find("npc_pve_test")) BossBattle(*self, *npc);
  }

 private:
  static void TeamBattle(FieldMap& map, FieldObject& npc) {
    const int32_t sequence = map.GetIntOrDefault(kTeamSequence);
    // The sequence has to be tested first: each call of CountDown sends a notice and lowers the
    // count.
    if (sequence == 1 && CountDown(map, npc, "TeamBattle_4", "TeamBattle_5")) {
      map.Set(kTeamSequence, 2);
      Place(map, npc, "BlueTeam", bluePos, "BlueTeam");
      Place(map, npc, "RedTeam", redPos, "RedTeam");
    } else if (sequence == 2) {
      // Players who can't be found add nothing to the sum, so a team that has left counts as
      // beaten. If both teams are down in the same update, the blue one is looked at first and
      // TeamBattle_7 is sent.
      const bool isBlueDown = SumOfHP(map, npc, "BlueTeam") <= 0;
      if (!isBlueDown && SumOfHP(map, npc, "RedTeam") > 0) return;
      NoticeHelper::SendNoticeBroadcastRange(&npc, isBlueDown ? "TeamBattle_7" : "TeamBattle_6");
      map.Set(kTeamSequence, 3);
    } else if (sequence == 3 && CountDown(map, npc, "TeamBattle_8", "TeamBattle_9")) {
      map.Set(kTeamSequence, 0);
      // The handles are needed up to here, for the HP sums and the way out; Dismiss then clears
      // them for the next match.
      for (const auto team : {"BlueTeam", "RedTeam"}) Dismiss(map, npc, team, "Law");
    }
  }

  static void BossBattle(FieldMap& map, FieldObject& npc) {
    const int32_t sequence = map.GetIntOrDefault(kBossSequence);
    if (sequence == 1 && CountDown(map, npc, "BossBattle_3", "BossBattle_4")) {
      map.Set(kBossSequence, 2);
      Place(map, npc, "Team", pcSetPos);
    } else if (sequence == 2) {
      const auto boss = map.GetFieldObject(npc.GetIntOrDefault("MonHandle"));
      // A boss that is gone from the map counts as beaten, just like one without HP. If the team
      // falls in the same update, the boss's defeat is still the one announced.
      const bool isBossDown = !boss || boss->HP() <= 0;
      if (!isBossDown && SumOfHP(map, npc, "Team") > 0) return;
      NoticeHelper::SendNoticeBroadcastRange(&npc, isBossDown ? "BossBattle_5" : "BossBattle_6");
      map.Set(kBossSequence, 3);
    } else if (sequence == 3 && CountDown(map, npc, "BossBattle_7", "BossBattle_10")) {
      map.Set(kBossSequence, 0);
      Dismiss(map, npc, "Team");
    }
  }

  // True when the countdown ends. Both arenas share the count.
  static bool CountDown(FieldMap& map, FieldObject& npc, std::string_view notice, std::string_view lastNotice) {
    // Starting at 5, five calls announce 5, 4, 3, 2 and 1. The sixth finds 0, sends the last
    // notice, puts the count back to 5 for the next countdown and returns true.
    const int32_t left = map.GetIntOrDefault(kStartTime);
    if (left != 0) {
      NoticeHelper::SendNoticeBroadcastRange(&npc, notice, {Format("{0}", left)});
      map.Set(kStartTime, left - 1);
      return false;
    }
    NoticeHelper::SendNoticeBroadcastRange(&npc, lastNotice);
    map.Set(kStartTime, 5);
    return true;
  }

  // Passes the player's number, from 1 on.
  template <class Visit>
  static void ForEach(FieldMap& map, FieldObject& npc, std::string_view team, Visit visit) {
    for (int32_t number = 1; number <= 5; ++number) {
      // The handles are NPC properties such as BlueTeam1 to BlueTeam5, with 0 for an empty place.
      // Gaps don't shift the numbers: without a second player, the third still gets number 3 and
      // so the third position.
      const int32_t handle = npc.GetIntOrDefault(Format("{0}{1}", team, number));
      if (const auto player = handle ? map.GetFieldObject(handle) : nullptr) visit(*player, number);
    }
  }
  static double SumOfHP(FieldMap& map, FieldObject& npc, std::string_view team) {
    double sum = 0;
    ForEach(map, npc, team, [&](FieldObject& player, int32_t) { sum += player.HP(); });
    return sum;
  }
  static void Place(FieldMap& map, FieldObject& npc, std::string_view team, const Places& places, std::string_view faction = {}) {
    ForEach(map, npc, team, [&](FieldObject& player, int32_t number) {
      // Without a faction the players keep the one they have, as in the fight against the boss.
      if (!faction.empty()) player.Faction(faction);
      ScriptLib::Util::WarpDest(&player, places[number - 1], player.LookDirection());
    });
  }
  static void Dismiss(FieldMap& map, FieldObject& npc, std::string_view team, std::string_view faction = {}) {
    // Place wants a position for each number, so the one exit is repeated five times.
    constexpr Places kExits = {kExit, kExit, kExit, kExit, kExit};
    Place(map, npc, team, kExits, faction);
    // Only after Place, which finds the players by these handles. Left in place, they would enrol
    // the same players for the next match.
    for (int32_t number = 1; number <= 5; ++number) npc.Set(Format("{0}{1}", team, number), 0);
  }
};

}  // namespace
}  // namespace ZoneServerLib::Scripting::Maps

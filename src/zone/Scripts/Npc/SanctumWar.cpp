// The battleground of three teams: sanctums, which a team wins by standing near them alone for long enough, monsters that pay
// points, and the NPCs that spawn these. The map's script counts and shows the values that they write into its properties.
#include <algorithm>

#include "base/Format.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/Collections.h"
#include "rules/GameCommon/FactionTable.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Combat/FieldCharBase.h"
#include "zone/Combat/Kv7ScriptHelper.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/ScriptMessages.h"
#include "zone/Contracts/NoticeHelper.h"
#include "zone/Scripting/DungeonMapExtensions.h"
#include "zone/Scripting/SanctumWarExtensions.h"
#include "zone/Scripting/ScriptUtil.h"
#include "zone/Scripts/Npc/NpcBase.h"
#include "zone/Scripts/Npc/NpcTools.h"
#include "zone/Scripts/StaticNpc/StaticNpcBase.h"

namespace ZoneServerLib::Scripting::Npc {

using GameCommon::Relation;
using GameCommon::FactionTable::GetRelation;
using namespace Kv7::Script::SanctumWarExtensions;

// Shared base of the war's NPCs: notices to all, payment of points and the search for team mates.
// Its OnDead returns 2 without calling NpcBase::OnDead, and the derived types that override it
// keep to that result on each path.
struct SanctumWarNpc : NpcBase {
  float OnDead(Ptr<FieldObject>) override { return 2; }

 protected:
  static void Announce(FieldObject& sender, std::string_view notice, const Seq<Str>& args = Seq<Str>(empty)) {
    NoticeHelper::SendNoticeBroadcast(Ptr<FieldObject>(&sender), notice, args);
  }
  static void AddPoints(FieldObject& pc, int32_t points) {
    SanctumWar_SetResourcePoint(pc, pc.GetIntOrDefault("SanctumWarResourcePoint") + points);
  }
  // Whether this NPC pays points and the killer belongs to a team.
  bool IsPaid(FieldObject& killer, const char* logger) {
    // An NPC outside the war or without points is a normal case and stays silent; only a killer
    // without a team is logged. After true, callers may read SanctumWarResourcePoint without a
    // test and use FindTeam's result as an index.
    if (!Self->CurrentMap()->ContainsKey("SanctumWarZone") || !Self->ContainsKey("SanctumWarResourcePoint")) return false;
    if (FindTeam(killer.Faction()) >= 0) return true;
    Logger::Log::Error(logger, "OnDead Not Correct PC Faction");
    return false;
  }
  Seq<Ptr<FieldObject>> TeamOf(FieldObject& killer) {
    Seq<Ptr<FieldObject>> team{empty};
    // Searches the whole map, so team mates share in the reward however far away they are. The
    // killer is in the list, too.
    for (const auto& pc : Self->CurrentMap()->GetFieldPlayer())
      if (pc->Faction() == killer.Faction()) team.Add(pc);
    return team;
  }
};

// A sanctum is never destroyed: when its HP are used up it changes to the attackers' team.
NPC(SanctumWarUnit, SanctumWarNpc) {
  void OnInitialize() override {
    NpcBase::OnInitialize();
    // The sanctum heals itself in OnUpdate, where the pause after a hit is kept, so the general
    // regeneration is switched off.
    ScriptLib::Kv7ScriptHelper::SetRegenerateHP(*Self, false);
  }
  // Healing waits for a pause in the hits. A hit sets the counter to 5: five updates bring it to
  // 0, the sixth clears IsHit and the seventh is the first that heals. A new hit in between starts
  // the count again.
  void OnUpdate(double) override {
    if (IsHit) {
      if (HPRegenCoolTime < 1) {
        IsHit = false;
      } else {
        --HPRegenCoolTime;
      }
    } else if (Self->HP() != Self->MaxHP()) {
      // Two percent of the maximum per update, cut off at the maximum: with 1000 HP in all, 970
      // becomes 990 and then 1000. The map's copy is written only when the value has changed.
      Self->HP(std::min(Self->HP() + Self->MaxHP() * 0.02, Self->MaxHP()));
      SyncSanctumUnitToMapProperty();
    }
    FieldCharBase::HPUpdate(*Self);
    GiveAreaBuffs();
  }

 protected:
  void OnMessage(Ptr<IMessageTarget>, std::string_view msgId, Ptr<MessageBase>) override {
    // The starting values can be published only now, since MapKey gives "" as long as there is no
    // map.
    if (msgId == ServerMsg::enteredMap) SyncSanctumUnitToMapProperty();
  }
  void OnScriptMessage(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<ScriptMsgBase> msgBody) override {
    const auto hit = msgId == ScriptMsg::sanctumHit ? IES::As<SanctumHitMessage>(msgBody) : nullptr;
    if (!hit) return;
    OnRecv_SanctumHit(PlayerOf(ObjectOf(sender)), *hit);
    // Set after the hit is handled, even when OnRecv_SanctumHit ignored it, so the pause in
    // healing starts with each message of a hit.
    IsHit = true;
    HPRegenCoolTime = 5;
  }

 private:
  bool IsOuter() const { return Self->GetStringOrDefault("SanctumGroup") == "Outer"; }
  // The prefix of the map's properties for this sanctum, or "".
  std::string_view MapKey() const {
    // An empty result tells the callers to write nothing. It stands for a missing map, a map
    // outside the war and an unknown sanctum name alike.
    const auto map = Self->CurrentMap();
    if (!map || !map->IsInstanceZone() || !map->ContainsKey("SanctumWarZone")) return "";
    const Str name = Self->GetStringOrDefault("SanctumUnitName");
    return name == "CenterUnit"    ? "SanctumUnit_Center"
           : name == "OuterUnit_A" ? "SanctumUnit_OuterA"
           : name == "OuterUnit_B" ? "SanctumUnit_OuterB"
           : name == "OuterUnit_C" ? "SanctumUnit_OuterC"
                                   : "";
  }
  void SyncSanctumUnitToMapProperty() {
    const auto key = MapKey();
    if (key.empty()) return;
    Self->CurrentMap()->Set(Format("{0}_MaxHP", key), Self->MaxHP());
    Self->CurrentMap()->Set(Format("{0}_HP", key), Self->HP());
  }

  void OnRecv_SanctumHit(Ptr<FieldObject> attacker, const SanctumHitMessage& hit) {
    FieldMap& map = *Self->CurrentMap();
    if (!map.IsInstanceZone() || !map.ContainsKey("SanctumWarZone")) return;
    // HP stop at 1, so a hit can't kill the sanctum, and exactly 1 is the mark for "used up". With
    // 12 HP left, a hit of 15 gives 1 and the sanctum changes hands; with 30 left it gives 15 and
    // the function ends below.
    Self->HP(std::max(Self->HP() - hit.damage, 1.0));
    SyncSanctumUnitToMapProperty();
    if (Self->HP() != 1) return;

    Self->HP(Self->MaxHP());
    SyncSanctumUnitToMapProperty();
    // Must run while the sanctum still has its old faction. Only the first capture of a neutral
    // outer sanctum counts here, and the first such capture on the map also fixes
    // FirstAcquireTeam, which later ones leave alone.
    if (IsOuter() && Self->Faction() == "NeutralSanctum") {
      map.Set("GenSequenceCount", map.GetIntOrDefault("GenSequenceCount") + 1);
      if (map.GetStringOrDefault("FirstAcquireTeam").empty()) map.Set("FirstAcquireTeam", hit.attackerFaction);
    }
    // The old owner is charged before the faction changes; afterwards FindTeam would find the new
    // owner here. A neutral sanctum belongs to no team, so nobody loses it.
    if (const int32_t old = FindTeam(Self->Faction(), "StructureSanctum"); old >= 0) CountSanctum(map, old, -1);
    if (const int32_t team = FindTeam(hit.attackerFaction); team >= 0) {
      Self->Faction(Format("{0}StructureSanctum", kTeams[team]));
      // The number in the notice is the team's index plus one. The attacker may be missing, and
      // the name is then left empty.
      Announce(*Self, Format("SanctumWar_SanctumCondition_{0}", team + 1), Seq<Str>{attacker ? FamilyNameOf(*attacker) : Str("")});
      CountSanctum(map, team, 1);
    }
    SyncSanctumUnitFactionToMapProperty(hit);
  }
  // The change is 1 for a gain and -1 for a loss, and the score follows it: losing an outer
  // sanctum costs 100, taking the centre brings 110. The buff flag is set in both cases, as the
  // number of sanctums has changed for either team.
  void CountSanctum(FieldMap& map, int32_t team, int32_t change) {
    const Str count = Format("{0}SanctumCount", kTeams[team]), score = Format("{0}TeamScore", kTeams[team]);
    map.Set(count, map.GetIntOrDefault(count) + change);
    map.Set(score, map.GetIntOrDefault(score) + change * (IsOuter() ? 100 : 110));
    map.Set(Format("IsTeamBuff_{0}", kTeams[team]), true);
  }
  void SyncSanctumUnitFactionToMapProperty(const SanctumHitMessage& hit) {
    const auto key = MapKey();
    if (key.empty()) return;
    Self->CurrentMap()->Set(key, hit.attackerFactionId);
    // The trigger put its own handle into the hit, which is how the sanctum finds the one to
    // replace. It may be gone by now.
    const auto trigger = Neighbour(*Self, hit.controllorHandle);
    if (!trigger) return;
    // Lives on the stack, so the receiver must be done with it when the call returns.
    SanctumChangeMessage change;
    change.attackerFaction = hit.attackerFaction;
    change.sanctumGroup = Self->GetStringOrDefault("SanctumGroup");
    trigger->OnReceiveScriptMsg(Self, ScriptMsg::sanctumChange, &change);
  }

  // Adds buffs to the players of its team near by, and debuffs to others.
  void GiveAreaBuffs() {
    // A sanctum that no team owns has neither friends nor enemies to sort, and the centre gives no
    // buffs.
    if (!IsOuter() || FindTeam(Self->Faction(), "StructureSanctum") < 0) return;
    const int32_t anchor = Self->GetIntOrDefault("LocationAnchor");
    // Only these three anchors have buffs. The division below turns them into the number in the
    // name: 204 / 100 is 2, which gives SanctumAreaBuff_2 or SanctumAreaDeBuff_2.
    if (anchor != 104 && anchor != 204 && anchor != 304) return;
    for (const auto& pc : Self->CurrentMap()->EnumeratePC(Self->Position(), 9)) {
      const Relation relation = GetRelation(Self->Faction(), pc->Faction());
      if (relation == Relation::Enemy) GiveBuff(Self, pc, Format("SanctumAreaDeBuff_{0}", anchor / 100));
      if (relation == Relation::Friend) GiveBuff(Self, pc, Format("SanctumAreaBuff_{0}", anchor / 100));
    }
  }

  bool IsHit = false;
  int32_t HPRegenCoolTime = 0;
};

NPC(SanctumWarCommon, SanctumWarNpc) {
  float OnDead(Ptr<FieldObject> killer) override {
    // The generator may spawn the next one.
    if (const auto manager = Neighbour(*Self, Self->GetIntOrDefault("GenOwnerHandle")))
      manager->Set("CurGenCount", manager->GetIntOrDefault("CurGenCount") - 1);
    const auto player = PlayerOf(killer);
    if (player && IsPaid(*player, "SanctumWarCommon")) {
      const int32_t points = Self->GetInt("SanctumWarResourcePoint");
      // The killer gets the full amount and each team mate half, rounded down: for 5 points that
      // is 5 and 2.
      for (const auto& pc : TeamOf(*player)) AddPoints(*pc, pc == player ? points : points / 2);
    }
    return 2;
  }
};

NPC(SanctumWarBoss, SanctumWarNpc) {
  float OnDead(Ptr<FieldObject> killer) override {
    const auto player = PlayerOf(killer);
    if (!player || !IsPaid(*player, "SanctumWarBoss")) return 2;
    // Unlike SanctumWarCommon, a boss pays the full amount to each member of the team.
    for (const auto& pc : TeamOf(*player)) AddPoints(*pc, Self->GetInt("SanctumWarResourcePoint"));
    // IsPaid has ruled out -1, so the three teams get the notices 4 to 6. The roaming boss adds 1
    // instead and uses 1 to 3.
    Announce(*player, Format("SanctumWar_BossKill_{0}", FindTeam(player->Faction()) + 4), Seq<Str>{FamilyNameOf(*player)});
    if (!Self->ContainsKey("DeadSequence")) {
      Logger::Log::Error("SanctumWarBoss", "OnDead Not Fount DeadSequence");
      return 2;
    }
    const int32_t sequence = Self->GetInt("DeadSequence");
    // Objects with the same number fall together with the boss; SanctumWar_MongenManager copies
    // its own number to the boss it creates. The boss itself is left out because it is dying
    // already, and the list is complete before the first Suicide.
    const auto dying = Self->CurrentMap()->GetFieldObjects([&](FieldObject& fo) {
      return fo.Handle() != Self->Handle() && fo.ContainsKey("DeadSequence") && fo.GetInt("DeadSequence") == sequence;
    });
    for (const auto& fo : dying) fo->Suicide();
    return 2;
  }
};

NPC(SanctumWarRoamBoss, SanctumWarNpc) {
  float OnDead(Ptr<FieldObject> killer) override {
    const auto player = PlayerOf(killer);
    if (!player || !IsPaid(*player, "SanctumWarRoamBoss")) return 2;
    for (const auto& pc : TeamOf(*player)) {
      AddPoints(*pc, Self->GetInt("SanctumWarResourcePoint"));
      GiveBuff(Self, pc, "SanctumRoamBossBuff");
    }
    Announce(*player, Format("SanctumWar_BossKill_{0}", FindTeam(player->Faction()) + 1), Seq<Str>{FamilyNameOf(*player)});
    return 2;
  }
};

}  // namespace ZoneServerLib::Scripting::Npc

namespace ZoneServerLib::Scripting::StaticNpc {

using namespace Kv7::Script::SanctumWarExtensions;

// Stands beside a sanctum and hits it in the name of the players near by.
STATIC_NPC(SanctumWar_ControlUnit_Trigger) {
  void OnUpdate(double) override {
    const auto map = Self->CurrentMap();
    if (!map || !map->IsInstanceZone()) return;
    const auto sanctum = FindSanctum(*map);
    if (!sanctum) return;
    Seq<Ptr<FieldObject>> players{empty};
    // The dead don't count: they neither attack nor block a capture.
    for (const auto& pc : map->EnumeratePC(Self->Position(), Self->GetStringOrDefault("SanctumControlGroup") == "Outer" ? 7 : 6))
      if (pc->IsAlive()) players.Add(pc);
    if (players.empty()) return;
    // One living player of another faction near by is enough to stop the attack. The notice goes
    // out around the sanctum, again on each update while the fight lasts.
    for (const auto& pc : players)
      if (pc->Faction() != players[0]->Faction()) return NoticeHelper::SendNoticeBroadcastRange(sanctum, "SanctumWar_SanctumFight");

    // Everybody here has the same faction by now, so the choice decides only whose name the
    // sanctum announces.
    const auto attacker = ::Util::RandomSelect(players);
    if (GameCommon::FactionTable::GetRelation(attacker->Faction(), sanctum->Faction()) == GameCommon::Relation::Friend) return;
    SanctumHitMessage hit;
    // More players capture faster: one player deals 10 per update, three deal 20.
    hit.damage = 5 * (static_cast<int32_t>(players.size()) + 1);
    hit.attackerFaction = attacker->Faction();
    hit.attackerFactionId = attacker->FactionId();
    hit.controllorHandle = Self->Handle();
    // Must stay the last step. If this hit takes the sanctum, it calls OnReceiveScriptMsg below
    // before it returns, and that may end this trigger.
    sanctum->OnReceiveScriptMsg(attacker, ScriptMsg::sanctumHit, &hit);
  }

  // The sanctum belongs to another team now: creates the trigger for that team, which replaces this one.
  void OnReceiveScriptMsg(Ptr<IMessageTarget>, std::string_view msgId, Ptr<ScriptMsgBase> msgBody) override {
    const auto change = msgId == ScriptMsg::sanctumChange ? IES::As<SanctumChangeMessage>(msgBody) : nullptr;
    const auto map = Self->CurrentMap();
    if (!change || !DungeonMapExtensions::IsDungeonMap(map) || !map->ContainsKey("SanctumWarZone")) return;
    const int32_t team = FindTeam(change->attackerFaction);
    if (team < 0) return;
    // Each pair of group and team has a row of its own. A group other than "Center" counts as
    // outer.
    const Str next = Format("SanctumWar_ControlUnit_Trigger_{0}_{1}", change->sanctumGroup == "Center" ? "Center" : "Outer", kTeams[team]);
    if (!IES::IESTableManager::GetClass("StaticNpc", next))
      return Logger::Log::Error("SanctumWar_ControlUnit_Trigger", "OnRecv Not Found StaticNpc ClassName {0}", next);
    // The new trigger is created at this one's position before this one goes. With an unknown
    // class name the function has returned already, and the old trigger goes on working.
    ScriptLib::Util::CreateStaticNPC(*map, next, Self->Position(), 0);
    Self->Suicide();
  }

 private:
  Ptr<FieldObject> FindSanctum(FieldMap& map) {
    // Only the handle is kept, and the object is fetched by it on each call. If it is gone, the
    // search below runs again and takes the first NPC within 5 that has a sanctum name.
    if (const auto known = TargetSanctum ? map.GetFieldObject(TargetSanctum) : nullptr) return known;
    for (const auto& fo : map.EnumerateNPC(Self->Position(), 5)) {
      if (!fo->ContainsKey("SanctumUnitName")) continue;
      TargetSanctum = fo->Handle();
      return fo;
    }
    return nullptr;
  }

  int32_t TargetSanctum = 0;
};

STATIC_NPC(SanctumWar_MongenManager) {
  void OnInitialize() override {
    MonsterNames = IES::GetStringArray(*Self, "MonsterNames");
    MonsterType = Self->GetStringOrDefault("MonsterType");
    GenMaxCount = Self->GetIntOrDefault("GenMaxCount");
    // Kept as a property and not as a field because the monsters lower it from outside when they
    // die.
    Self->Set("CurGenCount", 0);
  }
  void OnUpdate(double) override {
    const auto map = Self->CurrentMap();
    // The test for an empty list protects Gen, which picks one of the names at random.
    if (!DungeonMapExtensions::IsDungeonMap(map) || map->GetIntOrDefault("SanctumWarSequence") != 1 || MonsterNames.empty()) return;
    if (MonsterType == "Common") {
      GenCommon(*map);
    } else if (isGenerated_) {
      return;
    } else if (MonsterType == "RoamBoss") {
      // The flag is set only after a monster was really created, so a failed attempt is repeated
      // on the next update.
      if (map->GetIntOrDefault("GenSequence") != 1 || !Gen(*map, Self->Position())) return;
      isGenerated_ = true;
      NoticeHelper::SendNoticeBroadcast(Ptr<FieldObject>(Self), "SanctumWar_BossGen");
    } else if (MonsterType == "Boss" || MonsterType == "Collision") {
      const auto created = Gen(*map, Self->Position());
      if (!created) return;
      isGenerated_ = true;
      // Ties the boss to the objects that are to fall with it; SanctumWarBoss reads the number in
      // OnDead.
      if (Self->ContainsKey("DeadSequence")) created->Set("DeadSequence", Self->GetInt("DeadSequence"));
    }
  }

 private:
  Ptr<FieldObject> Gen(FieldMap& map, Vec2 place) {
    return ScriptLib::Util::CreateNPC(map, ::Util::RandomSelect(MonsterNames), place, 0, map.GetOrDefault("DungeonLevel"));
  }
  void GenCommon(FieldMap& map) {
    const int32_t living = Self->GetInt("CurGenCount");
    if (living >= GenMaxCount) return;
    // After a spawn three updates count down and the fourth creates the next monster; the first
    // one comes at once. The count stands still while the limit is reached, so the rest of the
    // wait follows after a death.
    if (MonGenInterval > 0) {
      --MonGenInterval;
      return;
    }
    const auto monster = Gen(map, BattleFunc::GetRandomPosition(map, Self->Position(), 5));
    if (!monster) return;
    // Through this handle SanctumWarCommon finds its generator and lowers CurGenCount. Both must
    // be set for each monster, or the limit would no longer match the living ones.
    monster->Set("GenOwnerHandle", Self->Handle());
    Self->Set("CurGenCount", living + 1);
    MonGenInterval = 3;
  }

  int32_t MonGenInterval = 0, GenMaxCount = 0;
  Str MonsterType;
  Seq<Str> MonsterNames{empty};
  bool isGenerated_ = false;
};

// Keeps the teams in their places for a while after the start.
STATIC_NPC(SanctumWar_SanctumWaitWall) {
  void OnInitialize() override {
    // A wall without the property has no time limit and isn't removed here, which is not the same
    // as a limit of 0.
    _activate = Self->ContainsKey("WaitCollisionLifeTime");
    LifeTime = Self->GetIntOrDefault("WaitCollisionLifeTime");
  }
  void OnUpdate(double) override {
    const auto map = Self->CurrentMap();
    if (!_activate || !DungeonMapExtensions::IsDungeonMap(map) || map->GetIntOrDefault("SanctumWarSequence") != 1) return;
    // Compares first and counts afterwards: with a limit of 3 the wall falls on the fourth update
    // of the running war. Updates before the war starts don't count.
    if (LifeTime-- < 1) Self->Suicide();
  }

 private:
  int32_t LifeTime = 0;
  bool _activate = false;
};

STATIC_NPC(SanctumWar_TeamCamp) {
  void OnUpdate(double) override {
    // Heals a tenth of the maximum per update within 5; those at full HP are skipped.
    for (const auto& mate : Self->EnumerateFieldCharByRelation(5, "PartyMate"))
      if (mate->HP() != mate->MaxHP()) FieldBattleMessage::HpHeal(Self, mate, mate->MaxHP() * 0.1, "");
  }
};

}  // namespace ZoneServerLib::Scripting::StaticNpc

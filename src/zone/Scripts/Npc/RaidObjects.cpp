// The objects around the bosses of raids, and the raid boss whose damage drives its phases.
#include "base/Format.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/RAND.h"
#include "zone/Combat/Kv7ScriptHelper.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/NoticeHelper.h"
#include "zone/Scripting/DungeonMapExtensions.h"
#include "zone/Scripting/ScriptUtil.h"
#include "zone/Scripts/Npc/Bosses.h"
#include "zone/Scripts/Npc/NpcTools.h"

namespace ZoneServerLib::Scripting::Npc {

using NoticeHelper::SendNoticeBroadcastRange;

NPC(UniqueRaidBoss_2, DungeonBoss) {};

// Removed with the object whose handle is in the property.
struct RaidMinion : NpcBase {
  // Keeps the pointer and makes no copy, so the key must outlive the object. Both derived types
  // pass string literals, which live as long as the program.
  explicit RaidMinion(const char* ownerKey) : ownerKey_(ownerKey) {}
  void OnUpdate(double elapsedTime) override {
    NpcBase::OnUpdate(elapsedTime);
    // The handle is looked up anew on each update, so the minion goes on the first update in which
    // Neighbour finds nothing. Without the property there is no owner to miss, and the minion
    // stays.
    if (Self->ContainsKey(ownerKey_) && !Neighbour(*Self, Self->GetInt(ownerKey_))) Self->Suicide();
  }

 private:
  const char* const ownerKey_;
};
NPC(UniqueRaidMinion_Boss, RaidMinion) {
  UniqueRaidMinion_Boss() : RaidMinion("BossOwnerHandle") {}
};
NPC(UniqueRaidMinion_EventObj, RaidMinion) {
  UniqueRaidMinion_EventObj() : RaidMinion("EventObjOwnerHandle") {}
};

// Whether the dungeon is in the phase that is in the property.
static bool IsInPhase(FieldObject& npc, const char* key) {
  const auto map = npc.CurrentMap();
  // The order of the tests matters: the map is checked before it is dereferenced, and the key
  // before it is read, so an NPC without the property is in no phase instead of in a default one.
  return DungeonMapExtensions::IsDungeonMap(map) && npc.ContainsKey(key) && npc.GetInt(key) == DungeonMapExtensions::GetDungeonPhase(*map);
}

NPC(UniqueRaidNpc_Soldier) {
  void OnReceiveHit(Ptr<IMessageTarget>, DamageMessage&) override {
    // While the cooldown runs no number is drawn. After it, about one hit in ten leads to a shout,
    // with either text equally likely.
    if (noticeCoolTime_Hit > 0 || _generator.RangeInt(0, 10) != 0) return;
    SendNoticeBroadcastRange(Self,
                             _generator.RangeInt(0, 2) == 0 ? "UniqueRaidDungeon_Soldier_Combat_1" : "UniqueRaidDungeon_Soldier_Combat_2");
    // OnUpdate counts this down without regard to elapsedTime, so the pause is measured in
    // updates.
    noticeCoolTime_Hit = 10;
  }
  void OnUpdate(double elapsedTime) override {
    NpcBase::OnUpdate(elapsedTime);
    CountDown(noticeCoolTime_Hit);
    // The notice goes out once in the life of the NPC. In the right phase each update has a chance
    // of one in four, which spreads the shouts of several soldiers; if the phase ends before a
    // draw succeeds, the notice isn't shown in that phase.
    if (IsNoticeActive || !Self->CurrentMap()->ContainsKey("DungeonPhase") || !Self->ContainsKey("NoticeMsg") ||
        !IsInPhase(*Self, "NoticeActivePhase") || _generator.RangeInt(0, 4) != 0)
      return;
    SendNoticeBroadcastRange(Self, Self->GetString("NoticeMsg"));
    IsNoticeActive = true;
  }

 private:
  Util::RANDInstance _generator;
  bool IsNoticeActive = false;
  int32_t noticeCoolTime_Hit = 0;
};

// Creates the NPC that takes its place. False, and an error in the log, if there is no such row.
static bool CreateEventEndNpc(FieldObject& npc, const char* logger) {
  const Str next = npc.GetStringOrDefault("EventEndNpc");
  if (!IES::IESTableManager::GetClass("Npc", next)) {
    Logger::Log::Error(logger, "OnUpdate Not Found EventNpcClassName");
    return false;
  }
  // The new NPC takes over position and level; only its angle has a property of its own. The
  // caller removes the old NPC, so both exist for a moment.
  ScriptLib::Util::CreateNPC(*npc.CurrentMap(), next, npc.Position(), npc.GetIntOrDefault("EventEndNpcAngle"), npc.Level());
  return true;
}

NPC(UniqueRaid_Event_ChargeObj_1) {
  float OnDead(Ptr<FieldObject> killer) override {
    // The base handling of death runs only when the successor's row was found. Otherwise it is
    // skipped and 2 is returned.
    return CreateEventEndNpc(*Self, "UniqueRaid_Event_ChargeObj_1") ? NpcBase::OnDead(killer) : 2;
  }
};
NPC(UniqueRaid_Event_PhaseChange) {
  void OnUpdate(double elapsedTime) override {
    NpcBase::OnUpdate(elapsedTime);
    // Suicide comes last because the successor is placed with this NPC's position and level. If
    // its row isn't found, this NPC stays and tries again on the next update in the phase.
    if (IsInPhase(*Self, "ActivePhase") && CreateEventEndNpc(*Self, "UniqueRaid_Event_PhaseChange")) Self->Suicide();
  }
};

NPC(Turret_PartyDungeon) {
  void OnInitialize() override {
    NpcBase::OnInitialize();
    ScriptLib::Kv7ScriptHelper::SetRegenerateHP(*Self, false);
  }
  // Swallows these messages, so that the handling in NpcBase doesn't run for a turret.
  void OnMessage(Ptr<IMessageTarget>, std::string_view, Ptr<MessageBase>) override {}
  void OnUpdate(double elapsedTime) override {
    if (Self->CurrentMap()->IsInstanceZone()) NpcBase::OnUpdate(elapsedTime);
  }
};

// Gets stronger with the damage that it has taken.
NPC(RaidBossCommon, DungeonBoss) {
  // Passes at most one phase per hit. With thresholds of 1000 and 2000, a single hit of 2500
  // starts the first phase, and the next hit starts the second, however small it is.
  void OnReceiveHit(Ptr<IMessageTarget>, DamageMessage& damage) override {
    const auto map = Self->CurrentMap();
    if (map && map->IsInstanceZone()) Self->SendMsg(map, FieldMapMsg::bossPoint, &damage);
    DamagePoint += damage.damage;
    if (passedPhases_ == std::size(kPhases)) return;
    const Phase& phase = kPhases[passedPhases_];
    if (Self->ContainsKey(phase.Damage)) {
      // The threshold is compared with the damage summed up since the start, not since the last
      // phase, and it must be exceeded, not just reached.
      if (DamagePoint <= Self->Get(phase.Damage)) return;
      SetBossPhaseChange(phase.IsFinal ? Self->GetStringOrDefault("FinalPhaseNotice", phase.Notice) : Str(phase.Notice),
                         static_cast<int32_t>(passedPhases_) + 1, Self->GetOrDefault(phase.MulAttackPower, 1),
                         Self->GetOrDefault(phase.MulDefense, 1));
    }
    // Also reached when the boss has no threshold for this phase: the phase is then skipped
    // without notice or buff, and the next hit is tested against the following row.
    ++passedPhases_;
  }

 private:
  // Holds names of properties, not values; the numbers come from the boss itself. IsFinal only
  // lets the boss replace the notice by its own and doesn't end the sequence.
  struct Phase {
    const char *Damage, *Notice, *MulAttackPower, *MulDefense;
    bool IsFinal;
  };
  // passedPhases_ is the index into these rows, so their order is the order of the phases, and the
  // index plus one is the level of the buff. An empty notice means that the phase starts silently.
  static constexpr Phase kPhases[] = {
      {"Phase1Damage", "RankDungeon_BossPhase_1", "Phase1MulAttackPower", "Phase1MulDefense", false},
      {"Phase2Damage", "RankDungeon_BossPhase_2", "Phase2MulAttackPower", "Phase2MulDefense", false},
      {"Phase3Damage", "RankDungeon_BossPhase_3", "Phase3MulAttackPower", "Phase3MulDefense", false},
      {"Phase4Damage", "RankDungeon_FinalPhase", "Phase1MulAttackPower", "Phase1MulDefense", true},
      {"Phase5Damage", "", "Phase3MulAttackPower", "Phase3MulDefense", false},
  };

  // The factors apply to the current base values, which earlier phases have already changed, so
  // they add up: an attack power of 100 with factors of 1.5 and then 2 becomes 150 and then 300.
  void SetBossPhaseChange(const Str& noticeMsg, int32_t phaseBuffLevel, double MulAttackPower, double MulDefense) {
    const int32_t attackPower = Self->GetIntOrDefault("BaseAttackPower"), defense = Self->GetIntOrDefault("BaseDefense");
    if (!noticeMsg.empty()) NoticeHelper::SendNoticeBroadcast(Ptr<FieldObject>(Self), noticeMsg, {Format("[Npc:{0}]", Self->ClassId())});
    GiveBuff(Self, Self, "RankDungeon_BossPhase", phaseBuffLevel);
    Self->Set("BaseAttackPower", attackPower * MulAttackPower);
    Self->Set("BaseDefense", defense * MulDefense);
    // Queued after both base values are set, so that the recalculation finds the new ones.
    Self->RecalcByQueue({ScriptMsg::recalcStat});
  }

  double DamagePoint = 0;
  size_t passedPhases_ = 0;
};

}  // namespace ZoneServerLib::Scripting::Npc

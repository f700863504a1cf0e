/*
 * Spreads hate through groups of monsters, announces bosses and elites when players come near, and
 * ties some NPCs to an owner or a target. The classes override the hooks of NpcBase and call the
 * base version themselves, so what a boss or a dungeon monster does adds up along the inheritance
 * chain. A pack coordinates through a property on the objects, which one member sets on its mates
 * before it passes hate to them. Other links between NPCs are handles, looked up again at each use
 * because the other side may have gone. One-time actions are held back by flags such as IsMsg and
 * buffAdded.
 */
#include "zone/Scripts/Npc/Bosses.h"

#include "base/Format.h"
#include "data/IES/IESObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "rules/ServiceCommon/GameNames.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/DOTHelper.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/NoticeHelper.h"
#include "zone/Scripting/ScriptUtil.h"
#include "zone/Scripts/Npc/NpcTools.h"

namespace ZoneServerLib::Scripting::Npc {

using NoticeHelper::SendNoticeBroadcast;

// A property of the object and not a field of the script, because one pack member reads and sets
// it on mates whose script class it doesn't know.
static const Sym kIsAggroDiffused("IsAggroDiffused");

// Announces the NPC; false if no players are near.
static bool TellOfSpawn(FieldObject& npc, bool (*isGrade)(std::string_view), std::string_view notice) {
  const auto map = npc.CurrentMap();
  // A wrong grade and an empty surrounding give the same false. Callers that repeat until they get
  // true therefore test an NPC of the wrong grade again on each update.
  if (!map || !isGrade(npc.GetStringOrDefault("MonsterGrade")) || map->EnumeratePCCount(npc.Position(), 7) == 0) return false;
  SendNoticeBroadcast(map, notice, {Format("[Npc:{0}]", npc.ClassId())});
  return true;
}

// Bosses.

void BossNpc::OnInitialize() {
  NpcBase::OnInitialize();
  Self->Set("InstantDrop", 0);
  // A copy of MaxHP as it is at this moment; a later change of MaxHP doesn't reach it from here.
  Self->Set("MaxRegenHP", Self->MaxHP());
}

// Each minion gets the full amount, not a share: 50 hate on the boss adds 50 to each of its
// minions within 10. The owner handle is compared so that minions of another boss nearby stay out
// of it.
void BossNpc::OnAddAggro(int32_t targetHandle, double aggroValue) {
  for (const auto& mate : Self->EnumerateFieldCharByRelation(10, "PartyMate"))
    if (mate->HasTag("Minion") && mate->GetIntOrDefault("OwnerHandle") == Self->Handle())
      mate->AddAggro(targetHandle, aggroValue);
}

// The result is 2 on both paths, whether or not the base's work on death is done.
float BossNpc::OnDead(Ptr<FieldObject> killer) {
  if (Self->IES()->Category() != "Monster_rankingDungeon") NpcBase::OnDead(killer);
  return 2;
}

void DungeonBoss::OnUpdate(double elapsedTime) {
  BossNpc::OnUpdate(elapsedTime);
  // The flag is set only by a successful notice, so a boss that spawns far from players is
  // announced later, when the first one comes within 7.
  if (!IsMsg) IsMsg = TellOfSpawn(*Self, ServiceCommon::IESNames::NpcGrade::IsBoss, "Dungeon_Spawn_Boss");
}

SCRIPT(BossNpc);
SCRIPT(DungeonBoss);
NPC(BossCommon, BossNpc) {};

// Stays with its owner, and dies with it.
NPC(BossEgoCommon, BossNpc) {
  void OnUpdate(double elapsedTime) override {
    BossNpc::OnUpdate(elapsedTime);
    const auto owner = Neighbour(*Self, Self->GetIntOrDefault("OwnerHandle"));
    // An owner that can't be found counts as dead.
    if (!owner) return DOTHelper::Suicide(Self, GameCommon::EDamageType::Melee);
    if (BattleFunc::GetDistance(*Self, *owner) <= 20) return;
    // The new place is within 5 of the owner, well inside the limit of 20, so the NPC doesn't have
    // to be warped again at the next small step of its owner.
    ScriptLib::Util::WarpDest(Self, BattleFunc::GetRandomPosition(*Self->CurrentMap(), owner->Position(), 5), Self->LookDirection());
  }
};

// The monsters of dungeons.

void DungeonCommon::OnInitialize() {
  NpcBase::OnInitialize();
  // The key has to exist before the first attack: a mate that spreads hate marks only objects that
  // contain it.
  Self->Set(kIsAggroDiffused, false);
}

void DungeonCommon::OnUpdate(double elapsedTime) {
  NpcBase::OnUpdate(elapsedTime);
  if (!IsMsg) IsMsg = TellOfSpawn(*Self, ServiceCommon::IESNames::NpcGrade::IsElite, "Dungeon_Spawn");
}

// Example: A gets 50 hate, marks itself, then marks B and C and gives them 50 each. B and C find
// their mark set and don't pass it on, so the pack is called once and the hate doesn't echo.
// Nothing in this class clears the mark.
void DungeonCommon::OnAddAggro(int32_t targetHandle, double aggroValue) {
  if (Self->GetBoolOrDefault(kIsAggroDiffused)) return;
  // Set first: a boss in the pack shares the hate that it gets with its minions again.
  Self->Set(kIsAggroDiffused, true);
  for (const auto& mate : Self->EnumerateFieldCharByRelation(Self->GetOrDefault("AggroDiffuseRange", 5), "PartyMate")) {
    if (mate == Self) continue;
    // Has to come before AddAggro, or the mate would start to spread the hate itself. Mates
    // without the key don't get it.
    if (mate->ContainsKey(kIsAggroDiffused)) mate->Set(kIsAggroDiffused, true);
    mate->AddAggro(targetHandle, aggroValue);
  }
}

SCRIPT(DungeonCommon);
NPC(DungeonElite_NoNotice, DungeonCommon) {
  // With the flag set from the start OnUpdate skips the announcement, while the calling of the
  // pack stays as it is.
  DungeonElite_NoNotice() { IsMsg = true; }
};

// Tells the quest's target when this one dies.
NPC(DungeonJobQuest_Mage, DungeonCommon) {
  // Looks for the target once, within 2 of the given position. If it isn't there at this moment,
  // TargetHandle stays 0.
  void OnEnteredMap() override {
    const Str name = Self->GetStringOrDefault("JobQuestDungeonTargetName");
    for (const auto& fc : Self->CurrentMap()->EnumerateFC(IES::GetVec2(*Self, "JobQuestDungeonTargetPosition"), 2)) {
      if (fc->ClassName() != name) continue;
      TargetHandle = fc->Handle();
      return;
    }
  }
  float OnDead(Ptr<FieldObject> killer) override {
    if (const auto target = Neighbour(*Self, TargetHandle)) target->OnReceiveScriptMsg(Self, ScriptMsg::killJobDungeonMonster);
    DungeonCommon::OnDead(killer);
    return 2;
  }

  int32_t TargetHandle = 0;
};

// Announced on its first update, whatever its grade and wherever the players are. It can be marked
// by a pack but doesn't pass on hate itself.
NPC(DungeonCommon_FellowQuest) {
  void OnInitialize() override {
    NpcBase::OnInitialize();
    Self->Set(kIsAggroDiffused, false);
  }
  void OnUpdate(double elapsedTime) override {
    NpcBase::OnUpdate(elapsedTime);
    if (IsMsg) return;
    SendNoticeBroadcast(Self->CurrentMap(), Self->GetStringOrDefault("SpawnNoticeMsg"));
    IsMsg = true;
  }

  bool IsMsg = false;
};

// Hates one object of the map from the start, and more with each update.
template <class Base>
struct WantedTarget : Base {
  using Base::Self;

  void OnEnteredMap() override {
    constexpr const char* kLogger = "DungeonCommon_WantedTarget";
    const Str name = Self->ClassName();
    wantedTargetName = Self->GetStringOrDefault("WantedTargetClassName");
    if (wantedTargetName.empty()) return Logger::Log::Warn(kLogger, "WantedTargetClassName is Missing - Name:{0}", name);
    const auto target = Neighbour(*Self, wantedTargetName.view());
    if (!target)
      return Logger::Log::Warn(kLogger, "Wanted Target is Missing or Killed - Name:{0}, WantedTargetClassName:{1}", name, wantedTargetName);
    const double hate = Self->GetOrDefault("WantedHateValue");
    if (hate == 0) return Logger::Log::Warn(kLogger, "WantedHateValue is Missing - Name:{0}", name);
    // Stored only after the name, the target and the hate have passed their checks. After a failed
    // check it stays 0, which keeps OnUpdate from adding hate.
    wantedTargetHandle = target->Handle();
    Self->AddAggro(wantedTargetHandle, hate);
  }
  void OnUpdate(double elapsedTime) override {
    // One point per update, however much time has passed: a start of 100 has grown by 30 to 130
    // after 30 updates.
    if (wantedTargetHandle != 0) Self->AddAggro(wantedTargetHandle, 1);
    Base::OnUpdate(elapsedTime);
  }

  Str wantedTargetName;
  int32_t wantedTargetHandle = 0;
};
NPC(DungeonBoss_WantedTarget, WantedTarget<DungeonBoss>) {};
// Built on NpcBase and not on DungeonCommon, so it neither calls a pack nor announces itself.
NPC(DungeonCommon_WantedTarget, WantedTarget<NpcBase>) {};

// Adds a buff to the players once certain monsters are all dead.
NPC(DungeonMonsterCheck) {
  void OnUpdate(double elapsedTime) override {
    NpcBase::OnUpdate(elapsedTime);
    if (buffAdded) return;
    const auto map = Self->CurrentMap();
    const auto monsters = IES::GetStringArray(*Self, "CheckMonsters");
    // A single object of a listed class that is still on the map holds the buffs back.
    if (map->GetFieldObject([&](FieldObject& fo) { return monsters.Contains(fo.ClassName()); })) return;
    for (auto [name, level] : IES::GetStringIntDictionary(*Self, "CheckMonsterAllKillBuff")) {
      for (const auto& pc : map->GetFieldPlayer()) {
        if (pc->HasBuff(name)) {
          level += pc->BuffLevel(name);
          BuffHelper::TryRemove(pc, name);
        }
        GiveBuff(Self, pc, name, level);
        // Set once a player has got a buff. With no players on the map it stays false, and the
        // next update tries again.
        buffAdded = true;
      }
    }
  }

  bool buffAdded = false;
};

NPC(DungeonTreasurebox) {};
NPC(CopyFieldObject) {};

}  // namespace ZoneServerLib::Scripting::Npc

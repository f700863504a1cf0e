// Objects that drive the events of dungeons: hits, clicks or kills on them move the dungeon on.
#include "foundation/Logger/Log.h"
#include "foundation/Util/RAND.h"
#include "zone/Combat/Kv7ScriptHelper.h"
#include "zone/Contracts/Messages/MapMessages.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/NoticeHelper.h"
#include "zone/Maps/FieldMap_Dungeon.h"
#include "zone/Scripting/DungeonMapExtensions.h"
#include "zone/Scripts/Npc/NpcBase.h"
#include "zone/Scripts/Npc/NpcTools.h"

namespace ZoneServerLib::Scripting::Npc {

using NoticeHelper::SendNoticeBroadcast;
using NoticeHelper::SendNoticeBroadcastRange;
using ScriptLib::Kv7ScriptHelper::SetRegenerateHP;

// Null both without a map and on a map that is no dungeon; callers take either as a sign to do
// nothing.
static Ptr<FieldMap_Dungeon> DungeonOf(FieldObject& npc) {
  const auto map = npc.CurrentMap();
  return map ? map->AsDungeonMap() : nullptr;
}

// Takes the dungeon's level. False outside of a dungeon.
static bool TakeDungeonLevel(FieldObject& npc) {
  const auto dungeon = DungeonOf(npc);
  if (!dungeon) return false;
  // Written before the recalculation is requested, as the stats depend on it.
  npc.Set("Level", dungeon->GetInt("DungeonLevel"));
  npc.RecalcByQueue({ScriptMsg::recalcStat});
  return true;
}
static bool TakeDungeonLevelAndHP(FieldObject& npc) {
  // Outside of a dungeon the HP stay as they are, and the caller learns from the false that
  // nothing was done.
  if (!TakeDungeonLevel(npc)) return false;
  npc.HP(npc.MaxHP());
  return true;
}

// Reminds the players to click it, which starts the dungeon.
NPC(DayOfWeekStatue) {
  void OnInitialize() override {
    NpcBase::OnInitialize();
    SetRegenerateHP(*Self, false);
  }
  void OnUpdate(double elapsedTime) override {
    // Outside of a dungeon even the base's update is skipped.
    if (!DungeonOf(*Self)) return;
    NpcBase::OnUpdate(elapsedTime);
    // Tried until it succeeds once; a later change of the dungeon's level is not taken over.
    if (!IsRecalc) IsRecalc = TakeDungeonLevel(*Self);
    // The order matters: once the statue is active, the countdown isn't touched any more. The
    // counter starts at 0, so the first reminder doesn't have to wait for the 9 that are set after
    // it.
    if (IsActive || CountDown(MsgCoolTime)) return;
    SendNoticeBroadcastRange(Self, "DayOfWeek_Statue_Click");
    MsgCoolTime = 9;
  }
  // Left empty so that the base's handling of these messages doesn't run; the click comes in
  // through OnScriptMessage.
  void OnMessage(Ptr<IMessageTarget>, std::string_view, Ptr<MessageBase>) override {}
  void OnScriptMessage(Ptr<IMessageTarget>, std::string_view msgId, Ptr<ScriptMsgBase>) override {
    const auto dungeon = DungeonOf(*Self);
    // Just the first click in a dungeon counts. Further ones would raise the phase count and start
    // the action again.
    if (msgId != ScriptMsg::click || !dungeon || IsActive) return;
    DungeonMapExtensions::IncreaseDungeonCountPerPhase(*dungeon);
    SendNoticeBroadcast(Self->CurrentMap(), "DayOfWeek_Statue_Start");
    // Set before the next action is started, so a click that arrives in the course of it finds the
    // statue already active.
    IsActive = true;
    DungeonMapExtensions::NextAction(dungeon, *Self, "ActionKeyName");
  }

 private:
  bool IsActive = false, IsRecalc = false;
  int32_t MsgCoolTime = 0;
};

// Reports its death to the dungeon of a job's quest.
struct JobQuestNpc : NpcBase {
  float OnDead(Ptr<FieldObject> killer) override {
    const auto map = Self->CurrentMap();
    // Sent before the base's work on death, and left out on maps that are no instance zone. The
    // base is called in both cases.
    if (map->IsInstanceZone()) Self->SendMsg(map, FieldMapMsg::deadJobDungeonNpc);
    NpcBase::OnDead(killer);
    return 2;
  }
};

NPC(Dungeon_JobQuestNpc_Common, JobQuestNpc) {
  // Done on entering the map, since the level comes from the dungeon that the NPC stands in.
  // Elsewhere the result is false and is ignored.
  void OnEnteredMap() override { TakeDungeonLevelAndHP(*Self); }
};

NPC(Dungeon_JobQuestNpc_NoticeMsg, JobQuestNpc) {
  void OnEnteredMap() override { TakeDungeonLevelAndHP(*Self); }
  void OnUpdate(double elapsedTime) override {
    JobQuestNpc::OnUpdate(elapsedTime);
    // Called just to let the pause run down; the result isn't needed, because OnReceiveHit reads
    // the counter itself.
    if (Self->CurrentMap()->IsInstanceZone()) CountDown(noticeCoolTime_Hit);
  }
  void OnReceiveHit(Ptr<IMessageTarget>, DamageMessage&) override {
    // A roll of 0 or 1 keeps the soldier silent. That doesn't start the pause, so the next hit
    // rolls again.
    if (noticeCoolTime_Hit > 0 || _generator.RangeInt(0, 10) < 2) return;
    // A second, separate roll picks the line: above 4 the first one, otherwise the second.
    SendNoticeBroadcastRange(Self,
                             _generator.RangeInt(0, 10) > 4 ? "UniqueRaidDungeon_Soldier_Combat_1" : "UniqueRaidDungeon_Soldier_Combat_2");
    noticeCoolTime_Hit = 10;
  }

 private:
  int32_t noticeCoolTime_Hit = 0;
  Util::RANDInstance _generator;
};

// Its HP rise as monsters die.
NPC(EventObject_Mage_JobQuestDungeon) {
  void OnInitialize() override {
    NpcBase::OnInitialize();
    // The HP serve as a progress bar here, and regeneration would fill it without any kills.
    SetRegenerateHP(*Self, false);
  }
  // The lowest start that still leaves it alive.
  void OnEnteredMap() override { Self->HP(1); }
  void OnScriptMessage(Ptr<IMessageTarget>, std::string_view msgId, Ptr<ScriptMsgBase>) override {
    const auto dungeon = DungeonOf(*Self);
    if (msgId != ScriptMsg::killJobDungeonMonster || IsEnd || !dungeon) return;
    // One fortieth of MaxHP per kill. With a MaxHP of 1000 the bar stands at 976 after 39 kills,
    // and the 40th would take it to 1001. The comparison below is for equality, so it depends on
    // the HP being capped at MaxHP.
    Self->HP(Self->HP() + Self->MaxHP() * 0.025);
    if (Self->HP() != Self->MaxHP()) return;
    DungeonMapExtensions::IncreaseDungeonCountPerPhase(*dungeon);
    // Kills after the bar is full must not raise the phase count a second time.
    IsEnd = true;
  }

 private:
  bool IsEnd = false;
};

NPC(EventObject_SwordMan_JobQuestDungeon, JobQuestNpc) {
  void OnInitialize() override {
    JobQuestNpc::OnInitialize();
    // Without regeneration, HP that are lost in the fight stay lost.
    SetRegenerateHP(*Self, false);
  }
  void OnUpdate(double elapsedTime) override {
    if (!DungeonOf(*Self)) return;
    JobQuestNpc::OnUpdate(elapsedTime);
    // The flag matters here: refilling the HP on each update would undo all damage.
    if (!IsRecalc) IsRecalc = TakeDungeonLevelAndHP(*Self);
  }
  void OnMessage(Ptr<IMessageTarget>, std::string_view, Ptr<MessageBase>) override {}

 private:
  bool IsRecalc = false;
};

// The bosses of an event, whose deaths the map tells apart.
template <RankDungeonEventMessage::BossName kName>
struct EventBoss : NpcBase {
  float OnDead(Ptr<FieldObject> killer) override {
    RankDungeonEventMessage message;
    message.bossName = kName;
    // Sent on every kind of map, unlike the report of JobQuestNpc, and before the base's work on
    // death.
    Self->SendMsg(Self->CurrentMap(), FieldMapMsg::rankDungeonEvent, &message);
    NpcBase::OnDead(killer);
    return 2;
  }

 protected:
  void Announce() {
    // An NPC without "NoticeMsg" enters silently.
    if (Self->ContainsKey("NoticeMsg")) SendNoticeBroadcast(Self->CurrentMap(), Self->GetStringOrDefault("NoticeMsg"));
  }
};
NPC(EventObject_Bramble, EventBoss<RankDungeonEventMessage::BossName::Bramble>) {};
// Inherits the boss name of EventObject_Bramble, so the map gets the same report for both; just
// the notice on entering is added.
NPC(EventObject_Bramble_Notice, EventObject_Bramble) {
  void OnEnteredMap() override { Announce(); }
};
NPC(EventObject_Neop, EventBoss<RankDungeonEventMessage::BossName::Neop>) {
  void OnEnteredMap() override { Announce(); }
};

// The targets of a ranking dungeon's events. They give no rewards.
struct EventTarget : NpcBase {
  // NpcBase::OnDead is left out, which is what keeps the rewards away. Subclasses decide through
  // Counts whether the death raises the end count.
  float OnDead(Ptr<FieldObject> killer) override {
    if (Counts(killer)) DungeonMapExtensions::RankDungeon_IncreaseEndCount(*Self->CurrentMap());
    return 2;
  }

 protected:
  virtual bool Counts(Ptr<FieldObject> killer) { return true; }
};
NPC(EventObject_RankDungeon_AllKill, EventTarget) {};
NPC(EventObject_RankDungeon_KillTarget, EventTarget) {
 protected:
  // Targets and other monsters die alike, and this property tells which deaths move the event on.
  bool Counts(Ptr<FieldObject>) override { return Self->GetBoolOrDefault("IsEventTarget"); }
};
NPC(EventObject_RankDungeon_Neop, EventTarget) {
 protected:
  bool Counts(Ptr<FieldObject> killer) override {
    // The buff is a side effect of the question, so Counts must be asked once per death, as OnDead
    // does.
    GiveBuff(Self, killer, "RankDungeon_GimmickSuccess_Debuff");
    return true;
  }
};

// A target counts if its buff is the same as the boss's.
NPC(EventObject_RankDungeon_SameKillTarget, EventTarget) {
  void OnEnteredMap() override {
    // A missing mark is logged and the NPC stays on the map, but without the buff that Counts asks
    // for.
    if (Self->ContainsKey("SelfEventBuff"))
      GiveBuff(Self, Self, Self->GetString("SelfEventBuff"));
    else
      Logger::Log::Error("EventObject_RankDungeon_SameKillTarget", "OnEnterMap Not Found SelfEventBuff");
  }

 protected:
  bool Counts(Ptr<FieldObject>) override {
    const auto boss = Neighbour(*Self, Self->GetIntOrDefault("BossHandle"));
    const Str bossMark = Self->GetStringOrDefault("BossEventBuff"), ownMark = Self->GetStringOrDefault("SelfEventBuff");
    // The properties merely name the buffs, so both sides must also still have them. If boss and
    // target are both marked "A" but the target's buff has ended, the kill doesn't count; neither
    // does it if the boss can't be found.
    return boss && bossMark == ownMark && boss->HasBuff(bossMark) && Self->HasBuff(ownMark);
  }
};

}  // namespace ZoneServerLib::Scripting::Npc

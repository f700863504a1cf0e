// The kinds of dungeons. They differ in how they end, in their rewards, and in the fellows who help.
#include "base/Numbers.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "services/WebGameService/Dungeon.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Contracts/Messages/HitMessage.h"
#include "zone/Contracts/Messages/MapMessages.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/NoticeHelper.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Maps/FieldMap_Dungeon.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Quests/FocDialogManager.h"
#include "zone/Scripting/DungeonMapExtensions.h"
#include "zone/Scripts/Map/DungeonCommon.h"

#define DUNGEON(Name, ...) SCRIPT_CLASS(DungeonCommon, Name, __VA_ARGS__)

namespace ZoneServerLib::Scripting::Maps {
namespace {

using namespace DungeonMapExtensions;

// The rank by two conditions of the dungeon's row.
template <class Passes>
int32_t Grade(const FieldMap_Dungeon& map, Passes passes) {
  const IESClass& row = *const_cast<FieldMap_Dungeon&>(map).DungeonClass();
  // The better rank is tried first, and the caller decides what passing means. For clear times
  // with conditions 300 and 600, 250 seconds give rank 3, 450 give 2, and 700 give 1.
  if (passes(row.GetIntOrDefault("DungeonRank3Condition"))) return 3;
  return passes(row.GetIntOrDefault("DungeonRank2Condition")) ? 2 : 1;
}

void DismissFellows(Ptr<FieldObject> player) {
  if (const auto pc = player) pc->RemoveAllAndSuicideTmpFellow();
}

// Cleared with all phases; the rank depends on the time.

struct ClearTimeCommon : DungeonCommon {
  // OnStart compares this with the row's "ClearType" and fails the dungeon if they differ.
  ClearTimeCommon() { ClearType = "ClearTime"; }
  void OnUpdate(Ptr<FieldMap> self, double) override {
    const auto map = self->AsDungeonMap();
    // Each step runs only if the one before it is true, so the countdown to the end begins after
    // the last phase. IsEndReached is true only once, and so the rank and the clear come only
    // once.
    if (!map || !SetDungeonStart(*map) || !SetDungeonPhaseCount(*map) || !IsEndReached()) return;
    // The rank is set before the clear, so that it is on the map by the time the dungeon is
    // cleared.
    SetRewardRank(*map, Rank(*map));
    map->ClearDungeon(DungeonClearReason::Normal, 0, !IsMutipleDungeon);
  }
  virtual int32_t Rank(FieldMap_Dungeon& map) {
    // The time must be under the limit: exactly 300 seconds misses a condition of 300.
    return Grade(map, [&](int32_t seconds) { return Dungeon_age() < seconds; });
  }
};

// For several parties, whose players get the same faction.
template <class Base>
struct Multiple : Base {
  // With this flag OnStart asks for more than one player. The name needs `this->` because the base
  // depends on the template's parameter.
  Multiple() { this->IsMutipleDungeon = true; }
  void OnEnter(Ptr<FieldMap> self, Ptr<FieldObject> player) override {
    Base::OnEnter(self, player);
    player->Faction("LawDungeon");
  }
  // The faction is set to "Law" whatever it was before the player entered, as the old one isn't
  // kept.
  void OnLeave(Ptr<FieldMap>, Ptr<FieldObject> player) override { player->Faction("Law"); }
};

DUNGEON(ClearTime_Multiple, Multiple<ClearTimeCommon>) {};

DUNGEON(ClearTime_Single, ClearTimeCommon) {
  void OnEnter(Ptr<FieldMap> self, Ptr<FieldObject> player) override {
    ClearTimeCommon::OnEnter(self, player);
    const auto map = self->AsDungeonMap();
    const auto pc = player;
    // The fellow is made when the player enters, and only if the row names a "SupportFellow".
    if (map && pc) CreateDungeonFellow(*map, *pc);
  }
  void OnLeave(Ptr<FieldMap>, Ptr<FieldObject> player) override { DismissFellows(player); }
};

DUNGEON(NoCondition_Single, ClearTime_Single) {
  // Runs after the base's constructor and so replaces its "ClearTime". The phases and the fellow
  // work as in ClearTime_Single.
  NoCondition_Single() { ClearType = "NoCondition"; }
  int32_t Rank(FieldMap_Dungeon&) override { return 3; }
};

// Cleared with all phases while the defence target lives; the rank depends on its HP.

struct DefenseCommon : DungeonCommon {
  Str defenseTarget = "";
  int32_t DefenseTargetHandle = 0;
  bool IsTargetCheck = false;

  DefenseCommon() { ClearType = "DefenseObject"; }
  void OnStart(Ptr<FieldMap_Dungeon> self) override {
    DungeonCommon::OnStart(self);
    const IESClass& row = *self->DungeonClass();
    if (row.ContainsKey("DefenseTarget"))
      defenseTarget = row.GetString("DefenseTarget");
    else
      Logger::Log::Error("DefenseCommon", "OnStart - Not Found DefenseTarget");
  }
  void OnUpdate(Ptr<FieldMap> self, double) override {
    const auto map = self->AsDungeonMap();
    if (!map || !SetDungeonStart(*map)) return;
    // The target is searched by class name until it is found, and by its handle after that.
    // Another object of the same class can't take its place once it is gone.
    if (!IsTargetCheck && !defenseTarget.empty())
      if (const auto found = map->GetFieldObject([&](FieldObject& fo) { return fo.ClassName() == defenseTarget; })) {
        DefenseTargetHandle = found->Handle();
        IsTargetCheck = true;
      }
    // The phases move on before the target is checked, but a dead target still fails the dungeon
    // in the very update in which the last phase is done.
    const bool isDone = SetDungeonPhaseCount(*map);
    const auto target = IsTargetCheck ? map->GetFieldObject(DefenseTargetHandle) : nullptr;
    // A target not found yet counts as dead. It must therefore be on the map by the first update
    // in which the dungeon has started, and the row must name it.
    if (!target || target->HP() <= 0) {
      map->FailedDungeon(DungeonEndType::DefenseTargetDead, true);
      return;
    }
    if (!isDone || !IsEndReached()) return;
    const double percent = target->HP() / target->MaxHP() * 100;
    // Here the limit itself is enough: exactly 50 percent passes a condition of 50, unlike the
    // clear time, which must be below its limit.
    SetRewardRank(*map, Grade(*map, [&](int32_t least) { return percent >= least; }));
    map->ClearDungeon(DungeonClearReason::Normal, 0, true);
  }
};

DUNGEON(Defense_Multiple, Multiple<DefenseCommon>) {};
DUNGEON(Defense_Single, DefenseCommon) {};

// Quests.

DUNGEON(Dungeon_quest_boss) {
  int32_t _bossHandle = 0;
  bool _phaseEnd = false;

  Dungeon_quest_boss() { ClearType = "ClearTime"; }
  void OnCreate(Ptr<FieldMap> self) override {
    DungeonCommon::OnCreate(self);
    // The players leave at the second update after the end, where the base's 60 would keep them
    // for sixty calls more.
    AfterEndCount = 1;
  }
  void OnEnter(Ptr<FieldMap> self, Ptr<FieldObject> player) override {
    DungeonCommon::OnEnter(self, player);
    const auto map = self->AsDungeonMap();
    const auto dialogs = player->DialogManager();
    if (!map || !dialogs) return;
    // One string of the row holds both the movie's name and a flag, which are taken apart here. No
    // movie is played if the name is empty.
    const auto [movie, keepsPosition] = Util::StringParserNew::ToStringBool(map->DungeonClass()->GetStringOrDefault("MovieCategory"));
    if (!movie.empty()) dialogs->AddDialogMovie(movie, {}, keepsPosition);
  }
  void OnStart(Ptr<FieldMap_Dungeon> self) override {
    DungeonCommon::OnStart(self);
    if (const auto boss = CreateBoss(*self, "DungeonMap", "dungeon_quest_boss OnStart Error Not found Monster {0}"))
      _bossHandle = boss->Handle();
  }
  void OnUpdate(Ptr<FieldMap> self, double) override {
    const auto map = self->AsDungeonMap();
    if (!map) return;
    // Called only to set phase 1. Its result isn't used, as the end depends on the boss alone.
    SetDungeonStart(*map);
    // The boss counts as beaten once the map no longer has it. The flag stays set, so the
    // countdown in SetDungeonEnd goes on with each update.
    if (!map->GetFieldObject(_bossHandle)) _phaseEnd = true;
    if (_phaseEnd) SetDungeonEnd(*map);
  }
};

// Waits for quests that the player completes inside. The event's fellow gives a hint later.
struct JobQuestCommon : DungeonCommon {
  int32_t HintMsgCoolTime = 3;
  bool IsStartPhase = false, IsEventActive = false;

  JobQuestCommon() { ClearType = "ClearTime"; }
  void OnCreate(Ptr<FieldMap> self) override {
    DungeonCommon::OnCreate(self);
    // Three updates pass after the end, and the fourth makes the players leave.
    AfterEndCount = 3;
  }
  void OnLeave(Ptr<FieldMap>, Ptr<FieldObject> player) override { DismissFellows(player); }

 protected:
  // Goes to phase 1 without SetDungeonStart, so StartCount and IsStart play no part here.
  // Completing a quest is what starts these dungeons.
  void StartPhase(FieldMap_Dungeon& map) {
    SetDungeonPhase(map, 1);
    IsStartPhase = true;
  }
  void Hint(FieldMap_Dungeon& map, const Str& message) {
    if (!IsEventActive || HintMsgCoolTime < 0) return;
    // Counts down once per call: starting from 3, the fourth call sends the hint and leaves -1,
    // which stops later ones. An empty message uses up the countdown just the same.
    if (HintMsgCoolTime-- == 0 && !message.empty()) NoticeHelper::SendNoticeBroadcast(&map, message);
  }
  // Empty if there is none.
  static Str HintOf(FieldMap_Dungeon& map, int32_t fellow) {
    const auto hints = GetStringArray(*map.DungeonClass(), "EventFellowNoticeMsg_Hint");
    // `fellow` is the index from CreateEventFellow. The row may have fewer hints than fellows, so
    // it is checked against the size.
    return fellow < static_cast<int32_t>(hints.size()) ? hints[fellow] : Str("");
  }
};

DUNGEON(JobQuestDungeon_Common, JobQuestCommon) {
  int32_t playerHandle = 0, EventCoolTime = 20;
  bool IsEventStart = false;
  Str PhaseCountByQuestClear = "", EventStartByQuestClear = "", hintMessage = "";

  void OnCreate(Ptr<FieldMap> self) override {
    JobQuestCommon::OnCreate(self);
    if (const auto map = self->AsDungeonMap()) EventCoolTime = map->DungeonClass()->GetIntOrDefault("EventCoolTime", 20);
  }
  void OnEnter(Ptr<FieldMap> self, Ptr<FieldObject> player) override {
    JobQuestCommon::OnEnter(self, player);
    // OnUpdate looks for this player. If another one enters, that handle replaces it.
    playerHandle = player->Handle();
  }
  void OnStart(Ptr<FieldMap_Dungeon> self) override {
    JobQuestCommon::OnStart(self);
    PhaseCountByQuestClear = self->DungeonClass()->GetStringOrDefault("PhaseCountByQuestClear");
    EventStartByQuestClear = self->DungeonClass()->GetStringOrDefault("EventStartByQuestClear");
  }
  void CompleteQuest(Ptr<FieldMap_Dungeon> self, Ptr<FieldObject>, std::string_view questName) override {
    // The two tests are separate, so one quest may both start the phases and release the event.
    if (questName == PhaseCountByQuestClear) StartPhase(*self);
    if (questName == EventStartByQuestClear) IsEventStart = true;
  }
  void OnUpdate(Ptr<FieldMap> self, double) override {
    const auto map = self->AsDungeonMap();
    if (!map) return;
    const auto player = playerHandle ? map->GetFieldObject(playerHandle) : nullptr;
    // Checked before the phases have begun, too: if the player is gone while the quest is still
    // open, the dungeon fails.
    if (!player) {
      Logger::Log::Error("JobQuestDungeon_Common", "Error Not found player");
      map->FailedDungeon(DungeonEndType::NotFoundPlayer, true);
      return;
    }
    if (!IsStartPhase) return;
    // The cool time runs only once the phases have started and the event's quest is complete. With
    // 20, twenty updates pass and the next one brings the fellow. IsEventActive keeps it from
    // coming twice.
    if (IsEventStart && !IsEventActive && EventCoolTime-- <= 0) {
      // The drawn index picks the hint that fits the fellow. As the fellow is new, the phase check
      // just below skips it this once.
      hintMessage = HintOf(*map, CreateEventFellow(*map, *player));
      IsEventActive = true;
    }
    const bool isDone = SetDungeonPhaseCount(*map);
    // Comes before the end is handled, so the hint's countdown moves on in the final updates as
    // well.
    Hint(*map, hintMessage);
    if (isDone) SetDungeonEnd(*map);
  }
};

DUNGEON(JobQuestDungeon_QuestClear, JobQuestCommon) {
  Str hintMessage = "";

  void CompleteQuest(Ptr<FieldMap_Dungeon> self, Ptr<FieldObject> pc, std::string_view questName) override {
    // IsEventActive also guards against the quest being completed again, which would set the phase
    // back to 1 and create another fellow.
    if (IsEventActive || questName != self->DungeonClass()->GetStringOrDefault("PhaseCountByQuestClear")) return;
    StartPhase(*self);
    // The fellow comes at once here, without the cool time of JobQuestDungeon_Common.
    hintMessage = HintOf(*self, CreateEventFellow(*self, *pc));
    IsEventActive = true;
  }
  void OnUpdate(Ptr<FieldMap> self, double) override {
    const auto map = self->AsDungeonMap();
    if (!map || !IsStartPhase) return;
    const bool isDone = SetDungeonPhaseCount(*map);
    Hint(*map, hintMessage);
    if (isDone) SetDungeonEnd(*map);
  }
};

// Cleared with the boss; the rank depends on the damage.

DUNGEON(Raid_Single) {
  // A _bossHandle of 0 means that there is no boss, and OnUpdate then does nothing.
  // _eventActiveCount is how many events it takes to give the player the buff.
  int32_t _eventCheckCount = 0, _eventActiveCount = 1, _bossHandle = 0;
  double _bossPoint = 0;

  void OnCreate(Ptr<FieldMap> self) override {
    DungeonCommon::OnCreate(self);
    const auto map = self->AsDungeonMap();
    if (!map) return;
    _eventActiveCount = map->DungeonClass()->GetIntOrDefault("EventActiveCount", 1);
    RaidDungeon_InitBossPoint(*map);
  }
  void OnStart(Ptr<FieldMap_Dungeon> self) override {
    DungeonCommon::OnStart(self);
    // CreateBoss logs an unknown name itself. The name is needed here for the other case, an NPC
    // that is in the table but couldn't be created.
    const Str name = self->DungeonClass()->GetStringOrDefault("BossName");
    if (const auto boss = CreateBoss(*self, "FieldMap_Dungeon", "CreateRaidBoss() Error Not found Monster {0}"))
      _bossHandle = boss->Handle();
    else if (IES::IESTableManager::GetClass("Npc", name))
      Logger::Log::Error("FieldMap_Dungeon", "CreateRaidBoss() Error Fail To Create Monster {0}", name);
  }
  void OnUpdate(Ptr<FieldMap> self, double) override {
    const auto map = self->AsDungeonMap();
    if (!map || !_bossHandle) return;
    const auto boss = map->GetFieldObject(_bossHandle);
    // Either sign is enough, since a beaten boss may still be on the map with no HP or be gone
    // from it.
    if (!boss || boss->HP() <= 0) Clear(*map, DungeonClearReason::BossKill);
  }
  // An end for another reason goes the same way, so the damage done so far still earns a rank.
  void OnEnd(Ptr<FieldMap_Dungeon> self, DungeonClearReason reason) override { Clear(*self, reason); }
  void OnRecv(Ptr<FieldMap> self, Ptr<IMessageTarget>, std::string_view msgId, Ptr<MessageBase> msgBody) override {
    if (msgId == FieldMapMsg::bossPoint) {
      const auto hit = IES::As<DamageMessage>(msgBody);
      if (!hit) return;
      // Each hit is made a whole number before it is added, so the total has no fractions. The map
      // is given the new total, not the single hit.
      _bossPoint += ToInt(hit->damage);
      RaidDungeon_AddBossPoint(*self, _bossPoint);
    } else if (msgId == FieldMapMsg::rankDungeonEvent) {
      if (const auto event = IES::As<RankDungeonEventMessage>(msgBody)) CountEvent(*self, event->bossName);
    } else if (msgId == FieldMapMsg::rankDungeonEventTimeOut) {
      // Events must come together before the time is out, or counting starts from zero again.
      _eventCheckCount = 0;
    }
  }

 private:
  void Clear(FieldMap_Dungeon& map, DungeonClearReason reason) {
    // The points must be above the condition: exactly 1,000 misses a condition of 1,000.
    SetRewardRank(map, Grade(map, [&](int32_t points) { return _bossPoint > points; }));
    map.ClearDungeon(reason, ToInt(_bossPoint), true);
  }
  void CountEvent(FieldMap& map, RankDungeonEventMessage::BossName boss) {
    // Counted before the test: with 3, the third event goes on and the first two return here.
    if (++_eventCheckCount < _eventActiveCount) return;
    // Reset before the players are looked up, so a full count is spent even if nobody is there to
    // get the buff.
    _eventCheckCount = 0;
    const auto players = map.GetFieldPlayer();
    if (players.empty()) return;
    // Only the first player gets the buff, which suits a dungeon for one, while the notice goes to
    // the map.
    BuffHelper::AddWithApply(players[0], "RankDungeon_KillTarget", {.applyType = "Force"});
    NoticeHelper::SendNoticeBroadcast(
        &map, boss == RankDungeonEventMessage::BossName::Bramble ? "RankDungeon_EventActive_Bramble" : "RankDungeon_EventActive_Neop");
  }
};

}  // namespace
}  // namespace ZoneServerLib::Scripting::Maps

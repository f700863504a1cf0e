// Static NPCs that carry out the phases of dungeons: each acts in its own phase, and when it is done the dungeon moves on.
#include <cmath>

#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/Collections.h"
#include "foundation/Util/StringParserNew.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/DOTHelper.h"
#include "zone/Contracts/Messages/MapMessages.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/MoreLinq.h"
#include "zone/Contracts/NoticeHelper.h"
#include "zone/Maps/FieldMap_Dungeon.h"
#include "zone/Quests/FocDialogManager.h"
#include "zone/Scripting/DungeonMapExtensions.h"
#include "zone/Scripting/ScriptUtil.h"
#include "zone/Scripts/Npc/NpcTools.h"
#include "zone/Scripts/StaticNpc/StaticNpcBase.h"

namespace ZoneServerLib::Scripting::StaticNpc {

using GameCommon::MongenType;

// Runs the stages of a dungeon as objects on the map that look at its phase with their updates. A
// step mostly waits until the phase equals its ActivePhase, does its work and ends in Clear, which
// can count it for the phase and starts the next action. Monster steps mark what they spawn with
// their own handle and learn of deaths through the dungeonPhaseCount message. Updates keep coming
// after a step is done, so flags in the steps hold what has already happened. Wall_Phase stands
// apart: it follows the phase but moves nothing on.
struct DungeonStep : StaticNpcBase {
 protected:
  // The dungeon; null on other maps.
  Ptr<FieldMap_Dungeon> Dungeon() const {
    const auto map = Self->CurrentMap();
    return map ? map->AsDungeonMap() : nullptr;
  }
  bool IsActivePhase(FieldMap& map) const { return DungeonMapExtensions::GetDungeonPhase(map) == Self->GetIntOrDefault("ActivePhase"); }
  // Ends this step: counts it for the phase if `counts`, and starts the next step of the sequence.
  void Clear(FieldMap_Dungeon& map, bool counts = true) {
    if (Self->GetBool("PhaseClearCheck") && counts) DungeonMapExtensions::IncreaseDungeonCountPerPhase(map);
    DungeonMapExtensions::NextAction(&map, *Self, "ActionKeyName");
  }

  // Adds the static NPC that shows players where to go.
  void AddMarker() {
    // Steps call this with each update, so the flag stops a second marker. It is set even if
    // creation fails: there is one attempt.
    if (isMarked_ || Self->GetStringOrDefault("StaticNpcName").empty()) return;
    const auto marker = ScriptLib::Util::CreateStaticNPC(*Self->CurrentMap(), Self->GetString("StaticNpcName"), Self->Position(), 0);
    marker_ = marker ? marker->Handle() : 0;
    isMarked_ = true;
  }
  // Can be called again and again: after the first time marker_ is 0. isMarked_ stays true, so the
  // marker doesn't come back.
  void RemoveMarker() {
    if (marker_ == 0) return;
    if (const auto marker = Neighbour(*Self, marker_)) marker->Suicide();
    marker_ = 0;
  }
  // A place around one of the anchors, or else around itself.
  Vec2 GetGenPosition() {
    const auto anchors = Self->ContainsKey("GenAnchorList") ? IES::GetVec2Array(*Self, "GenAnchorList") : Seq<Vec2>(empty);
    return BattleFunc::GetRandomPosition(*Self->CurrentMap(), anchors.empty() ? Self->Position() : Util::RandomSelect(anchors),
                                         Self->GetIntOrDefault("GenRange"));
  }

 private:
  bool isMarked_ = false;
  int32_t marker_ = 0;
};

// Monsters.

struct DungeonPhaseInfo {
  MongenType mongenType{};
  int32_t PhaseGenCount = 0, NpcGenCount = 0, DeadCount = 0;    // to make, made, dead
  // GenInterval 0 means no waiting. IntervalCheckTime counts the updates since the last spawn;
  // GenTime serves the steps with a time limit.
  int32_t GenInterval = 0, IntervalCheckTime = 0, GenTime = 0;  // updates
  Seq<Str> NpcCls;                                              // null if one is unknown: the step then does nothing
  size_t DirectPosIndex = 0;
  // IsTriggerActive is more than a notice flag: it also remembers that a player has come.
  bool IsActiveEnd = false, IsStartNoticeActive = false, IsTriggerActive = false, IsEndNoticeActive = false;
};

struct MongenDungeonBase : DungeonStep {
  void OnInitialize() override {
    _phaseInfo.NpcCls = GetDungeonModuleNpcCls();
    _phaseInfo.PhaseGenCount = Self->GetIntOrDefault("PhaseGenCount");
    _phaseInfo.mongenType = Self->GetEnumOrDefault("MongenType", MongenType::Immediately);
    // For other types GenInterval stays 0, which IsGenTime takes as ready with each update.
    if (_phaseInfo.mongenType == MongenType::Interval) _phaseInfo.GenInterval = Self->GetIntOrDefault("GenInterval");
  }
  // Doesn't react to clicks.
  void OnReceiveScriptMsg(Ptr<IMessageTarget>, std::string_view msgId, Ptr<ScriptMsgBase>) override {
    if (msgId == ScriptMsg::dungeonPhaseCount) OnDungeonPhaseCount();
  }
  // A monster that it spawned has died.
  virtual void OnDungeonPhaseCount() {}

 protected:
  // The dungeon during the step's own phase, else null.
  Ptr<FieldMap_Dungeon> ActiveDungeon() {
    const auto map = Dungeon();
    return map && !_phaseInfo.NpcCls.IsNull() && IsActivePhase(*map) ? map : nullptr;
  }
  // isDone is set even when there is no text to send. SetTriggerCheckAndNotice relies on that:
  // IsTriggerActive must turn true without a TriggerNoticeMsg too.
  void Notify(const char* key, bool& isDone) {
    if (isDone) return;
    isDone = true;
    if (const Str notice = Self->GetStringOrDefault(key); !notice.empty()) NoticeHelper::SendNoticeBroadcast(Self->CurrentMap(), notice);
  }
  // Whether a player has come near the trigger.
  bool SetTriggerCheckAndNotice() {
    Notify("StartNoticeMsg", _phaseInfo.IsStartNoticeActive);
    // Once the trigger is active it stays so, even if the players leave again.
    if (!_phaseInfo.IsTriggerActive && Self->CurrentMap()->EnumeratePCCount(Self->Position(), Self->GetIntOrDefault("ActiveRange", 5)) > 0)
      Notify("TriggerNoticeMsg", _phaseInfo.IsTriggerActive);
    return _phaseInfo.IsTriggerActive;
  }
  // The spawning update counts as part of the interval, hence the - 1. With GenInterval 3 the
  // counter goes 0, 1, 2 and the third update spawns.
  bool IsGenTime() const { return _phaseInfo.GenInterval == 0 || _phaseInfo.IntervalCheckTime >= _phaseInfo.GenInterval - 1; }

  // Spawns one monster. False if there was no place for it.
  bool SetDungeonModuleMogen(FieldMap_Dungeon& map) {
    if (_phaseInfo.NpcCls.empty()) return false;
    Vec2 position = GetGenPosition();
    // Fixed places replace the random one and are used in turn: two places give 0, 1, 0, 1. The
    // index moves on even if the spawn fails, so the next attempt takes the next place.
    if (const auto places = Self->ContainsKey("GenDirectPos") ? IES::GetVec2Array(*Self, "GenDirectPos") : Seq<Vec2>(empty);
        !places.empty())
      position = places[_phaseInfo.DirectPosIndex++ % places.size()];
    const double angle = Self->ContainsKey("GenNpcAngle") ? Self->GetInt("GenNpcAngle") : 0;
    const auto monster =
        ScriptLib::Util::CreateNPC(map, Util::RandomSelect(_phaseInfo.NpcCls), position, angle, map.DungeonClass()->GetInt("DungeonLevel"));
    if (!monster) return false;
    monster->Set("DungeonModuleHandle", Self->Handle());
    if (Self->ContainsKey("BTFileName")) monster->SetBehavior(Self->GetString("BTFileName"));
    if (Self->ContainsKey("AttackToPos")) monster->Set("PatrolPoint", Self->GetString("AttackToPos"));
    return true;
  }

  DungeonPhaseInfo _phaseInfo;

 private:
  Seq<Str> GetDungeonModuleNpcCls() {
    // A missing MonsterName and an unknown name both give a null list, so ActiveDungeon returns
    // null and the step stays idle. One unknown name is enough to drop the good ones as well.
    if (!Self->ContainsKey("MonsterName")) return {};
    const auto names = IES::GetStringArray(*Self, "MonsterName");
    for (const Str& name : names) {
      if (IES::IESTableManager::GetClass("Npc", name)) continue;
      Logger::Log::Warn("MongenDungeonBase", "not found npc in MonsterName : {0}, {1}", Self->ToString(), name);
      return {};
    }
    return names;
  }
};

// Done when enough of its monsters are dead.
STATIC_NPC(MongenDungeonPhase, MongenDungeonBase) {
  void OnUpdate(double) override {
    auto& info = _phaseInfo;
    if (info.IsActiveEnd) {
      if (Dungeon()) Notify("EndNoticeMsg", info.IsEndNoticeActive);
      return;
    }
    const auto map = ActiveDungeon();
    // The check stands before waitsForPlayers because it also sends the notices. Swapped, a step
    // that doesn't wait would send neither the start nor the trigger notice.
    if (!map || (!SetTriggerCheckAndNotice() && waitsForPlayers)) return;
    AddMarker();
    // A monster that found no place is tried again: without it the phase would never end.
    if (info.NpcGenCount >= info.PhaseGenCount) return;
    if (info.mongenType == MongenType::Immediately) {
      // Adds 1 for each monster made. With PhaseGenCount 5 and one failure, NpcGenCount is 4, and
      // the next update tries one more.
      for (int32_t left = info.PhaseGenCount - info.NpcGenCount; left > 0; --left) info.NpcGenCount += SetDungeonModuleMogen(*map);
    } else if (!IsGenTime()) {
      ++info.IntervalCheckTime;
    } else if (SetDungeonModuleMogen(*map)) {
      ++info.NpcGenCount;
      // Reset only after a success: a failed spawn leaves the counter at its end, so the next
      // update tries again.
      info.IntervalCheckTime = 0;
    }
  }
  void OnDungeonPhaseCount() override {
    const auto map = Dungeon();
    if (!map || ++_phaseInfo.DeadCount < _phaseInfo.PhaseGenCount) return;
    _phaseInfo.IsActiveEnd = true;
    RemoveMarker();
    // The phase may have moved on by the last death. With countsInPhaseOnly such a late end isn't
    // counted, but the next action still starts.
    Clear(*map, !countsInPhaseOnly || IsActivePhase(*map));
  }

 protected:
  bool waitsForPlayers = false, countsInPhaseOnly = false;
};
STATIC_NPC(MongenDungeonPhase_ActivePhaseCheck, MongenDungeonPhase) {
  MongenDungeonPhase_ActivePhaseCheck() { countsInPhaseOnly = true; }
};
STATIC_NPC(MongenDungeonPhase_Trigger, MongenDungeonPhase) {
  MongenDungeonPhase_Trigger() { waitsForPlayers = true; }
};

// Done when the time is over; reports that again with each update until the phase ends.
STATIC_NPC(MongenDungeonPhase_TimeLimit, MongenDungeonBase) {
  void OnUpdate(double) override {
    auto& info = _phaseInfo;
    const auto map = ActiveDungeon();
    if (!map || !Begins()) return;
    // Looked at before spawning, so nothing new appears in the update that ends the step. GenTime
    // isn't reset, which makes later updates in the phase end up here again.
    if (info.GenTime >= Self->GetIntOrDefault("PhaseGenTimeLimit")) {
      for (const auto& fo : map->EnumerateNPC(Self->Position(), 30))
        if (fo->GetIntOrDefault("DungeonModuleHandle") == Self->Handle()) fo->Suicide();
      RemoveMarker();
      return Clear(*map);
    }
    const int32_t limit = Self->GetIntOrDefault("PhaseGenCountLimit");
    if (limit != 0 && info.NpcGenCount >= limit) return;
    if (!IsGenTime()) {
      ++info.IntervalCheckTime;
    } else if (HasRoom(*map) && SetDungeonModuleMogen(*map)) {
      ++info.NpcGenCount;
      // A full place or a failed spawn leaves the counter as it is, so a monster can come as soon
      // as there is room.
      info.IntervalCheckTime = 0;
    }
    ++info.GenTime;
  }

 protected:
  // Here the trigger matters only for its notice; the step starts with its phase, whether or not a
  // player is near.
  virtual bool Begins() {
    SetTriggerCheckAndNotice();
    return true;
  }
  virtual bool HasRoom(FieldMap&) { return true; }
};
STATIC_NPC(MongenDungeonPhase_Trigger_TimeLimit, MongenDungeonPhase_TimeLimit) {
 protected:
  // The marker comes before the check, since it has to show players the way to the trigger. Until
  // one arrives neither time nor spawning begins.
  bool Begins() override {
    AddMarker();
    return SetTriggerCheckAndNotice();
  }
  bool HasRoom(FieldMap& map) override {
    const int32_t limit = Self->GetIntOrDefault("LimitMaxCount"), range = Self->GetIntOrDefault("GenRange");
    // Compares squares, which spares a root. It counts by class, so monsters of the same class
    // from another step take up room too. With LimitMaxCount 10, nine leave room for one more.
    return limit == 0 || map.GetFieldObjectsCount([&](FieldObject& fo) {
      return fo.Position().SqrDistanceTo(Self->Position()) <= range * range && _phaseInfo.NpcCls.Contains(fo.ClassName());
    }) < limit;
  }
};

// Other steps.

// Done when a player reaches the place.
STATIC_NPC(MoveDungeonPhase, DungeonStep) {
  void OnUpdate(double) override {
    const auto map = Dungeon();
    if (!map) return;
    if (!Self->ContainsKey("ActivePhase")) return Logger::Log::Error("MoveDungeonPhase", "MsgDungeonPhase Error Not Found ActivePhase");
    if (IsActiveEnd || !IsActivePhase(*map)) return;
    if (!IsStartNotice) Notify("StartNoticeMsg");
    IsStartNotice = true;
    if (map->EnumeratePCCount(Self->Position(), Self->GetOrDefault("ActiveRange", 4)) == 0) return;
    Notify("TriggerNoticeMsg");
    // Keeps later updates from clearing the step again while the phase is still the same.
    IsActiveEnd = true;
    Clear(*map);
  }

 private:
  void Notify(const char* key) {
    if (Self->ContainsKey(key)) NoticeHelper::SendNoticeBroadcast(Ptr<FieldObject>(Self), Self->GetString(key));
  }

  bool IsStartNotice = false, IsActiveEnd = false;
};

struct MovieStep : DungeonStep {
 protected:
  Seq<Ptr<FieldObject>> PlayersInRange(FieldMap& map) { return map.EnumeratePC(Self->Position(), Self->Get("ActiveRange")); }
  void Show(const Seq<Ptr<FieldObject>>& players, bool evenWithoutCategory) {
    // One string holds both the category and the flag. An empty category stops here unless the
    // caller wants the movie regardless.
    const auto [category, doNotSync] = Util::StringParserNew::ToStringBool(Self->GetStringOrDefault("MovieCategory"));
    if (category.empty() && !evenWithoutCategory) return;
    for (const auto& pc : players)
      if (const auto dialogs = pc->DialogManager()) dialogs->AddDialogMovie(category, {}, doNotSync);
  }
};

// Shows the movie to the first players near by. Moves the dungeon on itself, whatever its phase.
STATIC_NPC(MovieDungeonPhase_Trigger_Rank, MovieStep) {
  void OnUpdate(double) override {
    const auto map = Dungeon();
    if (!map || IsNextAction) return;
    AddMarker();
    const auto players = PlayersInRange(*map);
    if (players.empty()) return;
    Show(players, false);
    RemoveMarker();
    IsNextAction = true;
    // Calls NextAction itself instead of Clear, so this step isn't counted for a phase, whatever
    // its PhaseClearCheck says.
    DungeonMapExtensions::NextAction(map, *Self, "ActionKeyName");
    if (map->ContainsKey("DungeonPhase")) DungeonMapExtensions::IncreaseDungeonPhase(*map);
  }

 private:
  bool IsNextAction = false;
};

// Shows the movie to the whole party. Reports again with each update until the phase ends.
STATIC_NPC(MovieDungeonPhase_Trigger_Single, MovieStep) {
  void OnUpdate(double) override {
    const auto map = Dungeon();
    if (!map) return;
    if (!Self->ContainsKey("ActivePhase"))
      return Logger::Log::Error("StaticNpc", "MovieDungeonPhase_Trigger_Single Error Not Found ActivePhase");
    // Has to stand before the phase test, which returns for any phase but its own.
    if (DungeonMapExtensions::GetDungeonPhase(*map) > Self->GetInt("ActivePhase")) RemoveMarker();
    if (!IsActivePhase(*map)) return;
    AddMarker();
    // The flag limits the movie to one showing, while Clear below runs with each update in the
    // phase. One player in range is enough for all to see it.
    if (!IsPhaseEnd) {
      if (PlayersInRange(*map).empty()) return;
      Show(map->GetFieldPlayer(), true);
      IsPhaseEnd = true;
    }
    Clear(*map);
  }

 private:
  bool IsPhaseEnd = false;
};

// Takes the party to another place.
STATIC_NPC(OffMeshDungeonPhase, DungeonStep) {
  void OnUpdate(double) override {
    const auto map = Dungeon();
    if (!map || IsActiveEnd || !Self->ContainsKey("ActivePhase") || !IsActivePhase(*map)) return;
    IsActiveEnd = true;
    const Vec2 to = IES::GetVec3(*Self, "DestPos", {}).XZ(), look = MoreLinq::GetDirOrDefault(*Self, "LookDir");
    for (const auto& pc : map->GetFieldPlayer()) {
      if (const auto dialogs = pc->DialogManager()) dialogs->AddDialogMovie("default");
      WarpDestMessage warp;
      warp.x = to.X;
      warp.y = to.Y;
      warp.lookX = look.X;
      warp.lookY = look.Y;
      pc->Warp(&warp, true);
    }
    Clear(*map);
  }

 private:
  bool IsActiveEnd = false;
};

// Places one static NPC in its phase and then rests. It works on maps that aren't dungeons as
// well, and it doesn't call Clear, so it doesn't move the dungeon on.
STATIC_NPC(StaticNpcGenDungeonPhase, DungeonStep) {
  void OnUpdate(double) override {
    const auto map = Self->CurrentMap();
    if (!map || IsGenEnd || !Self->ContainsKey("ActivePhase") || !Self->ContainsKey("StaticNpcName") || !IsActivePhase(*map)) return;
    ScriptLib::Util::CreateStaticNPC(*map, Self->GetString("StaticNpcName"), GetGenPosition(), Self->GetIntOrDefault("GenNpcAngle"));
    IsGenEnd = true;
  }

 private:
  bool IsGenEnd = false;
};

// A wall that opens in a phase. Until then it may hurt characters that collide with it, once per update.
STATIC_NPC(Wall_Phase) {
  void OnUpdate(double) override {
    const auto map = Self->CurrentMap();
    // Tests for at least DeactivatePhase, so the wall also opens if that phase was passed between
    // two updates.
    if (map && Self->ContainsKey("DeactivatePhase") && map->ContainsKey("DungeonPhase") &&
        DungeonMapExtensions::GetDungeonPhase(*map) >= Self->GetInt("DeactivatePhase"))
      return Self->Suicide();
    collisionEnable = true;
  }
  void OnReceiveScriptMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<ScriptMsgBase>) override {
    const auto other = ObjectOf(sender);
    // collisionEnable belongs to the wall, not to the character: after the first hit everybody
    // else is spared until the next update. The damage is 5% of maximum HP, rounded down: 1250
    // gives 62.
    if (msgId != ScriptMsg::collided || !collisionEnable || !other || !Self->GetBoolOrDefault("CollisionDamage")) return;
    collisionEnable = false;
    // A wall has no level and no powers that damage could depend on.
    DOTHelper::SendMessage(other, std::floor(other->MaxHP() * 0.05), Self->Handle(), GameCommon::EDamageType::Melee, {}, {});
  }

 private:
  bool collisionEnable = true;
};
STATIC_NPC(Wall) {};

}  // namespace ZoneServerLib::Scripting::StaticNpc

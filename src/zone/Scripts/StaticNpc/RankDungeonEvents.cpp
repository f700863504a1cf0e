// The side events of ranking dungeons, one after another: monsters or objects come, the players have a while to do what the
// event asks for, and if they do, the bosses get weaker.
#include "base/Format.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/RAND.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Contracts/NoticeHelper.h"
#include "zone/Maps/FieldMap_Dungeon.h"
#include "zone/Scripting/DungeonMapExtensions.h"
#include "zone/Scripting/ScriptUtil.h"
#include "zone/Scripts/Npc/NpcTools.h"
#include "zone/Scripts/StaticNpc/StaticNpcBase.h"

namespace ZoneServerLib::Scripting::StaticNpc {

using IES::IESTableManager::GetClass;

// Runs one event after another in a cycle: wait, place the objects, count down the time, clean up.
// OnInitialize checks the data once, and OnUpdate drives everything after that. Derived classes
// can't override the cycle itself, only steps that it calls, from Prepare and TakePlaces before
// the objects are made to OnWon and OnEnd at the close. Placed objects carry OwnerHandle, by which
// they are found and removed. An event is won when the map's EventEndCount equals the number of
// targets really created, so that count is set back to 0 between events.
class RankDungeonEventController : public StaticNpcBase {
 public:
  void OnInitialize() final { isReady_ = Initialize(); }
  void OnEnteredMap() final {
    if (const auto map = Dungeon()) DungeonMapExtensions::RankDungeon_SetEndCount(*map, 0);
  }
  void OnUpdate(double) final {
    const auto map = Dungeon();
    if (!map || !isReady_ || CountDown(EventCoolTime)) return;
    // If Create fails, IsCreateNpc stays false and the next update tries again.
    if (!IsCreateNpc && !Create(*map)) return;
    // Without a target nothing could be won, so such an event closes at once.
    if (EventTime >= 1 && goal_ > 0) {
      const bool isWon = IsWon(*map);
      if (EventTime == 10) {
        if (Self->ContainsKey("EventEndCountMsg"))
          Notify(Self->GetString("EventEndCountMsg"), {"10"});
        else
          Notify("EventNotice_EndCount");
      }
      --EventTime;
      // A win falls through and closes the event in the same update. When the time reaches 0
      // without a win this still returns, and the next update closes it.
      if (!isWon) return;
    }
    // Asked anew because a win may come after the time has reached 0. It must come before
    // EventInitialize, which sets the count back.
    if (IsWon(*map)) OnWon(*map);
    for (const auto& fo : map->GetFieldObjects([&](FieldObject& fo) { return fo.GetIntOrDefault("OwnerHandle") == Self->Handle(); }))
      fo->Suicide();
    EventInitialize(*map);
  }

 protected:
  explicit RankDungeonEventController(const char* type) : type_(type) {}

  virtual bool ReadOwnData() { return true; }
  // Called before the event's monsters are spawned.
  virtual bool Prepare(FieldMap& map) { return true; }
  virtual int32_t DrawGoal(int32_t count) { return count; }
  virtual Str DrawClass(bool isTarget) { return Draw(CreateNpcNames); }
  virtual void Mark(FieldObject& fo, bool isTarget) {}
  virtual Seq<Vec2> TakePlaces(FieldMap& map, int32_t count) {
    return CreatePosList.empty() ? RandomPlaces(map, count, 8) : CreatePosList;
  }
  virtual void KeepPlaces(const Seq<Vec2>& left) {}
  virtual void OnWon(FieldMap& map) {
    for (const auto& boss : Bosses(map)) Reward(boss);
  }
  virtual void OnEnd() {}

  // Logs once that the event's data is invalid.
  bool Fail(std::string_view text, const Str& name = {}) {
    // Also stops the updates when the failure comes from Prepare, long after Initialize.
    isReady_ = false;
    Logger::Log::Error(Format("RankDungeonEventController_{0}", type_), text, name);
    return false;
  }
  void Notify(std::string_view notice, const Seq<Str>& args = Seq<Str>(empty)) {
    NoticeHelper::SendNoticeBroadcast(Ptr<FieldObject>(Self), notice, args);
  }
  // The list must have more than `from` entries. The end is exclusive, so `from` 1 with three
  // names gives index 1 or 2.
  template <class T>
  T Draw(const Seq<T>& list, size_t from = 0) {
    return list[_generator.RangeInt(static_cast<int32_t>(from), static_cast<int32_t>(list.size()))];
  }
  Seq<Vec2> RandomPlaces(FieldMap& map, int32_t count, double defaultRange) {
    Seq<Vec2> places{empty};
    for (int32_t i = 0; i < count; ++i)
      places.Add(BattleFunc::GetRandomPosition(map, Self->Position(), Self->GetOrDefault("EventObjectRandomPosRange", defaultRange)));
    return places;
  }
  // RangeInt doesn't return its upper bound. With a base of 3 and bounds 2 and 4 the most is 3 + 3
  // = 6; with both bounds 2, std::max makes it 3 + 2 = 5.
  int32_t MaxCount() const { return BaseCount + std::max(MinAddCount, MaxAddCount - 1); }
  static Seq<Ptr<FieldObject>> Bosses(FieldMap& map) {
    return map.GetFieldObjects([](FieldObject& fo) { return fo.GetBoolOrDefault("IsRankDungeonBoss"); });
  }
  void Reward(Ptr<FieldObject> boss) {
    const Str buff = Self->GetString("EventBossBuff");
    if (GetClass("Buff", buff)) GiveBuff(Self, boss, buff);
    Notify(Self->GetStringOrDefault("EventClearMsg", "EventNotice_End"));
  }

  Util::RANDInstance _generator;
  Seq<Str> CreateNpcNames{empty};
  Seq<Vec2> CreatePosList{empty};
  bool isStatic_ = false;  // the names are those of static NPCs

 private:
  Ptr<FieldMap_Dungeon> Dungeon() const {
    const auto map = Self->CurrentMap();
    return map ? map->AsDungeonMap() : nullptr;
  }

  bool Initialize() {
    if (!Self->ContainsKey("EventTime")) return Fail("OnInitialize Not Found EventTime");
    EventTime = Self->GetInt("EventTime");
    // The event would be over before its monsters are on the map, and they would stay.
    if (EventTime < 1) return Fail("OnInitialize Not Correct EventTime");
    EventCoolTime = _generator.RangeInt(40, 51);
    if (Self->GetStringOrDefault("EventType") != type_) return Fail("OnInitialize Not Correct EventType");
    BaseCount = Self->GetIntOrDefault("EventObjBaseCount", 1);
    MinAddCount = Self->GetIntOrDefault("EventObjMinAddCount");
    MaxAddCount = Self->GetIntOrDefault("EventObjMaxAddCount", 1);
    if (MaxAddCount < MinAddCount) return Fail("OnInitialize Not Correct EventObjMaxAddCount");
    const bool isObject = std::string_view(type_) == "CreateObject";
    // Only CreateObject may use static NPCs, and EventNpcName takes precedence if both keys are
    // there.
    isStatic_ = isObject && !Self->ContainsKey("EventNpcName");
    CreateNpcNames = IES::GetStringArray(*Self, isStatic_ ? "EventStaticNpcName" : "EventNpcName");
    if (CreateNpcNames.empty()) return Fail("OnInitialize Not Found EventNpcName");
    for (const Str& name : CreateNpcNames)
      if (!GetClass(isStatic_ ? "StaticNpc" : "Npc", name))
        return Fail(isStatic_  ? "OnInitialize Not Found EventStaticNpc ClassName {0}"
                    : isObject ? "OnInitialize Not Found EventNpc ClassName {0}"
                               : "OnUpdate Not Found EventNpc ClassName {0}",
                    name);
    if (Self->ContainsKey("EventObjectPos")) CreatePosList = IES::GetVec2Array(*Self, "EventObjectPos");
    return ReadOwnData();
  }

  bool Create(FieldMap_Dungeon& map) {
    if (!Prepare(map)) return false;
    const int32_t count = BaseCount + _generator.RangeInt(MinAddCount, MaxAddCount);
    auto places = TakePlaces(map, count);
    if (static_cast<int32_t>(places.size()) < count) {
      Logger::Log::Error(Format("RankDungeonEventController_{0}", type_), "OnUpdate Not Enough EventObjectPos");
      return false;
    }
    const int32_t wanted = DrawGoal(count);
    goal_ = 0;
    for (int32_t i = 0; i < count; ++i) {
      // A place is taken out of the list once drawn, so it isn't drawn again for this event.
      const int32_t place = _generator.RangeInt(0, static_cast<int32_t>(places.size()));
      const Vec2 position = places[place];
      places.RemoveAt(place);
      // Targets are made first. If 2 of 4 are wanted and the second object fails, goal_ is still
      // 1, so the third becomes a target and the fourth doesn't.
      const bool isTarget = goal_ < wanted;
      const Str name = DrawClass(isTarget);
      const auto fo = isStatic_ ? ScriptLib::Util::CreateStaticNPC(map, name, position, 0)
                                : ScriptLib::Util::CreateNPC(map, name, position, 0, map.GetIntOrDefault("DungeonLevel", 1));
      // An object that couldn't be created doesn't count as a target.
      if (!fo) continue;
      goal_ += isTarget;
      fo->Set("OwnerHandle", Self->Handle());
      Mark(*fo, isTarget);
    }
    KeepPlaces(places);
    Notify(Self->GetStringOrDefault("EventStartMsg", "EventNotice_Start"));
    return IsCreateNpc = true;
  }

  bool IsWon(FieldMap& map) const { return goal_ > 0 && goal_ == map.GetIntOrDefault("EventEndCount"); }

  // goal_ keeps its old value until Create sets it to 0; that does no harm, as IsWon isn't asked
  // before then.
  void EventInitialize(FieldMap& map) {
    EventCoolTime = _generator.RangeInt(40, 71);
    EventTime = Self->GetInt("EventTime");
    IsCreateNpc = false;
    OnEnd();
    DungeonMapExtensions::RankDungeon_SetEndCount(map, 0);
  }

  const char* const type_;
  int32_t EventTime = 0, EventCoolTime = 0;  // updates
  int32_t BaseCount = 0, MinAddCount = 0, MaxAddCount = 0;
  int32_t goal_ = 0;
  bool IsCreateNpc = false, isReady_ = false;
};

// Takes the base class as it is: each object created is a target.
STATIC_NPC(RankDungeonEventController_AllKill, RankDungeonEventController) {
  RankDungeonEventController_AllKill() : RankDungeonEventController("AllKill") {}
};

// The objects of the first class are the targets, the others only look alike.
STATIC_NPC(RankDungeonEventController_TargetKill, RankDungeonEventController) {
  RankDungeonEventController_TargetKill() : RankDungeonEventController("TargetKill") {}

 protected:
  bool ReadOwnData() override {
    // At least two targets are wanted, so a second class is needed only if there can be more than
    // two objects.
    return CreateNpcNames.size() > 1 || MaxCount() <= 2 || Fail("OnInitialize Not Enough EventNpcName");
  }
  // Gives 2 or 3; with no more objects than that, all are targets.
  int32_t DrawGoal(int32_t) override { return _generator.RangeInt(2, 4); }
  Str DrawClass(bool isTarget) override { return isTarget ? CreateNpcNames[0] : Draw(CreateNpcNames, 1); }
  void Mark(FieldObject& fo, bool isTarget) override {
    if (isTarget) fo.Set("IsEventTarget", true);
  }
};

// The targets have the same buff as the boss.
STATIC_NPC(RankDungeonEventController_SameTargetKill, RankDungeonEventController) {
  RankDungeonEventController_SameTargetKill() : RankDungeonEventController("SameTargetKill") {}

 protected:
  bool ReadOwnData() override {
    if (!Self->ContainsKey("EventBuffName")) return Fail("OnInitialize Not Found EventBuffName");
    InitEventBuffList = IES::GetStringArray(*Self, "EventBuffName");
    return true;
  }
  bool Prepare(FieldMap& map) override {
    // Create can fail after Prepare for lack of places. The flag then keeps the next try from
    // giving the boss a second buff.
    if (IsBossEventSet) return true;
    const auto bosses = Bosses(map);
    // Needs one buff for each boss, and one more if there can be objects that aren't targets: one
    // boss and up to five objects need 2.
    if (InitEventBuffList.size() < bosses.size() + (MaxCount() > 2)) return Fail("OnUpdate Not Enough EventBuffName");
    EventBuffList = InitEventBuffList;
    for (const auto& boss : bosses) {
      BossHandle = boss->Handle();
      BossApplyBuff = Draw(EventBuffList);
      GiveBuff(Self, boss, BossApplyBuff);
      // A buff given to a boss is taken out, so that Mark draws a different one for objects that
      // aren't targets.
      EventBuffList.Remove(BossApplyBuff);
    }
    return IsBossEventSet = true;
  }
  int32_t DrawGoal(int32_t) override { return _generator.RangeInt(2, 4); }
  void Mark(FieldObject& fo, bool isTarget) override {
    fo.Set("BossEventBuff", BossApplyBuff);
    fo.Set("BossHandle", BossHandle);
    fo.Set("SelfEventBuff", isTarget ? BossApplyBuff : Draw(EventBuffList));
  }
  void OnWon(FieldMap& map) override {
    const auto boss = map.GetFieldObject(BossHandle);
    if (!boss) return;
    Reward(boss);
    BuffHelper::TryRemove(boss, BossApplyBuff);
  }
  void OnEnd() override { IsBossEventSet = false; }

 private:
  // The first keeps the full list from the data; the second is a copy that Prepare draws from and
  // renews with each event.
  Seq<Str> InitEventBuffList, EventBuffList;
  int32_t BossHandle = 0;
  Str BossApplyBuff;
  bool IsBossEventSet = false;
};

// Uses each of its fixed places once, and then random ones.
STATIC_NPC(RankDungeonEventController_CreateObject, RankDungeonEventController) {
  RankDungeonEventController_CreateObject() : RankDungeonEventController("CreateObject") {}

 protected:
  Seq<Vec2> TakePlaces(FieldMap& map, int32_t count) override {
    // With four fixed places and a count of 4 all are used up and KeepPlaces stores an empty list.
    // The next event then gets random places only, as 0 differs from its count.
    if (static_cast<int32_t>(CreatePosList.size()) != count)
      for (const Vec2 place : RandomPlaces(map, count, 6)) CreatePosList.Add(place);
    return CreatePosList;
  }
  void KeepPlaces(const Seq<Vec2>& left) override { CreatePosList = left; }
  // Gives no reward and no closing notice: winning just ends the event early.
  void OnWon(FieldMap&) override {}
};

}  // namespace ZoneServerLib::Scripting::StaticNpc

#include "frontend/partners/DialogTriggers.h"

#include <algorithm>

#include "base/Text.h"
#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FellowInventory.h"
#include "client/Control/Targeting.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/ViewModels/ViewModel.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "engine/Scene.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/StringParserNew.h"
#include "frontend/hud/UIWindow_Hud.h"
#include "frontend/kit/Client.h"

namespace DialogSystem {

Trigger::Trigger(const IES::IESClass& row)
    : Row(row), targets_(Util::StringParserNew::ToStringArraySafe(row.GetStringOrDefault("TypeTarget"))) {}

void Trigger::OnReceiveEvent(const Event& event) {
  if (Row.GetStringOrDefault("Type") == event.Type && IsTarget(event.Name)) hasHappened_ = true;
}

namespace {

// Of the device: each zone has a clock of its own.
double Now() { return engine::Time::realtime(); }

// Somewhat later.
struct EnterZone : Trigger {
  using Trigger::Trigger;
  void OnReceiveEvent(const Event& event) override {
    Trigger::OnReceiveEvent(event);
    if (event.Type == "EnterZone") from_ = Now() + 3;  // blows in a fight don't put it off
  }
  bool IsValidCondition() override { return Now() > from_ && Trigger::IsValidCondition(); }

 private:
  double from_ = 0;
};

// "test_field:(10,20,5)": within so many metres of a place.
struct EnterRegion : Trigger {
  explicit EnterRegion(const IES::IESClass& row) : Trigger(row) {
    const Str target = row.GetStringOrDefault("TypeTarget");
    const auto parts = Split(target, ':');
    if (parts.size() != 2) throw ArgumentError(Format("Invalid DialogManager Data in '{0}' - TargetType", row.ClassName()));
    const Util::Vec3 circle = Util::StringParserNew::ToVec3(parts[1]);
    zone_ = parts[0];
    place_ = circle.XY();
    range_ = circle.Z;
  }
  bool IsValidCondition() override {
    const auto& map = client().CurrentFieldMap;
    if (!map || !(map->ClassName() == zone_)) return false;
    const bool isInside = client().Player->Position().DistanceTo(place_) < range_;
    return !std::exchange(wasInside_, isInside) && isInside;
  }

 private:
  Str zone_;
  Util::Vec2 place_;
  double range_ = 0;
  bool wasInside_ = false;
};

// As long as the fight isn't over.
struct InBattle : Trigger {
  using Trigger::Trigger;
  void OnReceiveEvent(const Event& event) override {
    if (event.Type != "InBattle" || Now() <= last_ + 1) return;
    hasHappened_ = true;
    last_ = Now();
  }
  bool IsValidCondition() override { return Now() < last_ + 5 && Trigger::IsValidCondition(); }

 private:
  double last_ = -10;
};

// Once he is seen.
struct FellowEquip : Trigger {
  using Trigger::Trigger;
  bool IsValidCondition() override {
    const int32_t handle = client().FamilyData->Fellows->EquipFellowHandle();
    if (handle == last_ || (handle != 0 && !Hud::UsedAgentHandle(handle))) return false;
    last_ = handle;
    return handle != 0;
  }

 private:
  int32_t last_ = 0;
};

// A dungeon was left before its end, or lost. Only one of the two partners speaks of it.
struct DungeonFailed : Trigger {
  using Trigger::Trigger;
  void OnReceiveEvent(const Event& event) override {
    const bool isLeft = event.Type == "DungeonLeft";
    if (isLeft && isOpen_ && IsTarget(dungeon_)) from = Now() + 5;
    if (!isLeft && event.Type.starts_with("Dungeon")) {
      isOpen_ = event.Type != "DungeonEnded";
      dungeon_ = event.Name;
    }
  }
  bool IsValidCondition() override {
    if (from < 0 || Now() <= from) return false;
    from = -1;
    return true;
  }

 private:
  inline static double from = -1;  // none
  bool isOpen_ = false;
  Str dungeon_;
};

struct LevelUp : Trigger {
  using Trigger::Trigger;
  bool IsValidCondition() override {
    const int32_t level = client().Player->Level();
    if (level <= level_) return false;
    level_ = level;
    return true;
  }

 private:
  int32_t level_ = client().Player ? client().Player->Level() : 0;
};

struct JobLevelUp : Trigger {
  using Trigger::Trigger;
  bool IsValidCondition() override {
    const auto now = Job(), before = std::exchange(job_, now);
    return now.first == before.first && now.second > before.second;
  }

 private:
  static std::pair<Str, int32_t> Job() {
    const auto& job = client().Character->Job();
    return job ? std::pair(job->ClassName(), job->JobLevel()) : std::pair(Str(""), 0);
  }
  std::pair<Str, int32_t> job_ = Job();
};

// The player has made a choice: a dungeon, somebody to talk to.
struct Choice : Trigger {
  Choice(const IES::IESClass& row, Str (*chosen)()) : Trigger(row), chosen_(chosen), last_(chosen()) {}
  bool IsValidCondition() override {
    const Str now = chosen_();
    const bool isNew = !(now == std::exchange(last_, now));
    return Trigger::IsValidCondition() || (isNew && IsTarget(now));
  }

 private:
  Str (*const chosen_)();
  Str last_;
};
Str ChosenDungeon() {
  const auto dungeon = ClientLib::Globals::ViewModel().dungeonUI.CurDungeon();
  const auto row = dungeon ? IES::IESTableManager::GetClass("Dungeon", dungeon->ClassId) : nullptr;
  return row ? row->ClassName() : Str("");
}
Str TouchedNpc() {
  const auto object = client().Targets->Touched();
  return object ? object->ClassName() : Str("");
}

template <class T>
std::unique_ptr<Trigger> Make(const IES::IESClass& row) {
  return std::make_unique<T>(row);
}
constexpr struct {
  const char* Type;
  std::unique_ptr<Trigger> (*Make)(const IES::IESClass& row);
} kTypes[] = {
    {"QuestComplete", Make<Trigger>},
    {"TakenDamage", Make<Trigger>},
    {"MonsterKill", Make<Trigger>},
    {"DungeonEntered", Make<Trigger>},
    {"ItemEquip", Make<Trigger>},
    {"ItemUse", Make<Trigger>},
    {"ItemReinforceSuccess", Make<Trigger>},
    {"ItemReinforceFailed", Make<Trigger>},
    {"InDead", Make<Trigger>},
    {"JobChange", Make<Trigger>},
    {"EnterZone", Make<EnterZone>},
    {"EnterRegion", Make<EnterRegion>},
    {"InBattle", Make<InBattle>},
    {"FellowEquip", Make<FellowEquip>},
    {"DungeonFailed", Make<DungeonFailed>},
    {"LevelUp", Make<LevelUp>},
    {"JobLevelUp", Make<JobLevelUp>},
    {"DungeonSelect", [](const IES::IESClass& row) -> std::unique_ptr<Trigger> { return std::make_unique<Choice>(row, ChosenDungeon); }},
    {"NpcTouch", [](const IES::IESClass& row) -> std::unique_ptr<Trigger> { return std::make_unique<Choice>(row, TouchedNpc); }},
};

}  // namespace

std::unique_ptr<Trigger> MakeTrigger(const IES::IESClass& row) {
  try {
    for (const auto& type : kTypes)
      if (row.GetStringOrDefault("Type") == type.Type) return type.Make(row);
  } catch (const std::exception& error) {
    Logger::Log::Error("DialogMessageManager", "{0}", error.what());
  }
  return nullptr;
}

}  // namespace DialogSystem

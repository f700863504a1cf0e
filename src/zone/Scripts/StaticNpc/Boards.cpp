// Boards that explain, offer or give something, objects that spawn monsters or give buffs, and NPCs for tests.
#include <optional>

#include "base/DateTime.h"
#include "base/Numbers.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/MATH.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Contracts/NoticeHelper.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Scripting/DungeonMapExtensions.h"
#include "zone/Scripting/ScriptUtil.h"
#include "zone/Scripts/Npc/NpcTools.h"
#include "zone/Scripts/ScriptRows.h"
#include "zone/Scripts/StaticNpc/StaticNpcBase.h"

namespace ZoneServerLib::Scripting::StaticNpc {

using BattleFunc::GetRandomPosition;
using IES::IESTableManager::GetClass;
using ScriptLib::Util::CreateNPC;

// Each answer has a dialogue of its own.
struct Menu : StaticNpcBase {
  // Entries stand in the order of their answers. Those that a row leaves out stay empty, and
  // OnAnswer skips them.
  struct Row {
    std::string_view Name{}, Dialogs[5]{};
  };
  const Row* row = nullptr;

  void OnRecv_click_dialog(FieldObject& pc) override {
    const auto dialogs = ClickDialog();
    if (!dialogs.empty()) Ask(pc, dialogs[0]);
  }
  // Answers count from 1, the array from 0: for dialogtest, "3" shows Dialogs[2]. For
  // dungeon_rule_board "3" meets an empty entry and shows nothing.
  Str OnAnswer(FieldObject& pc, const Str&, const Str& answer) override {
    int32_t number = 0;
    if (TryParse(answer, number) && number >= 1 && number <= 5 && !row->Dialogs[number - 1].empty())
      ShowDialogAndMovieWithoutTrigger(pc, row->Dialogs[number - 1]);
    return "";
  }
};
SCRIPT_ROWS(Menu, {"dungeon_rule_board", {"d_cooperation_rule_board_1", "d_cooperation_rule_board_2"}},
            {"dialogtest",
             {"warp_zarododu", "f_huevillage_58_1_sub20_10031", "sub21_10100_c_2", "npc_dialogtest_Monologue", "npc_dialogtest_Statue"}});

// Gives each player one buff of its choice, once.
STATIC_NPC(RandomAddBuffBoard) {
  void OnRecv_click_dialog(FieldObject& pc) override {
    if (alreadyHaveBuffHandles.Contains(pc.Handle())) return NoticeHelper::SendNoticeBroadcast(&pc, "Dungeon_GimmickBuff_Already");
    const auto dialogs = ClickDialog();
    if (!dialogs.empty()) Ask(pc, dialogs[0]);
  }
  // The answer is an index from 0 into ClickDialog(), whose entry 0 is also the question. So "1"
  // picks dialogs[1], and the buff comes from that dialogue's class.
  Str OnAnswer(FieldObject& pc, const Str&, const Str& answer) override {
    if (alreadyHaveBuffHandles.Contains(pc.Handle())) return "";  // it had asked twice
    const auto dialogs = ClickDialog();
    int32_t index = -1;
    // The tests run left to right, so AddBuff sees only a valid index. The handle is kept only if
    // a buff was found; after a choice without one the player can ask again.
    if (TryParse(answer, index) && index >= 0 && index < static_cast<int32_t>(dialogs.size()) && AddBuff(pc, dialogs[index]))
      alreadyHaveBuffHandles.Add(pc.Handle());
    return "";
  }

 private:
  static bool AddBuff(FieldObject& pc, const Str& dialogName) {
    const auto dialog = GetClass("DIALOG", dialogName);
    const Str buff = dialog ? dialog->GetStringOrDefault("ChoiceBuffName") : Str("");
    if (buff.empty()) return false;
    BuffHelper::Add(&pc, buff, {.applyType = "Force", .casterLevel = 0});
    return true;
  }

  Seq<int32_t> alreadyHaveBuffHandles{empty};
};

// Keeps up the number of monsters around it between two dates.
STATIC_NPC(RareMonsterEventTrigger) {
  // The interval and the count live as properties of Self, not as fields. Monsters come only if
  // both dates are given, because genActivate turns true only after the test against them.
  void OnInitialize() override {
    genActivate = false;
    Self->Set("GenInterval", 0);
    Self->Set("TotalGenCount", 0);
    const Str start = Self->GetStringOrDefault("StartDateTime"), close = Self->GetString("CloseDateTime");
    if (!start.empty()) _startDateTime = DateTime::Parse(start);
    if (!close.empty()) _closeDateTime = DateTime::Parse(close);
  }
  void OnUpdate(double) override {
    if (_startDateTime && _closeDateTime) {
      const DateTime now = DateTime::Now();
      // Both ends belong to the time span. Outside it the update stops here, so the interval
      // doesn't run down either.
      if (now < *_startDateTime || now > *_closeDateTime) return;
      genActivate = true;
    }
    // MaxGenCount limits the refills, not the monsters: a refill that spawns four monsters raises
    // TotalGenCount by one.
    if (Self->ContainsKey("MaxGenCount") && Self->GetInt("TotalGenCount") >= Self->GetInt("MaxGenCount")) return;
    // While no monster is missing, the interval stays 0 and the next update looks again. After a
    // refill the lines below already count the same update: MongenInterval 10 becomes 9 at once,
    // and the next refill can come ten updates later.
    if (genActivate && Self->GetInt("GenInterval") == 0 && !Refill()) return;
    const int32_t interval = Self->GetInt("GenInterval");
    if (interval > 0) Self->Set("GenInterval", interval - 1);
  }

 private:
  // Spawns missing monsters. True if there were any.
  bool Refill() {
    const Str monster = Self->GetStringOrDefault("MonsterName");
    const auto map = Self->CurrentMap();
    if (monster.empty() || !map) return false;
    const double range = Self->GetOrDefault("GenRange");
    int32_t missing = Self->GetIntOrDefault("MongenCount");
    // The search reaches 10 beyond GenRange, so monsters that strayed a little still count. A
    // match subtracts 1: with MongenCount 5 and three found, 2 are missing.
    for (const auto& each : map->EnumerateNPC(Self->Position(), range + 10)) missing -= each->ClassName() == monster;
    if (missing < 1) return false;
    // Angles of new objects are clockwise.
    const double angle = -::Util::MATH::VecToDegree(Self->LookDirection());
    for (; missing > 0; --missing) CreateNPC(*map, monster, GetRandomPosition(*map, Self->Position(), 0, range), angle, 1);
    Self->Set("GenInterval", Self->GetIntOrDefault("MongenInterval"));
    Self->Set("TotalGenCount", Self->GetInt("TotalGenCount") + 1);
    return true;
  }

  std::optional<DateTime> _startDateTime, _closeDateTime;
  bool genActivate = false;
};

// Spawns monsters when a player comes near; not in the client.
STATIC_NPC(MongenTrigger_LocalField) {
  // Gen starts the pause only when it gets to its end; until then it runs with each update. With
  // ActiveCooldown 5, five updates count down and the sixth looks again.
  void OnUpdate(double) override {
    if (Self->GetEngine()->IsLocal()) return;
    if (_activateTime > 0) {
      --_activateTime;
    } else {
      Gen();
    }
  }

 private:
  void Gen() {
    static constexpr const char* kLogger = "MongenTrigger_LocalField";
    const Str monster = Self->GetStringOrDefault("MonsterName");
    if (monster.empty()) return Logger::Log::Error(kLogger, "classNameToSpawn was null or empty : {0}", monster);
    if (!GetClass("Npc", monster)) return Logger::Log::Error(kLogger, "not found pc : {0}", monster);
    // Only the nearest friendly character is looked at: if that isn't a player, nothing spawns,
    // even with a player behind it.
    const auto nearest = Self->FindNearestAliveFieldCharByRelation(Self->Get("ActiveRange"), "Friend");
    if (!nearest || !nearest->HasTag(EFOTag::PC)) return;
    FieldMap& map = *Self->CurrentMap();
    const int32_t level = Self->GetInt("MonsterLevel");
    // Counts its own monsters that are still within 50. With MonsterGenCount 5 and two counted,
    // three are spawned; those that are gone or too far away are replaced.
    const int32_t living = Self->EnumerateFieldCharByRelationCount(
        50, "Enemy", [this](FieldObject& each) { return _gen_monster_handles.Contains(each.Handle()); });
    for (int32_t missing = Self->GetIntOrDefault("MonsterGenCount", 5) - living; missing > 0; --missing) {
      const auto created = CreateNPC(map, monster, GetRandomPosition(map, Self->Position(), 3), 0, level);
      if (!created) continue;
      created->SetBehavior(map.IsInstanceZone() ? "MonCommonHostile.xml" : "MonCommonNeutral.xml");
      _gen_monster_handles.Add(created->Handle());
    }
    _activateTime = Self->GetIntOrDefault("ActiveCooldown", 5);
  }

  int32_t _activateTime = 0;
  // Handles are added but not taken out, so the size says nothing about how many are left; Gen
  // counts them on the map.
  Seq<int32_t> _gen_monster_handles{empty};
};

// A place that players discover, each once.
STATIC_NPC(DistrictObj) {
  // Dialogue and movie need a true result from FindDistrictObj; otherwise the player gets just a
  // notice.
  void OnRecv_click_dialog(FieldObject& pc) override {
    if (!pc.FindDistrictObj(Self->ClassName())) return NoticeHelper::SendNotice_Target(Self, &pc, "DistrictObj");
    const auto dialogs = ClickDialog();
    ShowDialogAndMovieWithoutTrigger(pc, dialogs.empty() ? Str("") : dialogs[0], Self->GetStringOrDefault("ClickMovie"));
  }
};

// Removes itself once it has outlived LifeTime, counted in updates: with LifeTime 3 the counter
// reaches 4 in the fourth update, and 3 < 4 ends it.
STATIC_NPC(BossCardObj_BubeTotem) {
  void OnUpdate(double) override {
    if (Self->GetOrDefault("LifeTime") < ++elapsedLifeTime) Self->Suicide();
  }

 private:
  int32_t elapsedLifeTime = 0;
};

// The first players near it get one more level of the buff; then it is gone.
STATIC_NPC(EventObject_RankDungeon_Helgasercle) {
  void OnUpdate(double) override {
    static constexpr std::string_view kBuff = "RankDungeon_Helgasercle_Buff";
    // All players found within 2 in the same update get the buff, each one level above their own,
    // such as from 2 to 3. With nobody there it waits.
    const auto players = Self->CurrentMap()->EnumeratePC(Self->Position(), 2);
    for (const auto& pc : players) GiveBuff(Self, pc, kBuff, pc->BuffLevel(kBuff) + 1);
    if (!players.empty()) Self->Suicide();
  }
};

// For tests.

STATIC_NPC(JobQeustTest1_1) {
  // Does the usual quest handling first, then moves the phase on, but only in an instance zone
  // that already has a DungeonPhase.
  void OnTriggerQuest_click(FieldObject& pc, const IESClass& quest) override {
    StaticNpcBase::OnTriggerQuest_click(pc, quest);
    const auto map = Self->CurrentMap();
    if (map && map->IsInstanceZone() && map->ContainsKey("DungeonPhase")) DungeonMapExtensions::IncreaseDungeonPhase(*map);
  }
};
STATIC_NPC(TestNpc) {};
STATIC_NPC(TestTrigger) {};

}  // namespace ZoneServerLib::Scripting::StaticNpc

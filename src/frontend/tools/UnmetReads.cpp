// Has each row of the world do what it is there for, and takes down what is read of it in vain.
#include "base/Format.h"
#include "base/OrderedMap.h"
#include "base/Sym.h"
#include "data/IES/Columns.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/MissingValues.h"
#include "data/IES/PropertySchema.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/RAND.h"
#include "frontend/tools/Unmet.h"
#include "services/ServerConfig/Redis.h"
#include "services/WebGameService/StoredFamily.h"
#include "zone/Combat/AbilityInstance.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Contracts/Messages/HitMessage.h"
#include "zone/Contracts/Scripting/BattleEvent.h"
#include "zone/Contracts/Scripting/IVidaruScript.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/CardInstance.h"
#include "zone/Items/CompanionInstance.h"
#include "zone/Items/FamilyItem.h"
#include "zone/Items/ItemInstance.h"
#include "zone/Items/VidaruInstance.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Maps/FieldMapManager.h"
#include "zone/Scripting/ScriptUtil.h"

namespace Unmet {
namespace {

using namespace ZoneServerLib;
using namespace ZoneServerLib::Messages;
using IES::IESClass;
using WebGameService::Contracts::Models::ECompanionStatus;

OrderedMap<const IESClass*, OrderedSet<Sym>> missing, needed;

// Whatever may happen, does, and all is taken down.
struct Listening {
  const Util::Random Before = std::exchange(Util::RAND::Inst(), Util::Random(0, 0));
  Listening() {
    missing.clear(), needed.clear();
    IES::onMissingValue = [](const IESClass& row, Sym name, bool) {
      if (name) missing[&row].Add(name);
    };
    IES::onNeededValue = [](const IESClass& row, Sym name) {
      if (name) needed[&row].Add(name);
    };
  }
  ~Listening() {
    IES::onMissingValue = nullptr;
    IES::onNeededValue = nullptr;
    Util::RAND::Inst() = Before;
  }
};

// All that can happen in a fight, told to a buff, an ability or a card; its skill is the one that `skill` names.
template <class Instance>
void TellAll(Instance& instance, FieldObject& other, const Str& skill = "Hit") {
  static constexpr std::string_view kEvents[] = {
#define BATTLE_EVENT(E) #E,
      BATTLE_EVENTS(BATTLE_EVENT)
#undef BATTLE_EVENT
  };
  HitMessage hit;
  hit.damage = 10;
  hit.AttackerHandle = other.Handle();
  hit.SkillName = skill;
  HitMessage critical = hit;
  critical.IsCritical = true;
  critical.SkillType = GameCommon::ESkillType::ActiveSkillAttack;
  AddBuffMessage buff;
  buff.buffName = "AttackUp";
  HealMessage heal;
  heal.healpower = 10;
  ItemHealMessage drink;
  drink.healpower = 10;
  ActiveSkillPropertyMessage use;
  use.SkillName = skill;
  for (const std::string_view event : kEvents) {
    const auto tell = [&](auto message) { instance.Apply(&other, event, &message); };
    tell(hit), tell(critical), tell(buff), tell(heal), tell(drink), tell(use);
    tell(FSMAttackMessage()), tell(BoostMessage()), tell(ChangeBuffMessage());
  }
}

class Trial {
 public:
  Trial(FieldObject& hero, const Func<void(double)>& run) : hero_(hero), map_(*hero.CurrentMap()), engine_(*hero.GetEngine()), run_(run) {}

  void Play() {
    Each("Buff", [&](IESClass& row) {
      const auto beast = Spawn("test_boar");
      for (const auto& [from, to] : {std::pair(&hero_, beast.get()), std::pair(beast.get(), &hero_)}) {
        Scripting::BuffHelper::AddWithApply(from, to, row.ClassName(), {.applyType = "Force", .overrideProps = {{"LifeTime", 3}}});
        if (const auto buff = to->FindBuff(row.ClassName())) TellAll(*buff, *from);
      }
      hero_.Buffs()->RemoveBuff(row.ClassName());
    });
    run_(3.5);
    const auto beast = Spawn("test_boar");
    Each("Ability", [&](IESClass& row) {
      AbilityInstance ability(hero_, row, 1);
      hero_.IES()->AddChild(ability.IES());
      ability.IsActivated(true);
      ability.OnChangedLevel();
      ability.Update(100);
      const auto skills = GetStringArray(row, "SkillName");
      TellAll(ability, *beast, skills.empty() ? Str("Hit") : skills[0]);
    });
    Each("Item", [&](IESClass& row) {
      const auto item = std::make_shared<ItemInstance>(engine_, row);
      item->OnCreate();
      item->OnPostInit();
      item->OnAdded(&hero_, false);
      if (row.GetStringOrDefault("ItemType") == "Consume") item->OnUsed(&hero_);
      item->OnUpdate(&hero_, 1);
      if (!row.ContainsKey("SubScript")) return;
      CardInstance card(engine_, *item, row, 1, 1);
      card.OnEquip();
      TellAll(card, *beast);
      card.OnUpdate(1);
      card.OnUnequip();
    });
    Each("Vidaru", [&](IESClass& row) {
      VidaruInstance kupole(hero_, row, {row.ClassId(), 0, 0});
      if (const auto script = kupole.Script()) script->OnPossess(), script->OnEnterMap(), script->OnUpdate(100);
    });
    Each("Companion", [&](IESClass& row) {
      NonFieldObject::CompanionInstance companion(hero_, row, {});
      companion.EnterMap();
      for (const auto status : {ECompanionStatus::Spawn, ECompanionStatus::Ride, ECompanionStatus::None}) companion.OnChangeStatus(status);
    });
    Each("FamilyItem", [&](IESClass& row) {
      FamilyItem item(hero_, row, 1);
      if (item.OnPreUse()) item.Use();
    });
    Each("Skill", [&](IESClass& row) {
      const auto target = Spawn("test_boar"), user = Spawn("Wolf");
      user->Position(target->Position() + Util::Vec2(1, 0));
      user->SkillInventory()->AddSkill(SkillFactory::CreateInstance(engine_, row.ClassName()), false);
      user->ChaseTarget(target);
      user->ForcedUseSkill(row.ClassName());
    });
    run_(5);
    std::vector<int32_t> npcs;
    Each("Npc", [&](IESClass& row) {
      if (const auto npc = Spawn(row.ClassName())) npcs.push_back(npc->Handle());
    });
    run_(10);
    for (const int32_t handle : npcs)
      if (const auto npc = map_.GetFieldObject(handle)) npc->HP(0);
    Each("Dungeon", [&](IESClass& row) {
      const auto zone = IES::IESTableManager::GetClass("Zone", row.GetString("ZoneName"));
      auto& maps = engine_.FieldMapManager();
      if (const auto dungeon = maps.CreateDungeonMap(Format("D-{0}-{1}", zone->ClassId(), row.ClassId()), *zone, row,
                                                     Seq<ServerConfig::Redis::UserChoiceData>(empty)))
        maps.InitFieldMap(*dungeon);
    });
    run_(5);
  }

 private:
  void Each(const char* table, const Func<void(IESClass& row)>& live) {
    for (const auto& row : IES::IESTableManager::GetTable(table)->Rows()) {
      try {
        live(*row);
      } catch (const std::exception& failure) {
        Logger::Log::Error("Unmet", "{0}: {1}", row->ToString(), failure.what());
      }
    }
  }
  // Beside the others, around the hero.
  Ptr<FieldObject> Spawn(std::string_view name) {
    const int32_t place = spawned_++ % 400;
    return ScriptLib::Util::CreateNPC(map_, name, hero_.Position() + Util::Vec2(place % 20 - 10, place / 20 - 10), 0, 10,
                                      {{Sym("AddMaxHP"), 100000}});
  }

  FieldObject& hero_;
  FieldMap& map_;
  GameEngine& engine_;
  const Func<void(double)>& run_;
  int32_t spawned_ = 0;
};

}  // namespace

Lists MissingValues(FieldObject& hero, const Func<void(double seconds)>& run) {
  {
    const Listening listening;
    Trial(hero, run).Play();
  }
  OrderedMap<const IES::IESTable*, OrderedSet<Sym>> expected;
  for (const auto& table : IES::IESTableManager::Tables()) {
    auto& columns = expected[table.get()];
    IES::Columns::ForEach(*table, [&](Sym name, const IES::PropertySchema& schema) {
      if (!schema.IsOptional) columns.Add(name);
    });
  }
  Lists lists;
  for (const auto& [row, names] : std::exchange(missing, {})) {
    const auto* columns = expected.Find(row->Table().get());
    // Those that are declared together, such as stats, are mostly left out.
    const auto isNeeded = [&, row = row, own = needed.Find(row)](Sym name) {
      return own && own->contains(name) && IES::Columns::Has(*row->Table(), name);
    };
    for (const Sym name : names)
      if (columns && (columns->contains(name) || isNeeded(name))) lists[Format("{0}.{1}", row->Idspace(), name)].Add(row->ClassName());
  }
  return lists;
}

}  // namespace Unmet

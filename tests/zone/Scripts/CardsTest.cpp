/*
 * Runs card scripts against a small staged fight and checks what they change. A card is built from
 * a table row written on the spot and is already equipped when a test gets it. The tests then call
 * Apply with an event name and usually a message, which the script edits in place. Results are
 * read back from that message, from the HP and buffs of the player and the wolf, or from the
 * card's own IESObj properties. Cooldowns and stacks also depend on OnUpdate, which the tests call
 * by hand.
 */
#include <gtest/gtest.h>

#include "base/Format.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Contracts/Messages/HitMessage.h"
#include "zone/Items/CardInstance.h"
#include "zone/Items/ItemInstance.h"

using namespace ZoneServerLib;
using namespace GameCommon;
namespace BuffHelper = Scripting::BuffHelper;

namespace {

// A card of a new row, in an item that the player wears.
struct Card {
  // Declared before Made, so it is destroyed after it: the card is built from a reference to this
  // item.
  std::unique_ptr<ItemInstance> Item;
  std::unique_ptr<CardInstance> Made;

  Card(Tests::Fight& fight, std::string_view script, int32_t level, std::string_view columns = "") {
    // Static, so ids and names keep rising across tests (Card5001, Card5002) and no two cards
    // share a row.
    static int32_t id = 5000;
    const Str name = Format("Card{0}", ++id);
    fight.Data.Add(Format("<idspace id='Item' partial='true'><class ClassId='{0}' ClassName='{1}' Script='ItemBase' SubScript='{2}' {3}/></idspace>", id,
                          name, script, columns));
    // The lookup works only once the row has been added above.
    IESClass& row = *IES::IESTableManager::GetClass("Item", name);
    Item = std::make_unique<ItemInstance>(fight.Engine, row);
    Item->OnLoaded(&fight.Player);
    Made = std::make_unique<CardInstance>(fight.Engine, *Item, row, 0, level);
    Made->OnEquip();
  }
  CardInstance* operator->() const { return Made.get(); }
};

struct CardsTest : testing::Test {
  Tests::Fight fight;
  // These refer into fight, which therefore has to be declared first.
  FieldObject &player = fight.Player, &wolf = fight.Wolf;

  CardsTest() {
    int32_t id = 3000;
    const auto add = [&](std::string_view name, std::string_view type) {
      fight.Data.Add(
          Format("<idspace id='Buff' partial='true'><class ClassId='{0}' ClassName='{1}' BuffGroup='{1}' BuffType='{2}' "
                 "LifeTime='30' IsOverRide='true'/></idspace>",
                 ++id, name, type));
    };
    for (const auto name : {"Burning", "Shock"}) add(name, "Debuff");
    for (const auto name : {"SoulAbsorption", "CardDebuffImmune"}) add(name, "Buff");
    fight.Run(0.2);
  }
  void Buff(FieldObject& to, std::string_view name) { BuffHelper::AddWithApply(&to, name, {.applyType = "Force"}); }
};

TEST_F(CardsTest, ChangeHits) {
  Buff(wolf, "Burning");
  wolf.Set("Race", "Plant");
  const struct {
    // Level and distance are chosen to sit on both sides of a limit: Lecifer raises damage from
    // 100 to 112 at distance 3 but not at 2.9, and Capria turns the hit to Fire at level 4 but not
    // at 3.
    const char* script;
    int32_t level;
    const char* event;
    double distance;
    const char* result;  // boost, damage, critical hit, attribute
  } cases[] = {
      {"Biteregina", 5, "Attack", 2, "1.2 100 10 None"},
      {"Lithorex", 5, "Attack", 2, "1 100 10 None"},
      {"Lecifer", 1, "Attack_AfterCalc", 3, "1 112 10 None"},
      {"Lecifer", 1, "Attack_AfterCalc", 2.9, "1 100 10 None"},
      {"WereWolf_InfiniteDungeon", 5, "Attack", 2, "1 100 12.5 None"},
      {"Capria", 4, "Attack_AfterCalc", 2, "1 100 10 Fire"},    // 51 of 100
      {"Capria", 3, "Attack_AfterCalc", 2, "1 100 10 None"},    // 47
      {"Gremlin", 10, "Attack_AfterCalc", 2, "1 100 10 None"},  // no boss
  };
  for (const auto& each : cases) {
    // A new card for each row keeps card state apart, while the wolf, with its Burning and its HP,
    // is shared by the whole table.
    Card card(fight, each.script, each.level);
    wolf.Position({each.distance, 0});
    HitMessage hit;
    hit.damage = 100;
    hit.CriticalHit = 10;
    hit.IsBackAttack = true;
    // Apply leaves hit.damage in the message, so the wolf may lose HP here only through an extra
    // hit, expected just when the attribute became Fire.
    const double hp = wolf.HP();
    card->Apply(&wolf, each.event, &hit);
    const Str result = Format("{0} {1} {2} {3}", hit.DamageBoost_Item, hit.damage, hit.CriticalHit, hit.SkillAttribute);
    EXPECT_EQ(result, each.result) << each.script;
    EXPECT_EQ(wolf.HP() < hp, hit.SkillAttribute == ESkillAttribute::Fire) << "the extra hit of " << each.script;
  }
}

// Whichever way the skill's row writes how it is used.
TEST_F(CardsTest, ChangeWhatSkillsOfAKindCost) {
  // The first element names std::tuple so that the braced ones after it can take its type.
  for (const auto& [script, type, cost] : {std::tuple("Reaverpede_FieldBoss", "Casting", 120),
                                           {"Reaverpede_FieldBoss", "charge", 120},
                                           {"Reaverpede_FieldBoss", "Channeling", 100},
                                           {"Chafer_FieldBoss", "Channeling", 75},
                                           {"Chafer_FieldBoss", "Casting", 100}}) {
    ActiveSkillPropertyMessage skill;
    skill.ActiveType = type;
    skill.ConsumeMP = 100;
    // The temporary card lives until the end of this statement; the changed cost stays in skill.
    Card(fight, script, 10)->Apply(&wolf, "UseActiveSkill", &skill);
    EXPECT_DOUBLE_EQ(skill.ConsumeMP, cost) << script << type;
  }
}

TEST_F(CardsTest, ChangeStatsAndTakeOffWhatTheyAdded) {
  // Doubled braces come out of Format as single ones, leaving only {0} and {1} to fill.
  constexpr auto kValues = "BasePropValues='{{1,2}}' PropValuePerLevels='{{3,4}}' IsStatChange='{0}' PropertyNames='{1}'";
  // Names and values pair up by position, as base + per level * level: A is 1 + 3 * 5 = 16 and B
  // is 2 + 4 * 5 = 22.
  Card card(fight, "CardBase", 5, Format(kValues, "true", "{A,B}"));
  EXPECT_EQ(card->IESObj()->GetOrDefault("A"), 16);
  EXPECT_EQ(card->IESObj()->GetOrDefault("B"), 22);
  card->OnUnequip();
  EXPECT_EQ(card->IESObj()->GetOrDefault("A"), 0);

  EXPECT_EQ(Card(fight, "CardBase", 5, Format(kValues, "false", "{A,B}"))->IESObj()->GetOrDefault("A"), 0);
  // Must exist before the next card, whose constructor equips it and so logs the error.
  LogLines log;
  Card wrong(fight, "CardBase", 5, Format(kValues, "true", "{A,B,C}"));
  EXPECT_EQ(log.Take(), "E CardBase: OnEquip Not Correct Data Pair - PropertyNames:3, BasePropValues:2, PropValuePerLevels:2\n");
  // Nothing was added on equip, so taking the card off must not subtract anything either.
  wrong->OnUnequip();
  EXPECT_EQ(wrong->IESObj()->GetOrDefault("A"), 0);
}

TEST_F(CardsTest, AnswerBuffs) {
  // The values match the names by position: 100 for Stun blocks it, 0 for Shock lets it through.
  Card immune(fight, "CardDubuffImmune", 1, "PropertyNames='{Stun,Shock}' BasePropValues='{100,0}' PropValuePerLevels='{0,0}'");
  AddBuffMessage buff;
  for (const auto& [name, succeeds] : {std::pair("Stun", false), std::pair("Shock", true)}) {
    buff.buffName = name;
    // Set again on each pass, because the blocked Stun leaves buffSuccess false. After the loop
    // the message holds a successful Shock debuff, which the second card reuses.
    buff.buffSuccess = buff.IsDebuff = true;
    immune->Apply(&wolf, "ReceiveBuff_AfterSuccess", &buff);
    EXPECT_EQ(buff.buffSuccess, succeeds);
  }
  EXPECT_TRUE(player.HasBuff("CardDebuffImmune"));

  // A Shock spreads to enemies, but not from one wearer to the next and back.
  Card shock(fight, "Manticen_FieldBoss", 5);
  buff.buffGroup = "Shock";
  shock->Apply(&wolf, "ReceiveBuff_AfterSuccess", &buff);
  EXPECT_TRUE(wolf.HasBuff("Shock"));
  // Without this the Shock from the first spread would still be there and hide the result of the
  // second call.
  BuffHelper::TryRemove(&wolf, "Shock");
  // Marks the buff as one that a card has already spread, which stops the card from passing it on.
  buff.overrideProps.Set("IsSpreadByCard", 1);
  shock->Apply(&wolf, "ReceiveBuff_AfterSuccess", &buff);
  EXPECT_FALSE(wolf.HasBuff("Shock"));
}

TEST_F(CardsTest, CountAndWait) {
  // Every fourth hit on the same target, then a pause.
  Card fourth(fight, "Sparnas_UniqueRaidDungeon", 1, "BaseCooldownTime='5'");
  std::string strikes;
  // Changing target restarts the count: wolf 1, player 1, then wolf 1, 2, 3, 4. The strike thus
  // falls on the sixth call, and the seventh finds the card cooling down.
  for (const auto target : {&wolf, &player, &wolf, &wolf, &wolf, &wolf, &wolf}) {
    HitMessage hit;
    hit.damage = 10;
    const double hp = wolf.HP();
    fourth->Apply(target, "Attack_AfterCalc", &hit);
    strikes += wolf.HP() < hp ? 'x' : '.';
  }
  EXPECT_EQ(strikes, ".....x.");
  EXPECT_EQ(fourth->IESObj()->GetOrDefault("CoolDownTime"), 5);
  // The time passed is subtracted without stopping at zero: 5 - 6 = -1.
  fourth->OnUpdate(6);
  EXPECT_EQ(fourth->IESObj()->GetOrDefault("CoolDownTime"), -1);

  // The buff's level grows with kills.
  Card souls(fight, "SwordBallista_FieldBoss", 2);
  std::string levels;
  for (int32_t i = 0; i < 6; ++i) {
    // This event needs no message. At card level 2 the buff stops growing at 4, so the last two
    // kills change nothing.
    souls->Apply(&wolf, "Attack_Kill", nullptr);
    levels += Format("{0} ", player.BuffLevel("SoulAbsorption"));
  }
  EXPECT_EQ(levels, "1 2 3 4 4 4 ");
  BuffHelper::TryRemove(&player, "SoulAbsorption");
  // The card keeps its own stack count and clears it on the update after the buff is gone.
  souls->OnUpdate(0.1);
  EXPECT_EQ(souls->IESObj()->GetOrDefault("CardbuffStack"), 0);
}

}  // namespace

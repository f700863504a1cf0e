// Effects of single scripts in a fight, measured at the characters.
#include "rules/GameCommon/Enums.h"
#include "services/WebGameService/StoredItem.h"
#include "tests/zone/Scripts/AbilityScripts.h"
#include "wire/Packet/Message/Combat.h"
#include "zone/Combat/FocJobInventory.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Contracts/SkillPropertyInfo.h"
#include "zone/Scripts/UseSkill.h"

using namespace ZoneServerLib;
using namespace GameCommon;
namespace ApplyMsg = Scripting::ApplyMsg;
namespace BuffHelper = Scripting::BuffHelper;

namespace {

// Each test adds the rows it needs to the running fight, then lets a script act and measures the
// character.
struct ScriptsInFight : Tests::AbilityScripts {
  // Adds a buff in the player's name.
  Ptr<BuffInstance> AddBuff(FieldObject& to, const char* script, std::string_view columns = "") {
    // The script's name also serves as the class name. Counting up the id keeps the rows of
    // several buffs in one test apart.
    fight.Data.Add(Format("<idspace id='Buff' partial='true'><class ClassId='{0}' ClassName='{1}' Script='{1}' {2}/></idspace>", ++id_, script,
                          columns));
    BuffHelper::AddWithApply(&player, &to, script, {.applyType = "Force"});
    return to.FindBuff(script);
  }
  void Settle() { fight.Run(0.5); }

 private:
  int32_t id_ = 2000;
};

TEST_F(ScriptsInFight, AHealersTalentsReachWhoIsHealed) {
  AddBuffs({"Plague"}, "DebuffRank='1'");
  fight.Data.Add("<idspace id='Skill' partial='true'><class ClassId='901' ClassName='Heal' Extend='Hit'/></idspace>");
  // Both scripts must pass the same checks. The second pass adds the row again under the same id
  // and name, with the other script.
  for (const char* script : {"Heal", "ActiveHeal"}) {
    fight.Data.Add(Format("<idspace id='SkillObject' partial='true'><class ClassId='901' ClassName='Healing' Extend='Hit' Script='{0}'/></idspace>",
                          script));
    const auto heal = [&] {
      SkillPropertyInfo numbers;
      numbers.HealPower = 10;
      Scripting::UseSkillExistTarget(&player, &wolf, "Heal", "Healing", {.Numbers = &numbers});
      fight.Run(0.3);
    };
    wolf.HP(50);
    Learn("Heal_Reinforce", 3, "SkillName='{Heal}'");
    heal();
    // 10 of HealPower and three levels of the talent lift the wolf from 50 to 63.
    EXPECT_EQ(wolf.HP(), 63) << script;

    // Both carry the plague, so the test can tell that the cure reaches the healed wolf and not
    // the healer.
    for (FieldObject* each : {&wolf, &player}) Give(*each, "Plague");
    Learn("Heal_Cure1", 1, "SkillName='{Heal}'");
    heal();
    EXPECT_FALSE(wolf.HasBuff("Plague")) << script;
    EXPECT_TRUE(player.HasBuff("Plague")) << script;
  }
}

TEST_F(ScriptsInFight, WhoeverBroughtABuffDealsItsBlows) {
  // Gives the attacker of the last damage packet since the previous Take, or 0 if there was none,
  // which makes a missing blow fail the comparison.
  const auto attacker = [&] {
    int32_t handle = 0;
    for (const auto& blow : fight.Client.Take<Packet::Message::PKS_ZC_FIELDOBJECT_DAMAGE>()) handle = blow.attackerHandle;
    return handle;
  };
  fight.Client.Received.clear();
  // Updates every 0.1 seconds fit several times into the half second of Settle, so the buff deals
  // its blows by itself.
  AddBuff(wolf, "Freeze", "Update='true' UpdateInterval='0.1'")->Set("ShockDamage", 5);
  Settle();
  EXPECT_EQ(attacker(), player.Handle());
  // Ends the updates of the first buff, so that its blows can't be mistaken for those of the
  // second.
  BuffHelper::TryRemove(&wolf, "Freeze");

  AddBuff(wolf, "PearofAnguish");
  fight.Client.Received.clear();
  // This buff answers a hit instead of a timer, so the test hands it a finished magic hit by the
  // player.
  HitMessage spell;
  spell.damageType = EDamageType::Magic;
  spell.damage = 5;
  wolf.ApplyBuffs(&player, ApplyMsg::Attack_AfterCalc, &spell);
  EXPECT_EQ(attacker(), player.Handle());
}

TEST_F(ScriptsInFight, AbilitiesFollowWhatTheirOwnerIs) {
  // Returns how much the value grows while the player has 1000 more Strength, and checks that it
  // falls back once the buff is gone. Settle gives the ability time to notice each change.
  const auto withStrength = [&](auto value) {
    const auto before = value();
    AddBuff(player, "AddStrength")->Set("AddStrength", 1000);
    Settle();
    const auto strong = value();
    BuffHelper::TryRemove(&player, "AddStrength");
    Settle();
    EXPECT_EQ(value(), before);
    return strong - before;
  };
  Learn("Mergen_MultipleArrow", 1,
        "SkillName='{Smash}' ActivateStatConditionType='ReinforceByStat' ActivateStatReinforceCondition='{Strength:900}'");
  // The added 1000 is enough by itself to pass the condition of 900, which must bring exactly one
  // more splash target.
  EXPECT_EQ(withStrength([&] { return player.GetOrDefault("Smash_AddSkillSplashCount"); }), 1);
}

TEST_F(ScriptsInFight, SpellsOfAnElementCostLess) {
  // Flame inherits from Smash and differs in its SkillAttribute, so a difference in cost comes
  // from the element.
  fight.Data.Add("<idspace id='Skill' partial='true'><class ClassId='902' ClassName='Flame' Extend='Smash' SkillAttribute='Fire'/></idspace>");
  Learn("ElementAssimilate", 5, "");
  const auto cost = [&](const char* name) {
    const auto skill = SkillFactory::CreateInstance(fight.Engine, name);
    player.SkillInventory()->AddSkill(skill, false);
    // Starting from full MP makes the missing MP equal to the cost of this one use.
    player.MP(player.MaxMP());
    SkillUseMessage use;
    skill->UseSkillMessage(&use);
    return player.MaxMP() - player.MP();
  };
  EXPECT_EQ(cost("Smash"), 10);
  // At level 5 the ability halves the cost from 10 to 5.
  EXPECT_EQ(cost("Flame"), 5);
}

TEST_F(ScriptsInFight, AFellowsDecoyStaysForFiveSeconds) {
  AddBuffs({"Hallucination_Active"});
  fight.Data.Add("<idspace id='Npc' partial='true'><class ClassId='901' ClassName='hallucination' Extend='Wolf' Script='Hallucination'/></idspace>");
  for (const char* idspace : {"Skill", "SkillObject"})
    fight.Data.Add(Format("<idspace id='{0}' partial='true'><class ClassId='901' ClassName='hallucination_hateskill' Extend='Hit'/></idspace>", idspace));
  Learn("Fellow_Hallucination", 1);
  // A melee hit on the player is what calls the decoy.
  Hit(ApplyMsg::TakeDamage_AfterCalc, [](HitMessage& m) { m.damageType = EDamageType::Melee; });
  const auto isThere = [&] {
    const auto decoys = fight.Map->GetFieldObjects([](FieldObject& each) { return each.ClassName() == "hallucination"; });
    // A dead decoy that is still on the map counts as gone.
    return !decoys.empty() && decoys[0]->IsAlive();
  };
  fight.Run(4);
  EXPECT_TRUE(isThere());
  // The two checks fall at 4 and 7 seconds, on either side of the five.
  fight.Run(3);
  EXPECT_FALSE(isThere());
}

// Every draw is 50.
TEST_F(ScriptsInFight, CriticalStrikesFollowTheirRate) {
  AddBuff(player, "CriticalStrike");
  // Against a draw of 50, a rate of 0.4 misses and leaves the boost at 1, while 0.6 strikes and
  // doubles it.
  for (const auto& [rate, boost] : {std::pair(0.4, 1.0), {0.6, 2.0}}) {
    HitMessage hit;
    hit.CriticalRate = rate;
    player.ApplyBuffs(&wolf, ApplyMsg::Attack_IsCritical, &hit);
    EXPECT_EQ(hit.DamageBoost_Item, boost) << rate;
  }
}

TEST_F(ScriptsInFight, AWeakenedDemonDodgesLess) {
  wolf.Set("BaseDodge", 50);
  // Dodge is derived from BaseDodge, so it is read after the fight has run on. The check then
  // compares against that value and not against 50.
  Settle();
  const double dodge = wolf.Get("Dodge");
  AddBuff(wolf, "Necklace_DemonDebuff");
  Settle();
  EXPECT_EQ(wolf.Get("Dodge"), dodge - 20);
}

}  // namespace

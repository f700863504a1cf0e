// Cards that react to a battle event and keep no state.
#include "base/Text.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/HitMaskUtil.h"
#include "rules/ServiceCommon/GameNames.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Combat/MessageExtensions.h"
#include "zone/Contracts/SkillPropertyInfo.h"
#include "zone/Contracts/SkillUseInfo.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Scripts/Card/CardBase.h"
#include "zone/Scripts/ScriptRows.h"
#include "zone/Scripts/TrueDamage.h"
#include "zone/Scripts/UseSkill.h"

namespace ZoneServerLib::Scripting::Cards {
namespace {

using namespace ServiceCommon::IESNames;
using GameCommon::EDamageType, GameCommon::ESkillAttribute, GameCommon::ESkillType, GameCommon::HitType;

// Turns a percentage into a factor: More(20) is 1.2.
constexpr double More(double percent) { return 1 + percent * 0.01; }
// The skill's row writes it in capitals or not.
bool Is(const ActiveSkillPropertyMessage& skill, std::string_view activeType) { return EqualsIgnoreCase(skill.ActiveType, activeType); }
// Tests a bit, not equality, so a hit that carries several flags passes for each of them.
bool Has(HitType type, HitType flag) { return static_cast<int32_t>(type) & static_cast<int32_t>(flag); }

Str GradeOf(const FieldObject& fo) { return fo.GetStringOrDefault("MonsterGrade"); }
Str RaceOf(const FieldObject& fo) { return fo.GetStringOrDefault("Race"); }
// Gives null for objects that aren't field characters, so callers must test the result before they
// use it.
Ptr<FieldObject> CharOf(FieldObject& fo) { return fo.HasTag(EFOTag::FieldChar) ? &fo : nullptr; }

// Numbers of the row.

CARD(CardBoostAccuracy) {
  ON(Attack)(HitMessage& hit, FieldObject& target) {
    // The ratio grows only while the hit's accuracy is below the target's Dodge. At equal values
    // nothing is added.
    if (hit.Accuracy < target.GetOrDefault("Dodge")) hit.AccuracyRatio += GetValue();
  }
};
CARD(CardBoostBlockingIgnore) {
  ON(Attack)(HitMessage& hit, FieldObject& target) {
    if (hit.BlockingIgnore < target.GetOrDefault("Blocking")) hit.BlockingIgnoreRatio += GetValue();
  }
};
CARD(CardBoostDodge) {
  ON(TakeDamage)(HitMessage& hit) {
    // The mirror of CardBoostAccuracy: the wearer is the one being hit, so its own Dodge is
    // compared with the accuracy of the hit.
    if (hit.Accuracy > User()->GetOrDefault("Dodge")) hit.DodgeRatio += GetValue();
  }
};
CARD(CardBoostDamageOnDebuff) {
  ON_CHARACTER(Attack)(DamageMessage& hit, FieldObject& target) {
    // Each listed tag found on the target adds the value again. With a value of 5 and two matching
    // tags the boost grows by 0.05 twice, 0.1 in all.
    for (const Str& tag : GetStringArray(IES(), "DebuffTagList"))
      if (target.HasBuffTag(tag)) hit.DamageBoost_Item += GetValue() * 0.01;
  }
};
CARD(Cyclops) {
  ON(Attack_IsCritical)(HitMessage& hit) {
    if (UpTo(GetValue())) hit.CriticalTrueDamage *= 2;
  }
};
CARD(Golem) {
  ON(TakeDamage)(HitMessage& hit) {
    if (hit.damageType == EDamageType::Shoot) hit.BlockingRatio += GetValue();
  }
};
CARD(Hydra) {
  ON(TakeDamage)(HitMessage& hit) {
    // Scales the blocking number itself, whereas Golem adds to the ratio. A value of 20 makes
    // Blocking 1.2 times as large.
    if (hit.damageType == EDamageType::Melee) hit.Blocking *= More(GetValue());
  }
};
CARD(Velnewt) {
  // Index 1 is the second entry of the row's lists. If the lists are shorter, GetValue gives 0.
  ON(UseActiveSkill)(ActiveSkillPropertyMessage& skill) { skill.ConsumeMP *= Less(GetValue(1)); }
};

// Wards off the debuffs that the row names, each with its own chance.
CARD(CardDubuffImmune) {
  // Maps a debuff's name or group to its chance. The chances are worked out in OnEquip, so they
  // reflect the card's level at that moment.
  Dict<Str, double> _debuffDic{empty};

  // Replaces the base method because PropertyNames holds debuffs here, not stats. Nothing is added
  // to the card's properties, so the inherited OnUnequip finds nothing to take off.
  void OnEquip() override {
    constexpr std::string_view kLogger = "CardDubuffImmune";
    for (const std::string_view column : {"PropertyNames", "BasePropValues", "PropValuePerLevels"})
      if (!IES().ContainsKey(column)) return Logger::Log::Error(kLogger, "OnEquip Not Found {0}", column);
    const auto names = GetStringArray(IES(), "PropertyNames");
    BasePropValues = GetDoubleArray(IES(), "BasePropValues");
    PropValuePerLevels = GetDoubleArray(IES(), "PropValuePerLevels");
    // The three lists are read in parallel by index, so they must have the same length. Otherwise
    // no chance is stored and the card wards off nothing.
    if (names.size() != BasePropValues.size() || names.size() != PropValuePerLevels.size())
      return Logger::Log::Error(kLogger, "OnEquip Incorrect Data Length {0} : {1} : {2}", names.size(), BasePropValues.size(),
                                PropValuePerLevels.size());
    for (size_t i = 0; i < names.size(); ++i) _debuffDic.Set(names[i], GetValue(static_cast<int32_t>(i)));
  }
  ON(ReceiveBuff_AfterSuccess)(AddBuffMessage& buff) {
    if (!buff.buffSuccess || !buff.IsDebuff) return;
    for (const auto& [name, chance] : _debuffDic) {
      // An entry may match by group or by name, and each matching entry makes its own draw. A
      // debuff listed both ways therefore has two chances to be warded off.
      if ((name != buff.buffGroup && name != buff.buffName) || !Below(chance)) continue;
      // Clearing the flag in the shared message is how the debuff is refused. Handlers that test
      // buffSuccess, such as that of Tutu_FieldBoss, then ignore it if they run later.
      buff.buffSuccess = false;
      BuffUser("CardDebuffImmune");
    }
  }
};

// More damage to targets that have a buff of the group.

struct BoostOnGroup : CardBase {
  struct Row {
    std::string_view Name, Group;
  };
  // Must be set before the first event arrives, as the handler reads it without a check. The same
  // holds for the other row-driven cards below.
  const Row* row = nullptr;
  ON_CHARACTER(Attack)(HitMessage& hit, FieldObject& target) {
    // At level 5 this adds (2 * 5 + 10) * 0.01 = 0.2. The boost is added once, however many buffs
    // of the group the target has.
    if (target.HasBuffGroup(row->Group)) hit.DamageBoost_Item += (2 * lvl() + 10) * 0.01;
  }
};
SCRIPT_ROWS(BoostOnGroup, {"Biteregina", "Burning"}, {"Lithorex", "Shock"}, {"Nepenthers", "Poison"}, {"Rambandgad", "Bleeding"},
            {"ThroneWeaver", "Slow"});

struct BoostOnTag : CardBase {
  struct Row {
    std::string_view Name, Tag;
  };
  const Row* row = nullptr;
  ON_CHARACTER(Attack)(DamageMessage& hit, FieldObject& target) {
    // At level 4 this adds (2.5 * 4 + 15) * 0.01 = 0.25.
    if (target.HasBuffTag(row->Tag)) hit.DamageBoost_Item += (2.5 * lvl() + 15) * 0.01;
  }
};
SCRIPT_ROWS(BoostOnTag, {"Rexcipher_Ranking", "Curse"}, {"Taumas_Ranking", "Burning"}, {"Zawra_Ranking", "Shock"});

CARD(Merge_InfiniteDungeon) {
  ON(Attack)(DamageMessage& hit, FieldObject& target) {
    if (User()->IsAlive() && target.GetBoolOrDefault("IsRankDungeonBoss")) hit.DamageBoost_Item += (2 * lvl() + 10) * 0.01;
  }
};

// Changes of other numbers of a hit, a skill or a buff.

CARD(Chafer) {
  ON(Attack)(HitMessage& hit, FieldObject& target) {
    if (!NpcRace::IsMutant(RaceOf(target))) return;
    // The change applies to this hit only, by a factor of 1.25 at level 5. The buff that follows
    // is given on each such attack, without a draw.
    hit.BlockingIgnore *= More(2 * lvl() + 15);
    BuffUser("Card_OptionActive_MulBlockingIgnore");
  }
};
CARD(Deathweaver) {
  ON(Attack)(HitMessage& hit, FieldObject& target) {
    if (NpcGrade::IsBoss(GradeOf(target))) hit.BlockingIgnore *= More(2 * lvl() + 15);
  }
};
CARD(MummyGhast_FieldBoss) {
  ON(Attack)(HitMessage& hit) {
    if (hit.SkillActiveCondition == "target") hit.CriticalHit *= More(2 * lvl() + 10);
  }
};
CARD(WereWolf_InfiniteDungeon) {
  ON(Attack)(HitMessage& hit) {
    if (hit.IsBackAttack) hit.CriticalHit *= More(3 * lvl() + 10);
  }
};
CARD(Lecifer) {
  ON(Attack_AfterCalc)(HitMessage& hit, FieldObject& target) {
    // The target must be at a distance of 3 or more from the wearer. At level 5 the damage is then
    // multiplied by 1.2.
    if (hit.damage != 0 && BattleFunc::GetDistance(*User(), target) >= 3) hit.damage *= More(2 * lvl() + 10);
  }
};
CARD(Reaverpede_FieldBoss) {
  ON(UseActiveSkill)(ActiveSkillPropertyMessage& skill) {
    // The extra cost is a flat 20 percent at any level, while the gain in damage below grows with
    // the level.
    if (Is(skill, "casting") || Is(skill, "charge")) skill.ConsumeMP *= 1.2;
  }
  ON(Attack_AfterCalc)(HitMessage& hit) {
    // Uncharged hits keep their damage. At level 10 a charged one gets 1.5 * 10 + 15 = 30 percent
    // more, whatever its charge level.
    if (hit.LevelOfCharge != 0) hit.damage *= More(1.5 * lvl() + 15);
  }
};
CARD(Chafer_FieldBoss) {
  ON(UseActiveSkill)(ActiveSkillPropertyMessage& skill) {
    if (Is(skill, "channeling")) skill.ConsumeMP *= Less(1.5 * lvl() + 10);
  }
};
CARD(Lecifer_RankDungeon) {
  // Unlike Chafer_FieldBoss this doesn't look at the skill's type, so the change applies to the
  // cost of each skill that raises the event.
  ON(UseActiveSkill)(ActiveSkillPropertyMessage& skill) { skill.ConsumeMP *= Less(2 * lvl() + 10); }
};
CARD(Rambandgad_FieldBoss) {
  ON(AddBuff)(AddBuffMessage& buff) {
    // The raised attack power goes only into this buff's message, and the wearer's own stat stays
    // as it is. At level 10 the buff gets 1.5 times the wearer's AttackPower.
    if (buff.buffType == GameCommon::EBuffType::DOT)
      AddBuffMessageExtensions::AddOverrideProperty(buff, "CasterAttackPower", User()->GetOrDefault("AttackPower") * More(3 * lvl() + 20));
  }
};

// Debuffs that a hit may bring.

struct DebuffOnHit : CardBase {
  struct Row {
    std::string_view Name;
    int32_t PerLevel, Base;
    std::string_view Debuff;
    // A plain function pointer, so conditions must be lambdas without captures and can look only
    // at their arguments.
    bool (*Meets)(FieldObject& user, FieldObject& target, const HitMessage& hit);
  };
  const Row* row = nullptr;
  ON(Attack_AfterCalc)(HitMessage& hit, FieldObject& target) {
    // The draw comes last, so it is made only for hits that did damage and meet the row's
    // condition. For Clymen at level 5 the limit is 3 * 5 + 20 = 35.
    if (hit.damage != 0 && row->Meets(*User(), target, hit) && UpTo(row->PerLevel * lvl() + row->Base)) TryBuff(target, row->Debuff);
  }
};
constexpr auto kOnMutant = [](FieldObject&, FieldObject& target, const HitMessage&) { return NpcRace::IsMutant(RaceOf(target)); };
constexpr auto kOnCommon = [](FieldObject&, FieldObject& target, const HitMessage&) { return NpcGrade::IsCommon(GradeOf(target)); };
// Looks at the wearer, not at the target: the card works while its wearer suffers from a debuff.
constexpr auto kWithDebuff = [](FieldObject& user, FieldObject&, const HitMessage&) { return user.HasDebuff(); };
constexpr auto kBySkill = [](FieldObject&, FieldObject&, const HitMessage& hit) { return hit.SkillType == ESkillType::ActiveSkillAttack; };
SCRIPT_ROWS(DebuffOnHit, {"Clymen", 3, 20, "Burning", kOnMutant}, {"Grinender", 6, 40, "Burning", kWithDebuff},
            {"Honeypin", 2, 20, "Slow", kOnCommon}, {"Manticen", 3, 30, "Shock", kOnCommon}, {"Merge", 3, 20, "Bleeding", kBySkill},
            {"Mothtem", 2, 10, "Poison", kBySkill}, {"SpectorLord", 1, 5, "Fear", kOnCommon});

CARD(Poata) {
  ON_CHARACTER(Attack_AfterCalc)(HitMessage& hit, FieldObject& target) {
    // The HasBuff test keeps a running buff from being given again by later hits. The level serves
    // both as buff level and as the value of AddDurationTime.
    if (hit.damage != 0 && target.HasTag(EFOTag::Npc) && !target.HasBuff("Card_Poata") && UpTo(2 * lvl() + 10))
      ForceBuff(target, "Card_Poata", lvl(), {{"AddDurationTime", lvl()}});
  }
};
CARD(Velniamonkey_FieldBoss) {
  ON_CHARACTER(Attack_AfterCalc)(HitMessage& hit, FieldObject& target) {
    constexpr std::string_view kBuff = "Card_Velniamonkey_FieldBoss";
    // Only targets that already bleed qualify, and the hit must not have been blocked.
    if (!hit.IsBlocking && target.HasBuffGroup("Bleeding") && UpTo(5 * lvl() + 30) && !target.HasBuff(kBuff))
      ForceBuff(target, kBuff, lvl());
  }
};
CARD(Clymen_FieldBoss) {
  ON_CHARACTER(TakeDamage_AfterCalc)(HitMessage& hit, FieldObject& attacker) {
    // Here the wearer is the one being hit, and the debuff goes back to the attacker. The wearer
    // must have blocked. At level 5 the limit of the draw is 60.
    if (hit.IsBlocking && UpTo(4 * lvl() + 40)) TryBuff(attacker, "Burning");
  }
};
CARD(BossCardSample_Debuff) {
  // There is no draw: each attack forces the debuff named in the card's row on the target, at the
  // default level 1.
  ON(Attack)(FieldObject& target) { ForceBuff(target, IES().GetStringOrDefault("DebuffName")); }
};

// Debuffs on the wearer give it a buff.

struct BuffOnDebuff : CardBase {
  struct Row {
    std::string_view Name, Group, Buff;
  };
  const Row* row = nullptr;
  ON(ReceiveBuff_AfterSuccess)(AddBuffMessage& buff) {
    // While the wearer has the buff, further debuffs of the group don't give it again. It is given
    // at level 1 whatever the card's level.
    if (buff.buffGroup == row->Group && !User()->HasBuff(row->Buff)) BuffUser(row->Buff);
  }
};
SCRIPT_ROWS(BuffOnDebuff, {"Bearkaras", "Bleeding", "Card_Bleeding_MulBlocking"}, {"MummyGhast", "Bleeding", "Card_Bleeding_MulDodge"},
            {"Sparnasmen", "Burning", "Card_Burning_MulBlocking"}, {"Taumas", "Burning", "Card_Burning_MulAttackPower"},
            {"Tutu", "Poison", "Card_Poison_MulAttackPower"});

CARD(BubeWarrior_FieldBoss) {
  ON(ReceiveBuff_AfterSuccess)(AddBuffMessage& buff) {
    constexpr std::string_view kBuff = "Card_BubeWarrior_FieldBoss";
    if (buff.buffSuccess && buff.buffGroup == "Bleeding" && !User()->HasBuff(kBuff)) BuffUser(kBuff, lvl());
  }
};
CARD(Tutu_FieldBoss) {
  ON(ReceiveBuff_AfterSuccess)(AddBuffMessage& buff) {
    // Compares names, not the group, so only these two debuffs count. At level 5 the limit of the
    // draw is 50.
    if (buff.buffSuccess && (buff.buffName == "Stun" || buff.buffName == "Stun_2") && UpTo(4 * lvl() + 30))
      BuffUser("Card_Tutu_FieldBoss", lvl());
  }
};
CARD(Merregina) {
  ON(ReceiveBuff_AfterSuccess)(AddBuffMessage& buff) {
    // Heals a share of the maximum, not of the missing health: at level 5 with 1000 MaxHP that is
    // 1000 * 10 * 0.01 = 100.
    if (buff.buffName == "Sleep") FieldBattleMessage::HpHeal(User(), User()->MaxHP() * (lvl() + 5) * 0.01, "");
  }
};
// A Shock that a card has spread is left alone: two wearers would shock each other without end.
CARD(Manticen_FieldBoss) {
  ON(ReceiveBuff_AfterSuccess)(AddBuffMessage& buff) {
    constexpr const char* kSpread = "IsSpreadByCard";
    if (!buff.buffSuccess || buff.buffGroup != "Shock" || buff.overrideProps.contains(kSpread) || !UpTo(6 * lvl() + 40)) return;
    // The mark travels in the overrideProps of the new buffs, where the check above finds it if
    // the enemy wears this card too.
    for (const auto enemy : EnemiesAround(3, 5)) BuffHelper::AddWithApply(User(), enemy, "Shock", {.overrideProps = {{kSpread, 1}}});
  }
};

// Potions.

bool IsHealingPotion(const ItemHealMessage& heal) { return heal.ItemSubCategory == "HealingPotion"; }

CARD(Bramble) {
  ON(UseHealingItem)(ItemHealMessage& heal) {
    // At level 10 the potion heals 1.5 times as much. Other healing items are left as they are.
    if (IsHealingPotion(heal)) heal.healpower *= More(3 * lvl() + 20);
  }
};
CARD(StrongHolder_FieldBoss) {
  ON(UseHealingItem)() {
    // Any item that raises this event will do, not just healing potions. At level 5 the limit of
    // the draw is 50.
    if (UpTo(4 * lvl() + 30)) BuffUser("NutritionSeed", lvl());
  }
};
CARD(WoodSpirit_FieldBoss) {
  ON(UseHealingItem)() {
    if (User()->IsAlive()) BuffUser("WoodShield", lvl());
  }
};
// Also heals friends near the wearer.
CARD(Nepenthers_FieldBoss) {
  ON(UseHealingItem)(ItemHealMessage& heal) {
    constexpr std::string_view kSkill = "Card_Nepenthers_FieldBoss";
    // Potions above grade 3 are left untouched, and nothing is shared from them.
    if (!IsHealingPotion(heal) || heal.ItemGrade > 3) return;
    // The wearer's own share: at level 4 the potion keeps 70 percent of its power, and at level 10
    // all of it. This is done before the row is looked up, so it applies even if the skill isn't
    // found.
    heal.healpower *= (5 * lvl() + 50) * 0.01;
    const auto row = IES::IESTableManager::GetClass("Skill", kSkill);
    if (!row) return;
    const auto numbers = Ref<SkillPropertyInfo>::New();
    numbers->Level = 1;
    numbers->SplashCount = 0;
    numbers->MaxTargetRange = row->GetIntOrDefault("BaseMaxTargetRange");
    // Uses the power that was already scaled above. At level 4 a potion of 100 becomes 70, and the
    // skill gets 70 * 50 * 0.01 = 35.
    numbers->HealPower = heal.healpower * (5 * lvl() + 30) * 0.01;
    const auto use = Ref<SkillUseInfo>::New();
    use->StartPos = User()->Position();
    use->CreateIndex = 1;
    AddFieldSkill(User(), kSkill, numbers, kSkill, use);
  }
};

// On a kill.

CARD(Grinender_FieldBoss) {
  ON(Attack_Kill)(DamageMessage& blow, FieldObject& victim) {
    // A wearer of level 50 gains from victims of level 45 and up, but not from level 44. Kills by
    // hits with the FIRE flag don't count. At card level 5 the heal is 5.1 percent of MaxHP.
    if (User()->IsAlive() && User()->Level() - victim.Level() <= 5 && !Has(blow.hitType, HitType::FIRE))
      FieldBattleMessage::HpHeal(User(), User()->MaxHP() * (lvl() + 0.1) * 0.01, "");
  }
};
CARD(Lithorex_InfiniteDungeon) {
  ON(Attack_Kill)(HitMessage& blow) {
    // At level 10 this restores 2 percent of MaxMP. Kills by anything but an active skill attack
    // give nothing.
    if (blow.SkillType == ESkillType::ActiveSkillAttack && UpTo(5 * lvl() + 40))
      FieldBattleMessage::MpHeal(User(), User()->GetOrDefault("MaxMP") * (1 + 0.1 * lvl()) * 0.01, false);
  }
};

// Additional hits.

// Gives the hit an element, and deals a part of its damage once more.
struct ExtraHit : CardBase {
  struct Row {
    std::string_view Name;
    int32_t PerLevel, Base;
    EDamageType Type;  // none leaves that of the hit
    ESkillAttribute Attribute;
    HitType Flag;
    bool (*Meets)(FieldObject& user, FieldObject& target);
  };
  const Row* row = nullptr;
  ON(Attack_AfterCalc)(HitMessage& hit, FieldObject& target) {
    // The draw is made only after the other tests pass. For Capria at level 5 its limit is 4 * 5 +
    // 35 = 55.
    if (hit.damage == 0 || hit.IsBlocking || !row->Meets(*User(), target) || !UpTo(row->PerLevel * lvl() + row->Base)) return;
    // Changes the message of the original hit, so code that reads it afterwards sees the new
    // attribute.
    hit.SkillAttribute = row->Attribute;
    if (row->Type != EDamageType::None) hit.damageType = row->Type;
    // Deals 15 percent of the hit: 200 damage gives 30 more. The row's type is passed on even if
    // it is None, which left the type of the hit alone above.
    SendTrueDamage(*User(), target, hit.damage * 0.15, row->Type, row->Flag, row->Attribute);
  }
};
SCRIPT_ROWS(ExtraHit,
            {"Capria", 4, 35, EDamageType::Magic, ESkillAttribute::Fire, HitType::FIRE,
             [](FieldObject&, FieldObject& target) { return NpcRace::IsPlant(RaceOf(target)) || NpcRace::IsInsect(RaceOf(target)); }},
            {"Gremlin", 4, 35, EDamageType::None, ESkillAttribute::Electro, HitType::ELECTRO,
             [](FieldObject&, FieldObject& target) { return NpcGrade::IsBoss(GradeOf(target)); }},
            {"Reaverpede", 5, 40, EDamageType::None, ESkillAttribute::Earth, HitType::EARTH,
             [](FieldObject&, FieldObject& target) { return CharOf(target) && CharOf(target)->HasDebuff(); }},
            {"SwordBallista", 5, 40, EDamageType::Magic, ESkillAttribute::Holy, HitType::HOLY,
             [](FieldObject& user, FieldObject&) { return user.HasBuffGroup("Curse"); }},
            {"Velniamonkey", 4, 35, EDamageType::Magic, ESkillAttribute::Holy, HitType::HOLY,
             [](FieldObject&, FieldObject& target) { return NpcRace::IsDemon(RaceOf(target)); }});

CARD(Hydra_FieldBoss) {
  ON(Attack_AfterCalc)(HitMessage& hit, FieldObject& target) {
    if (hit.SkillType != ESkillType::NormalAttack) return;
    // The target is excluded, so the damage reaches at most one other enemy near the wearer. At
    // level 10 it is 55 percent of the hit.
    for (const auto enemy : EnemiesAround(3, 1, &target))
      SendTrueDamage(*User(), *enemy, hit.damage * (30 + 2.5 * lvl()) * 0.01, hit.damageType, hit.hitType);
  }
};
CARD(SpectorLord_FieldBoss) {
  ON(Attack_AfterCalc)(HitMessage& hit, FieldObject& target) {
    if (hit.damage == 0 || lvl() < 1) return;
    // The range is measured from the wearer and the target isn't excluded, so it may be struck
    // again. At level 5 each enemy found takes 50 percent of the hit.
    if (Has(hit.hitType, HitType::FIRE) && UpTo(19))
      for (const auto enemy : EnemiesAround(4, Util::RAND::RangeInt(2, 6)))
        SendTrueDamage(*User(), *enemy, hit.damage * (4 * lvl() + 30) * 0.01, EDamageType::None, HitType::FIRE, ESkillAttribute::Fire);
    // Independent of the branch above, so a hit with both flags can set off both. It needs no
    // draw, and at level 5 it deals 35 percent of the hit to the target itself.
    if (lvl() >= 5 && Has(hit.hitType, HitType::ICE))
      SendTrueDamage(*User(), target, hit.damage * (3 * lvl() + 20) * 0.01, EDamageType::None, HitType::ELECTRO, ESkillAttribute::Electro);
  }
};

}  // namespace
}  // namespace ZoneServerLib::Scripting::Cards

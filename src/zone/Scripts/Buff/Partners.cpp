// Buffs that companions and fellows give their player, and fellows themselves.
#include "rules/GameCommon/Enums.h"
#include "rules/ServiceCommon/GameNames.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Items/FocFamilyFellowInventory.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Scripts/Buff/BuffCommon.h"
#include "zone/Scripts/Draws.h"
#include "zone/Scripts/ScriptRows.h"

namespace ZoneServerLib::Scripting::Buff {

// Companions.

BUFF(CompanionBuffCommon) {
  KEEPS_LIFETIME
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    StatusRefresh(level);
  }
  void StatusRefresh(double level) {
    // All six stats get the same value: 2 per level at level 10 with a base of 5 gives 25.
    const double value = Int("AddStatusPerLevel") * level + Int("BaseAddStatus");
    for (const char* name : {"AddStrength", "AddIntelligence", "AddConstitution", "AddDexterity", "AddWillpower", "AddAgility"})
      Set(name, value);
  }
  // Works out the stats again from the new level and overwrites them, so repeated level-ups don't
  // pile up. The level comes from the message, not from the buff.
  ON(LevelUpCompanion)(ChangeBuffMessage& m) { StatusRefresh(m.Level); }
};
BUFF(Companion, CompanionBuffCommon) {
  ON(RideCompanion)() {
    // The ride takes over the level and the caster of the companion's buff.
    BuffHelper::AddWithApply(
        Owner(), "CompanionRide",
        {.buffLevel = lvl(), .applyType = "Force", .casterLevel = CasterLevel(), .casterHandle = CasterHandle()});
  }
};
BUFF(CompanionRide) {
  // Marks that the player has got off: 0 while riding, 1 afterwards.
  STATS({"RideOff", 0})
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    // The speed is held under another name in the data and copied to the stat when the ride
    // begins.
    Set("MulMoveSpeed", Int("MulMoveSpeedOnRide"));
  }
  // Only sets the mark; the buff ends at its next update, when OnUpdate finds the 1.
  ON(TakeOffCompanion)() { Set("RideOff", 1); }
  bool OnUpdate(double) override { return Num("RideOff") != 1; }
};

// Raises one stat, by the level.
struct LevelStat : BuffCommon {
  // One buff of the table: the property it sets and the two columns that the value comes from.
  struct Row {
    std::string_view Name;
    const char *stat, *base, *perLevel;
  };
  // Read without a check in OnInitialize, so it must point to a row before the buff starts.
  const Row* row = nullptr;
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    // A base of 5 with 2 per level gives 25 at level 10.
    Set(row->stat, Int(row->perLevel) * level + Int(row->base));
  }
};
SCRIPT_ROWS(LevelStat, {"Companion_Penguin", "MulExpBoost", "BaseMulExpBoost", "MulExpBoostPerLevel"},
            {"Companion_Parrotbill_AttackSpeed", "MulAttackSpeed", "BaseBoostAttackSpeed", "BoostAttackSpeedPerLevel"},
            {"Companion_Piggy_MoveSpeed", "MulMoveSpeed", "BaseBoostMoveSpeed", "BoostMoveSpeedPerLevel"});
BUFF(Companion_Hoglan) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    // Two stats, so it doesn't fit a row of LevelStat, but each follows the same formula.
    Set("MulAttackPower", Int("MulAttackPowerPerLevel") * level + Int("BaseMulAttackPower"));
    Set("MulDefense", Int("MulDefensePerLevel") * level + Int("BaseMulDefense"));
  }
};
BUFF(Companion_Parrotbill) {
  // A critical hit may bring the speed buff, at this buff's own level; most draws fail.
  ON(Attack_IsCritical)() {
    if (UpTo(10)) AddBuff("Parrotbill_AttackSpeed", lvl());
  }
};
BUFF(Companion_Piggy) {
  ON(Attack_Kill)() {
    if (UpTo(10)) AddBuff("Piggy_MoveSpeed", lvl());
  }
};

// Fellows.

BUFF(FellowStatus) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    SetNamed("PropertyName", "BasePropValue");
  }
};
BUFF(Guardian_FellowAttackBuff) { STATS({"MulAttackPower", 0, 2}) };
BUFF(Fellow_Endurance) { STATS({"MulDefense", 50}) };
BUFF(Fellow_HardShield_Buff) { STATS({"MulBlocking", 20}) };
BUFF(Fellow_SwashBucklingMaria_Guard_Buff) { STATS({"MulBlocking", 100}) };
BUFF(Fellow_SenseOfPatrol_Ranger_Quest_Buff) { STATS({"MulDodge", 20}) };
BUFF(Fellow_Concentrate_Buff) { STATS({"AddCriticalHit", 10}) };
BUFF(Fellow_CharlotteAnderStorm_MagicWound_Debuff) { STATS({"MulDefense", -15}) };
BUFF(Fellow_UR_SwashBuckling) { STATS({"MulAttackSpeed", -25}, {"MulDefense", -25}) };

// A fellow gets a ready buff in the fight. Its special attack gives the player one of these buffs, which removes the ready one.
struct SpecialAttack : BuffCommon {
  // The player owns this buff, but the ready one is on the fellow, so it is reached through the
  // handle in the inventory and the player's map. Without an inventory or a map nothing is
  // removed.
  void UseUp(std::string_view readyBuff) {
    const auto fellows = Owner()->FellowInventory();
    const auto map = Owner()->CurrentMap();
    if (fellows && map) BuffHelper::TryRemove(map->GetFieldObject(fellows->EquipFellowHandle()), readyBuff);
  }
};
BUFF(Fellow_RangerCommon) {
  ON(Attack)() {
    // The running buff is checked first, so nothing is drawn while the player still has the effect
    // of the last special attack.
    if (!Owner()->HasBuff("Fellow_TargetLocked_Buff") && UpTo(2)) AddBuff("Fellow_TargetLockedReadyBuff");
  }
};
BUFF(Fellow_TargetLocked_Buff, SpecialAttack) {
  STATS({"MulAccuracy", 20})
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    UseUp("Fellow_TargetLockedReadyBuff");
  }
};
BUFF(Fellow_ElementalistCommon) {
  // Kept in the buff, so a new buff starts again from zero.
  int32_t killCount = 0;
  ON(Attack_BeforeKill)() {
    // The first nine kills only count. The tenth sets the count back to zero and adds the ready
    // buff, so the next one needs ten more.
    if (++killCount < 10) return;
    killCount = 0;
    AddBuff("Fellow_ElementalBurnReadyBuff");
  }
};
BUFF(Fellow_ElementalBurn_Buff, SpecialAttack) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    UseUp("Fellow_ElementalBurnReadyBuff");
  }
  // Works for as long as the buff lasts, while the ready buff was already used up at its start.
  ON(Attack)(DamageMessage& m) { BoostAilments(m); }
};

BUFF(Fellow_SneakyTrick_Buff) {
  ON(Attack)(HitMessage& m) {
    // Added to the critical rate of this one hit; attacks from other sides are unchanged.
    if (m.IsBackAttack) m.AddCriticalRate += 20;
  }
};
BUFF(Fellow_HolyShield_Buff) {
  ON(TakeDamage)(DamageMessage& m) {
    // Cuts the damage by 30 percent. It multiplies the field, so other reductions stay in effect:
    // 0.8 becomes 0.56.
    if (m.AttackerRace == GameCommon::ERace::Demon) m.DamageReduce_Buff *= 0.7;
  }
};
BUFF(Fellow_Aspersion_Buff) {
  // No effect on bosses' hits.
  ON(TakeDamage)(DamageMessage& m, FieldObject& attacker) {
    if (!ServiceCommon::IESNames::NpcGrade::IsBoss(attacker.GetStringOrDefault("MonsterGrade"))) m.DamageBoost_Buff *= 0.8;
  }
};

}  // namespace ZoneServerLib::Scripting::Buff

// Buffs that change numbers of their owner, and buffs whose effects are in their rows or in
// other scripts.
#include <cmath>

#include "zone/Scripts/Buff/BuffCommon.h"

namespace ZoneServerLib::Scripting::Buff {

// Effects only by their rows.

BUFF(Dummy) {};
BUFF(DisplayBuff) {};
BUFF(CopyObject) {};
BUFF(SPRegenarator) {};
BUFF(MaidLutaPainBarrier) {};
BUFF(Mergen_RapidControl) {};
BUFF(AnkleSlingShot_PeekAtOpportunityStackBuff) {};
BUFF(ArrowRain_StumbleBuff) {};
BUFF(FireBall_BlueEffect) {};
BUFF(MokutonNoJutsu_Buff) {};
BUFF(Ranger_SearchSense_Buff) {};
BUFF(Ranger_TechnicalArrow_Buff) {};
BUFF(Scout_ReconnoiteringDuties_Buff) {};
BUFF(ShadowAssassination_Buff) {};
BUFF(SwashBuckling_Decibel) {};
BUFF(Zenith_Cloaking_Buff) {};

// By the buff's level.

BUFF(AddStrength) { STATS({"AddStrength", 0, 1}) };
BUFF(AddIntelligence) { STATS({"AddIntelligence", 0, 1}) };
BUFF(AddDexterity) { STATS({"AddDexterity", 0, 1}) };
BUFF(AddConstitution) { STATS({"AddConstitution", 0, 1}) };
BUFF(AddWillpower) { STATS({"AddWillpower", 0, 1}) };
BUFF(AddAgility) { STATS({"AddAgility", 0, 1}) };
BUFF(AllStat) {
  STATS({"AddStrength", 0, 1}, {"AddIntelligence", 0, 1}, {"AddDexterity", 0, 1}, {"AddConstitution", 0, 1}, {"AddWillpower", 0, 1},
        {"AddAgility", 0, 1})
};
BUFF(DefensePerLevel) { STATS({"AddDefense", 0, 1}) };
BUFF(CriticalHitPerLevel) { STATS({"AddCriticalHit", 0, 1}) };
BUFF(BattleContinuing) { STATS({"MulDefense", 10, 2}, {"AddBlocking", 2, 1}) };
BUFF(ContinueCombat) { STATS({"MulDefense", 10, 2}, {"AddBlocking", 0, 2}) };
BUFF(AdrenalineFever) { STATS({"MulAttackSpeed", 30}, {"MulDodge", 15}, {"MulMoveSpeed", 15}) };

// Buffs of skills.

BUFF(ArditiNormalAttack_Buff) { STATS({"MulAttackSpeed", 0, 5}) };
BUFF(BounceShot_Escape) { STATS({"MulMoveSpeed", 0, 10}) };
BUFF(DaggerFinish_Buff) { STATS({"MulAccuracy", 20}) };
BUFF(DaggerSlash_AttackAcceleration_Buff) { STATS({"MulAttackSpeed", 0, 2}) };
BUFF(HealPowerTraining_BlockingBuff) { STATS({"MulHealPower", 10}) };
BUFF(HighGuard_SwashBuckling) { STATS({"MulDefense", 5, 5}) };
BUFF(ImpaleDagger_MovementAcceleration_Buff) { STATS({"MulMoveSpeed", 0, 1}) };
BUFF(PeltastaNormalAttack_Defense) { STATS({"MulDefense", 0, 1}) };
BUFF(Provoke_Blocking_Buff) { STATS({"MulBlocking", 0, 2}) };
BUFF(ScoutSearchStackBuff) { STATS({"AddMoveSpeed", 1500}) };
BUFF(Seism_CriticalResist) { STATS({"AddCriticalResist", 0, -2}) };
BUFF(StompingKick_Buff) { STATS({"MulDefense", 0, 2}) };
BUFF(StompingKick_Defense) { STATS({"MulDefense", 0, 2}) };
BUFF(SwordMastery_AgilityAttackSpeed) { STATS({"MulAttackSpeed", 0, 1}) };
BUFF(ScutumHit_Blocking) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    // The amount comes with the buff and not from its level, so it cannot stand in a fixed list
    // like its neighbours.
    Set("MulBlocking", Num("ScutumHit_Blocking"));
  }
};

// The stat that the row names.

BUFF(ChangeStatus) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    // Base plus share per level: 10 and 3 at level 4 set 22. The name is not tested here, so the
    // row has to give one.
    Set(Self()->GetString("PropertyName"), Num("BasePropValue") + Num("PropValuePerLevel") * level);
  }
};
BUFF(ChangeStatusLevel) {
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    // The level is the amount itself, and the row gives only the name of the stat.
    Set(Self()->GetString("PropertyName"), level);
  }
};

// From the owner's stats when the buff begins.

BUFF(DefenseMaxHP) {
  KEEPS_LIFETIME
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    // Rounds down before multiplying: a defense of 257 gives 25, and 75 at level 3. A defense from
    // 0 to below 10 gives nothing. It is read once, so later changes of it do not alter the bonus.
    Set("AddMaxHP", std::floor(Owner()->Get("Defense") * 0.1) * level);
  }
};
BUFF(StatusPerCriticalDamage) {
  KEEPS_LIFETIME
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    const double per = Num("PerStatusValue");
    // The test keeps a "PerStatusValue" of 0 from dividing. With 30 per step, a stat of 100 at
    // level 2 holds three full steps and gives 6.
    Set("AddCriticalTrueDamage", per == 0 ? 0 : std::floor(Owner()->Get(Self()->GetString("StatusName")) / per) * level);
  }
};

// For tests in the game: sets the stat to the level.
struct TestStat : BuffCommon {
  // Sets the difference and not the level: for level 50 a stat of 80 needs -30. It has to be
  // worked out at the start, before the buff's own share is in the stat, and it does not follow
  // later changes.
  void Pin(const char* stat, const char* added) { Set(added, lvl() - Owner()->Get(stat)); }
};
// From Dodge it makes the buff TestDodge, which reads "Dodge" and sets "AddDodge", so a stat needs
// both names to be listed. The closing semicolon is left to the caller.
#define TEST_STAT(Stat)                        \
  BUFF(Test##Stat, TestStat) {                 \
    void OnInitialize(double level) override { \
      BuffCommon::OnInitialize(level);         \
      Pin(#Stat, "Add" #Stat);                 \
    }                                          \
  }
TEST_STAT(Accuracy);
TEST_STAT(Blocking);
TEST_STAT(BlockingIgnore);
TEST_STAT(CriticalHit);
TEST_STAT(CriticalResist);
TEST_STAT(Dodge);

}  // namespace ZoneServerLib::Scripting::Buff

// Abilities of wizards and their advanced jobs: elementalist, pyromancer, cryomancer.
#include "zone/Scripts/Abilities/CommonAbilities.h"

namespace ZoneServerLib::Scripting::Abilities {

// The ability has no effect besides those in its row.
ABILITY(FrostPillar_Attract) {};

ABILITY(Cryomancer_Extinguish) {
  ON(Attack)(DamageMessage& m, FieldObject& target) {
    if (target.GetStringOrDefault("DefenderAttribute") == "Fire") m.DamageBoost_Ability += 5 * lvl() * 0.01;
  }
};
ABILITY(Cryomancer_SuddenChill) {
  ON(Attack)(HitMessage& m) {
    if (m.buffName == "Freeze") m.buffRate += 10;
  }
};
ABILITY(Incineration_Inpassiveness) {
  ON(UseActiveSkill)(ActiveSkillPropertyMessage& m) {
    if (Serves(m.SkillName) && UpTo(20 * lvl() + 10)) m.ConsumeMP = 0;
  }
};

// These two work from OnInitialize on, whether the ability is active or not.
ABILITY(IcePike_Several) {
  void OnInitialize() override {
    AbilityBase::OnInitialize();
    Owner()->Set("IcePike_Several", true);
  }
};
ABILITY(Catastroke_SplitGround, SkillAbility_ChangeSkillObject) {
  void OnInitialize() override {
    SkillAbility_ChangeSkillObject::OnInitialize();
    for (const Str& skill : SkillNames()) ShareOwnerSkillProp(skill, "AddSkillSplashCount", 2);
  }
};

}  // namespace ZoneServerLib::Scripting::Abilities

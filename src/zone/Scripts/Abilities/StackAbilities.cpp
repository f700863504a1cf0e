// Abilities that count what their owner does in a buff, which other scripts read and spend.
#include <algorithm>

#include "zone/Combat/BuffInstance.h"
#include "zone/Scripts/Abilities/CommonAbilities.h"

namespace ZoneServerLib::Scripting::Abilities {

ABILITY(Shinobi_JutsuStack, StackBuffAbility) {};
ABILITY(SpecialArrowStack, StackBuffAbility) {};
ABILITY(ElementalistStack, StackBuffAbility) {};
ABILITY(FaithStack, StackBuffAbility) {};
ABILITY(ManaOfFlameStack, StackBuffAbility) {};
ABILITY(InstantaneousAcceleration_AssassinationStack, StackBuffAbility) {};
ABILITY(Bash_StackBuff, StackBuffAbility) {};
ABILITY(DaggerFinish_SearchStack, StackBuffAbility) {};

ABILITY(Provoke_SpiritRelease, StackBuffAbility) {
  void OnInitialize() override {
    StackBuffAbility::OnInitialize();
    Owner()->Set("SpiritReleaseLevel", lvl());
  }
  void OnChanged() override {
    StackBuffAbility::OnChanged();
    Owner()->Set("SpiritReleaseLevel", lvl());
  }
};

// Damage taken adds to the stack, too, five times as much from bosses. CassisCrista empties the stack and keeps it empty while it lasts.
ABILITY(FullScaleFight, StackBuffAbility) {
  Ptr<BuffInstance> Stacks() const {
    const Str buff = Self()->GetStringOrDefault("StackBuffName");
    return buff.empty() || Owner()->HasBuff("CassisCrista") ? nullptr : FindOrAddBuff(Owner(), buff);
  }

  ON(TakeDamage_AfterCalc)(HitMessage& m, FieldObject& attacker) {
    const auto stacks = Stacks();
    if (!stacks || m.damage <= 0) return;
    const int32_t added = attacker.GetStringOrDefault("ObjectAttribute") == "mon_boss" ? 5 : 1;
    stacks->StackCount(std::min(stacks->StackCount() + added, stacks->MaxStackCount()));
  }
  ON(UseActiveSkill)(ActiveSkillPropertyMessage& m) {
    StackBuffAbility::UseActiveSkill(m);
    const auto stacks = Stacks();
    if (stacks && m.SkillName == "CassisCristaOn") stacks->StackCount(0);
  }
};

}  // namespace ZoneServerLib::Scripting::Abilities

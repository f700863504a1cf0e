// Abilities that change the buffs which their owner gives: they override a property of the buff, which its
// script, its duration or its bearer's stats read.
#include <cmath>

#include "data/IES/IPropertyViewExtensions.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Scripting/ScriptUtil.h"
#include "zone/Scripts/Abilities/CommonAbilities.h"
#include "zone/Scripts/ScriptRows.h"

namespace ZoneServerLib::Scripting::Abilities {

// OwnCast: only for buffs that the owner itself cast, not its minions.
enum Caster { Anyone, OwnCast };

// One class serves all the abilities of the table below; an instance differs from the others only
// by the row it points to. AddBuff reads the row without asking for null, so it has to be set
// before the first event arrives.
struct BuffOverride : AbilityBase {
  struct Row {
    std::string_view Name, Buff;
    Caster By;
    std::string_view Property;
    // Without a number the property is a flag.
    double Base = 0, PerLevel = 0;
  };
  const Row* row = nullptr;

  ON(AddBuff)(AddBuffMessage& m) {
    // With Anyone the caster isn't looked at, so buffs cast by minions pass as well. OwnCast
    // compares handles and lets through only the owner's own.
    if (m.buffName != row->Buff || (row->By == OwnCast && m.casterHandle != Owner()->Handle())) return;
    const double value = row->Base + row->PerLevel * lvl();
    // SmokeBomb_Showtime at level 3 gives 10 + 2 * 3 = 16, and Marking_ReductionDodge at level 2
    // gives -20. The flag is chosen by both numbers of the row being 0, not by the result, so a
    // row can't ask for a constant 0.
    m.overrideProps.Set(row->Property, row->Base == 0 && row->PerLevel == 0 ? IESProperty(true) : IESProperty(value));
  }
};
// No two rows write the same property of the same buff, so abilities that share a buff, such as
// those of SpecialArrow, work side by side whatever order they answer in. A new row should keep to
// that. A row with one number gives the same value at every level, as SpecialArrow_MagicArrow does
// with 10.
SCRIPT_ROWS(BuffOverride,  //
            {"SmokeBomb_Showtime", "SmokeBomb_Buff", OwnCast, "MulAttackSpeed", 10, 2},
            {"SpecialArrow_BodkinPoint", "SpecialArrow", Anyone, "SpecialArrow_BodkinPoint", 0, 5},
            {"SpecialArrow_Concentration", "SpecialArrow", Anyone, "SpecialArrow_Concentration", 0, 5},
            {"SpecialArrow_MagicArrow", "SpecialArrow", Anyone, "SpecialArrow_MagicArrow", 10},
            {"SpecialArrow_SharpArrow", "SpecialArrow", Anyone, "SpecialArrow_SharpArrow", 0, 10},
            {"SpecialArrow_StoneHead", "SpecialArrow", Anyone, "SpecialArrow_StoneHead", 20},
            {"SpecialArrow_TargetPoint", "SpecialArrow", Anyone, "SpecialArrow_TargetPoint", 2},
            {"HeadButt_Attach", "HeadButtAttached_Debuff", Anyone, "HeadButt_Attach", 0, 6},
            {"Hiding_BreathHolding", "Hiding_Buff", OwnCast, "AddDurationTime", 5},
            {"Hiding_TunnelBurrowing", "Hiding_Buff", OwnCast, "Hiding_TunnelBurrowing", 0, 1},
            {"HighGuard_SPRegen", "HighGuard", Anyone, "HighGuard_SPRegen", 0, 2},
            {"Intensive_Attenuation", "Intensive", OwnCast, "Intensive_Attenuation", 10},
            {"Intensive_Maintain", "Intensive", OwnCast, "AddDurationTime", 0, 2},
            {"Intensive_SuperIntensive", "Intensive", OwnCast, "MulAccuracy", 5, 5},
            {"Intensive_Weaknesses", "Intensive", OwnCast, "AddCriticalHit", 20},
            {"Marking_DarkMark", "Marking_Debuff", Anyone, "AddDurationTime", 0, 1},
            {"Marking_DeepWound", "Marking_Debuff", Anyone, "Marking_DeepWound"},
            {"Marking_ReductionDodge", "Marking_Debuff", OwnCast, "MulDodge", -10, -5},
            {"Marking_Regain", "Marking_Debuff", Anyone, "Marking_Regain"},
            {"MokutonNoJutsu_Escape", "MokutonNoJutsu_Buff", Anyone, "MulMoveSpeed", 20, 3},
            {"AnkleSlingShot_BarbedWire", "AnkleSlingShot_HoldMove", Anyone, "AnkleSlingShot_BarbedWire"},
            {"AnkleSlingShot_Twist", "AnkleSlingShot_HoldMove", Anyone, "AddDurationTime", 0, 2},
            {"BroadHead_Continuation", "BroadHeadBleeding", Anyone, "AddDurationTime", 0, 2},
            {"BunshinNoJutsu_HighConcentration", "BunshinNoJutsu_Buff", Anyone, "BunshinNoJutsu_HighConcentration"});

ABILITY(Sanctuary_DivineAttack) {
  ON(AddBuff)(AddBuffMessage& m) {
    // The defence counts in whole tens: 47 at level 2 gives 4 * 5 * 2 = 40. It is read when the
    // buff is added, so a later change of defence doesn't alter this value.
    if (m.buffName == "Sanctuary") m.overrideProps.Set("Sanctuary_DivineAttack", std::floor(Owner()->Get("Defense") / 10) * 5 * lvl());
  }
};
ABILITY(Zenith_Cloaking) {
  void OnChanged() override {
    AbilityBase::OnChanged();
    // Written on activation and deactivation alike, so the flag also goes back to false. It is set
    // ahead of the message, so that a recalculation finds the new value.
    Owner()->Set("Zenith_Cloaking", IsActivated());
    Recalc(ScriptMsg::recalcSkillBase);
  }
  ON(AddBuff)(AddBuffMessage& m) {
    if (m.buffName == "Zenith_Cloaking_Buff") m.overrideProps.Set("AddDurationTime", 0.5 * lvl());
  }
};
ABILITY(BroadHead_ExcessiveBleeding) {
  ON_CHARACTER(AddBuff)(AddBuffMessage& m, FieldObject& receiver) {
    // Any buff with the tag counts, not just an earlier BroadHeadBleeding. The receiver is asked
    // at the time of this event.
    if (m.buffName == "BroadHeadBleeding" && receiver.HasBuffTag("Bleeding")) m.overrideProps.Set("BroadHead_ExcessiveBleeding", true);
  }
};
ABILITY(FlameIncarnation_Reinforce) {
  // Serves is asked about the buff: this row lists buffs in place of skills.
  ON(AddBuff)(AddBuffMessage& m) {
    if (!Serves(m.buffName)) return;
    // At level 2 the buff gets Reinforce 35 and DebuffStack 70.
    m.overrideProps.Set("Reinforce", 15 * lvl() + 5);
    m.overrideProps.Set("DebuffStack", 30 * lvl() + 10);
  }
};
ABILITY(Frenzy_Rampage) {
  ON(AddBuff)(AddBuffMessage& m) {
    // The owner needs at least 95% of the maximum MP when the buff is added, so 950 of 1000.
    // Falling below it later doesn't take these properties back here.
    if (!GetStringArray(*Self(), "ApplyBuffName").Contains(m.buffName) || Owner()->MP() < Owner()->MaxMP() * 0.95) return;
    m.overrideProps.Set("MoveSpeed", 30);
    m.overrideProps.Set("Rampage", true);
  }
};
ABILITY(PlagueDoctor_DiseaseResearch) {
  ON(AddBuff)(AddBuffMessage& m) {
    // The names differ, so at most one matches and the property is set once. It bears the
    // ability's own class name, under which the debuff can look it up; level 3 gives 20.
    for (const std::string_view disease :
         {"PearofAnguish", "Bleeding_Incision", "Plague", "Plague_Rank3", "Incineration", "Incineration_Rank3"})
      if (m.buffName == disease) m.overrideProps.Set(Self()->ClassName(), 5 * lvl() + 5);
  }
};

// Adds another debuff to the receiver of the first one.
ABILITY(SwashBucking_Decibel) {
  ON(AddBuff)(AddBuffMessage& m, FieldObject& receiver) {
    // An unnamed buff is refused first, so that it can't match a row whose name is empty as well.
    // UpTo comes last and is asked only for the buff that the row names.
    if (!m.buffName.empty() && m.buffName == Self()->GetStringOrDefault("ApplyBuffName") && UpTo(30))
      TryBuff(receiver, "SwashBuckling_Decibel");
  }
};

// A burning onion comes with the listed buffs and fights for the owner.
ABILITY(FlameIncarnation_BurningOnion) {
  ON(AddBuff)(AddBuffMessage& m) {
    const auto owner = Owner();
    // Null stands for two cases at once: the buff isn't listed, or the owner isn't on a map.
    const auto map = GetStringArray(*Self(), "ApplyBuffName").Contains(m.buffName) ? owner->CurrentMap() : nullptr;
    if (!map) return;
    // Each listed buff that is added makes another onion, as nothing here looks for an earlier
    // one. Its attack power and defence are the owner's at this moment, and the handles tie it to
    // the owner as employer and caster.
    ScriptLib::Util::CreateNPC(*owner, *map, "onion_red_BurningOnion", BattleFunc::GetRandomPosition(*map, owner->Position(), 2), 0,
                               owner->Level(),
                               {{Sym("FixedAttackPower"), owner->Get("AttackPower")},
                                {Sym("FixedDefense"), owner->Get("Defense")},
                                {Sym("HandleOfEmployer"), owner->Handle()},
                                {Sym("SkillCasterHandle"), owner->Handle()},
                                {Sym("AbilityLevel"), lvl()}});
  }
};

}  // namespace ZoneServerLib::Scripting::Abilities

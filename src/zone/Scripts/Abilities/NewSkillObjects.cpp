// Abilities that only tell new skill objects of themselves; the objects' scripts do the rest.
#include "zone/Scripts/Abilities/CommonAbilities.h"

namespace ZoneServerLib::Scripting::Abilities {

// Passes the news of an ability on to skill objects as they are created. The first group has no
// code of its own and leaves both the choice of objects and the sending to
// SkillAbility_ApplyAbilityOnSkillObj. The others handle CreateSkillObj themselves and call
// SendApplyAbilitySendMsgBody, differing only in their filter: the skill's type, a fixed name, the
// skills that the ability serves, or none. Nothing is calculated or remembered here, so an
// ability's effect has to be sought in the script of the object that receives the message.
ABILITY(Backstab_OneMore, SkillAbility_ApplyAbilityOnSkillObj) {};
ABILITY(Barrage_BouncingArrow, SkillAbility_ApplyAbilityOnSkillObj) {};
ABILITY(BounceShot_AdditionalArrow, SkillAbility_ApplyAbilityOnSkillObj) {};
ABILITY(BreakingWheel_GoddessOffering, SkillAbility_ApplyAbilityOnSkillObj) {};
ABILITY(BreakingWheel_Hell, SkillAbility_ApplyAbilityOnSkillObj) {};
ABILITY(CriticalShot_OneMoreTime, SkillAbility_ApplyAbilityOnSkillObj) {};
ABILITY(DaggerSlash_ReverseGrip, SkillAbility_ApplyAbilityOnSkillObj) {};
ABILITY(DownFall_AdditionalArrow, SkillAbility_ApplyAbilityOnSkillObj) {};
ABILITY(DownFall_RapidFire, SkillAbility_ApplyAbilityOnSkillObj) {};
ABILITY(Flare_Burning, SkillAbility_ApplyAbilityOnSkillObj) {};
ABILITY(FrostPillar_LifeTime, SkillAbility_ApplyAbilityOnSkillObj) {};
ABILITY(HomingArrow_BouncingArrow, SkillAbility_ApplyAbilityOnSkillObj) {};
ABILITY(IceBolt_ColdExplosion, SkillAbility_ApplyAbilityOnSkillObj) {};
ABILITY(IcePike_IceWall, SkillAbility_ApplyAbilityOnSkillObj) {};
ABILITY(ImpaleDagger_Stabbing, SkillAbility_ApplyAbilityOnSkillObj) {};
ABILITY(InstantaneousAcceleration_ShootAgain, SkillAbility_ApplyAbilityOnSkillObj) {};
ABILITY(KnifeThrowing_ThrowingTrick, SkillAbility_ApplyAbilityOnSkillObj) {};
ABILITY(KnifeThrowing_ThrowingTrickFinish, SkillAbility_ApplyAbilityOnSkillObj) {};
ABILITY(MultipleShot_AdditionalArrow, SkillAbility_ApplyAbilityOnSkillObj) {};
ABILITY(PiercingHeart_MissionCompleted, SkillAbility_ApplyAbilityOnSkillObj) {};
ABILITY(PiercingHeart_Revenge, SkillAbility_ApplyAbilityOnSkillObj) {};
ABILITY(RaitonNoJutsu_Chain, SkillAbility_ApplyAbilityOnSkillObj) {};
ABILITY(SmokeBomb_Disappear, SkillAbility_ApplyAbilityOnSkillObj) {};
ABILITY(SmokeBomb_Maintenance, SkillAbility_ApplyAbilityOnSkillObj) {};
ABILITY(SmokeBomb_PoisonousGas, SkillAbility_ApplyAbilityOnSkillObj) {};
ABILITY(SnowRolling_IceBolt, SkillAbility_ApplyAbilityOnSkillObj) {};
ABILITY(SnowRolling_SmallBall, SkillAbility_ApplyAbilityOnSkillObj) {};

// For the objects of normal attacks.
struct ForNormalAttacks : AbilityBase {
  ON(CreateSkillObj)(ActiveSkillPropertyMessage& m) {
    // In this message the skill type is text, unlike the ESkillType of hit messages. Skills of
    // other types are passed over.
    if (m.SkillType == "NormalAttack") SendApplyAbilitySendMsgBody(m);
  }
};
ABILITY(Archer_ObliqueShot, ForNormalAttacks) {};
ABILITY(Fellow_DoubleAttack, ForNormalAttacks) {};
ABILITY(Fellow_ObliqueShot, ForNormalAttacks) {};
ABILITY(Ranger_TwinArrow, ForNormalAttacks) {};
ABILITY(Rogue_TripleAttack, ForNormalAttacks) {};
ABILITY(Scout_DoubleAttack, ForNormalAttacks) {};
ABILITY(Shinobi_IrregularKunai, ForNormalAttacks) {};

ABILITY(SpreadShot_IcyRoad) {
  ON(CreateSkillObj)(ActiveSkillPropertyMessage& m) {
    // Tied to one skill by name instead of through Serves.
    if (m.SkillName == "SpreadShot") SendApplyAbilitySendMsgBody(m);
  }
};
// For all objects of the owner's.
ABILITY(SmokeBomb_Poison, SkillAbility_ChangeSkillObject) {
  // There is no filter on purpose of the skill name or type: objects of normal attacks are told as
  // well.
  ON(CreateSkillObj)(ActiveSkillPropertyMessage& m) { SendApplyAbilitySendMsgBody(m); }
};
ABILITY(PatronSaint_Reinforce, SkillAbility_AddBuffOverrideProps) {
  ON(CreateSkillObj)(ActiveSkillPropertyMessage& m) {
    // The handler adds the message to skill objects to what the base class is there for; both
    // concern the skills served.
    if (Serves(m.SkillName)) SendApplyAbilitySendMsgBody(m);
  }
};

}  // namespace ZoneServerLib::Scripting::Abilities

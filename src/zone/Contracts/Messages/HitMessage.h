// A hit or a tick of damage, from the attacker's first step to the defender's last.
// Handlers on both sides change the fields on the way.
#pragma once

#include "base/Dict.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "data/IES/IESProperty.h"
#include "data/IES/MessageBase.h"
#include "foundation/Util/Easing.h"
#include "foundation/Util/Vec3.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Messages {

// Boosts and reductions are in percent, factors begin at 1.
struct DamageMessage : IES::Message<DamageMessage> {
  int32_t AttackerHandle = 0;
  Str AttackerName;
  int32_t AttackerLevel = 0;
  int32_t DOTBuffHandle = 0;  // the buff behind a tick
  double mulAtkPower = 0, hateValue = 0;
  double damage = 0, TrueDamage = 0;  // true damage ignores the defence
  GameCommon::EDamageType damageType{};
  GameCommon::EWeaponAttribute WeaponAttribute{};
  GameCommon::ESkillAttribute SkillAttribute{};
  GameCommon::ESkillType SkillType{};
  bool IgnoreDefense = false, IsDOT = false;
  double ReduceDefenseRatio = 1;  // a factor on the defence
  bool IgnoreDebuffStack = false, NoDamage = false, IsInvulnerable = false, Death = false;
  bool IsAttackerPC = false, IsDefenderPC = false, IsAttackerFellow = false, IsDefenderFellow = false, IsTargetKill = false;
  GameCommon::HitType hitType{};  // flags of the outcome

  double FireAttributeLevel = 0, IceAttributeLevel = 0, ElectroAttributeLevel = 0, EarthAttributeLevel = 0, HolyAttributeLevel = 0,
         DarkAttributeLevel = 0;
  double AddBoostDamageAttribute = 0;
  // For each stack of an ailment on the defender.
  double BoostBurningStackValue = 0, BoostFreezeStackValue = 0, BoostShockStackValue = 0, BoostSclerosisStackValue = 0,
         BoostStigmataStackValue = 0, BoostTerrorStackValue = 0;
  double BoostDamageFireDefenderAttribute = 0, BoostDamageIceDefenderAttribute = 0, BoostDamageElectroDefenderAttribute = 0,
         BoostDamageEarthDefenderAttribute = 0, BoostDamageHolyDefenderAttribute = 0, BoostDamageDarkDefenderAttribute = 0;
  double BoostDamageNormalAttack = 0, BoostDamageActiveSkill = 0;
  double BoostDamagePlantRace = 0, BoostDamageBeastRace = 0, BoostDamageMutantRace = 0, BoostDamageDemonRace = 0, BoostDamageInsectRace = 0;
  double ReduceDamagePlantRace = 0, ReduceDamageBeastRace = 0, ReduceDamageMutantRace = 0, ReduceDamageDemonRace = 0,
         ReduceDamageInsectRace = 0;
  double BoostDamageMeleeType = 0, BoostDamageShootType = 0, BoostDamageMagicType = 0;
  double BoostDamageFireAttribute = 0, BoostDamageIceAttribute = 0, BoostDamageElectroAttribute = 0, BoostDamageEarthAttribute = 0,
         BoostDamagePoisonAttribute = 0, BoostDamageHolyAttribute = 0, BoostDamageDarkAttribute = 0;
  double ReduceDamageMeleeType = 0, ReduceDamageShootType = 0, ReduceDamageMagicType = 0;
  double ReduceDamageFireAttribute = 0, ReduceDamageIceAttribute = 0, ReduceDamageElectroAttribute = 0, ReduceDamageEarthAttribute = 0,
         ReduceDamagePoisonAttribute = 0, ReduceDamageHolyAttribute = 0, ReduceDamageDarkAttribute = 0;
  double BoostDamageCommonMonster = 0, BoostDamageEliteMonster = 0, BoostDamageBossMonster = 0;
  double ReduceDamageCommonMonster = 0, ReduceDamageEliteMonster = 0, ReduceDamageBossMonster = 0;
  double BoostDamageHuman = 0, ReduceDamageHuman = 0;  // against players

  // Factors, by where they come from.
  double DamageBoost_CP = 1, DamageBoost_Skill = 1, DamageBoost_Attribute = 1, DamageBoost_Ability = 1, DamageBoost_Buff = 1,
         DamageBoost_Item = 1, DamageBoost_Vidaru = 1, DamageBoost_Condition = 1;
  double DamageReduce_CP = 1, DamageReduce_Skill = 1, DamageReduce_Ability = 1, DamageReduce_Buff = 1, DamageReduce_Item = 1,
         DamageReduce_Vidaru = 1;

  GameCommon::ERace AttackerRace{}, DefenderRace{};
  GameCommon::EMonGrade AttackerGrade{}, DefenderGrade{};
  bool IsWeakAttributeHit = false;
  int32_t SkillObjectEventClassId = 0;
  Str SkillObjectName;
  bool IsAccuracy = false, IsDodge = false, IsBlocking = false, IsCritical = false;
  bool IsIgnoreDodge = false, IsIgnoreBlocking = false, IsBlockingIgnore = false;
  double BlockingDamageRatio = 1;  // a factor on damage that is blocked
  double installSkillBoostDamage = 0, CriticalTrueDamage = 0, addDamage = 0;
  Seq<int32_t> ExtraDamages;  // shown on their own
  double mulHateValue = 1, HateRatio = 1, ReduceHateRatio = 1;
  int32_t HPCount = 0;     // the number of hits, for a target that dies after a fixed number
  bool IsSuicide = false;  // kills such a target, too
};

struct DOTMessage : IES::Message<DOTMessage, DamageMessage> {};

struct KnockbackMessage : IES::Message<KnockbackMessage> {
  ENUM(EKnockbackType, int32_t, QUICKMOVE, KNOCKBACK);

  bool isActive = true;  // a handler clears it to cancel the knock-back
  int32_t CasterHandle = 0;
  double KbDuration = 0, KbBuffTime = 0;  // seconds
  Util::EasingType EasingType{};
  Util::EasingFlag EasingFlag{};
  EKnockbackType KnockbackType = EKnockbackType::KNOCKBACK;
};

struct KnockbackMessage_Direction : IES::Message<KnockbackMessage_Direction, KnockbackMessage> {
  bool IsKbDir = false;
  Vec2 KbDir;
  Vec3 KbForce;  // sideways, up, ahead
};

struct KnockbackMessage_Location : IES::Message<KnockbackMessage_Location, KnockbackMessage> {
  Vec2 StartPos;
  Vec3 EndPos;
};

struct HitMessage : IES::Message<HitMessage, DamageMessage> {
  int32_t HitIndex = 0, CreateIndex = 0;  // numbers of the hit and of the skill object
  double HitDelay = 0;
  int32_t FieldSkillHandle = 0;

  // The buff that the hit brings; the rate is in percent.
  Str buffName, buffType;
  int32_t buffLevel = 0, buffRate = 0;
  bool IgnoreBuffWhenAlready = false, buffActivate = false;
  Dict<Str, IESProperty> buffOverrideProps;
  Str AttachBuffName, TargetAttachedBuffName;  // the attacker's buff, and the one that the target must have
  Seq<Str> BuffCondition;

  bool IsSplashAttack = false, IsBackAttack = false, BoostConditionActive = false;
  Str SkillName, SkillActiveCondition;
  double debuffSpread = 0;
  double Accuracy = 0, AccuracyRatio = 0, Dodge = 0, DodgeRatio = 0, BlockingIgnore = 0, BlockingIgnoreRatio = 0, Blocking = 0,
         BlockingRatio = 0;
  double CriticalHit = 0, CriticalRate = 0, CriticalResist = 0, AddCriticalRate = 0, AddCriticalTrueDamage = 0, CriticalTrueDamageRatio = 0;
  double EnhanceDebuffRatio = 0;
  int32_t LevelOfCharge = 0, RegenSPPerHit = 0;
  double ReduceMPBeHitRatio = 0;
  int32_t hitFieldObjectCount = 0;  // the number of targets that the skill object hit before
  double StunAttack = 0, BleedingAttack = 0, SlowAttack = 0, PoisonAttack = 0, CurseAttack = 0, ExplosionAttack = 0;  // percent
  double AttackerDistance = 0;
  bool IsEquipmentsCondition = false;
  int32_t hateTarget = 0;  // the handle of the object that is hated for the hit
  int32_t TickCount = 0;
  Ref<KnockbackMessage> KbMsg;
  // Rules of single skills and monsters.
  bool MaxHpRatio = false, Balista = false, SoloPlay = false, BarbaryMan = false, PerLevel = false, HitCount = false, CriticalKill = false,
       PingPong = false;

  // For logs: the buff, else the skill.
  Str ToString() const;
};

}  // namespace ZoneServerLib::Messages

#include "zone/Combat/HitHelper.h"

#include <algorithm>

#include "base/Numbers.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/ServiceCommon/PropNames.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/BattleMsg.h"
#include "zone/Combat/DamageModifiers.h"
#include "zone/Combat/FocFieldSkill.h"
#include "zone/Combat/MessageExtensions.h"
#include "zone/Combat/SkillData.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Scripting/IFieldObjectScript.h"
#include "zone/Contracts/SkillUseInfo.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Scripting::HitHelper {

using namespace GameCommon;
using namespace ServiceCommon::IESNames;

// The attack's factor for a charge level. Levels beyond the list count as its last one.
static double ChargeFactor(const SkillData& skill, int32_t level) {
  const auto percents = skill.MulAtkPowerOfCharLevel();
  if (percents.empty()) return 1;
  return 1 + percents[static_cast<size_t>(std::clamp(level, 0, static_cast<int32_t>(percents.size()) - 1))] * 0.01;
}

Ref<HitMessage> CreateCommonSkillMessage(FieldObject& user, FocFieldSkill& fieldSkill, FieldObject& target) {
  static const Sym changeSkillAttribute{"ChangeSkillAttribute"}, skillCasterHandle{"SkillCasterHandle"}, hateValue{"HateValue"};
  const auto message = Ref<HitMessage>::New();
  HitMessage& msg = *message;
  const SkillData& skill = *fieldSkill.SkillInfo();
  FieldObject& skillObject = *fieldSkill.Self();
  const IESObject& ies = *user.IES();

  // The skill.
  msg.SkillName = skill.SkillClassName();
  msg.SkillActiveCondition = skill.ActiveCondition();
  msg.SkillType = skill.SkillType();
  msg.damageType = BattleFunc::GetDamageTypeToString(skill.DamageType());
  const Str changed = skillObject.GetStringOrDefault(changeSkillAttribute);
  msg.SkillAttribute = changed.empty() ? skill.SkillAttribute() : skillObject.GetEnumOrDefault(changeSkillAttribute, ESkillAttribute::None);
  msg.mulAtkPower = skill.MulAttackPower();
  msg.mulHateValue = skill.MulHateValue();
  msg.hateValue = msg.SkillName == "hallucination_hateskill" ? ToInt(ies.GetOrDefault(hateValue)) : skill.HateValue();
  msg.EnhanceDebuffRatio = skill.EnhanceDebuffRatio();
  msg.RegenSPPerHit = skill.RegenSPPerHit();
  msg.IsEquipmentsCondition = user.Wears(skill.UsableEquipmentsCondition());
  msg.IsSplashAttack = skill.SplashCount() != 1;
  msg.installSkillBoostDamage = skill.SkillSubCategory() == "InstallSkill" ? ies.Get("BoostInstallSkillDamage") : 1;

  // The skill object.
  msg.SkillObjectEventClassId = fieldSkill.SkillObjectEventClassId();
  msg.FieldSkillHandle = skillObject.Handle();
  msg.SkillObjectName = skillObject.ClassName();
  msg.hitFieldObjectCount = fieldSkill.HitFieldObjectCount();
  SetAttackAddBuffMsgBody(fieldSkill, msg);
  SetAttachSkillBuffName(fieldSkill, msg);

  // Both sides. A summoned attacker counts as its caster.
  DamageMessageExtensions::ConvertSkillAttributeToHitType(msg);
  SetAttacker(user, msg, "Attribute", skill.IgnoreWeaponAttribute());
  SetDefender(target, msg);
  msg.AttackerHandle = user.ContainsKey(skillCasterHandle) ? user.GetInt(skillCasterHandle) : user.Handle();
  msg.damage = ies.Get(PropNames::AttackPower);
  if (msg.SkillType == ESkillType::ActiveSkillAttack || msg.SkillType == ESkillType::ActiveSkillDebuff) {
    msg.LevelOfCharge = fieldSkill.SkillUseInfo()->LevelOfCharge;
    if (skill.ActiveType() == CasterState::Charge) msg.damage *= ChargeFactor(skill, msg.LevelOfCharge);
  }
  msg.addDamage = ies.Get(PropNames::AddDamage);
  msg.Accuracy = ies.Get(PropNames::Accuracy);
  msg.BlockingIgnore = ies.Get(PropNames::BlockingIgnore);
  msg.CriticalHit = ies.Get(PropNames::CriticalHit);
  msg.CriticalTrueDamage = ies.Get(PropNames::CriticalTrueDamage);
  if (msg.IsAttackerPC) {
    msg.StunAttack = ies.Get(PropNames::StunAttack);
    msg.BleedingAttack = ies.Get(PropNames::BleedingAttack);
    msg.SlowAttack = ies.Get(PropNames::SlowAttack);
    msg.PoisonAttack = ies.Get(PropNames::PoisonAttack);
    msg.CurseAttack = ies.Get(PropNames::CurseAttack);
    msg.ExplosionAttack = ies.Get(PropNames::ExplosionAttack);
  }
  return message;
}

void SetAttackAddBuffMsgBody(FocFieldSkill& fieldSkill, HitMessage& msg) {
  static const Sym relationGroup{"RelationGroup"}, enemy{"Enemy"}, all{"All"};
  const SkillData& skill = *fieldSkill.SkillInfo();
  const Str relation = skill.SkillTargetRelation();
  const auto row = IES::IESTableManager::GetClass(relationGroup, relation);
  if (!row) {
    Logger::Log::Error("SetAttackAddBuffMsgBody", "Invalid Data - Skill:{0}, Relation:{1}", skill.ClassName(), relation);
    return;
  }
  msg.buffLevel = std::max(skill.BuffLevel(), 1);
  const Str buff = skill.BuffName();
  if (!buff.empty() && (row->GetBoolOrDefault(enemy) || row->GetBoolOrDefault(all))) {
    msg.buffName = buff;
    msg.buffType = skill.BuffType();
    msg.buffRate = ToInt(skill.BuffRate());
    msg.IgnoreBuffWhenAlready = skill.IgnoreBuffWhenAlready();
    msg.buffActivate = true;
  } else {
    if (msg.buffName.IsNull()) msg.buffName = "None";
    if (msg.buffType.IsNull()) msg.buffType = "None";
  }
}

void SetAttachSkillBuffName(FocFieldSkill& fieldSkill, HitMessage& msg) {
  const auto orNone = [](const Str& name) { return name.empty() ? Str("None") : name; };
  msg.AttachBuffName = orNone(fieldSkill.SkillInfo()->AttachBuffName());
  msg.TargetAttachedBuffName = orNone(fieldSkill.SkillInfo()->TargetAttachedBuffName());
}

HitMessage ScriptHit(double damage, EDamageType damageType, ESkillAttribute attribute) {
  HitMessage hit;
  hit.damage = damage;
  hit.damageType = damageType;
  hit.SkillAttribute = attribute;
  hit.mulAtkPower = hit.installSkillBoostDamage = 1;
  hit.IsDOT = true;
  return hit;
}

void Hit(Ptr<FieldObject> sender, Ptr<FieldObject> target, HitMessage& message) {
  if (!sender || !target) return;
  static thread_local int32_t depth = 0;
  const struct Nesting {
    Nesting() { ++depth; }
    ~Nesting() { --depth; }
  } nesting;
  if (depth > 8) return Logger::Log::Error("HitHelper", "Hits without end: {0} on {1}", sender->ToString(), target->ToString());
  if (!BattleMsg::Presequence_HIT(sender, target, message)) return;
  target->OnReceiveBattleMsg(sender, FieldBattleMsg::hit, &message);
  if (const auto script = target->ScriptClass()) script->OnRecv(sender, FieldBattleMsg::hit, &message);
}

}  // namespace ZoneServerLib::Scripting::HitHelper

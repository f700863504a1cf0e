#include "zone/Scripts/SkillObject/CommonSkillObject.h"

#include <algorithm>

#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Combat/BattleMsg.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/HitHelper.h"
#include "zone/Combat/Kv7ScriptHelper.h"
#include "zone/Contracts/IFieldMap.h"
#include "zone/Contracts/Messages/MessageIds.h"

namespace ZoneServerLib::Scripting::SkillObject {

SCRIPT(CommonSkillObject);

static const Sym kIsRegenerateMPOnAttach{"IsRegenerateMPOnAttach"};

void CommonSkillObject::Owner(Ptr<IMessageTarget> value) {
  IFieldSkillScript::Owner(value);
  Self = value ? &dynamic_cast<IFieldObject&>(*value) : nullptr;
}

// While it is there, the user's MP may stay as it is.

static bool HoldsMPBack(const IFieldObject& self) {
  return self.ContainsKey(kIsRegenerateMPOnAttach) && !self.GetBool(kIsRegenerateMPOnAttach);
}
void CommonSkillObject::OnInitialize() {
  if (HoldsMPBack(*Self)) ScriptLib::Kv7ScriptHelper::HoldBackMP(*User(), 1);
}
void CommonSkillObject::OnRecv_despawned() {
  const auto user = User();
  if (user && HoldsMPBack(*Self)) ScriptLib::Kv7ScriptHelper::HoldBackMP(*user, -1);
}

void CommonSkillObject::OnEnteredMap() {
  ActiveSkillPropertyMessage created;
  created.SkillName = SkillInfo().SkillClassName();
  created.MulAttackPower = SkillInfo().MulAttackPower();
  created.Position = Self->Position();
  created.skillObjHandle = Self->Handle();
  created.SkillType = EnumName(SkillInfo().SkillType());
  BattleMsg::ApplyAttackBuffAndAbility(User(), User(), ApplyMsg::CreateSkillObj, &created);
}

bool CommonSkillObject::CreateCustomMessage(Ptr<IFieldChar> targetObj, Ref<MessageBase>& msg) {
  const auto user = User();
  msg = user ? HitHelper::CreateCommonSkillMessage(*user, *FieldSkill(), *targetObj) : nullptr;
  return user != nullptr;
}

void CommonSkillObject::OnReceiveScriptMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<ScriptMsgBase> msgBody) {
  if (const auto ability = msgId == ScriptMsg::applyAbility ? As<ApplyAbilityMessages>(msgBody) : nullptr) {
    for (FromAbility* each : fromAbilities_)
      if (ability->AbilityName == each->name_)
        each->value_ = each->kind_ == FromAbility::Level ? ability->AbilityLevel : ability->AbilityActivateValue;
    OnRecv_apply_ability(*ability);
  } else if (const auto hit = msgId == ScriptMsg::HitMessageResult ? As<HitMessageResult>(msgBody) : nullptr) {
    OnRecv_HitMessageResult(*hit);
  }
}

// Further skill objects.

Ptr<IFieldObject> CommonSkillObject::MainTarget() const {
  const std::optional<int32_t>& handle = UseInfo().MainTargetHandle;
  const auto map = handle ? Self->CurrentMap() : nullptr;
  return map ? map->GetFieldObject(*handle) : nullptr;
}

static Ref<SkillUseInfo> MakeUse(const NewUse& use) {
  const auto info = Ref<SkillUseInfo>::New();
  info->StartPos = use.StartPos;
  info->GroundPos = use.GroundPos;
  info->StartDir = use.StartDir;
  if (use.At) {
    info->MainTargetHandle = use.At->Handle();
    if (use.StartDir == Vec2::zero) info->StartDir = (use.At->Position() - use.StartPos).Normalize();
  }
  info->CreateIndex = use.CreateIndex;
  info->HitExclusionList = use.HitExclusionList;
  return info;
}

Ptr<IFieldObject> CommonSkillObject::Spawn(std::string_view skillObjectName, const NewUse& use) const {
  const auto user = User();
  const auto map = user ? user->CurrentMap() : nullptr;
  return map ? map->AddFieldSkill(user, &SkillInfo(), skillObjectName, MakeUse(use)) : nullptr;
}

Ptr<IFieldObject> CommonSkillObject::Spawn(std::string_view skillObjectName, const NewUse& use, std::string_view skillName,
                                           const Ref<SkillPropertyInfo>& numbers) const {
  return AddFieldSkill(User(), skillName, numbers, skillObjectName, MakeUse(use));
}

void CommonSkillObject::SpawnFromOwnUse(std::string_view skillName, std::string_view skillObjectName, const Changes& changes) const {
  const auto numbers = OwnNumbers();
  if (changes.Numbers) numbers->Override(*changes.Numbers);
  if (changes.Use) UseInfo().Override(*changes.Use);
  AddFieldSkill(User(), skillName, numbers, skillObjectName, FieldSkill()->SkillUseInfo());
}

void CommonSkillObject::UseProjectileSkillOnTarget(Ptr<IFieldObject> startObject, Ptr<IFieldObject> target, std::string_view skillName,
                                                   std::string_view skillObjectName, const Changes& changes) const {
  if (!target) return;
  SkillUseInfo& use = UseInfo();
  use.StartPos = startObject->Position();
  use.StartDir = (target->Position() - startObject->Position()).Normalize();
  use.MainTargetHandle = target->Handle();
  // Else it would fly there first.
  use.GroundPos = std::nullopt;
  SpawnFromOwnUse(skillName, skillObjectName, changes);
}

void CommonSkillObject::UseSkillExistTarget(Ptr<IFieldObject> mainTarget, std::string_view skillObjectName, const Changes& changes) const {
  if (!mainTarget) return;
  UseInfo().MainTargetHandle = mainTarget->Handle();
  UseSkillGroundPos(mainTarget->Position(), SkillInfo().ClassName(), skillObjectName, changes);
}

void CommonSkillObject::UseSkillGroundPos(Vec2 position, std::string_view skillName, std::string_view skillObjectName,
                                          const Changes& changes) const {
  UseInfo().StartPos = position;
  UseInfo().GroundPos = position;
  SpawnFromOwnUse(skillName, skillObjectName, changes);
}

// Buffs.

void CommonSkillObject::AddBuffToUser(std::string_view buffName, int32_t buffLevel) const {
  BuffHelper::AddWithApply(User(), buffName, {.buffLevel = buffLevel, .applyType = "Force"});
}

void CommonSkillObject::SetSkillAddBuffMsgBody(IFieldChar& owner, IFieldChar& target, AddBuffMessage& msg) const {
  ISkillData& skill = SkillInfo();
  const Str name = skill.BuffName();
  if (name.empty() || (skill.IgnoreBuffWhenAlready() && target.HasBuff(name))) return;
  if (const auto row = IES::IESTableManager::GetClass("Skill", skill.SkillClassName()))
    for (const auto& [key, value] : GetStringIntDictionary(*row, "BuffOverrideProps")) msg.overrideProps.Set(key, value);

  const IESClass& buff = *IES::IESTableManager::GetClass("Buff", name);
  msg.buffName = name;
  msg.applyType = skill.BuffType();
  msg.applyChance = skill.BuffRate();
  msg.casterLevel = User()->Level();
  msg.casterHandle = User()->Handle();
  msg.buffGroup = buff.GetStringOrDefault("BuffGroup");
  msg.buffRank = buff.GetIntOrDefault("BuffRank");
  msg.buffLevel = std::max(skill.BuffLevel(), 1);
  msg.IsDebuff = buff.GetBoolOrDefault("IsDebuff");
  msg.IsOverRide = buff.GetBoolOrDefault("IsOverRide");
  msg.Save = buff.GetBoolOrDefault("Save");
  BattleMsg::ApplyBuffMessage(&owner, &target, ApplyMsg::AddBuff, ApplyMsg::ReceiveBuff, msg);
}

}  // namespace ZoneServerLib::Scripting::SkillObject

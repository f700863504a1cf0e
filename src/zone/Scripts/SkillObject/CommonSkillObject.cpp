/*
 * Carries a skill object from its creation to its end and lets it create further ones. The user,
 * the numbers and the use all come from FieldSkill(), so Owner has to be set before anything else
 * works. On entering the map the object is announced to the user's abilities; their answers come
 * back through OnReceiveScriptMsg, which fills the FromAbility values before the script's own
 * handler runs. Spawn makes a new use for the further object, while the methods that go through
 * SpawnFromOwnUse first change the use of this one.
 */
#include "zone/Scripts/SkillObject/CommonSkillObject.h"

#include <algorithm>

#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/BattleMsg.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Combat/FocFieldSkill.h"
#include "zone/Combat/HitHelper.h"
#include "zone/Combat/Kv7ScriptHelper.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Maps/FieldMap.h"

namespace ZoneServerLib::Scripting::SkillObject {

SCRIPT(CommonSkillObject);

void CommonSkillObject::Owner(Ptr<IMessageTarget> value) {
  IFieldSkillScript::Owner(value);
  // The cast to a reference throws if the owner is not a FieldObject, so a wrong owner shows up
  // here and not later. Null clears Self.
  Self = value ? &dynamic_cast<FieldObject&>(*value) : nullptr;
}

Ptr<FieldObject> CommonSkillObject::User() const { return FieldSkill()->Owner(); }
const SkillData& CommonSkillObject::SkillInfo() const { return *FieldSkill()->SkillInfo(); }
SkillUseInfo& CommonSkillObject::UseInfo() const { return *FieldSkill()->SkillUseInfo(); }
int32_t CommonSkillObject::HitCount() const { return FieldSkill()->HitFieldObjectCount(); }
Seq<int32_t> CommonSkillObject::HitExclusionList() const { return FieldSkill()->GetHitTargetExclusionList(); }
void CommonSkillObject::Remove() const { FieldSkill()->Remove(); }

// With "IsRegenerateMPOnAttach" false, the user's MP don't regenerate while the object exists.
void CommonSkillObject::OnInitialize() {
  static const Sym regenerates{"IsRegenerateMPOnAttach"};
  // A missing property means that MP regenerate as usual; only one that is present and false holds
  // them back.
  holdsMPBack_ = Self->ContainsKey(regenerates) && !Self->GetBool(regenerates);
  // Adds 1 here and takes it back in OnRecv_despawned. The user must exist at this point.
  if (holdsMPBack_) ScriptLib::Kv7ScriptHelper::HoldBackMP(*User(), 1);
}
void CommonSkillObject::OnRecv_despawned() {
  const auto user = User();
  // Goes by the remembered flag and not by the property, so the -1 always matches an earlier 1,
  // even if the property has changed. The user may be gone by now.
  if (user && holdsMPBack_) ScriptLib::Kv7ScriptHelper::HoldBackMP(*user, -1);
}

void CommonSkillObject::OnEnteredMap() {
  ActiveSkillPropertyMessage created;
  created.SkillName = SkillInfo().SkillClassName();
  created.MulAttackPower = SkillInfo().MulAttackPower();
  created.Position = Self->Position();
  created.skillObjHandle = Self->Handle();
  created.SkillType = EnumName(SkillInfo().SkillType());
  // The user stands on both sides of the message, since the object has no target yet.
  BattleMsg::ApplyAttackBuffAndAbility(User(), User(), ApplyMsg::CreateSkillObj, &created);
}

bool CommonSkillObject::CreateCustomMessage(Ptr<FieldObject> targetObj, Ref<MessageBase>& msg) {
  const auto user = User();
  if (!user) return false;
  const auto hit = HitHelper::CreateCommonSkillMessage(*user, *FieldSkill(), *targetObj);
  // The script changes the finished message before it is handed out. If there is no user, `msg`
  // stays as it was and false reports that there is no hit.
  ChangeHit(*hit, *targetObj);
  msg = hit;
  return true;
}

void CommonSkillObject::OnReceiveScriptMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<ScriptMsgBase> msgBody) {
  if (!User()) return;
  if (const auto ability = msgId == ScriptMsg::applyAbility ? As<ApplyAbilityMessages>(msgBody) : nullptr) {
    // The values come first, so that OnRecv_apply_ability can already read the new ones. A body of
    // another type than its id calls for is ignored.
    for (FromAbility* each : fromAbilities_) each->Take(*ability);
    OnRecv_apply_ability(*ability);
  } else if (const auto hit = msgId == ScriptMsg::HitMessageResult ? As<HitMessageResult>(msgBody) : nullptr) {
    OnRecv_HitMessageResult(*hit);
  }
}

void FromAbility::Take(const ApplyAbilityMessages& msg) {
  // Every registered value gets every answer and picks out its own by name. If an ability answers
  // again, the new value replaces the old.
  if (msg.AbilityName != name_) return;
  switch (kind_) {
    case Level:
      value_ = msg.AbilityLevel;
      break;
    case ActivateValue:
      value_ = msg.AbilityActivateValue;
      break;
    case Active:
      value_ = msg.AbilityActivate;
      break;
    case Heard:
      value_ = 1;
      break;
    case Additional:
      // A reinforcement of 0 gives 1, which tells an ability that has answered from one that never
      // did, where the value stays 0.
      value_ = msg.AbilityReinforce + 1;
      break;
  }
}

// Additional skill objects.

Ptr<FieldObject> CommonSkillObject::MainTarget() const {
  const std::optional<int32_t>& handle = UseInfo().MainTargetHandle;
  // Without a handle the map isn't asked at all. Looking the target up anew each time is what
  // makes one that has left come back as null.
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
    // Only for an empty StartDir; a given one stays. From (1, 1) to a target at (4, 5) the
    // difference is (3, 4), and the direction (0.6, 0.8).
    if (use.StartDir == Vec2::zero) info->StartDir = (use.At->Position() - use.StartPos).Normalize();
  }
  info->CreateIndex = use.CreateIndex;
  info->LevelOfCharge = use.LevelOfCharge;
  info->HitExclusionList = use.HitExclusionList;
  return info;
}

Ptr<FieldObject> CommonSkillObject::Spawn(std::string_view skillObjectName, const NewUse& use) const {
  const auto user = User();
  const auto map = user ? user->CurrentMap() : nullptr;
  // Null if the user is gone or on no map, so callers that go on with the new object must check
  // it.
  return map ? map->AddFieldSkill(user, SkillInfo(), skillObjectName, MakeUse(use)) : nullptr;
}

Ptr<FieldObject> CommonSkillObject::Spawn(std::string_view skillObjectName, const NewUse& use, std::string_view skillName,
                                           const Ref<SkillPropertyInfo>& numbers) const {
  return AddFieldSkill(User(), skillName, numbers, skillObjectName, MakeUse(use));
}

Ref<SkillPropertyInfo> CommonSkillObject::NewNumbers(double mulAttackPower) const {
  const auto numbers = Ref<SkillPropertyInfo>::New();
  numbers->Level = 1;
  numbers->MulAttackPower = mulAttackPower;
  // The reach has to be copied by hand, because in a new set of numbers it would be 0.
  numbers->MaxTargetRange = SkillInfo().MaxTargetRange();
  return numbers;
}

Ptr<FieldObject> CommonSkillObject::SpawnAlike(std::string_view skillObjectName) const {
  const auto user = User();
  const auto map = user ? user->CurrentMap() : nullptr;
  return map ? map->AddFieldSkill(user, SkillInfo(), skillObjectName, FieldSkill()->SkillUseInfo()) : nullptr;
}

Ptr<FieldObject> CommonSkillObject::SpawnAlike(std::string_view skillObjectName, std::string_view skillName,
                                                const Ref<SkillPropertyInfo>& numbers) const {
  return AddFieldSkill(User(), skillName, numbers, skillObjectName, FieldSkill()->SkillUseInfo());
}

// CreateIndex counts the links, and chains end by comparing it with their limit. The exclusion
// list goes along, so the next object knows whom the earlier ones have hit.
NewUse CommonSkillObject::Onward(FieldObject& from, FieldObject& to) const {
  return {.StartPos = from.Position(),
          .At = &to,
          .CreateIndex = CreateIndex() + 1,
          .HitExclusionList = HitExclusionList()};
}

void CommonSkillObject::SpawnFromOwnUse(std::string_view skillName, std::string_view skillObjectName, const Changes& changes) const {
  // The numbers are a copy, so changes to them concern only the new object. The use is not: what
  // is overridden below also holds for this object from then on.
  const auto numbers = OwnNumbers();
  if (changes.Numbers) numbers->Override(*changes.Numbers);
  // Comes after the callers have set the target and the places, so values in `changes` win over
  // theirs.
  if (changes.Use) UseInfo().Override(*changes.Use);
  AddFieldSkill(User(), skillName, numbers, skillObjectName, FieldSkill()->SkillUseInfo());
}

void CommonSkillObject::UseProjectileSkillOnTarget(Ptr<FieldObject> startObject, Ptr<FieldObject> target, std::string_view skillName,
                                                   std::string_view skillObjectName, const Changes& changes) const {
  // Nothing happens without a target, and callers may pass the result of a search unchecked. The
  // start object must exist.
  if (!target) return;
  SkillUseInfo& use = UseInfo();
  use.StartPos = startObject->Position();
  use.StartDir = (target->Position() - startObject->Position()).Normalize();
  use.MainTargetHandle = target->Handle();
  // With a GroundPos the object would fly there first.
  use.GroundPos = std::nullopt;
  SpawnFromOwnUse(skillName, skillObjectName, changes);
}

void CommonSkillObject::UseSkillExistTarget(Ptr<FieldObject> mainTarget, std::string_view skillObjectName, const Changes& changes) const {
  if (!mainTarget) return;
  // Set before the call below, which passes on this same use and only adds the places.
  UseInfo().MainTargetHandle = mainTarget->Handle();
  UseSkillGroundPos(mainTarget->Position(), SkillInfo().ClassName(), skillObjectName, changes);
}

void CommonSkillObject::UseSkillGroundPos(Vec2 position, std::string_view skillName, std::string_view skillObjectName,
                                          const Changes& changes) const {
  UseInfo().StartPos = position;
  // Both places are the same, so the object has no way to fly and begins where it is meant to be.
  UseInfo().GroundPos = position;
  SpawnFromOwnUse(skillName, skillObjectName, changes);
}

// Other characters.

bool CommonSkillObject::Is(std::string_view relation, FieldObject& target) const {
  const auto user = User();
  return user && user->IsEffectiveByRelation(&target, relation);
}

Seq<Ptr<FieldObject>> CommonSkillObject::EnemiesAround(Vec2 center, double range, Ptr<FieldObject> except) const {
  // Starts out empty and is returned so without a user or map, which lets callers loop over the
  // result unchecked.
  Seq<Ptr<FieldObject>> enemies{empty};
  const auto user = User();
  const auto map = user ? user->CurrentMap() : nullptr;
  if (!map) return enemies;
  for (const auto fo : map->GetAliveFieldObjects(center, range))
    if (fo != except && IsEnemy(*fo)) enemies.Add(fo);
  return enemies;
}

Seq<Ptr<FieldObject>> CommonSkillObject::NotHitAround(FieldObject& target, double range) const {
  const auto user = User();
  if (!user) return Seq<Ptr<FieldObject>>(empty);
  // Who counts as hostile depends on the faction of the user, and who was already hit on the list
  // of this object.
  return BattleFunc::GetHostileListOnTargetNotInExclusion(*FieldSkill(), target, range, user->Faction());
}

void CommonSkillObject::Pull(FieldObject& target, Vec2 to, double seconds, double buffSeconds) const {
  const auto user = User();
  if (!user) return;
  KnockbackMessage_Location message;
  // The user counts as the one who moves the target, so without a user nothing is moved.
  message.CasterHandle = user->Handle();
  message.EasingType = Util::EasingType::Expo;
  message.EasingFlag = Util::EasingFlag::Out;
  message.StartPos = target.Position();
  message.EndPos = to.XOY();
  message.KbDuration = seconds;
  message.KbBuffTime = buffSeconds;
  FieldBattleMessage::KnockbackLocation(user, &target, message);
}

bool CommonSkillObject::ShortenCooldown(std::string_view skillName, double seconds) const {
  const auto user = User();
  const auto skill = user ? user->FindSkill(skillName) : nullptr;
  if (!skill) return false;
  const double now = user->Time_Total(), rest = skill->GetRestCooldown(now);
  // A skill that is ready must not get a new stamp, or it would start a cooldown of 0.1 seconds.
  if (rest <= 0) return false;
  // With 6 seconds left, taking off 2 leaves 4. With 3 left, taking off 5 would give -2, so 0.1 is
  // set; kAll ends there for any rest.
  skill->SetCooldownStamp(now, std::max(0.1, rest - seconds));
  return true;
}

void CommonSkillObject::AddLifeTime(double seconds) {
  static const Sym lifeTime{"LifeTime"};
  // Builds on the current value, so several calls add up.
  Self->Set(lifeTime, Self->GetOrDefault(lifeTime) + seconds);
}

double CommonSkillObject::SetUpdateInterval(double seconds) {
  // The corrected value is returned as well as set, so a script that counts time by its interval
  // can keep the same number.
  const double interval = std::max(0.1, seconds);
  Self->Set("UpdateInterval", interval);
  return interval;
}

// Buffs.

void CommonSkillObject::AddBuffToUser(std::string_view buffName, int32_t buffLevel) const {
  BuffHelper::AddWithApply(User(), buffName, {.buffLevel = buffLevel, .applyType = "Force"});
}

void CommonSkillObject::SetSkillAddBuffMsgBody(FieldObject& owner, FieldObject& target, AddBuffMessage& msg) const {
  const SkillData& skill = SkillInfo();
  const Str name = skill.BuffName();
  // Returns before anything is written, so the caller's message stays as it was.
  if (name.empty() || (skill.IgnoreBuffWhenAlready() && target.HasBuff(name))) return;
  // The row is optional: without it the buff only lacks these overrides. The buff's own row below
  // must exist.
  if (const auto row = IES::IESTableManager::GetClass("Skill", skill.SkillClassName()))
    for (const auto& [key, value] : GetStringIntDictionary(*row, "BuffOverrideProps")) msg.overrideProps.Set(key, value);

  const IESClass& buff = *IES::IESTableManager::GetClass("Buff", name);
  BuffHelper::ReadRow(msg, buff);
  // From here on the values of the skill replace what ReadRow may have put there, so this has to
  // follow it.
  msg.applyType = skill.BuffType();
  msg.applyChance = skill.BuffRate();
  msg.casterLevel = User()->Level();
  msg.casterHandle = User()->Handle();
  // A skill that gives no buff level has 0 there, and the buff still gets level 1.
  msg.buffLevel = std::max(skill.BuffLevel(), 1);
  // Comes last, so that both sides can change the completed message.
  BattleMsg::ApplyBuffMessage(&owner, &target, ApplyMsg::AddBuff, ApplyMsg::ReceiveBuff, msg);
}

}  // namespace ZoneServerLib::Scripting::SkillObject

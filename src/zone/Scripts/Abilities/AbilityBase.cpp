/*
 * Gives ability scripts a common base that keeps an owner's buffs and skill properties in step
 * with the ability's level and activation. When the ability changes, OnChanged adds or removes its
 * buff, then works out a value for each of its skills and adds it to a property of the owner. The
 * script remembers each amount it added in `shares_`, so that it can replace the amount later or
 * take it back in OnRemove. Changes to skill properties take effect through a recalculation, which
 * is asked for after they are written. The other helpers apply buffs, use skill objects and raise
 * stacks in the owner's name.
 */
#include "zone/Scripts/Abilities/AbilityBase.h"

#include <algorithm>

#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "rules/ServiceCommon/PropNames.h"
#include "zone/Combat/AbilityInstance.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/ScriptMessages.h"
#include "zone/Contracts/SkillPropertyInfo.h"
#include "zone/Contracts/SkillUseInfo.h"
#include "zone/Items/FocFamilyFellowInventory.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Scripts/UseSkill.h"

namespace ZoneServerLib::Scripting::Abilities {

SCRIPT(AbilityBase);

void AbilityBase::OnInitialize() {
  Self()->Set("Level", 0);
  Self()->Set("Activated", 0);
}

void AbilityBase::Self(Ptr<AbilityInstance> value) {
  IAbilityScript::Self(value);
  self_ = value;
}
Ptr<FieldObject> AbilityBase::Owner() const { return IAbilityScript::Self()->Owner(); }
int32_t AbilityBase::lvl() const { return IAbilityScript::Self()->Level(); }
bool AbilityBase::IsActivated() const { return IAbilityScript::Self()->IsActivated(); }
int32_t AbilityBase::Reinforce() const { return IAbilityScript::Self()->Reinforce(); }

void AbilityBase::OnChanged() {
  const auto owner = Owner();
  // Acts only if the buff's presence and the activation differ, so a further call in the same
  // state neither adds the buff again nor removes it twice. A change of level alone therefore
  // doesn't renew the buff.
  if (const Str buff = Self()->GetStringOrDefault("ActivationAddBuffName"); !buff.empty() && owner->HasBuff(buff) != IsActivated()) {
    if (IsActivated()) {
      BuffOwner(buff);
    } else {
      BuffHelper::TryRemove(owner, buff);
    }
  }
  if (SkillNames().empty()) return;
  // All shares are written first, and one recalculation then covers every skill.
  for (const Str& skill : SkillNames()) SetOwnerSkillProp(skill, "MulSkillConsumeMP");
  Recalc(ScriptMsg::recalcSkillBase);
}

void AbilityBase::Recalc(std::string_view msgId) const { Owner()->RecalcByQueue({msgId}); }

// Helpers for scripts.

bool AbilityBase::Every(double seconds) {
  const double now = Now();
  // The time must be strictly exceeded: after a success at 10 with 2 seconds, 12 is still too
  // early and 12.1 succeeds. The next wait then counts from 12.1. The script has a single stamp,
  // so calls with different intervals share it.
  if (now <= last_ + seconds) return false;
  last_ = now;
  return true;
}

double AbilityBase::AtLevel(std::string_view name) const {
  const IMessageTarget& row = *Self();
  // The step counts from level 1 on: with a base of 5, 2 per level and level 3 the result is 5 + 2
  // * 3 = 11.
  return row.GetOrDefault(Format("Base{0}", name)) + row.GetOrDefault(Format("{0}PerLevel", name)) * lvl();
}

int32_t AbilityBase::PlayerJobLevel(std::string_view job) const { return Owner()->HasTag(EFOTag::PC) ? Owner()->JobLevel(job) : 0; }

Ptr<FieldObject> AbilityBase::Fellow() const {
  const auto fellows = Owner()->FellowInventory();
  const int32_t handle = fellows ? fellows->EquipFellowHandle() : 0;
  const auto map = Owner()->CurrentMap();
  // A handle of 0 stands for no fellow. The search covers only the map where the owner is now.
  return handle && map ? map->GetFieldObject(handle) : nullptr;
}

Str AbilityBase::SetStatus(std::string_view kind) const {
  IMessageTarget& row = *Self();
  const Str stat = row.GetString(Format("{0}StatusName", kind));
  // The property's name is put together from the kind and the stat, and it is set on the ability,
  // not on the owner. With kind "Add", stat "STR", a base of 10, 2 per level and level 4, AddSTR
  // becomes 18, or 0 while inactive. The base has no kind in its name, so all kinds share it. No
  // recalculation is asked for here, unlike in the other overload.
  row.Set(Format("{0}{1}", kind, stat),
          IsActivated() ? row.GetIntOrDefault("BaseStatusValue") + lvl() * row.GetInt(Format("{0}StatusValuePerLevel", kind)) : 0);
  return stat;
}

void AbilityBase::SetStatus(std::string_view name, double value) const {
  Self()->Set(name, IsActivated() ? value : 0);
  Recalc(ScriptMsg::recalcStat);
}

void AbilityBase::BuffOwner(std::string_view buffName, int32_t level, const Dict<Str, IESProperty>& overrideProps) const {
  // The owner is the target here, and the buff is forced. TryBuff instead passes a chance and
  // names the owner as the one who applies it.
  BuffHelper::AddWithApply(Owner(), buffName, {.buffLevel = level, .applyType = "Force", .overrideProps = overrideProps});
}
void AbilityBase::TryBuff(FieldObject& target, std::string_view buffName, double chance, int32_t level,
                          const Dict<Str, IESProperty>& overrideProps) const {
  BuffHelper::AddWithApply(Owner(), &target, buffName, {.buffLevel = level, .applyChance = chance, .overrideProps = overrideProps});
}
Ptr<BuffInstance> AbilityBase::FindOrAddBuff(Ptr<FieldObject> bearer, std::string_view buffName) const {
  // A bearer that can't hold buffs is not given one, and a buff that is already there is returned
  // as it is, without being applied again.
  if (!bearer->Buffs() || bearer->HasBuff(buffName)) return bearer->FindBuff(buffName);
  BuffHelper::AddWithApply(Owner(), bearer, buffName, {.applyType = "Force"});
  return bearer->FindBuff(buffName);
}

// The owner's skills.

const Seq<Str>& AbilityBase::SkillNames() {
  // Null means not read yet. A missing list is stored as an empty one, so the row is read only
  // once; a later change of SkillName is not seen.
  if (_skillNames.IsNull()) {
    _skillNames = GetStringArray(*Self(), "SkillName");
    if (_skillNames.IsNull()) _skillNames = Seq<Str>(empty);
  }
  return _skillNames;
}

Ptr<SkillInstance> AbilityBase::FindOwnerSkill(std::string_view skillName) const {
  return Owner()->FindSkill(skillName);
}

void AbilityBase::CutCooldown(std::string_view skillName, double seconds, double least) const {
  const auto skill = FindOwnerSkill(skillName);
  const double now = Now(), rest = skill ? skill->GetRestCooldown(now) : 0;
  // The rest never ends below `least`: 10 seconds cut by 3 leave 7, while 3 seconds cut by 5 with
  // a least of 1 leave 1. An unknown skill, or one that is ready, is left alone.
  if (rest > 0) skill->SetCooldownStamp(now, std::max(rest - seconds, least));
}

void AbilityBase::SetOwnerSkillProp(std::string_view skillName, std::string_view propName, double setValue) {
  // A value of 0 asks for the one from the ability's data at its present level. While the ability
  // is inactive the share becomes 0, which withdraws what was added before.
  if (setValue == 0) setValue = AtLevel(propName);
  ShareOwnerSkillProp(skillName, propName, IsActivated() ? setValue : 0);
}

void AbilityBase::ShareOwnerSkillProp(std::string_view skillName, std::string_view propName, double value) {
  auto share = std::find_if(shares_.begin(), shares_.end(), [&](const Share& each) { return each.skill == skillName && each.prop == propName; });
  if (share == shares_.end()) share = shares_.insert(share, {skillName, propName, Sym(Format("{0}_{1}", skillName, propName)), 0});
  if (share->value == value) return;
  const auto owner = Owner();
  // Other abilities may add to the same property, so only this script's part is exchanged: if the
  // owner has 40, of which 10 came from here, a new value of 15 gives 40 - 10 + 15 = 45. Writing
  // the new value alone would wipe out the others' parts.
  owner->Set(share->name, owner->GetOrDefault(share->name) - share->value + value);
  share->value = value;
}

void AbilityBase::OnRemove() {
  if (shares_.empty()) return;
  const auto owner = Owner();
  // Takes off just what this script added last and leaves the parts of others. A script that
  // shared nothing has returned by now, without a recalculation.
  for (const Share& share : shares_) owner->Set(share.name, owner->GetOrDefault(share.name) - share.value);
  Recalc(ScriptMsg::recalcSkillBase);
}

// Additional skill objects.

namespace {

struct AsChanges {
  SkillPropertyInfo numbers;
  SkillUseInfo use;

  explicit AsChanges(const Special& special) {
    numbers.MulAttackPower = special.MulAttackPower;
    numbers.MulHealPower = special.MulHealPower;
    numbers.MaxTargetRange = special.MaxTargetRange;
    numbers.AddAreaMax = special.AddAreaMax;
    numbers.SplashCount = special.SplashCount;
    use.CreateIndex = special.CreateIndex;
    // Set only if the caller gave a direction, so that otherwise the default of SkillUseInfo
    // stays.
    if (special.StartDir) use.StartDir = *special.StartDir;
    use.HitExclusionList = special.HitExclusionList;
  }
  // The result points into this object and must not outlive it. In the calls below the temporary
  // lives until the whole call has returned, which is long enough; a stored Changes would be left
  // with dangling pointers.
  operator Changes() const { return {&numbers, &use}; }
};

}  // namespace

void AbilityBase::UseAt(Vec2 position, std::string_view skillName, std::string_view skillObjectName, const Special& special) const {
  UseSkillGroundPos(Owner(), position, skillName, skillObjectName, AsChanges(special));
}
void AbilityBase::UseOn(FieldObject& target, std::string_view skillName, std::string_view skillObjectName, const Special& special) const {
  UseSkillExistTarget(Owner(), &target, skillName, skillObjectName, AsChanges(special));
}
// The projectile may start from an object other than the owner, yet the owner is still passed as
// the skill's user.
void AbilityBase::Shoot(FieldObject& from, FieldObject& to, std::string_view skillName, std::string_view skillObjectName,
                        const Special& special) const {
  UseProjectileSkillOnTarget(Owner(), &from, &to, skillName, skillObjectName, AsChanges(special));
}

bool AbilityBase::UseEvent(HitMessage& msg, std::string_view category) {
  // Only the first row of the category is used. With an empty category, or one without rows, the
  // message stays as it was and the result is false.
  const auto events = category.empty() ? IES::RowList() : IES::IESTableManager::GetByCategory("SkillObjectEvent", category);
  if (events.empty()) return false;
  msg.SkillObjectEventClassId = events.front()->ClassId();
  return true;
}

// Effects on skills.

void AbilityBase::SendApplyAbilitySendMsgBody(const ActiveSkillPropertyMessage& msg, bool IsActivate) const {
  const auto map = Owner()->CurrentMap();
  // The skill object may be gone by now, or the owner may have no map; then nobody is told.
  const auto skillObject = map ? map->GetFieldObject(msg.skillObjHandle) : nullptr;
  if (!skillObject) return;
  IMessageTarget& self = *Self();
  ApplyAbilityMessages news;
  news.AbilityName = self.ClassName();
  news.AbilityLevel = lvl();
  news.AbilityActivateValue = AtLevel("AbilitySkillValue");
  // The state comes from the caller and may differ from the ability's own activation.
  news.AbilityActivate = IsActivate;
  news.AbilityReinforce = Reinforce();
  skillObject->OnReceiveScriptMsg(&self, ScriptMsg::applyAbility, &news);
}

void AbilityBase::AddStackBySkills(Ptr<MessageBase> msgBody, std::string_view stackBuffName) const {
  const IMessageTarget& row = *Self();
  const Str type = row.GetStringOrDefault("AddStackType");
  Str skillName;
  // The type chooses the kind of message that counts: "Use" needs the use of a skill, any other
  // type needs a hit. If the message is of the wrong kind, the name stays empty and nothing is
  // added. Only "Attack" leaves out blocked and dodged hits.
  if (const auto use = type == "Use" ? As<ActiveSkillPropertyMessage>(msgBody) : nullptr) {
    skillName = use->SkillName;
  } else if (const auto hit = type != "Use" ? As<HitMessage>(msgBody) : nullptr) {
    // Only the first hit of a skill's use counts.
    if (hit->HitIndex > 0 || (type == "Attack" && (hit->IsBlocking || hit->IsDodge))) return;
    skillName = hit->SkillName;
  }
  const auto owner = Owner();
  const auto buff = skillName.empty() ? nullptr : owner->FindBuff(stackBuffName);
  // Stacks are only raised on a buff that the owner already has; this method never applies it.
  if (!buff || owner->HasBuff(row.GetStringOrDefault("StopAddStackByBuff"))) return;
  const auto skills = GetStringIntDictionary(row, "AddStackSkills");
  const auto added = skills.Find(skillName);
  if (!added) return;
  const int32_t most =
      IES::IESTableManager::GetClass("Buff", stackBuffName)->GetIntOrDefault(ServiceCommon::IESNames::PropNames::MaxStackCount);
  // The sum is capped at the buff's own limit: 4 stacks plus 3 with a limit of 5 give 5.
  buff->StackCount(std::min(buff->StackCount() + *added, most));
}

}  // namespace ZoneServerLib::Scripting::Abilities

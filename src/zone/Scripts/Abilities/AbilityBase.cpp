#include "zone/Scripts/Abilities/AbilityBase.h"

#include <algorithm>

#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "rules/ServiceCommon/PropNames.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Contracts/IBuff.h"
#include "zone/Contracts/IBuffInventory.h"
#include "zone/Contracts/IFieldMap.h"
#include "zone/Contracts/ISkillInventory.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/ScriptMessages.h"

namespace ZoneServerLib::Scripting::Abilities {

SCRIPT(AbilityBase);

void AbilityBase::OnInitialize() {
  Self()->Set("Level", 0);
  Self()->Set("Activated", 0);
}

Ptr<IFieldChar> AbilityBase::Owner() const {
  const auto owner = Self()->Owner();
  return owner ? owner->AsFieldChar() : nullptr;
}

void AbilityBase::OnChanged() {
  const auto owner = Owner();
  if (const Str buff = Self()->GetStringOrDefault("ActivationAddBuffName"); !buff.empty() && owner->HasBuff(buff) != IsActivated()) {
    if (IsActivated()) {
      BuffHelper::AddWithApply(owner, buff, {.buffLevel = 1, .applyType = "Force"});
    } else {
      BuffHelper::TryRemove(owner, buff);
    }
  }
  if (SkillNames().empty()) return;
  for (const Str& skill : SkillNames()) SetOwnerSkillProp(skill, "MulSkillConsumeMP");
  Recalc(ScriptMsg::recalcSkillBase);
}

void AbilityBase::Recalc(std::string_view msgId) const { Owner()->RecalcByQueue({msgId}); }

// The owner's skills.

const Seq<Str>& AbilityBase::SkillNames() {
  if (_skillNames.IsNull()) {
    _skillNames = GetStringArray(*Self(), "SkillName");
    if (_skillNames.IsNull()) _skillNames = Seq<Str>(empty);
  }
  return _skillNames;
}

Ptr<ISkill> AbilityBase::FindOwnerSkill(std::string_view skillName) const {
  const auto skills = Owner()->SkillInventory();
  return skills ? skills->FindSkillByClassName(skillName) : nullptr;
}

void AbilityBase::SetOwnerSkillProp(std::string_view skillName, std::string_view propName, double setValue) {
  const IAbilityInstance& row = *Self();
  if (setValue == 0) setValue = row.GetOrDefault(Format("Base{0}", propName)) + row.GetOrDefault(Format("{0}PerLevel", propName)) * lvl();
  if (!IsActivated()) setValue = 0;

  const Sym name{Format("{0}_{1}", skillName, propName)};
  auto share = std::find_if(shares_.begin(), shares_.end(), [&](const Share& each) { return each.name == name; });
  if (share == shares_.end()) share = shares_.insert(share, {name, 0});
  if (share->value == setValue) return;
  const auto owner = Owner();
  owner->Set(name, owner->GetOrDefault(name) - share->value + setValue);
  share->value = setValue;
}

void AbilityBase::OnRemove() {
  if (shares_.empty()) return;
  const auto owner = Owner();
  for (const Share& share : shares_) owner->Set(share.name, owner->GetOrDefault(share.name) - share.value);
  Recalc(ScriptMsg::recalcSkillBase);
}

// What skills do.

void AbilityBase::SendApplyAbilitySendMsgBody(const ActiveSkillPropertyMessage& msg, bool IsActivate) const {
  const auto map = Owner()->CurrentMap();
  const auto skillObject = map ? map->GetFieldObject(msg.skillObjHandle) : nullptr;
  if (!skillObject) return;
  IAbilityInstance& self = *Self();
  ApplyAbilityMessages news;
  news.AbilityName = self.ClassName();
  news.AbilityLevel = lvl();
  news.AbilityActivateValue = self.GetOrDefault("BaseAbilitySkillValue") + self.GetOrDefault("AbilitySkillValuePerLevel") * lvl();
  news.AbilityActivate = IsActivate;
  news.AbilityReinforce = self.Reinforce();
  skillObject->OnReceiveScriptMsg(&self, ScriptMsg::applyAbility, &news);
}

void AbilityBase::AddStackBySkills(Ptr<MessageBase> msgBody, std::string_view stackBuffName) const {
  const IAbilityInstance& row = *Self();
  const Str type = row.GetStringOrDefault("AddStackType");
  Str skillName;
  if (const auto use = type == "Use" ? As<ActiveSkillPropertyMessage>(msgBody) : nullptr) {
    skillName = use->SkillName;
  } else if (const auto hit = type != "Use" ? As<HitMessage>(msgBody) : nullptr) {
    // Of a skill's hits only the first counts.
    if (hit->HitIndex > 0 || (type == "Attack" && (hit->IsBlocking || hit->IsDodge))) return;
    skillName = hit->SkillName;
  }
  const auto owner = Owner();
  const auto buff = skillName.empty() ? nullptr : owner->Buffs()->FindBuffClassName(stackBuffName);
  if (!buff || owner->HasBuff(row.GetStringOrDefault("StopAddStackByBuff"))) return;
  const auto skills = GetStringIntDictionary(row, "AddStackSkills");
  const auto added = skills.Find(skillName);
  if (!added) return;
  const int32_t most =
      IES::IESTableManager::GetClass("Buff", stackBuffName)->GetIntOrDefault(ServiceCommon::IESNames::PropNames::MaxStackCount);
  buff->StackCount(std::min(buff->StackCount() + *added, most));
}

}  // namespace ZoneServerLib::Scripting::Abilities

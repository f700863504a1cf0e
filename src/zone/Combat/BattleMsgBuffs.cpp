// Preparation of ticks of damage and of buffs, and the report of a death.
#include <algorithm>

#include "base/DateTime.h"
#include "data/IES/DateTimeConverter.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/RAND.h"
#include "rules/ServiceCommon/GameNames.h"
#include "rules/ServiceCommon/PropNames.h"
#include "zone/Combat/BattleMsg.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/DOTHelper.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Combat/MessageExtensions.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Items/ItemInstance.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Scripting::BattleMsg {

using namespace GameCommon;
using namespace ServiceCommon::IESNames;

bool Presequence_DOT(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, DOTMessage& msg) {
  // A tick without a known attacker is not delivered, so Presequence_Common gets both sides.
  if (msg.AttackerHandle == 0 || !attacker || !defender) return false;
  // The message carries the result of each conversion into the next. The flags must be complete
  // before Presequence_Common, which picks modifiers and ailments by them.
  msg.hitType = DamageMessageExtensions::ConvertDamageTypeToHitType(msg);
  msg.hitType = DamageMessageExtensions::ConvertSkillAttributeToHitType(msg);
  msg.hitType = DamageMessageExtensions::ConvertWeaponAttributeToHitType(msg);
  DOTHelper::CreateDOTMessage(*attacker, *defender, msg);
  // ReduceDOT is a percentage: 25 multiplies the factor by 0.75. It works through the item factor,
  // which CalcDamage takes into its product.
  msg.DamageReduce_Item *= 1 - defender->GetOrDefault(PropNames::ReduceDOT) * 0.01;
  // Both sides are asked before the calculation, so changes to the factors still count in it.
  ApplyAttack(attacker, defender, ApplyMsg::Attack, &msg);
  ApplyDefense(attacker, defender, ApplyMsg::TakeDamage, &msg);
  return Presequence_Common(attacker, defender, msg);
}

void ApplyBuffMessage(Ptr<IMessageTarget> sender, Ptr<FieldObject> target, std::string_view senderId, std::string_view targetId,
                      AddBuffMessage& message) {
  const Ptr<FieldObject> from = dynamic_cast<FieldObject*>(sender.get());
  // With a sender that is no field object, the target's side gets no event either.
  if (!from) return;
  ApplyAttackBuffAndAbility(from, target, senderId, &message);
  ApplyAttackEquipment(from, target, senderId, &message);
  ApplyDefenseBuffAndAbility(from, target, targetId, &message);
  ApplyDefenseEquipment(from, target, targetId, &message);
}

namespace {

// A percentage of 30 passes on draws from 0 to 29, and 0 never passes.
bool Draw(double percent) { return percent > Util::RAND::RangeInt(0, 100); }
double Percent(double value) { return std::clamp(value, 0.0, 100.0); }

bool IsImmuneByEquipment(const IMessageTarget& attacker, FieldObject& defender, const Str& buffName) {
  constexpr int32_t kSlot = 8;
  // Only players are protected, and only if the item names both this attacker's class and this
  // buff.
  if (!defender.HasTag(EFOTag::PC)) return false;
  const auto item = defender.EquippedItem(kSlot);
  return item && item->GetStringOrDefault("TargetNpc") == attacker.ClassName() && item->GetStringOrDefault("ImmuneDebuffName") == buffName;
}

// Whether the chances let the buff pass.
bool Meets(const IMessageTarget& attacker, const FieldObject& defender, const AddBuffMessage& message) {
  // A chance of 0 means that none was given and counts as 100, while a negative one is clamped to
  // 0 and fails.
  if (!Draw(message.applyChance == 0 ? 100 : Percent(message.applyChance))) return false;
  // Force skips the second draw, not the one above.
  if (message.applyType == "Force") return true;
  const double increase = Percent(attacker.GetOrDefault(PropNames::IncreaseDebuffRate));
  const double reduce = Percent(defender.GetOrDefault(PropNames::ReduceDebuffRate));
  // Here applyResist raises the chance. With an increase of 20, an applyResist of 60 and a
  // reduction of 50, the sum of 80 is halved to 40%.
  return Draw(Percent(increase + message.applyResist) * 0.01 * (1 - reduce * 0.01) * 100);
}

// Bosses are immune to each group of crowd control for a while after it.
bool IsResting(FieldObject& boss, const AddBuffMessage& message) {
  if (message.buffType != EBuffType::CrowdControl || !NpcGrade::IsBoss(boss.GetStringOrDefault("MonsterGrade"))) return false;
  const struct {
    Sym group, coolTime, resist;
  } groups[] = {{BuffProp::Health, BuffProp::HealthCoolTime, BuffProp::HealthResist},
                {BuffProp::Mind, BuffProp::MindCoolTime, BuffProp::MindResist},
                {BuffProp::Element, BuffProp::ElementCoolTime, BuffProp::ElementResist}};
  for (const auto& each : groups) {
    if (message.crowdControlGroup != each.group.view()) continue;
    const int32_t now = IES::DateTimeConverter::DateTimeToSeconds(DateTime::UtcNow());
    const int32_t last = boss.GetIntOrDefault(each.coolTime);
    // A stored 0 means that no such buff has passed yet. With a last time of 1000 and the default
    // of 30, buffs are refused up to 1030 and pass from 1031 on.
    if (last != 0 && now - last <= boss.GetIntOrDefault(each.resist, 30)) return true;
    // Passing starts a new wait, so this is more than a query: call it only once the other checks
    // are through.
    boss.Set(each.coolTime, now);
  }
  return false;
}

}  // namespace

bool Presequence_BUFF(Ptr<IMessageTarget> attacker, Ptr<FieldObject> defender, AddBuffMessage& message) {
  // Only field characters take buffs; for others the list stays null and the message is refused.
  const auto buffs = defender->HasTag(EFOTag::FieldChar) ? defender->Buffs() : nullptr;
  if (!buffs || message.buffName.empty() || message.buffName == "None") return false;
  if (IsImmuneByEquipment(*attacker, *defender, message.buffName)) return false;
  const auto row = IES::IESTableManager::GetClass("Buff", message.buffName);
  if (!row) {
    Logger::Log::Error("OnPreRecv_addbuff", "Buff({0})가 없습니다. There is no such row in \"Buff\".", message.buffName);
    return false;
  }
  const auto present = buffs->GetEnumerator();
  // For such rows a caster can't give the same buff again while it lasts. One from another caster
  // is judged in the loop further down.
  if (row->GetIntOrDefault(PropNames::MaxStackCount) >= 1)
    for (const auto buff : present)
      if (buff->ClassName() == message.buffName && buff->CasterHandle() == attacker->Handle()) return false;
  const Str group = row->GetStringOrDefault("BuffGroup");
  if (buffs->ImmuneDebuffGroup(group)) return false;

  // Comes before the draws, so that both sides can still change the chances.
  ApplyBuffMessage(attacker, defender, ApplyMsg::AddBuff_AfterException, ApplyMsg::ReceiveBuff_AfterException, message);
  if (!Meets(*attacker, *defender, message)) return false;
  // Set before the events of success, which may take it back.
  message.buffSuccess = true;

  // Of each kind, and of each group, a character has only one buff.
  Str replaced;
  // The first buff of the same kind or group decides. A higher rank that is present wins, while an
  // equal one gives way. The same kind also needs IsOverRide and a caster of at least the same
  // level.
  for (const auto buff : buffs->GetEnumerator()) {
    const bool isSame = buff->ClassName() == message.buffName;
    if (!isSame && (group.empty() || buff->BuffGroup() != group)) continue;
    if (buff->GetIntOrDefault("BuffRank") > row->GetIntOrDefault("BuffRank")) return false;
    if (isSame && !(message.IsOverRide && buff->CasterLevel() <= message.casterLevel)) return false;
    // Only the name is noted. The old buff goes at the very end, so a later refusal leaves it in
    // place.
    replaced = buff->ClassName();
    break;
  }
  // Comes after the other checks because it starts the boss's wait. Only the events below can
  // still stop the buff.
  if (IsResting(*defender, message)) return false;
  ApplyBuffMessage(attacker, defender, ApplyMsg::AddBuff_AfterSuccess, ApplyMsg::ReceiveBuff_AfterSuccess, message);
  if (message.buffSuccess && !replaced.empty()) BuffHelper::TryRemove(defender, replaced);
  return message.buffSuccess;
}

void NotifyDead(Ptr<FieldObject> killer, Ptr<FieldObject> victim, Ptr<DamageMessage> blow) {
  // For a killer that is an Npc the victim's side hears nothing either.
  if (!killer || killer->HasTag(EFOTag::Npc) || victim->HasTag(EFOTag::Resource)) return;
  ApplyAttackBuffAndAbility(killer, victim, ApplyMsg::Attack_Kill, blow);
  ApplyAttackEquipment(killer, victim, ApplyMsg::Attack_Kill, blow);
  // The victim's buffs and abilities get no message, so their handlers must do without the hit.
  ApplyDefenseBuffAndAbility(killer, victim, ApplyMsg::TakeDamage_Death, nullptr);
}

}  // namespace ZoneServerLib::Scripting::BattleMsg

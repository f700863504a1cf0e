/*
 * Turns battle messages into changes of one character: HP, MP, knockback, attachment and aggro.
 * OnReceiveBattleMsg picks the handler by message id. Damage is first reported to the clients,
 * then applied through LoseHP, which on death stores the killer, sets HP to 0 and triggers the
 * DEAD state; after that the aggro tables of both sides may be updated. Heals go the other way
 * round, changing the value first and reporting it afterwards. Attacker and killer are known by
 * handle and looked up on the map when needed, so they can be null.
 */
#include "zone/Combat/FocFieldCharBattle.h"

#include <cmath>

#include "base/Numbers.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/Constants.h"
#include "rules/GameCommon/HitMaskUtil.h"
#include "rules/ServiceCommon/PropNames.h"
#include "wire/Packet/Message/Combat.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/FindOnMap.h"
#include "zone/Combat/FocAggro.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Combat/FocFieldSkill.h"
#include "zone/Combat/MessageExtensions.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/ScriptMessages.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FocSynchronize.h"

namespace ZoneServerLib::Components::Basic {

using namespace GameCommon;
using namespace ServiceCommon::IESNames;
using HitMaskUtil::AddFlag;
using HitMaskUtil::HasFlag;

namespace {

constexpr size_t kRecentHits = 30;

// The packet about a change of HP, for all players who see the character.
struct Report {
  FieldObject& target;
  Packet::Message::PKS_ZC_FIELDOBJECT_DAMAGE packet;

  // Without a source the character itself is the source.
  Report(FieldObject& fo, int32_t source, int32_t damage, HitType hitType, int32_t eventClassId) : target(fo) {
    packet.attackerHandle = source;
    packet.mainTargetHandle = fo.Handle();
    packet.timestamp = fo.GetEngine()->Timestamp();
    packet.damage = damage;
    packet.hitType = static_cast<int32_t>(hitType);
    packet.SkillobjectEventClassId = eventClassId;
  }
  void Send() { target.BroadcastPacket_InRange(packet); }
};

void ReportHeal(FieldObject& fo, Ptr<FieldObject> caster, int32_t power, HitType hitType, int32_t eventClassId) {
  Report report(fo, caster ? caster->Handle() : fo.Handle(), power, hitType, eventClassId);
  report.packet.damageBoost = 1;
  report.Send();
}

// Whether a hit attaches its attacker to the target.
bool IsAbleToAttachTarget(const HitMessage& hit, FieldObject& attacker, FieldObject& defender) {
  const Seq<Str>& condition = hit.BuffCondition;
  if (condition.empty()) return false;
  // Comes before the checks of the target, so a killing hit takes the attach buff off the attacker
  // even if the target is a boss or has no mass.
  if (hit.IsTargetKill) {
    Scripting::BuffHelper::TryRemove(&attacker, hit.AttachBuffName);
    return false;
  }
  if (defender.GetIntOrDefault("Mass") == 0 || defender.GetStringOrDefault("ObjectAttribute") == "mon_boss") return false;
  if (condition.Contains("Always")) return true;
  if (condition.Contains("Critical") && !hit.IsCritical) return false;
  if (condition.Contains("Blocking") && !hit.IsBlocking) return false;
  // Each of the three words that is listed must hold: with Critical and Dodge both listed, a
  // critical hit that wasn't dodged doesn't attach.
  return !condition.Contains("Dodge") || hit.IsDodge;
}

void Attach(const HitMessage& hit, FieldObject& attacker, FieldObject& defender, Ptr<FieldObject> skillObject) {
  if (!IsAbleToAttachTarget(hit, attacker, defender)) return;
  const auto lacks = [](FieldObject& fo, const Str& buff) { return !buff.IsNull() && buff != "None" && !fo.HasBuff(buff); };
  // The attacker's own buff doesn't depend on the skill object or the attach limit; those count
  // only for the target's buff below.
  if (lacks(attacker, hit.AttachBuffName)) Scripting::BuffHelper::AddWithApply(&attacker, hit.AttachBuffName, {.applyType = "Force"});
  if (!lacks(defender, hit.TargetAttachedBuffName) || !skillObject) return;
  const auto battle = attacker.Battle();
  auto fieldSkill = skillObject->FieldSkill();
  if (battle && fieldSkill && battle->CurrentAttachedCount() < fieldSkill->SkillInfo()->MaxAttachCount())
    Scripting::BuffHelper::AddWithApply(&attacker, &defender, hit.TargetAttachedBuffName, {.applyType = "Force"});
}

}  // namespace

FocFieldCharBattle::~FocFieldCharBattle() = default;

void FocFieldCharBattle::OnReceiveBattleMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  FieldObject& fo = *Parent();
  const auto from = [&]() -> Ptr<FieldObject> { return dynamic_cast<FieldObject*>(sender.get()); };
  if (msgId == FieldBattleMsg::hit) {
    const auto hit = As<HitMessage>(msgBody);
    if (!hit) return;
    ReceiveDamage(*hit);
    // Takes the main damage alone, without the extra damages that ReceiveDamage also subtracts
    // from HP.
    RecordTakenDamage(hit->AttackerHandle, hit->damage, hit->hateValue);
  } else if (msgId == FieldBattleMsg::DOT) {
    const auto dot = As<DOTMessage>(msgBody);
    if (!dot) return;
    ReceiveDamage(*dot);
    RecordTakenDamage(dot->AttackerHandle, dot->damage, dot->hateValue);
  } else if (msgId == FieldBattleMsg::heal) {
    if (!fo.IsAlive()) return;
    const auto heal = As<HealMessage>(msgBody);
    ReceiveHeal(from(), ToInt(heal->healpower), heal->SkillObjectEventClassId);
  } else if (msgId == FieldBattleMsg::itemheal) {
    const auto heal = As<ItemHealMessage>(msgBody);
    if (fo.IsAlive() && heal && from()) ReceiveHeal(from(), ToInt(heal->healpower), 0);
  } else if (msgId == FieldBattleMsg::mpheal) {
    const auto heal = As<MpHealMessage>(msgBody);
    if (fo.IsAlive() && heal) ReceiveMpHeal(from(), ToInt(heal->value), heal->clientVisible, heal->SkillObjectEventClassId);
  } else if (msgId == FieldBattleMsg::mpReduce) {
    if (!fo.IsAlive()) return;
    const auto reduce = As<MpReduceMessage>(msgBody);
    ReceiveMpReduce(from(), ToInt(reduce->value), reduce->clientVisible, reduce->SkillObjectEventClassId);
  } else if (msgId == FieldBattleMsg::knockback_location) {
    const auto kb = As<KnockbackMessage_Location>(msgBody);
    // The buffs get the event even if the knockback is inactive; isActive is looked at only
    // afterwards.
    fo.ApplyBuffs(from(), msgId, msgBody);
    if (!kb->isActive) return;
    DoKnockBack(*kb);
    if (const auto caster = FindOnMap(fo, kb->CasterHandle)) KnockBack_BuffProcess(*caster, *kb);
  } else if (msgId == FieldBattleMsg::knockback_direction) {
    const auto kb = As<KnockbackMessage_Direction>(msgBody);
    fo.ApplyBuffs(from(), msgId, msgBody);
    if (kb->isActive) DoKnockBack(*kb);
  } else if (msgId == FieldBattleMsg::IgnoreTargeting) {
    if (!fo.GetBoolOrDefault("IsBoss") && sender->Handle() == ChaseTargetHandle) ChaseTarget(nullptr);
  }
}

void FocFieldCharBattle::ReceiveDamage(HitMessage& hit) {
  // Must come before the ToInt calls, since NaN has no integer value.
  if (std::isnan(hit.damage)) {
    Logger::Log::Error("FocFieldCharBattle", "hitmessage damage is NAN - {0}", hit.SkillName);
    return;
  }
  if (!Parent()) return;
  FieldObject& fo = *Parent();
  const auto attacker = FindOnMap(fo, hit.AttackerHandle);
  // HP falls by this total, while the packet carries the main damage and the extra ones apart.
  const int32_t total = ToInt(hit.damage) + DamageMessageExtensions::SumOfExtraDamages(hit);

  HitType hitType = hit.hitType;
  // Overkill needs a hit already marked DEAD, a total of at least a fifth of MaxHP, and levels at
  // most 10 apart. With MaxHP 1000 and level 40, a total of 200 from a level 50 attacker counts,
  // from level 51 it doesn't. A missing attacker counts as level 0.
  if (HasFlag(hitType, HitType::DEAD) && fo.MaxHP() * 0.2 <= total) {
    const int32_t level = attacker ? attacker->GetIntOrDefault(PropNames::Level) : 0;
    if (std::abs(level - fo.GetIntOrDefault(PropNames::Level)) <= 10) AddFlag(hitType, HitType::OVERKILL);
  }
  if (hit.IsDOT) AddFlag(hitType, HitType::DOT);
  Report report(fo, attacker ? attacker->Handle() : 0, ToInt(hit.damage), hitType, hit.SkillObjectEventClassId);
  report.packet.damageBoost = hit.DamageBoost_Ability * hit.DamageBoost_Buff;
  report.packet.BoostConditionActive = hit.BoostConditionActive;
  report.packet.ExtraDamages = hit.ExtraDamages;
  report.Send();
  // A hit on a dead character is still shown to the clients but changes nothing more, so it can't
  // replace the killer or the killing blow.
  if (!fo.IsAlive()) return;

  // A dodge skips this whole block, and a blocked hit only resets the combat time. Neither stops
  // the HP loss below, which takes whatever damage the message carries.
  if (!hit.IsDodge) {
    ResetCombatTime();
    if (!hit.IsBlocking) {
      RecentHitData({fo.Time_Total(), EnumName(hit.damageType), hit.buffName, static_cast<bool>(hit.KbMsg)});
      if (!fo.IgnoreFlinch()) {
        fo.HitDelay += hit.HitDelay;
        fo.SetStateTrigger(ACTIONFSMSTATE::FLINCH);
      }
      // A hit ends hiding: it removes the buffs with IgnoreTargeting.
      if (auto buffs = fo.Buffs(); buffs && fo.IgnoreTargeting()) buffs->RemoveBuffIgnoreTargeting();
    }
  }
  // While the KNOCKBACK action runs, a further hit still does its damage but gives no new push.
  if (hit.KbMsg && fo.CurrentAction() != ACTIONFSMSTATE::KNOCKBACK) {
    if (const auto direction = As<KnockbackMessage_Direction>(hit.KbMsg)) {
      if (direction->isActive) DoKnockBack(*direction);
    } else if (const auto location = As<KnockbackMessage_Location>(hit.KbMsg)) {
      DoKnockBack(*location);
    }
  }
  // The message is copied, because KillingBlow() may be asked for after this one is gone.
  if (LoseHP(total, attacker)) killingBlow_ = std::make_shared<HitMessage>(hit);

  const auto skillObject = FindOnMap(fo, hit.FieldSkillHandle);
  if (skillObject) {
    HitMessageResult result;
    result.targetHandle = fo.Handle();
    result.HitType = hitType;
    result.Damage = total;
    // Sent after the HP loss, so the skill object's script sees the target as the hit left it. The
    // result lives on this stack frame, so the receiver must not keep the pointer.
    skillObject->OnReceiveScriptMsg(&fo, ScriptMsg::HitMessageResult, &result);
  }
  if (attacker) Attach(hit, *attacker, fo, skillObject);
}

// Has the same report, HP loss and killing blow as a hit, but no flinch, no entry in the recent
// hits, no knockback, no end of hiding, no result message and no attachment.
void FocFieldCharBattle::ReceiveDamage(DOTMessage& dot) {
  if (std::isnan(dot.damage)) {
    Logger::Log::Error("FocFieldCharBattle", "DOTMessage damage is NAN - {0}", "ZoneServerLib.Messages.DOTMessage");
    return;
  }
  if (!Parent()) return;
  FieldObject& fo = *Parent();
  const auto attacker = FindOnMap(fo, dot.AttackerHandle);
  Report report(fo, attacker ? attacker->Handle() : 0, ToInt(dot.damage), dot.hitType | HitType::DOT, dot.SkillObjectEventClassId);
  report.packet.ExtraDamages = dot.ExtraDamages;
  report.Send();
  if (!fo.IsAlive()) return;
  ResetCombatTime();
  if (LoseHP(ToInt(dot.damage) + DamageMessageExtensions::SumOfExtraDamages(dot), attacker))
    killingBlow_ = std::make_shared<DOTMessage>(dot);
}

// Both callers check IsAlive first; on a dead character this would set the killer and trigger DEAD
// again. HP of 100 and damage of 100 leave 0, which is death.
bool FocFieldCharBattle::LoseHP(int32_t damage, Ptr<FieldObject> attacker) {
  FieldObject& fo = *Parent();
  const double rest = fo.HP() - damage;
  if (rest > 0) {
    fo.HP(rest);
    return false;
  }
  // Sets killer_, which is handed to UpdateKillerInfo below, so it has to come first. Without an
  // attacker it becomes 0.
  Killer(attacker);
  fo.HP(0);
  if (auto sync = fo.Synchronize()) sync->UpdateKillerInfo(killer_);
  fo.SetStateTrigger(ACTIONFSMSTATE::DEAD);
  return true;
}

// The message stays owned by killingBlow_, so don't keep the pointer: the next killing blow
// replaces the message.
Ptr<DamageMessage> FocFieldCharBattle::KillingBlow() const { return killingBlow_.get(); }

void FocFieldCharBattle::RecordTakenDamage(int32_t attackerHandle, double damage, double aggroValue) {
  if (!Parent() || attackerHandle == Parent()->Handle()) return;
  FieldObject& fo = *Parent();
  const auto attacker = FindOnMap(fo, attackerHandle);
  if (!attacker || !attacker->IsAlive()) return;
  auto own = fo.AggroTable();
  // Each table gets the time of its own character, and is left alone if the other side has
  // IgnoreAggro.
  if (own && !attacker->IgnoreAggro()) own->RecordTakenDamage(fo.Time_Total(), attackerHandle, ToInt(damage), aggroValue);
  auto others = attacker->AggroTable();
  if (others && !fo.IgnoreAggro()) others->RecordHitting(attacker->Time_Total(), fo.Handle(), ToInt(damage));
}

Ptr<FieldObject> FocFieldCharBattle::Killer() const { return Parent() ? FindOnMap(*Parent(), killer_) : nullptr; }
void FocFieldCharBattle::Killer(Ptr<FieldObject> value) { killer_ = value ? value->Handle() : 0; }

double FocFieldCharBattle::RecentHitTimestamp() { return RecentHitData().timeStamp; }
HitData FocFieldCharBattle::RecentHitData() const { return recentHits_.empty() ? HitData() : recentHits_[recentHits_.size() - 1]; }
void FocFieldCharBattle::RecentHitData(const HitData& value) {
  recentHits_.Add(value);
  // The newest hit is at the end, where RecentHitData() reads it; a 31st entry pushes out the
  // oldest at the front.
  if (recentHits_.size() > kRecentHits) recentHits_.RemoveAt(0);
}

void FocFieldCharBattle::ReceiveHeal(Ptr<FieldObject> caster, int32_t power, int32_t skillObjectEventClassId) {
  FieldObject& fo = *Parent();
  if (fo.HP() >= fo.MaxHP()) return;
  fo.HP(std::min(fo.HP() + power, fo.MaxHP()));
  // Reports the full power, not the part that fitted: at 950 of 1000 HP, a heal of 100 ends at
  // 1000 and sends 100.
  ReportHeal(fo, caster, power, HitType::HEAL, skillObjectEventClassId);
}

// Keeps MP between 0 and MaxMP in both directions: 30 MP changed by -50 ends at 0.
static void ChangeMP(FieldObject& fo, double by) {
  fo.Set(PropNames::MP, std::max(0.0, std::min(fo.Get(PropNames::MP) + by, fo.Get(PropNames::MaxMP))));
}
void FocFieldCharBattle::ReceiveMpHeal(Ptr<FieldObject> caster, int32_t power, bool clientVisible, int32_t skillObjectEventClassId) {
  FieldObject& fo = *Parent();
  if (fo.Get(PropNames::MP) >= fo.Get(PropNames::MaxMP)) return;
  ChangeMP(fo, power);
  if (clientVisible) ReportHeal(fo, caster, power, HitType::MPHEAL, skillObjectEventClassId);
}
void FocFieldCharBattle::ReceiveMpReduce(Ptr<FieldObject> caster, int32_t power, bool clientVisible, int32_t skillObjectEventClassId) {
  ChangeMP(*Parent(), -power);
  if (clientVisible) ReportHeal(*Parent(), caster, power, HitType::MPHEAL, skillObjectEventClassId);
}

void FocFieldCharBattle::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (msgId == ServerMsg::leavingmap) ResetAttach();
}

void FocFieldCharBattle::OnUpdate(double elapsedTime) {
  UpdateCombatStatusClock(elapsedTime);
  // Written anew at each update from isInCombat_, after the combat clock has run.
  Parent()->JumpCooldown = GameCommon::JumpCooldown(isInCombat_);
}

}  // namespace ZoneServerLib::Components::Basic

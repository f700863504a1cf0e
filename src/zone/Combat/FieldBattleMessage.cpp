/*
 * Makes the messages for heals, MP and knockbacks and delivers them to the target, and turns
 * elemental hits into ailments. HP heals first pass the buffs and abilities of the sender and then
 * those of the target, and go out only if the message is marked a success afterwards. DebuffStack
 * sends no message: it keeps its count in properties of the defender and adds a buff when the
 * count is full.
 */
#include "zone/Combat/FieldBattleMessage.h"

#include <cmath>
#include <string>

#include "rules/GameCommon/Enums.h"
#include "rules/ServiceCommon/PropNames.h"
#include "zone/Combat/BattleMsg.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Contracts/Messages/HitMessage.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Scripting::FieldBattleMessage {

using GameCommon::ESkillAttribute;
using namespace ServiceCommon::IESNames;

// The null check that MPReduce and the knockbacks rely on, as they have none of their own.
static void Send(Ptr<FieldObject> sender, Ptr<FieldObject> target, MsgId msgId, MessageBase& message) {
  if (sender && target) target->OnReceiveBattleMsg(sender, msgId, &message);
}

void HpHeal(Ptr<FieldObject> target, double healPower, std::string_view skillName) { HpHeal(target, target, healPower, skillName); }
void HpHeal(Ptr<FieldObject> sender, Ptr<FieldObject> target, double healPower, std::string_view skillName) {
  if (!sender || !target) return;
  HealMessage message;
  message.healpower = healPower;
  message.SkillName = skillName;
  BattleMsg::ApplyAttackBuffAndAbility(sender, target, ApplyMsg::Heal, &message);
  BattleMsg::ApplyDefenseBuffAndAbility(sender, target, ApplyMsg::ReceiveHeal, &message);
  if (message.HealSuccess) Send(sender, target, FieldBattleMsg::heal, message);
}

void HpHealByItem(Ptr<FieldObject> sender, Ptr<FieldObject> target, double healPower, std::string_view itemSubcategory, int32_t itemGrade,
                  bool success) {
  ItemHealMessage message;
  message.healpower = healPower;
  message.ItemSubCategory = itemSubcategory;
  message.ItemGrade = itemGrade;
  message.ItemHealSuccess = success;
  HpHealByItem(sender, target, message);
}
// The message belongs to the caller, who sees in it whatever the buffs and abilities changed.
void HpHealByItem(Ptr<FieldObject> sender, Ptr<FieldObject> target, ItemHealMessage& message) {
  if (!sender || !target) return;
  BattleMsg::ApplyAttackBuffAndAbility(sender, target, ApplyMsg::ItemHeal, &message);
  BattleMsg::ApplyDefenseBuffAndAbility(sender, target, ApplyMsg::ReceiveItemHeal, &message);
  if (message.ItemHealSuccess) Send(sender, target, FieldBattleMsg::itemheal, message);
}

void MpHeal(Ptr<FieldObject> self, double value, bool clientVisible) { MpHeal(self, self, value, clientVisible); }
void MpHeal(Ptr<FieldObject> sender, Ptr<FieldObject> target, double value, bool clientVisible) {
  if (!target) return;
  MpHealMessage message;
  // BoostRegenSP is a factor: 10 with 1.5 gives 15. A target without the property gets the plain
  // value. MPReduce does not scale its value.
  message.value = target->ContainsKey(PropNames::BoostRegenSP) ? value * target->Get(PropNames::BoostRegenSP) : value;
  message.clientVisible = clientVisible;
  Send(sender, target, FieldBattleMsg::mpheal, message);
}
void MPReduce(Ptr<FieldObject> sender, Ptr<FieldObject> target, double mpValue, bool clientVisible) {
  MpReduceMessage message;
  message.value = mpValue;
  message.clientVisible = clientVisible;
  Send(sender, target, FieldBattleMsg::mpReduce, message);
}

void KnockbackDirection(Ptr<FieldObject> sender, Ptr<FieldObject> target, KnockbackMessage_Direction& message) {
  Send(sender, target, FieldBattleMsg::knockback_direction, message);
}
void KnockbackLocation(Ptr<FieldObject> sender, Ptr<FieldObject> target, KnockbackMessage_Location& message) {
  Send(sender, target, FieldBattleMsg::knockback_location, message);
}

namespace {

// An ailment that elemental hits add up to, and the defender's properties for it.
struct Ailment {
  ESkillAttribute attribute;
  const char* buff;
  Sym stack, resist, resistLevel, lastApplyTime, lastStackTime;

  // The buff has a name of its own because it can differ: the buff FreezeSlow goes with
  // FreezeStack, FreezeResist, FreezeResistLevel, LastFreezeApplyTime and LastFreezeStackTime.
  Ailment(ESkillAttribute of, const char* buffName, const char* name)
      : attribute(of),
        buff(buffName),
        stack(Join("", name, "Stack")),
        resist(Join("", name, "Resist")),
        resistLevel(Join("", name, "ResistLevel")),
        lastApplyTime(Join("Last", name, "ApplyTime")),
        lastStackTime(Join("Last", name, "StackTime")) {}

 private:
  static Sym Join(const char* a, const char* b, const char* c) { return Sym(std::string(a) + b + c); }
};

const Ailment kAilments[] = {{ESkillAttribute::Fire, "Burning", "Burning"},   {ESkillAttribute::Ice, "FreezeSlow", "Freeze"},
                             {ESkillAttribute::Electro, "Shock", "Shock"},    {ESkillAttribute::Earth, "Sclerosis", "Sclerosis"},
                             {ESkillAttribute::Holy, "Stigmata", "Stigmata"}, {ESkillAttribute::Dark, "Terror", "Terror"}};

}  // namespace

void DebuffStack(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, int32_t stackValue, ESkillAttribute attribute) {
  const Ailment* found = nullptr;
  for (const Ailment& each : kAilments)
    if (each.attribute == attribute) found = &each;
  // An attribute that is not in the table has no ailment and adds nothing.
  if (!attacker || !defender || !found) return;
  const Ailment& ailment = *found;
  FieldObject& fc = *defender;
  // While the ailment lasts, hits neither count nor touch the times.
  if (fc.HasBuff(ailment.buff)) return;

  const bool isPlayer = fc.HasTag(EFOTag::PC);
  const double stack = fc.GetOrDefault(ailment.stack), resist = fc.Get(ailment.resist), now = fc.Time_Total();
  // The more often a monster had the ailment, the more it takes to bring it on; a minute after the last time the count ends.
  int32_t level = isPlayer ? 1 : fc.GetIntOrDefault(ailment.resistLevel);
  if (!isPlayer && now > fc.GetOrDefault(ailment.lastApplyTime) + 60) fc.Set(ailment.resistLevel, level = 0);

  // Each full 3 seconds since the last counted hit take off 5% of the resist, but no more than the
  // stack: with a resist of 100, 7 seconds take off 2 * 5 = 10.
  const double decay = std::min(resist * std::floor((now - fc.GetOrDefault(ailment.lastStackTime)) / 3) * 0.05, stack);
  // For a resist of 100 the levels 0, 1 and 2 give 25, 100 and 225. A player's fixed level of 1
  // makes the threshold the resist itself.
  const double half = (level + 1) * 0.5, threshold = resist * half * half;
  // One hit adds at most a third of the threshold: with 25, a stackValue of 20 counts as 8.33.
  const double total = stack + std::min<double>(threshold / 3, stackValue) - decay;
  fc.Set(ailment.stack, total);
  // Restarts the 3 seconds, so hits that follow each other faster lose nothing.
  fc.Set(ailment.lastStackTime, now);
  if (total < threshold) return;

  // Whatever exceeds the threshold is dropped, and the next ailment starts from an empty stack.
  fc.Set(ailment.stack, 0);
  fc.Set(ailment.lastApplyTime, now);
  // Capped at 2, so the threshold stops growing at 2.25 times the resist.
  if (!isPlayer) fc.Set(ailment.resistLevel, std::min(2, level + 1));
  BuffHelper::AddWithApply(attacker, defender, ailment.buff);
}

}  // namespace ZoneServerLib::Scripting::FieldBattleMessage

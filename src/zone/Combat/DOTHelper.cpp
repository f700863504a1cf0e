/*
 * Builds messages of damage without a hit and delivers them. A message passes
 * BattleMsg::Presequence_DOT, then goes to the target and last to the target's script. The short
 * SendMessage and Suicide fill in their own message without CreateDOTMessage, so the modifiers of
 * both sides keep their defaults.
 */
#include "zone/Combat/DOTHelper.h"

#include "base/Numbers.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Combat/BattleMsg.h"
#include "zone/Combat/DamageModifiers.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Scripting/IFieldObjectScript.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Scripting::DOTHelper {

void CreateDOTMessage(FieldObject& user, FieldObject& target, DOTMessage& msg) {
  SetAttacker(user, msg, "FellowAttribute", false);
  SetDefender(target, msg);
  msg.addDamage = msg.CriticalTrueDamage = 0;
  msg.installSkillBoostDamage = 1;
}

void SendMessage(Ptr<FieldObject> sender, Ptr<FieldObject> target, DOTMessage& message) {
  // If Presequence_DOT refuses, neither the target nor its script hears of the message.
  if (!sender || !target || !BattleMsg::Presequence_DOT(sender, target, message)) return;
  target->OnReceiveBattleMsg(sender, FieldBattleMsg::DOT, &message);
  if (const auto script = target->ScriptClass()) script->OnRecv(sender, FieldBattleMsg::DOT, &message);
}

void SendMessage(Ptr<FieldObject> target, double trueDamage, int32_t attackerHandle, GameCommon::EDamageType damageType,
                 GameCommon::HitType hitType, GameCommon::ESkillAttribute attribute) {
  DOTMessage message;
  message.TrueDamage = trueDamage;
  message.AttackerHandle = attackerHandle;
  message.damageType = damageType;
  message.hitType = hitType;
  message.SkillAttribute = attribute;
  SendMessage(target, target, message);
}

void Suicide(Ptr<FieldObject> sender, Ptr<FieldObject> target, GameCommon::EDamageType damageType) {
  if (!target) return;
  DOTMessage message;
  message.IsSuicide = true;
  // One more than the whole MaxHP, so 501 for 500; adding 1.0 makes it a double, which cannot
  // overflow an int.
  message.TrueDamage = ToInt(target->MaxHP()) + 1.0;
  // The target counts as its own attacker, whoever the sender is.
  message.AttackerHandle = target->Handle();
  message.damageType = damageType;
  message.hitType = GameCommon::HitType::NODIGIT;
  SendMessage(sender, target, message);
}

}  // namespace ZoneServerLib::Scripting::DOTHelper

#include "zone/Combat/FieldBattleMessage.h"

namespace ZoneServerLib::Scripting::FieldBattleMessage {

void HpHeal(Ptr<IFieldObject> target, double healPower, std::string_view skillName) {}
void HpHeal(Ptr<IFieldObject> sender, Ptr<IFieldObject> target, double healPower, std::string_view skillName) {}
void HpHealByItem(Ptr<IFieldObject> sender, Ptr<IFieldObject> target, double healPower, std::string_view itemSubcategory, int32_t itemGrade,
                  bool success) {}
void HpHealByItem(Ptr<IFieldObject> sender, Ptr<IFieldObject> target, ItemHealMessage& message) {}
void MpHeal(Ptr<IFieldObject> self, double value, bool clientVisible) {}
void MpHeal(Ptr<IFieldObject> sender, Ptr<IFieldObject> target, double value, bool clientVisible) {}
void MPReduce(Ptr<IFieldObject> sender, Ptr<IFieldObject> target, double mpValue, bool clientVisible) {}
void KnockbackDirection(Ptr<IFieldObject> sender, Ptr<IFieldObject> target, KnockbackMessage_Direction& message) {}
void KnockbackLocation(Ptr<IFieldObject> sender, Ptr<IFieldObject> target, KnockbackMessage_Location& message) {}
void DebuffStack(Ptr<IFieldObject> attacker, Ptr<IFieldObject> defender, int32_t stackValue, GameCommon::ESkillAttribute attribute) {}

}  // namespace ZoneServerLib::Scripting::FieldBattleMessage

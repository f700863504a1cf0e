#include "zone/Combat/DOTHelper.h"

namespace ZoneServerLib::Scripting::DOTHelper {

void CreateDOTMessage(IFieldChar& user, IFieldChar& target, DOTMessage& msgBody) {}
void SendMessage(Ptr<IFieldObject> sender, Ptr<IFieldObject> target, DOTMessage& message) {}
void SendMessage(Ptr<IFieldObject> target, double trueDamage, int32_t attackerHandle, GameCommon::EDamageType damageType,
                 GameCommon::HitType hitType, GameCommon::ESkillAttribute attribute) {}
void Suicide(Ptr<IFieldObject> sender, Ptr<IFieldObject> target, GameCommon::EDamageType damageType) {}

}  // namespace ZoneServerLib::Scripting::DOTHelper

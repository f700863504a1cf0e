#include "zone/Combat/HitHelper.h"

#include "zone/Contracts/Messages/HitMessage.h"

namespace ZoneServerLib::Scripting::HitHelper {

Ref<HitMessage> CreateCommonSkillMessage(IFieldChar& user, IFieldSkill& fieldSkill, IFieldChar& target) { return {}; }
bool CheckUsableSkillEquipmentsCondition(IFieldChar& fc, ISkillData& skillData) { return {}; }
void SetAttackAddBuffMsgBody(IFieldSkill& fieldSkill, HitMessage& msgBody) {}
void SetAttachSkillBuffName(IFieldSkill& fieldSkill, HitMessage& msgBody) {}
void Hit(Ptr<IFieldObject> sender, Ptr<IFieldObject> target, HitMessage& message) {}

}  // namespace ZoneServerLib::Scripting::HitHelper

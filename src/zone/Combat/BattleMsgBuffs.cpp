#include "zone/Combat/BattleMsg.h"

namespace ZoneServerLib::Scripting::BattleMsg {

bool Presequence_DOT(Ptr<IFieldObject> attacker, Ptr<IFieldObject> defender, DOTMessage& msgBody) { return {}; }
bool Presequence_BUFF(Ptr<IMessageTarget> attacker, Ptr<IFieldObject> defender, AddBuffMessage& message) { return {}; }
void NotifyDead(Ptr<IFieldChar> killer, Ptr<IFieldChar> victim) {}

}  // namespace ZoneServerLib::Scripting::BattleMsg

#include "zone/Combat/FocFieldCharBattle.h"

namespace ZoneServerLib::Components::Basic {

FocFieldCharBattle::~FocFieldCharBattle() = default;
void FocFieldCharBattle::OnReceiveBattleMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {}
void FocFieldCharBattle::ReceiveDamage(HitMessage& hit) {}
void FocFieldCharBattle::ReceiveDamage(DOTMessage& dot) {}
void FocFieldCharBattle::RecordTakenDamage(int32_t attacker, double damage, double aggroValue) {}
void FocFieldCharBattle::ReceiveHeal(Ptr<IFieldObject> caster, int32_t power, int32_t skillObjectEventClassId) {}
void FocFieldCharBattle::ReceiveMpHeal(Ptr<IFieldObject> caster, int32_t power, bool clientVisible, int32_t skillObjectEventClassId) {}
void FocFieldCharBattle::ReceiveMpReduce(Ptr<IFieldObject> caster, int32_t power, bool clientVisible, int32_t skillObjectEventClassId) {}
Ptr<FieldObject> FocFieldCharBattle::Killer() const { return {}; }
void FocFieldCharBattle::Killer(Ptr<FieldObject> value) {}
double FocFieldCharBattle::RecentHitTimestamp() { return {}; }
HitData FocFieldCharBattle::RecentHitData() const { return {}; }
void FocFieldCharBattle::RecentHitData(const HitData& value) {}
void FocFieldCharBattle::DoKnockBack(const KnockbackMessage_Direction& kb) {}
void FocFieldCharBattle::DoKnockBack(const KnockbackMessage_Location& kb) {}
void FocFieldCharBattle::KnockBack_BuffProcess(FieldObject& caster, const KnockbackMessage& kb) {}
void FocFieldCharBattle::OnReceiveJump() {}
Ptr<FieldObject> FocFieldCharBattle::ChaseTarget() { return {}; }
void FocFieldCharBattle::ChaseTarget(Ptr<IFieldObject> value) {}
void FocFieldCharBattle::SetTarget(Ptr<IFieldObject> target) {}
void FocFieldCharBattle::SetTarget(Ptr<IFieldObject> target, double range) {}
bool FocFieldCharBattle::HasArrivedDuringChase() { return {}; }
void FocFieldCharBattle::UpdateCombatStatusClock(double dt) {}
bool FocFieldCharBattle::CheckAggroTable() { return {}; }
std::pair<bool, int32_t> FocFieldCharBattle::AddAttached(int32_t attachedHandle) { return {}; }
void FocFieldCharBattle::RemoveAttached(int32_t detachedHandle) {}
void FocFieldCharBattle::ResetAttach() {}
void FocFieldCharBattle::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {}
void FocFieldCharBattle::OnUpdate(double elapsedTime) {}
void FocFieldCharBattle::ReceiveKnockback(Vec3 velocity, const KnockbackMessage& kb) {}
void FocFieldCharBattle::LoseHP(int32_t damage, Ptr<FieldObject> attacker) {}

}  // namespace ZoneServerLib::Components::Basic

#include "zone/Combat/FocAggro.h"

#include "base/Errors.h"
#include "rules/GameCommon/Battle.h"

namespace ZoneServerLib::Components::Basic {

FocAggro::~FocAggro() = default;
AI::Component::TargetInfo& FocAggro::GetTargetInfo(int32_t handle) { throw NotImplementedError(); }
int32_t FocAggro::GetMinAggroHandle() { return {}; }
void FocAggro::RecordTakenDamage(double timestamp, int32_t attackerHandle, double damage, double aggroValue) {}
void FocAggro::RecordHitting(double timestamp, int32_t handle, double damage) {}
void FocAggro::AddAggro(int32_t handle, double amount) {}
void FocAggro::SetAggro(int32_t handle, double val) {}
double FocAggro::GetAggro(int32_t handle) { return {}; }
double FocAggro::GetMaxAggro() { return {}; }
double FocAggro::GetMinAggro() { return {}; }
bool FocAggro::AnyAggroBiggerThan(int32_t tolerance) { return {}; }
int32_t FocAggro::GetMaxAggroHandle() { return {}; }
Ptr<IFieldChar> FocAggro::GetHighestAggroTarget() { return {}; }
void FocAggro::ResetAggro() {}
void FocAggro::ClearAggro() {}
void FocAggro::DecayAggro(int32_t handle, double amount) {}
void FocAggro::RemoveAggro(int32_t handle, bool msg) {}
Seq<Ptr<ITargetInfo>> FocAggro::GetTargetInfos() { return {}; }
Seq<GameCommon::HandleWithCost> FocAggro::CandidatesForNextAggroTargets() { return {}; }
void FocAggro::CandidatesForNextAggroTargets(const Seq<GameCommon::HandleWithCost>& value) {}
int32_t FocAggro::MaxAggroCount() { return {}; }
Seq<Ptr<IFieldChar>> FocAggro::GetWhoAreTargetingMe() { return {}; }
void FocAggro::OnUpdate(double elapsedTime) {}
void FocAggro::RemoveTargetInvalid() {}
void FocAggro::Rebalance() {}
void FocAggro::SendDebugTables() {}

}  // namespace ZoneServerLib::Components::Basic

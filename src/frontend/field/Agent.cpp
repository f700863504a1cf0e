#include "frontend/field/Agent.h"

#include "client/World/BuffInstance.h"
#include "client/World/FieldObject.h"
#include "client/World/FieldObject_Client.h"

int32_t Agent::Handle() const { return Info->Handle; }
Str Agent::Idspace() const { return Info->IdSpace(); }
void Agent::OnClick() {}
void Agent::LookAtTarget(int32_t) {}
void Agent::LookAtFrontAnimation(const Str&, float) {}
void Agent::SetShadowEnable(bool) {}
void Agent::ChangeStance() {}
void Agent::ChangeCustomize(const Str&) {}
void Agent::ChangeActorPreset(const Str&) {}
void Agent::ChangeHead(const Str&) {}
void Agent::CheckWeaponColoring() {}
void Agent::OnChangeStaticNpcState(bool) {}
void Agent::ApplyBuffEffect(const ClientLib::BuffInstance&) {}
void Agent::RemoveBuffEffect(int32_t) {}
void Agent::ColorizeActor(int32_t, int32_t, const engine::Color&) {}
void Agent::DecolorizeActor(int32_t, int32_t) {}
void Agent::Hit(const Str&, const Str&, const engine::Color&, int32_t, bool) {}
void Agent::EndAttach() {}
void Agent::EndAttached() {}
void Agent::RemoveAttachedFieldObjectHandle(int32_t) {}

int32_t Agent_Client::Handle() const { return Info->Handle; }

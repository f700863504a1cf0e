#include "zone/Combat/AbilityInstance.h"

#include "data/IES/IESObject.h"
#include "zone/Combat/SkillData.h"
#include "zone/Contracts/Scripting/IAbilityScript.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/LookupModule.h"

namespace ZoneServerLib {

AbilityInstance::AbilityInstance(FieldObject& owner, IESClass& row, int32_t level)
    : owner_(owner), updateInterval_(0), packetSync_(owner.GetEngine()->LookupModule(), LookUpKey::Ability) {
  IES(Ref<IESObject>::New(&row));
}
AbilityInstance::~AbilityInstance() = default;
int32_t AbilityInstance::Level() { return {}; }
bool AbilityInstance::IsActivated() { return {}; }
int32_t AbilityInstance::Reinforce() { return {}; }
Ref<PKS_ZC_IESOBJECT> AbilityInstance::GetAddPacket() { return {}; }
Ref<PKS_ZC_IESOBJECT> AbilityInstance::GetUpdatePacket() { return {}; }
Ptr<IFieldObject> AbilityInstance::Owner() { return {}; }
void AbilityInstance::Level(int32_t value) {}
bool AbilityInstance::IsMaxLevel() { return {}; }
void AbilityInstance::IsActivated(bool value) {}
void AbilityInstance::Reinforce(int32_t value) {}
void AbilityInstance::Update(double timeElapsed) {}
void AbilityInstance::RefreshActivate() {}
void AbilityInstance::OnChangedLevel() {}
void AbilityInstance::Apply(Ptr<IFieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {}

}  // namespace ZoneServerLib

namespace ZoneServerLib::AbilityFactory {

std::shared_ptr<AbilityInstance> LoadInstance(FieldObject& owner, int32_t classId, int32_t level) { return {}; }

}  // namespace ZoneServerLib::AbilityFactory

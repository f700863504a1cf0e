#include "zone/Combat/BuffInstance.h"

#include "base/Seq.h"
#include "data/IES/IESObject.h"
#include "zone/Combat/SkillData.h"
#include "zone/Contracts/Scripting/IBuffScript.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Objects/LookupModule.h"

namespace ZoneServerLib {

BuffInstance::BuffInstance(GameEngine& engine, IESClass& row, int32_t level) : packetSync_(engine.LookupModule(), LookUpKey::Buff) {
  IES(Ref<IESObject>::New(&row));
}
BuffInstance::~BuffInstance() = default;
void BuffInstance::Init(FieldObject& owner, const Dict<Str, IESProperty>& overrideProps, bool save) {}
void BuffInstance::OnLoaded(FieldObject& owner, double duration, bool isInfinite, bool isNotSaved) {}
void BuffInstance::AddedBuff() {}
bool BuffInstance::Update(double deltaTime) { return {}; }
void BuffInstance::Remove() {}
bool BuffInstance::CheckIgnoreUnusableActiveSkill(std::string_view name) const { return {}; }
double BuffInstance::CreatedTime() const { return {}; }
void BuffInstance::CreatedTime(double value) {}
int32_t BuffInstance::Level() { return {}; }
void BuffInstance::Level(int32_t value) {}
void BuffInstance::LevelUp(int32_t level) {}
bool BuffInstance::IsInfinite() { return {}; }
void BuffInstance::IsInfinite(bool value) {}
double BuffInstance::LifeTime() { return {}; }
void BuffInstance::LifeTime(double value) {}
double BuffInstance::ElapsedTime() { return {}; }
void BuffInstance::ElapsedTime(double value) {}
double BuffInstance::DurationTime() { return {}; }
void BuffInstance::ResetTime() {}
int32_t BuffInstance::StackCount() { return {}; }
void BuffInstance::StackCount(int32_t value) {}
int32_t BuffInstance::MaxStackCount() { return {}; }
int32_t BuffInstance::IsAbleToAddStack(Ptr<MessageBase> msgBody) { return {}; }
void BuffInstance::Apply(Ptr<IFieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {}
Ref<PKS_ZC_IESOBJECT> BuffInstance::GetAddPacket() { return {}; }
Ref<PKS_ZC_IESOBJECT> BuffInstance::GetUpdatePacket() { return {}; }
Ptr<IFieldChar> BuffInstance::Owner() { return {}; }

}  // namespace ZoneServerLib

namespace ZoneServerLib::BuffFactory {

std::shared_ptr<BuffInstance> CreateInstance(GameEngine& engine, std::string_view buffName, int32_t buffLevel) { return {}; }

}  // namespace ZoneServerLib::BuffFactory

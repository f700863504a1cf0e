#include "zone/Combat/StanceInstance.h"

#include "data/IES/IESObject.h"
#include "zone/Contracts/Scripting/IStanceScript.h"

namespace ZoneServerLib {

StanceInstance::StanceInstance(GameEngine& engine, IESClass& row) : IsRide(false) { IES(Ref<IESObject>::New(&row)); }
StanceInstance::~StanceInstance() = default;
double StanceInstance::ScriptUpdateTime() const { return {}; }
void StanceInstance::Enter(FieldObject& owner) {}
void StanceInstance::Leave(FieldObject& owner) {}

}  // namespace ZoneServerLib

namespace ZoneServerLib::StanceFactory {

std::shared_ptr<StanceInstance> CreateInstance(GameEngine& engine, int32_t stanceId) { return {}; }
std::shared_ptr<StanceInstance> CreateInstance(GameEngine& engine, std::string_view stanceName) { return {}; }

}  // namespace ZoneServerLib::StanceFactory

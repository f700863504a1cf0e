/*
 * Builds a stance from a row of the stance table and passes its enter and leave events on to the
 * script that the row names. Both factory functions share one lookup, by id or by name, and the
 * row found supplies the properties, the ride flag and the script.
 */
#include "zone/Combat/StanceInstance.h"

#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "rules/ServiceCommon/TableNames.h"
#include "zone/Contracts/Scripting/IStanceScript.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripting/ScriptProxy.h"

namespace ZoneServerLib {

StanceInstance::StanceInstance(GameEngine& engine, IESClass& row)
    : IsRide(row.GetBoolOrDefault("IsRide")),
      script_(Scripting::NewScript<Scripting::IStanceScript>(engine, row.GetStringOrDefault("Script"))) {
  IES(Ref<IESObject>::New(&row));
  // The stance owns the script, so this raw pointer back to it is good for as long as the script
  // lives.
  if (script_) script_->Self(this);
}
// Defined here, where IStanceScript is complete, because unique_ptr needs the whole type to delete
// it.
StanceInstance::~StanceInstance() = default;

double StanceInstance::ScriptUpdateTime() const { return GetOrDefault("UpdateInterval"); }
void StanceInstance::Enter(FieldObject& owner) {
  if (script_) script_->OnEnter(&owner);
}
void StanceInstance::Leave(FieldObject& owner) {
  if (script_) script_->OnLeave(&owner);
}

}  // namespace ZoneServerLib

namespace ZoneServerLib::StanceFactory {

template <class Id>
static std::shared_ptr<StanceInstance> Create(GameEngine& engine, Id id) {
  const auto row = IES::IESTableManager::GetClass(ServiceCommon::IESNames::TableNames::Stance, id);
  return row ? std::make_shared<StanceInstance>(engine, *row) : nullptr;
}
std::shared_ptr<StanceInstance> CreateInstance(GameEngine& engine, int32_t stanceId) { return Create(engine, stanceId); }
std::shared_ptr<StanceInstance> CreateInstance(GameEngine& engine, std::string_view stanceName) { return Create(engine, stanceName); }

}  // namespace ZoneServerLib::StanceFactory

#include "zone/Objects/FieldObjectFactory.h"

namespace ZoneServerLib {

FieldObjectFactory::FieldObjectFactory(GameEngine& engine) : engine_(engine) {}
void FieldObjectFactory::Register(const Str& name, const Str& tableName, std::unique_ptr<IFOCreator> creator) {}
bool FieldObjectFactory::Unregister(std::string_view name) { return {}; }
std::shared_ptr<IFieldObject> FieldObjectFactory::Create(std::string_view typeName, int32_t handle, Ptr<IESClass> baseClass,
                                                         Ptr<FOCreationSettings> settings) {
  return {};
}

}  // namespace ZoneServerLib

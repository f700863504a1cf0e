// Makes the objects of the maps.
#pragma once

#include <memory>

#include "base/Str.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IFieldObjectFactory {
 public:
  // The type names the creator: "PC", "Npc", "FieldSkill" ... The caller puts the object on a map, which keeps it.
  virtual std::shared_ptr<IFieldObject> Create(std::string_view typeName, int32_t handle, Ptr<IESClass> baseClass,
                                               Ptr<FOCreationSettings> settings = {}) {
    return {};
  }

 protected:
  ~IFieldObjectFactory() = default;
};

}  // namespace ZoneServerLib::Contracts

// The names of the zone's objects, maps and components, for headers that only pass
// them on. The zone's own namespaces see all components without a prefix.
#pragma once

#include "zone/Contracts/Fwd.h"

#define COMPONENT(Space, Name)     \
  namespace ZoneServerLib Space {  \
  class Name;                      \
  }                                \
  namespace ZoneServerLib {        \
  using ZoneServerLib Space::Name; \
  }
#include "zone/Objects/Components.def"
#undef COMPONENT

namespace ZoneServerLib {

class Client;
class FieldMap;
class FieldMapManager;
class FieldObject;
class GameEngine;
class IMongen;
class PacketSyncCache;
class Sector;

namespace Components {
class FOComponent;
}
using Components::FOComponent;

namespace Messages {
struct DungeonRewardMessage;
struct SkillAreaMessage;
}  // namespace Messages
namespace Modules {
class LookupModule;
}
namespace World {
class MongenManager;
}

// The place of a component's class in Components.def.
enum class ComponentId : uint8_t {
#define COMPONENT(Space, Name) Name,
#include "zone/Objects/Components.def"
#undef COMPONENT
  Count
};
template <class T>
inline constexpr ComponentId kComponentId = ComponentId::Count;
#define COMPONENT(Space, Name) \
  template <>                  \
  inline constexpr ComponentId kComponentId<Name> = ComponentId::Name;
#include "zone/Objects/Components.def"
#undef COMPONENT

}  // namespace ZoneServerLib

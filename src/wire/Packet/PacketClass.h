// The run-time description of each packet class.
#pragma once

#include <cstdint>
#include <string_view>
#include <typeinfo>

#include "base/Ref.h"
#include "wire/Packet/PKS_BASE.h"

namespace base {
struct Type;
}

namespace Packet {

struct PacketClass {
  uint16_t Id;
  std::string_view Name;
  const std::type_info* Info;
  const base::Type* Fields;
  Ref<PKS_BASE> (*Make)();
  Ref<PKS_BASE> (*Copy)(const PKS_BASE& packet);
};

// The headers of Message/. Each one's source file describes its classes, so that the
// descriptions compile side by side; Describe fills in their places in a table by id.
enum class Subject {
  Achievement,
  Character,
  Combat,
  Crafting,
  DataObject,
  Dungeon,
  Family,
  FieldObject,
  Item,
  Movement,
  Partner,
  Quest,
  Result,
  Reward,
  Shop,
  Social,
  World
};
template <Subject S>
void Describe(PacketClass* classes);

}  // namespace Packet

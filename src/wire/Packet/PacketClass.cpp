/*
 * Builds one table of packet descriptions on first use and answers lookups by id or by type from
 * it. The Describe functions fill the slots by id, and the type index is then made from the filled
 * slots.
 */
#include "wire/Packet/PacketClass.h"

#include <unordered_map>

namespace Packet {
namespace {

struct Classes {
  PacketClass byId[PacketClass::Count + 1] = {};
  // By address: a type has one description in the program.
  std::unordered_map<const std::type_info*, const PacketClass*> byType;

  Classes() {
    using enum Subject;
    for (auto describe : {Describe<Achievement>, Describe<Character>, Describe<Combat>, Describe<Crafting>, Describe<DataObject>,
                          Describe<Dungeon>, Describe<Family>, Describe<FieldObject>, Describe<Item>, Describe<Movement>, Describe<Partner>,
                          Describe<Quest>, Describe<Result>, Describe<Reward>, Describe<Shop>, Describe<Social>, Describe<World>})
      describe(byId);
    // Must follow the Describe calls, as slots with Id 0 are skipped. The map points into byId, so
    // this object must not be copied or moved.
    for (const PacketClass& each : byId)
      if (each.Id) byType[each.Info] = &each;
  }
};

const Classes& All() {
  // Never deleted, so lookups still work while other statics are destroyed at exit.
  static const Classes& classes = *new Classes;
  return classes;
}

}  // namespace

const PacketClass* PacketClass::Find(uint16_t id) { return id && id <= Count ? &All().byId[id] : nullptr; }

const PacketClass* PacketClass::Find(const std::type_info& type) {
  const auto found = All().byType.find(&type);
  return found == All().byType.end() ? nullptr : found->second;
}

}  // namespace Packet

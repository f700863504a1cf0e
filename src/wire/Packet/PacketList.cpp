/*
 * Holds the packet catalogue in three views: by id, by type and in order of addition. Lookups go
 * through FilledList, which runs Init before reading; Init describes the classes once and passes
 * each to Add. Add works on the bare list, because it runs while Init is still filling it.
 */
#include "wire/Packet/PacketList.h"

#include <algorithm>
#include <unordered_map>

#include "foundation/Logger/Log.h"
#include "wire/Packet/PacketClass.h"

namespace Packet {
namespace {

struct List {
  std::vector<const PacketClass*> inOrder;
  std::vector<const PacketClass*> byId;
  // By address: a type has one description in the program.
  std::unordered_map<const std::type_info*, const PacketClass*> byType;
};

List& TheList() {
  // Never deleted, so the list stays usable during program exit.
  static List& list = *new List;
  return list;
}

const List& FilledList() {
  MessagePack::PacketListInitializer::Init();
  return TheList();
}

// Turns each catalogue entry into its id and a comma, so max gets all ids. With ids 1, 2 and 3 the
// result is 3, and Init's array has four slots, of which 0 stays idle.
#define PACKET(id, subject, name) id,
constexpr uint16_t kCatalogueSize = std::max({
#include "wire/Packet/Packets.def"
});
#undef PACKET

}  // namespace

int32_t MessagePack::PacketListInitializer::Init() {
  // The static initializer runs once, and other threads wait for it. Calling FilledList inside it
  // would enter the same initialization again.
  static const bool filled [[maybe_unused]] = [] {
    // Static because the list keeps pointers to these descriptions.
    static PacketClass classes[kCatalogueSize + 1];
    using enum Subject;
    for (auto describe : {Describe<Achievement>, Describe<Character>, Describe<Combat>, Describe<Crafting>, Describe<DataObject>,
                          Describe<Dungeon>, Describe<Family>, Describe<FieldObject>, Describe<Item>, Describe<Movement>, Describe<Partner>,
                          Describe<Quest>, Describe<Result>, Describe<Reward>, Describe<Shop>, Describe<Social>, Describe<World>})
      describe(classes);
    // Adds each slot without testing it, so the catalogue's ids must run from 1 without gaps.
    for (uint16_t id = 1; id <= kCatalogueSize; ++id) PacketList::Add(id, classes[id]);
    return true;
  }();
  return static_cast<int32_t>(TheList().inOrder.size());
}

namespace PacketList {

void Add(uint16_t id, const PacketClass& type) {
  List& list = TheList();
  // Id 5 on an empty list makes six slots; the unfilled ones stay null, which Get returns for
  // them.
  if (list.byId.size() <= id) list.byId.resize(id + 1);
  if (const PacketClass* previous = list.byId[id]) {
    Logger::Log::Error("Packet", "id {0} already exists - previous : {1}, incoming : {2}", id, previous->Name, type.Name);
    return;
  }
  // Stores the address, so type must outlive the list.
  list.byId[id] = &type;
  list.byType[type.Info] = &type;
  list.inOrder.push_back(&type);
}

const PacketClass* Get(uint16_t id) {
  const List& list = FilledList();
  return id < list.byId.size() ? list.byId[id] : nullptr;
}

const PacketClass* Find(const std::type_info& type) {
  const List& list = FilledList();
  const auto found = list.byType.find(&type);
  return found == list.byType.end() ? nullptr : found->second;
}

uint16_t Get(const std::type_info& type) {
  const PacketClass* known = Find(type);
  return known ? known->Id : 0;
}

const std::vector<const PacketClass*>& PacketTypes() { return FilledList().inOrder; }
int32_t Count() { return static_cast<int32_t>(PacketTypes().size()); }

// Decided by the name's prefix, so renaming a class can change the answer. An unknown id gives
// false.
bool IsClientInternal(uint16_t id) {
  const PacketClass* known = Get(id);
  return known && known->Name.starts_with("PKS_CC_");
}

}  // namespace PacketList
}  // namespace Packet

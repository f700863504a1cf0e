#include "zone/Contracts/Scripting/BattleEvent.h"

#include <array>

namespace ZoneServerLib::Scripting {

namespace {

#define BATTLE_EVENT(E) #E,
constexpr std::string_view kNames[] = {BATTLE_EVENTS(BATTLE_EVENT)};
#undef BATTLE_EVENT

// Each name has a slot of its own. For more events, look for other factors.
constexpr size_t SlotOf(std::string_view name) {
  return (name.size() * 226 + static_cast<uint8_t>(name[0]) * 211u + static_cast<uint8_t>(name[name.size() - 2]) * 34u) % 128;
}
constexpr auto kSlots = [] {
  std::array<BattleEvent, 128> slots;
  slots.fill(BattleEvent::None);
  for (size_t i = 0; i < std::size(kNames); ++i) {
    BattleEvent& slot = slots[SlotOf(kNames[i])];
    if (slot != BattleEvent::None) throw "two names in a slot";
    slot = static_cast<BattleEvent>(i);
  }
  return slots;
}();

}  // namespace

BattleEvent FindBattleEvent(std::string_view msgId) noexcept {
  if (msgId.size() < 2) return BattleEvent::None;
  const BattleEvent event = kSlots[SlotOf(msgId)];
  return event != BattleEvent::None && kNames[static_cast<size_t>(event)] == msgId ? event : BattleEvent::None;
}

}  // namespace ZoneServerLib::Scripting

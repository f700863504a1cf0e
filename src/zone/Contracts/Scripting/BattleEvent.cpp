/*
 * Maps a message id to its BattleEvent with one hash and one string comparison. All tables are
 * built at compile time: kNames comes from the event list, kFactors is searched until no two names
 * share a slot, and kSlots then leads from slot to event.
 */
#include "zone/Contracts/Scripting/BattleEvent.h"

#include <array>
#include <utility>

namespace ZoneServerLib::Scripting {

namespace {

#define BATTLE_EVENT(E) #E,
constexpr std::string_view kNames[] = {BATTLE_EVENTS(BATTLE_EVENT)};
#undef BATTLE_EVENT

// The factors are chosen so that each name has a slot of its own.
constexpr size_t SlotOf(std::string_view name, uint32_t factors) {
  const auto letter = [&](size_t at) { return static_cast<uint8_t>(name[at]); };
  return (name.size() * (factors & 127) + letter(0) * (factors >> 7 & 127) + letter(name.size() - 2) * (factors >> 14 & 127)) % 128;
}
constexpr bool AreApart(uint32_t factors) {
  bool taken[128] = {};
  for (const std::string_view name : kNames)
    if (std::exchange(taken[SlotOf(name, factors)], true)) return false;
  return true;
}
constexpr uint32_t kFactors = [] {
  // With factors 1 just the length counts: TakeDamage and Attack_End both have 10 letters and land
  // in slot 10, so the search goes on.
  uint32_t factors = 1;
  while (!AreApart(factors)) factors = factors * 1664525 + 1013904223;
  return factors;
}();
constexpr auto kSlots = [] {
  std::array<BattleEvent, 128> slots;
  slots.fill(BattleEvent::None);
  // The index in kNames equals the enumerator's value, as both expand the same list.
  for (size_t i = 0; i < std::size(kNames); ++i) slots[SlotOf(kNames[i], kFactors)] = static_cast<BattleEvent>(i);
  return slots;
}();

}  // namespace

BattleEvent FindBattleEvent(std::string_view msgId) noexcept {
  // SlotOf reads the last letter but one, so a shorter id would index outside the view.
  if (msgId.size() < 2) return BattleEvent::None;
  const BattleEvent event = kSlots[SlotOf(msgId, kFactors)];
  // An unknown id may fall into a taken slot, so the whole name decides.
  return event != BattleEvent::None && kNames[static_cast<size_t>(event)] == msgId ? event : BattleEvent::None;
}

}  // namespace ZoneServerLib::Scripting

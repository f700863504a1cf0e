#include "zone/Contracts/Scripting/BattleEvent.h"

#include <unordered_map>

namespace ZoneServerLib::Scripting {

BattleEvent FindBattleEvent(std::string_view msgId) noexcept {
#define BATTLE_EVENT(E) {#E, BattleEvent::E},
  static const std::unordered_map<std::string_view, BattleEvent> events{BATTLE_EVENTS(BATTLE_EVENT)};
#undef BATTLE_EVENT
  const auto found = events.find(msgId);
  return found == events.end() ? BattleEvent::None : found->second;
}

}  // namespace ZoneServerLib::Scripting

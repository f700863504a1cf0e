#include "frontend/house/RoomMessages.h"

#include <deque>
#include <utility>

namespace RoomProxy {
namespace {
std::deque<RoomMessage> messages;
}

Event<const AnyEvent&> FromRoomEvent;

void AddRoomMessage(RoomMessage message) { messages.push_back(std::move(message)); }
bool TryGetRoomMessage(RoomMessage& message) {
  if (messages.empty()) return false;
  message = std::move(messages.front());
  messages.pop_front();
  return true;
}
void Clear() {
  messages.clear();
  FromRoomEvent.Clear();
}

}  // namespace RoomProxy

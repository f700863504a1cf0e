/*
 * Holds the rules for a client's states but no state: the caller keeps the current and the
 * previous one and passes them in.
 */
#include "zone/Engine/ClientStateMachine.h"

#include <algorithm>
#include <initializer_list>

#include "wire/Packet/Message/Dungeon.h"
#include "wire/Packet/Message/World.h"

namespace ZoneServerLib::Contracts {

using enum ClientState;
using namespace Packet::Message;

// No state may follow itself. Closing can be reached from each state before it, and from there
// only Closed is left, which is final.
bool ClientStateMachine::SetState(ClientState from, ClientState to) {
  const auto any = [to](std::initializer_list<ClientState> states) { return std::find(states.begin(), states.end(), to) != states.end(); };
  switch (from) {
    case Incomplete:
      return any({Loading, NotifyLeave, Closing});
    case Loading:
      return any({Completed, Closing});
    case Completed:
      return any({Loading, NotifyLeave, Closing});
    case NotifyLeave:
      return to == Closing;
    case Closing:
      return to == Closed;
    case Closed:
      return false;
  }
  return false;
}

bool ClientStateMachine::IsDispatch(ClientState state, ClientState prevState, const Packet::PKS_BASE& packet) {
  // A client closing from Completed is still refused PKS_CZ_ENTER_WORLD, and one closing from
  // NotifyLeave is refused everything.
  switch (state == Closing ? prevState : state) {
    case NotifyLeave:
    case Closed:
      return false;
    case Completed: {
      // Compares exact dynamic types, so a class derived from one of these would pass.
      const std::type_info& type = typeid(packet);
      return type != typeid(PKS_CZ_ENTER_TESTMODE) && type != typeid(PKS_CZ_ENTER_WORLD) && type != typeid(PKS_CZ_ENTER_DUNGEON) &&
             type != typeid(PKS_CZ_ONLOAD_ZONE);
    }
    default:
      return true;
  }
}

}  // namespace ZoneServerLib::Contracts

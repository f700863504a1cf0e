// The order of a client's states, and the requests that are allowed in each.
#pragma once

#include "zone/Contracts/Enums.h"

namespace ZoneServerLib::Contracts::ClientStateMachine {

bool SetState(ClientState from, ClientState to);
// For a client that is being closed, the state before that counts.
bool IsDispatch(ClientState state, ClientState prevState, const Packet::PKS_BASE& packet);

}  // namespace ZoneServerLib::Contracts::ClientStateMachine

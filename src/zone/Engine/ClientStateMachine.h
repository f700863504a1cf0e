// Which states of a client follow each other, and which requests each one takes.
#pragma once

#include "zone/Contracts/Enums.h"

namespace ZoneServerLib::Contracts::ClientStateMachine {

bool SetState(ClientState from, ClientState to);
// While a client is being closed its state before that holds.
bool IsDispatch(ClientState state, ClientState prevState, const Packet::PKS_BASE& packet);

}  // namespace ZoneServerLib::Contracts::ClientStateMachine

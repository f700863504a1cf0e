// The client's steps when the zone lets the player in, into another zone, or out.
#pragma once

#include "client/Fwd.h"
#include "wire/Packet/Message/World.h"

namespace ClientLib {

void EnterWorld(Client& client, const Packet::Message::PKS_ZC_ENTER_WORLD& pks);
void EnterZone(Client& client, const Packet::Message::PKS_ZC_ENTER_ZONE& pks);
void LeaveWorld(Client& client, Packet::Message::PKS_ZC_LEAVE_WORLD::RESULT result);

}  // namespace ClientLib

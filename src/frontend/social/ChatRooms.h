// Rooms that families open to talk among themselves.
#pragma once

#include "services/Chat/Client.h"

// What the chat service tells and asks the player: invitations, requests to enter his room.
void HearChatRooms(ClientLib::Chat::Clients::Client& chat);

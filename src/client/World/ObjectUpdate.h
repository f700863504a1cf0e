// The field objects' part of the frame. One object's error ends its own step only.
#pragma once

#include "client/Session/Client.h"

namespace ClientLib {

void UpdateFieldObjects(Client& client, double elapsedTime);
void UpdateFollowers(Client& client, double elapsedTime);
// Pushes the player out of the objects that it stands in.
void UpdateCollider(Client& client);
// The player's own object: targets, skills, behaviour, and what the zone is told of its moves.
void UpdateMyObject(Client& client, double elapsedTime);
void PostUpdateFieldObjects(Client& client, double elapsedTime);

}  // namespace ClientLib

// Actors and round shadows that are used again.
#pragma once

#include <cstdint>

#include "base/Ptr.h"

class Actor;

namespace ReusableActorQueue {

// An empty one, switched on; put it where it belongs.
Actor& GetActor();
// Resets the actor, which no longer belongs to the caller. A second call changes nothing.
void ReturnActor(Ptr<Actor> actor);
// Gives it a shadow, if it has none.
void GetShadow(Actor& actor);
void ReturnShadow(Actor& actor);

void CreateEmpty(int32_t actors, int32_t shadows);
void Clear();

}  // namespace ReusableActorQueue

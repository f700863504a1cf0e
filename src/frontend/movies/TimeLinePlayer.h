// Plays cutscenes: those that the zone sends, one after the other, and those of the first start. Whatever ends one, the zone hears of it,
// and the field is as it was before.
#pragma once

#include "base/Ptr.h"
#include "base/Str.h"
#include "data/IES/Fwd.h"

namespace engine {
class Component;
}

namespace TimeLinePlayer {

// In each frame: begins the cutscene that the zone has sent, once it is its turn.
void Update();
// A cutscene that can't be shown ends at once. `handle` is the zone's, 0 if it doesn't know of it.
void Start(const Str& movie, int32_t handle = 0, bool doNotSyncPos = false);
bool IsPlay();
// Quests play by themselves, and go on with its end: nobody reads.
bool IsUnwatched();
// The end of what plays, with all as it was before.
void Stop();

// While cutscenes are made: what the table says of that time, in seconds. Its clock stands still there. To go back is to begin anew.
void Preview(const Ref<IES::IESTable>& movie, float time);

// A dialogue waits for the player.
void Pause();
void UnPause();
// Its clock stands still until each of these lets go, or is gone.
void Hold(engine::Component& holder);
void LetGo(engine::Component& holder);

}  // namespace TimeLinePlayer

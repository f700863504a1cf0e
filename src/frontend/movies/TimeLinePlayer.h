// Cutscenes.
#pragma once

namespace TimeLinePlayer {

bool IsPlay();
// The end of what plays, with all as it was before.
void Stop();
// In each frame: begins the cutscene that the zone has sent, once it is its turn.
void Update();

}  // namespace TimeLinePlayer

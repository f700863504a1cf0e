// Cutscenes.
#pragma once

namespace TimeLinePlayer {

bool IsPlay();
// The end of what plays, with all as it was before.
void Stop();
// It stands still until all who have asked for it let it go on.
void Pause();
void UnPause();
// In each frame: begins the cutscene that the zone has sent, once it is its turn.
void Update();

}  // namespace TimeLinePlayer

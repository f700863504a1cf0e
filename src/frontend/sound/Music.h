// The sound manager's own steps; others find all of it in SoundManager.h.
#pragma once

namespace SOUND {

void Update(float seconds);

void ReadMusicPlayList();
void UpdateMusic(float seconds);

}  // namespace SOUND

// What the sound manager needs of the music; others find all of it in SoundManager.h.
#pragma once

namespace SOUND {

void ReadMusicPlayList();
void UpdateMusic(float seconds);

}  // namespace SOUND

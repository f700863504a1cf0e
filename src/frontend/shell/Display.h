// What the player's settings, and a crowd, say of how much is shown.
#pragma once

#include <cstdint>

#include "frontend/actors/Actor.h"

namespace GameManager {

// All of them, as they are stored.
void LoadGameOption();
// In each frame.
void CheckMemory();
void ApplyCamera();

// How sharply the field is drawn: level 0 to 3; -1 is for a picture that nobody looks at.
void Sharpness(int32_t level);
int32_t ChosenFrameRate();

// Whether other players and partners are heard, and their effects seen.
void UpdateSoundSetting();
void UpdateEffectSetting();

// How much of other players and their partners is shown: what the player wants, or less in a crowd, if he lets the game decide.
Actor::QualityMode QualityOthersPC();
Actor::QualityMode QualityOthersPartner();
void UpdateCharacterSetting(bool reload);
void AutoLimitOtherUsers(bool isLimited);
void OtherUsersCount(int32_t count);  // that are in the field

// Automatic play skips cutscenes, too, if the player does.
void SyncIgnoreMovie();

// Memory is counted once a second while it is shown.
inline bool showMemory = false;
int64_t MemoryCurrentMB();  // of the program
int64_t MemoryTotalMB();    // of the device

}  // namespace GameManager

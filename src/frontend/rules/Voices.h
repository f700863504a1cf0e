// What the player's character and partners say. Returns the sound's number, or a negative one if nothing is heard now.
#pragma once

#include "base/Str.h"

int32_t PlayPCVoice(const Str& voice, float volume = 1);
// Gender 1 is male.
int32_t PlayPCVoice(const Str& voice, std::string_view jobCategory, std::string_view jobName, int32_t gender, float volume = 1);
int32_t PlayVidaruVoice(int32_t classId, const Str& voice, float volume = 1);
int32_t PlayFellowVoice(int32_t classId, const Str& voice, float volume = 1);
// Of the partners that are with the player.
int32_t PlayMyVidaruVoice(const Str& voice, float volume = 1);
int32_t PlayMyFellowVoice(const Str& voice, float volume = 1);

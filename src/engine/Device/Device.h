// Facts about the device. Unknown ones read as none.
#pragma once

#include <cstdint>

#include "base/Enum.h"
#include "base/Str.h"

namespace engine::Device {

ENUM(PowerState, uint8_t, Unknown, Charging, Discharging, NotCharging, Full);
ENUM(NetworkKind, uint8_t, None, Mobile, Local);

float Battery();  // 0 to 1; -1: there is none
PowerState Power();
NetworkKind Network();

Str Clipboard();
void Clipboard(const Str& text);

// The screen stays on, or sleeps as the device wants to.
bool StaysAwake();
void StaysAwake(bool value);
// How many pixels wide the scene is drawn at most, then stretched to the window's size; 0: as the window.
int32_t SceneWidth();
void SceneWidth(int32_t pixels);
// How many frames a second are drawn at most.
int32_t FrameRate();
void FrameRate(int32_t value);

int64_t MemoryMegabytes();      // that the device has; 0: unknown
int64_t UsedMemoryMegabytes();  // by this program
extern Str Graphics;            // what draws; empty without a window
Str Language();                 // two letters: "en"
Str Region();                   // "US"; empty if it isn't set
Str Description();              // a line each: the system, its processor, what draws

// Below 0 if `a` comes first, as English readers expect it.
int32_t CompareTexts(std::string_view a, std::string_view b);

// The album in the player's folder of pictures; it may not be there yet.
Str PictureFolder(std::string_view album);
// In the browser. False for anything but http and https, or without a browser.
bool OpenAddress(const Str& address);

}  // namespace engine::Device

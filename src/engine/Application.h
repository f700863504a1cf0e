// The program as its surroundings see it.
#pragma once

#include "base/Enum.h"
#include "base/Event.h"
#include "base/Str.h"

namespace engine {

namespace Application {

ENUM(PlatformKind, int32_t, Desktop, Phone, Editor);

// Set by the program's start.
extern Str Version;
extern Str DataPath;   // the folder with the game's files
extern Str SavedPath;  // the folder for what the program stores on the device
extern PlatformKind Platform;

// These come between frames: true when the program goes to the background, false when it is back; and the end.
extern base::Event<bool> OnPause;
extern base::Event<> OnQuit;
void Pause(bool paused);  // raises no event if it is so already
// Ends the loop that runs the frames.
void Quit();
bool IsQuitting();

// Whether there is any network at all.
bool IsInternetReachable();

}  // namespace Application

// The texts that are built into the program, by their paths below DataPath + "/resources".
namespace Resources {
// Absent if there is no such file.
Str LoadText(const Str& path);
}  // namespace Resources

}  // namespace engine

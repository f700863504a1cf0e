// How developers reach what players don't see. In the editor F4 opens the cheat window, F3 the settings, F5 a page of the publisher's, and
// F12 shows the frame rate; on phones three fingers, held for a while, bring a button for the first.
#pragma once

#include "base/Str.h"

namespace Kv7Command {

// From now on, if the program lets developers in.
void Listen();

// Over the zone's chat, as if the player had typed it.
void MoveZone(int32_t zoneID);
void CHAT(const Str& message);

}  // namespace Kv7Command

// The cheat window.
namespace UI {
bool CheatOn();
void CheatOn(bool isOn);
}  // namespace UI

using namespace UI;

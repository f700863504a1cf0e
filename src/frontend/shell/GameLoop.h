// The component that runs the program: what GameManager does over many frames goes on there, whatever becomes of screens and scenes.
#pragma once

#include "base/Ptr.h"

namespace engine {
class Component;
}

namespace GameManager {

// Null before Begin.
Ptr<engine::Component> Loop();
// The program goes to the background or comes back; it ends (ZoneChange.cpp).
void OnPause(bool isPaused);
void OnQuit();
// The client's tables are there: who hears its packets, and the zone in this process.
void InitClient();
// Tells the player of services that fail, from the login on: the client forgets who listens when it starts anew.
void HearServiceErrors();

}  // namespace GameManager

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
// The client's tables are there: adds the handlers of its packets, and the zone in this process.
void InitClient();
// Tells the player of services that fail, from the login on: the client's restart ends these subscriptions.
void HearServiceErrors();

}  // namespace GameManager

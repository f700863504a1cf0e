// What the program does in each frame beside the client: see GameLoop.cpp. Each step stands in the file of its subject.
#pragma once

namespace GameManager {

// What the player does in the field, and all that the client wants shown there: for programs without the game's loop, too.
void UpdateField();

// ClientMessages.cpp: what the zone has sent to be shown, and what is said of quests after a time.
void CheckHintTiming();
void UpdateVideoTask();
void PlayerDeadCheck();
void UpdateDiscoveries();

}  // namespace GameManager

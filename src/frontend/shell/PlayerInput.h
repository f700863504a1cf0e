// Keys and the game pad move the hero, as the stick and the buttons on the screen do: all press the client's virtual ones.
#pragma once

namespace GameManager {

// During cutscenes and loot boxes, sticks and keys count as let go.
bool IsWatching();

// Once the client has bound its input.
void HookInput();
void UpdatePlayerCharacterInput();  // in each frame in a zone

}  // namespace GameManager

// What drives the program beside its screens.
#pragma once

#include "base/Str.h"

namespace GameManager {

// Ask the player, and do it.
void AskLogout();
void AskToDungeonEnd();
void AskToReturnBarrack();

// What lies in front: the field, screens over it, or a loot box. Each has its cameras.
enum class UIState : uint8_t { Main, Menu, Gacha };
UIState uiState();
void uiState(UIState state);

// Shows what the publisher advertises under that key.
void UiPromotionBanner(const Str& key);
// Acts on what is nearest to the hero; whether the action button is held.
void PlayerActionRequest();
inline bool ActButtonPressed = false;
// Fetches the list of channels again.
void ToDoChannelInfoUpdate();

}  // namespace GameManager

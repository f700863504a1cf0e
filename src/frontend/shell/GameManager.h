// What drives the program beside its screens.
#pragma once

#include "base/Str.h"

namespace GameManager {

// Ask the player, and do it.
void AskLogout();
void AskToDungeonEnd();
void AskToReturnBarrack();

// Shows what the publisher advertises under that key.
void UiPromotionBanner(const Str& key);
// Fetches the list of channels again.
void ToDoChannelInfoUpdate();

}  // namespace GameManager

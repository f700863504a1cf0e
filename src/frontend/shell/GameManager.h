// What drives the program beside its screens.
#pragma once

#include "base/Str.h"
#include "rules/GameCommon/Fwd.h"

namespace GameManager {

// Ask the player, and do it.
void AskLogout();
void AskToDungeonEnd();
void AskToReturnBarrack();

// The zone that the player has entered is shown.
void ChangeZone(int32_t zoneId, GameCommon::FieldMapType mapType);
// Back to the login, as if the program had just begun.
void RestartGame();
// The player is on his way out of the zone: no dialogue begins any more.
inline bool IsZoneLeaving = false;

// What lies in front: the field, screens over it, or a loot box. Each has its cameras.
enum class UIState : uint8_t { Main, Menu, Gacha };
UIState uiState();
void uiState(UIState state);

// Shows what the publisher advertises under that key.
void UiPromotionBanner(const Str& key);
// Acts on what is nearest to the hero; whether the action button is held.
void PlayerActionRequest();
inline bool ActButtonPressed = false;
// The stick or a skill's button is held.
inline bool IsDirJoystickActivated = false, IsSkillBtnActivated = false;
// Fetches the list of channels again.
void ToDoChannelInfoUpdate();

}  // namespace GameManager

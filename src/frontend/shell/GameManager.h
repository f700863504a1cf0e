// What drives the program beside its screens.
#pragma once

#include "base/Str.h"
#include "rules/GameCommon/Fwd.h"

namespace base {
template <class T>
class Promise;
}

namespace GameManager {

// The program's start (GameLoop.cpp): from now on it runs the client, with its zone, and what has to be done beside the screens. All data
// tables are cleared; only those that the program brings along are there until ReloadXML.
void Begin();

// The game's data, out of the bundles on the device, and then the client (DataLoad.cpp). Anew, if that is under way.
void ReloadXML();
bool CompletedDataLoad();
// The game's texts, also for the next start: "en", "jp", "ko", "th". What isn't translated stays as it was written.
base::Promise<void> ChangeLanguagePack(const Str& language);
bool HasLanguagePack(const Str& language);

// Ask the player, and do it.
void AskLogout();
void AskToDungeonEnd();
void AskToReturnBarrack();
void ReturnBarrack();  // unasked

// The zone that the player has entered is shown.
void ChangeZone(int32_t zoneId, GameCommon::FieldMapType mapType);
// Back to the login, as if the program had just begun.
void RestartGame();
// The player is on his way out of the zone: no dialogue begins any more.
inline bool IsZoneLeaving = false;
bool IsZoneChanging();
// Ends all that was built for the player's zone.
void ClearZone();

bool IsZoneChanging();

// What lies in front: the field, screens over it, or a loot box. Each has its cameras.
enum class UIState : uint8_t { Main, Menu, Gacha };
UIState uiState();
void uiState(UIState state);

// Acts on what is nearest to the hero; whether the action button is held.
void PlayerActionRequest();
inline bool ActButtonPressed = false;
// The stick or a skill's button is held.
inline bool IsDirJoystickActivated = false, IsSkillBtnActivated = false;

// Shows what somebody says of a quest, for so many seconds: a row of "DIALOG".
void AppendQuestHint(const Str& dialogName, float time);

// Fetches the list of channels again.
void ToDoChannelInfoUpdate();

}  // namespace GameManager

/*
 * Fades the picture in once a zone is shown, and ends the session for a fresh login.
 */
#include "frontend/shell/GameManager.h"

#include "frontend/session/SessionState.h"
#include "frontend/shell/AutoCombatSettingLoader.h"
#include "frontend/windows/Fade.h"

namespace GameManager {

void AskLogout() {}
void AskToDungeonEnd() {}
void AskToReturnBarrack() {}

void ChangeZone(int32_t, GameCommon::FieldMapType) { FadeIn(0, 0.5f); }

void RestartGame() {
  AutoCombatSettingLoader::CurrentPlayerName = "";  // those of the next character are read anew
  // Set before ResetSession, so that what this sets off finds the zone already being left.
  IsZoneLeaving = true;
  ResetSession();
}

void UiPromotionBanner(const Str&) {}
void ToDoChannelInfoUpdate() {}

}  // namespace GameManager

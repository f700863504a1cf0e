#include "frontend/shell/GameManager.h"

namespace GameManager {

void AskLogout() {}
void AskToDungeonEnd() {}
void AskToReturnBarrack() {}

namespace {
UIState state{};
}
UIState uiState() { return state; }
void uiState(UIState value) { state = value; }

void UiPromotionBanner(const Str&) {}
void PlayerActionRequest() {}
void ToDoChannelInfoUpdate() {}

}  // namespace GameManager

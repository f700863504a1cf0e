#include "frontend/shell/GameManager.h"

namespace GameManager {

void AskLogout() {}
void AskToDungeonEnd() {}
void AskToReturnBarrack() {}

void UiPromotionBanner(const Str&) {}
void ToDoChannelInfoUpdate() {}

}  // namespace GameManager

// The game's tables.
#pragma once

namespace GameManager {

// In place of all others: those that the program brings along, for its first screens.
void LoadDataInResources();

}  // namespace GameManager

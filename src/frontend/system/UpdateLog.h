// What a new version of the game brings.
#pragma once

// Over the title at each start, until the player has seen enough of it.
void ShowUpdateLog();

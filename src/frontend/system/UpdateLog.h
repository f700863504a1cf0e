// What a new version of the game brings.
#pragma once

// Over the title: once for each version, or at each start as long as the player wishes.
void ShowUpdateLog();

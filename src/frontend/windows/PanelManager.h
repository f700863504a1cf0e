// What lives as long as the player is in the field: the windows over it, and what has to be done in each frame whichever of them is open.
#pragma once

namespace UIPanelManager {

// The field's windows come into sight, and make room for a cutscene.
void ShowPanel();
void HidePanel();

// With the field, and as the player leaves it for good.
void Begin();
void End();
bool Exists();

}  // namespace UIPanelManager

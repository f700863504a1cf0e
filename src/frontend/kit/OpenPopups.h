// For what shows itself over the field and can wait.
#pragma once

namespace kit {

// A popup that the player is to read and close darkens the window.
bool IsPopupOpen();

}  // namespace kit

using namespace kit;

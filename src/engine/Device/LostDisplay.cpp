#include "engine/Device/LostDisplay.h"

#include <SDL2/SDL_syswm.h>

#include "engine/Log.h"

namespace engine {

namespace {
bool isLost = false;
}

void LostDisplay::Survive(SDL_Window* window) {
  SDL_SysWMinfo info;
  SDL_VERSION(&info.version);
  if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return;
  // Both end the program unless they are replaced: the first for all connections, the second for this one.
  XSetIOErrorHandler([](::Display*) {
    if (!isLost) Log::Error("The display is gone.");
    isLost = true;
    return 0;
  });
  XSetIOErrorExitHandler(info.info.x11.display, [](::Display*, void*) {}, nullptr);
}

bool LostDisplay::IsLost() { return isLost; }

}  // namespace engine

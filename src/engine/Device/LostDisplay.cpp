#include "engine/Device/LostDisplay.h"

#include <SDL2/SDL_syswm.h>

#include <cstdlib>

#include "engine/Log.h"

namespace engine {

namespace {
bool isLost = false;

::Display* DisplayOf(SDL_Window* window) {
  SDL_SysWMinfo info;
  SDL_VERSION(&info.version);
  return window && SDL_GetWindowWMInfo(window, &info) && info.subsystem == SDL_SYSWM_X11 ? info.info.x11.display : nullptr;
}

}  // namespace

void LostDisplay::Survive(SDL_Window* window) {
  ::Display* const display = DisplayOf(window);
  if (!display) return;
  // Both end the program unless they are replaced: the first for all connections, the second for this one.
  XSetIOErrorHandler([](::Display*) {
    if (!isLost) Log::Error("The display is gone.");
    isLost = true;
    return 0;
  });
  XSetIOErrorExitHandler(
      display, [](::Display*, void*) {}, nullptr);
}

void LostDisplay::LeaveWith(SDL_Window* window) {
  if (::Display* const display = DisplayOf(window))
    XSetIOErrorExitHandler(
        display, [](::Display*, void*) { std::_Exit(0); }, nullptr);
}

bool LostDisplay::IsLost() { return isLost; }

}  // namespace engine

// An X display can go away under the program: its server crashes or is closed, a connection to another machine breaks.
#pragma once

struct SDL_Window;

namespace engine::LostDisplay {

// Without this, Xlib ends the program in the midst of a frame. The program may go on instead, until it has stored all.
void Survive(SDL_Window* window);
// Before the window is closed, when all is stored: a display that goes away now ends the program. SDL would wait for ever for the
// window's last event.
void LeaveWith(SDL_Window* window);
// Whoever draws or reads the window should stop then.
bool IsLost();

}  // namespace engine::LostDisplay

// Keys, the wheel and the stick's axes: the same for all of a frame.
#pragma once

#include <cstdint>

#include "base/Enum.h"
#include "engine/Math.h"

namespace engine {

ENUM(Key, uint8_t, Unknown, Escape, Return, Space, Tab, Backspace, Delete, Insert, Home, End, PageUp, PageDown, Left, Right, Up, Down,
     Shift, Control, Alt, F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12, D0, D1, D2, D3, D4, D5, D6, D7, D8, D9, A, B, C, D, E, F, G, H,
     I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z, PadA, PadB, PadX, PadY, PadLeft, PadRight, PadBack, MouseRight);

namespace Keys {

// From the window, or from a test. A key that is pressed and released within a frame still counts as pressed in it.
void Press(Key key);
void Release(Key key);
void Turn(float wheel);    // in notches, away from the player
void Tilt(Vector2 stick);  // of a game pad, each -1 to 1
void EndFrame();           // by the scene
void ReleaseAll();         // the window has lost the keyboard

bool IsDown(Key key);
bool WentDown(Key key);  // in this frame
bool WentUp(Key key);
float Wheel();
// Arrows or WASD: x to the right, y upwards, each -1 to 1.
Vector2 Axes();
Vector2 Stick();
// Whether somebody has his hands on them in this frame, also to write.
bool AreUsed();

// While a text is being written, keys are letters: only Escape is still a key.
extern bool AreLetters;

}  // namespace Keys

}  // namespace engine

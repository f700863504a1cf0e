// Texts and buttons for developers, above everything else. Whoever shows some says so anew in each frame:
//
//   void Update() override {
//     DevPanel::Area({20, 20});
//     DevPanel::Label("Playing");
//     if (DevPanel::Button("Stop")) Stop();
//   }
//
// They are widgets like others: tests find, read and press them by their texts.
#pragma once

#include "base/Str.h"
#include "engine/Math.h"

namespace engine::DevPanel {

// What comes next stands there, one below the other. The corner is counted in units to the right of and below the window's upper left one.
void Area(Vector2 corner);
void Label(const Str& text, float size = 16, const Color& color = {1, 1, 1, 1});
// True once, in the frame after it was pressed. It is as large as its text, or as `area` if that is larger.
bool Button(const Str& text, float size = 16, Vector2 area = {});
// The same for a choice that goes on: 1 after a press, -1 after one with the mouse's right button, else 0.
int32_t Step(const Str& text, float size = 16, Vector2 area = {});
// One of so many, and around. True if it is another one now.
bool Choose(const Str& text, int32_t& chosen, int32_t count, float size = 16, Vector2 area = {});
Vector2 SizeOf(const Str& text, float size = 16);

}  // namespace engine::DevPanel

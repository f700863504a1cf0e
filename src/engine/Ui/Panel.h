// Texts and buttons for developers, above everything else. Code that shows some calls these functions in each frame:
//
//   void Update() override {
//     DevPanel::Area({20, 20});
//     DevPanel::Label("Playing");
//     if (DevPanel::Button("Stop")) Stop();
//   }
//
// These are widgets like others: tests find, read and press them by their texts.
#pragma once

#include "base/Str.h"
#include "engine/Math.h"

namespace engine::DevPanel {

// Where the next texts and buttons begin, one below the other: units to the right of and below the window's upper left corner.
void Area(Vector2 corner);
void Label(const Str& text, float size = 16, const Color& color = {1, 1, 1, 1});
// True once, in the frame after it was pressed. It is as large as its text, or as `area` if that is larger.
bool Button(const Str& text, float size = 16, Vector2 area = {});
// The same for a choice that goes on: 1 after a press, -1 after one with the mouse's right button, else 0.
int32_t Step(const Str& text, float size = 16, Vector2 area = {});
// A button that steps `chosen` through 0 to count - 1, and around. True if it has changed.
bool Choose(const Str& text, int32_t& chosen, int32_t count, float size = 16, Vector2 area = {});
Vector2 SizeOf(const Str& text, float size = 16);

}  // namespace engine::DevPanel

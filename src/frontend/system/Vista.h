// Places of the game that its own camera looks at: behind the title, as pages of the story, while one waits.
#pragma once

#include "base/Ptr.h"
#include "base/Str.h"

namespace engine {
class Camera;
class GameObject;
struct Texture;
}  // namespace engine

// Builds the place of that name below the object, and a camera that sees it in its light: "hill", "wood", "snow", "bell",
// "fire" or "glade", where it is day and nobody is. In a narrow picture (width to height), all stands closer to the middle.
// Nothing is built where nobody looks.
Ptr<engine::Camera> BuildVista(engine::GameObject& parent, std::string_view name, float wide = 16 / 9.f);
// A picture out of a bundle, or such a place: "vista/hill".
void ShowPage(engine::Texture& texture, const Str& path);

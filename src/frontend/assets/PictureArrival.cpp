#include "frontend/assets/PictureArrival.h"

#include <algorithm>

bool HasPicture(const engine::Texture& widget) {
  const auto& picture = widget.Picture();
  return picture &&
         (picture->IsByName || picture->IsDrawn || std::ranges::any_of(picture->Pixels(), [](uint32_t pixel) { return pixel != 0; }));
}

// A picture in memory, or one that cameras draw into. Widgets keep the one that they show.
#pragma once

#include <vector>

#include "base/Ref.h"
#include "base/Str.h"

namespace engine {

struct Image : Counted {
  Str Name;
  int32_t Width = 32, Height = 32;
  // Premultiplied, red first, from the upper row down. Empty: it is rendered, or the look draws it by its name.
  std::vector<uint32_t> Pixels;
  uint32_t Version = 0;   // to be raised whenever pixels have changed
  uint32_t Rendered = 0;  // the renderer's number of one that cameras draw into

  virtual ~Image() = default;

  // Null if there is no such file, or it can't be read.
  static Ref<Image> Load(const Str& path);
};

}  // namespace engine

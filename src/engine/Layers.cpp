#include "engine/Layers.h"

#include <algorithm>
#include <array>

#include "base/Str.h"
#include "engine/Log.h"

namespace engine {

int32_t LayerOf(std::string_view name) {
  static auto& names = *new std::array<Str, 32>{"Default", "UI", "UIMain", "UISystem"};
  names[14] = "Zuv";       // the ground
  names[15] = "Slopes";    // ... where nobody can walk
  names[20] = "UIActor";   // figures in windows
  names[21] = "Portrait";  // ... in still pictures
  auto found = std::find(names.begin(), names.end(), name);
  if (found == names.end()) found = std::find_if(names.begin(), names.end(), [](const Str& each) { return each.empty(); });
  if (found == names.end()) {
    Log::Error("There are more than 32 layers");
    return 0;
  }
  *found = name;
  return static_cast<int32_t>(found - names.begin());
}

}  // namespace engine

// The mesh of a map that has none of its own: two open floors of 24 x 24, one above the
// other, as the text that DeserializeFromJSONAsString reads.
#pragma once

#include <string_view>

namespace Meshwalk {

extern const std::string_view DefaultMesh;

}  // namespace Meshwalk

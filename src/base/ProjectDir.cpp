#include "base/ProjectDir.h"

namespace base {

// The build gives the name to this file alone, so that the compiler cache serves all others in any folder.
const char* const ProjectDir = PROJECT_DIR;

}  // namespace base

// The folder of the checkout that this program was built in; `content/` lies below it.
#pragma once

namespace base {

extern const char* const ProjectDir;

}  // namespace base

using namespace base;

// What no player can mean, whatever he asks for: less than one of something, or one thing in two places, such as a sword that is to be
// melted into itself. Rules needn't look for it.
#pragma once

#include "base/Errors.h"

namespace base {
struct Type;
}

namespace LocalServices {

class UnfairRequest : public Error {
  using Error::Error;
};

// Throws UnfairRequest.
void CheckRequest(const Type& type, const void* request);

}  // namespace LocalServices

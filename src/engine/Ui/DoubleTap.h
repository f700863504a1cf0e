// For who switches something on and off: the second tap of a double one doesn't mean to switch it back.
#pragma once

namespace engine::Touches {

// The component is being called for a second tap on the same object.
bool IsAgain();
// The next tap is a first one: in a new scene nothing is left of the last one.
void ForgetTap();

}  // namespace engine::Touches

// Shows on the ground where a blow will land.
#pragma once

#include "base/Ptr.h"

class AreaIndicator;
namespace ClientLib::Events {
struct SkillAreaDrawEventArgs;
}

namespace AreaIndicatorLoader {

// In the colour of danger, until it strikes.
void Show(const ClientLib::Events::SkillAreaDrawEventArgs& area);
// Active, and as its last user left it. Null if all 31 are shown.
Ptr<AreaIndicator> FindUnusedAreaIndicator();

}  // namespace AreaIndicatorLoader

// Shows on the ground where a blow will land.
#pragma once

namespace ClientLib::Events {
struct SkillAreaDrawEventArgs;
}

namespace AreaIndicatorLoader {

void Show(const ClientLib::Events::SkillAreaDrawEventArgs& area);

}  // namespace AreaIndicatorLoader

// At which pace flat figures go through their clips, whose frames are 30 a second: when each one is reached, and whether the way there is
// smooth. By the tables "2dframe_" and a name: a category for each clip, with a row for each frame.
#pragma once

#include <vector>

#include "base/Ref.h"
#include "base/Str.h"

namespace ovk2DFrame {

struct FrameInfo {
  bool useInterval = false;  // it is reached smoothly
  float time = 0;            // since the clip's start
};
struct FrameList : Counted {
  int32_t maxFrame = 0;
  float realTimeLength = 0;
  std::vector<FrameInfo> infoList;  // from the start on, which is none of the table's rows

  // Which one is seen at that time, with the share of the way to the next one; maxFrame from the last one on.
  float FrameAt(float time) const;
};

namespace FrameManager {

// Null if the clip goes at its own pace.
Ref<FrameList> GetFrameList(const Str& name, const Str& clip);
void Clear();

}  // namespace FrameManager
}  // namespace ovk2DFrame

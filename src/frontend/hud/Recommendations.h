// What would make the hero stronger now: the table "RecommendCondition" says what there is, and "RecommendLevelSheet" which item, dungeon
// or place suits his level.
#pragma once

#include <vector>

#include "base/Func.h"
#include "base/Str.h"

namespace RecommendContents {

struct Recommendation {
  Str Group, PropValue, Type;
  Str AssetBundleName, AssetName;
  Str TitleText, DescriptionText;  // the kupole says the latter
  Str ActionText;                  // on its button
  Func<void()> OnClick;
};

// Of each group the first one that applies now; four at most, as screens have room for them.
const std::vector<Recommendation>& Recommend();
// Does what the group recommends, if it does.
void OnClick(const Str& group);

}  // namespace RecommendContents

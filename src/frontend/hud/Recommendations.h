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

// Of each group the first one that applies, as of the last Validate.
const std::vector<Recommendation>& Recommended();
void Validate();
// Does what the group recommends, if it does.
void OnClick(const Str& group);

}  // namespace RecommendContents

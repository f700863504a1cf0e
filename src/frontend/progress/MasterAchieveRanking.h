// The family's own line in the ranking of a season.
#pragma once

#include "frontend/kit/Screen.h"

struct UIElement_MasterAchieveRanking final : UIElement {
  Use<Label> label_myRank, label_myFamilyName, label_myRankPoint;
  FIELDS(label_myRank, label_myFamilyName, label_myRankPoint)

  void Init(int32_t rank, const Str& family, int32_t points) {
    SetLabelText(label_myRank, Format("{0}", rank));
    SetLabelText(label_myFamilyName, family);
    SetLabelText(label_myRankPoint, Grouped(points));
  }
  // It has none.
  void Init() {
    for (const auto* label : {&label_myRank, &label_myFamilyName, &label_myRankPoint}) SetActive(*label, false);
  }
};

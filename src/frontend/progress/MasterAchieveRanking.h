// The ranking of a season: a line for each family, and the player's own below them.
#pragma once

#include "frontend/kit/Screen.h"

struct Slot_MasterAchieveRank final : Slot {
  Use<Label> label_rank, label_familyName, label_rankPoint;
  FIELDS(label_rank, label_familyName, label_rankPoint)

  void Init(int32_t rank, const Str& family, int32_t points) {
    SetLabelText(label_rank, Format("{0}", rank));
    SetLabelText(label_familyName, family);
    SetLabelText(label_rankPoint, Format("{0}", points));
    Object().Name = Format("{0:00000000}", rank);  // grids can sort them by it
  }
};

struct UIElement_MasterAchieveRanking final : UIElement {
  Use<Label> label_myRank, label_myFamilyName, label_myRankPoint;
  FIELDS(label_myRank, label_myFamilyName, label_myRankPoint)

  void Init(int32_t rank, const Str& family, int32_t points) {
    SetLabelText(label_myRank, Format("{0}", rank));
    SetLabelText(label_myFamilyName, family);
    SetLabelText(label_myRankPoint, Format("{0}", points));
  }
  // It has none.
  void Init() {
    for (const auto* label : {&label_myRank, &label_myFamilyName, &label_myRankPoint}) SetActive(*label, false);
  }
};

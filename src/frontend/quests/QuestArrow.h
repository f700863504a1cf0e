// Around the player on the small map: where a quest goes on. The farther that is, the farther out it stands.
#pragma once

#include <algorithm>

#include "frontend/kit/View.h"
#include "frontend/quests/QuestState.h"

struct Slot_QuestArrow final : Slot {
  Use<GameObject> root, iconMain, iconSub;
  FIELDS(root, iconMain, iconSub)

  // In metres, straight.
  void UpdatSlot(const UI::QuestInfo& quest, double distance) {
    constexpr double kNear = 11;
    SetActive(root, distance > kNear);
    if (distance <= kNear) return;
    const auto share = static_cast<float>(std::clamp((distance - kNear) / kNear, 0.0, 1.0));
    root->LocalPosition = {share * 30 + 25, 0, 0};
    ShowOnly(quest.mainQuest ? 0 : 1, iconMain, iconSub);
  }
};

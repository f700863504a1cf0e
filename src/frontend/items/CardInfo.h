// A socket of an item: empty, or with the picture of its card.
#pragma once

#include "frontend/assets/Icons.h"
#include "frontend/kit/Rows.h"

struct UISlot_CardInfo final : Slot {
  Use<engine::Texture> UITexture_BossCard;
  FIELDS(UITexture_BossCard)

  void UpdateSlot(const Str& card) {
    SetActive(UITexture_BossCard, !card.empty());
    if (!card.empty()) UI::SetBossCard(UITexture_BossCard, card);
  }
};

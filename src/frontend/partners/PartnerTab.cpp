#include "frontend/partners/PartnerTab.h"

#include "frontend/kit/Text.h"

Str PartnerTab::WhyNot(const PartnerInfo& partner) const { return partner.level >= MaxLevelOf(Is.Table) ? Text(399) : Str(""); }

Str PartnerTab::ChangeOf(const PartnerInfo& partner, int32_t level) const {
  const Str now = EffectOf(partner, partner.level);
  return level <= partner.level ? now : Arrow(now, EffectOf(partner, level));
}

int32_t PartnerTab::MostFood(const PartnerInfo& partner, const IES::IESClass& food, int32_t chosen, int32_t wanted) const {
  const int64_t each = ExpOf(partner, food);
  const int32_t highest = HighestLevel();
  const auto fits = [&](int32_t count) {
    return LevelOf(partner, partner.exp + each * (count - 1)) < highest && LevelOf(partner, partner.exp + each * count) <= highest;
  };
  int32_t most = chosen;
  for (int32_t tooMany = wanted + 1; most + 1 < tooMany;) {
    const int32_t middle = most + (tooMany - most) / 2;
    (fits(middle) ? most : tooMany) = middle;
  }
  return most;
}

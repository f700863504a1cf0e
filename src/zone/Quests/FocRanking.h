// A player's points in the rankings.
#pragma once

#include "base/Event.h"
#include "base/Str.h"
#include "base/Sym.h"
#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocRanking : public FOComponent {
 public:
  void UpdateRankingPointRepeatQuest(std::string_view questName);
  // OutOfRangeError below 1.
  void UpdateRankingPointFieldBossKill(int32_t point);

  void OnAdded() override;
  void OnRemoved() override;

 private:
  void PropertyValueChanged(Sym name, const IESProperty& from, const IESProperty& to);
  // Adds the point to each ranking that the row of "RankingCategory" names.
  void UpdatePoint(std::string_view category, int32_t point);
  // 0 without a job.
  int32_t JobId() const;

  Subscription propertyChanges_;
};

}  // namespace ZoneServerLib::Components::Basic

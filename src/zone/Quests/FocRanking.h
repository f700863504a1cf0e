// A player's points in the rankings.
#pragma once

#include "base/Str.h"
#include "zone/Contracts/IRanking.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocRanking : public FOComponent, public IRanking {
 public:
  void UpdateRankingPointRepeatQuest(std::string_view questName) {}
};

}  // namespace ZoneServerLib::Components::Basic

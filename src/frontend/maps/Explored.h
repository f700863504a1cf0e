// What there is to find in a zone, and how much of it the family has found.
#pragma once

#include <string_view>
#include <vector>

#include "data/IES/IESClass.h"
#include "frontend/maps/MapState.h"

// So many of so many.
struct Explored {
  int32_t Found = 0, All = 0;
  float Share() const { return All > 0 ? static_cast<float>(Found) / static_cast<float>(All) : 0; }
};

// The goals of a zone are the rows of "FieldAchievement" in its category; empty if there are none.
IES::RowList GoalsOf(std::string_view zone);
FieldGoal GoalOf(const IES::IESClass& goal);
Seq<Str> TargetsOf(const IES::IESClass& goal);
Explored ExploredOf(const IES::IESClass& goal);
// Of all goals, from 0 to 1.
float ExploredOfZone(std::string_view zone);

// What a map lists.
struct Findable {
  FieldGoal Goal{};
  Str Name;
};
// What the zone's goals name.
std::vector<Findable> FindablesOf(std::string_view zone);

// Whether something that such goals name was found.
bool IsFound(FieldGoal goal, std::string_view name);
// The zone's statue, null if it has none. Once the family has found it, it can travel there, and knows the zone's lord.
Ptr<IES::IESClass> StatueOf(std::string_view zone);
bool IsStatueFound(std::string_view zone);

// Groups of tiles without fog. If it isn't known, the zone is asked, once: MapFogInventory tells when it is.
Explored FogOf(const IES::IESClass& zone);
// Nothing of it is hidden.
bool IsFogGone(const IES::IESClass& zone);

// Levels and experience as bars and numbers show them. The columns of "Exp" hold the total with which each level ends: "CharExp",
// "FamilyExp", "FellowExp", "CompanionExp", "JobExp1" ... A level without a row counts as 0.
#pragma once

#include "base/Str.h"
#include "data/IES/Fwd.h"

namespace ClientLib::Family {
class FellowItem;
}

// A character's, by its row of "PC".
int32_t GetLevel(const IES::IESClass& pc, int64_t exp);
int32_t GetLevel(int64_t exp, std::string_view expType);
int32_t GetFamilyLevel(uint64_t exp);
// What that level brings the family, a line for each of its buffs.
Str GetFamilyEffects(int32_t level);
int32_t GetExp(std::string_view expType, int32_t level);
// The experience that the level itself takes, and how much of that is done.
int32_t GetSectionExp(std::string_view expType, int32_t level);
int32_t GetExpInLevel(std::string_view expType, int32_t level, int32_t exp);
// How full its bar is, from 0 to 1.
float GetLevelFill(std::string_view expType, int32_t level, int32_t exp);

// Companions.
inline int32_t GetCurrentExp(int32_t level, int32_t exp) { return GetExpInLevel("CompanionExp", level, exp); }
inline int32_t GetTotalExp(int32_t level) { return GetSectionExp("CompanionExp", level); }

// Fellows.
inline int32_t GetCurrentFellowExp(int32_t level, int32_t exp) { return GetExpInLevel("FellowExp", level, exp); }
inline int32_t GetOneSectionFellowExp(int32_t level) { return GetSectionExp("FellowExp", level); }
inline int32_t GetTotaslStackFellowExp(int32_t level) { return GetExp("FellowExp", level); }
int32_t GetFellowMaxLimitLevel();
bool IsFellowMaxLevel(const ClientLib::Family::FellowItem& fellow);
// Whether it lags behind the family's characters, so that it wants to be trained.
bool IsFellowLevelHigher(const ClientLib::Family::FellowItem& fellow);

// Kupoles, whose levels are made of stacks.
int32_t GetVidaruLevel(int32_t exp, int32_t grade);
int32_t GetCurrentVidaruExp(int32_t grade, int32_t level, int32_t exp);
int32_t GetTotalVidaruExp(int32_t grade, int32_t level);
bool IsVidaruMaxLevel(int32_t exp, int32_t grade);

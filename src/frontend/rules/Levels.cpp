/*
 * Turns collected experience into levels and into progress within a level, for characters,
 * families, fellows and Vidaru. The tables hold running totals: the row of a level tells where
 * that level ends, and the row before it where it begins. Lengths and progress are therefore
 * differences between neighbouring rows. The levels themselves are calculated by PureFormula from
 * the same tables.
 */
#include "frontend/rules/Levels.h"

#include <algorithm>
#include <vector>

#include "base/Format.h"
#include "base/Text.h"
#include "client/Account/CharacterInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FellowInventory.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/kit/View.h"
#include "frontend/rules/Descriptions.h"
#include "rules/PureFormula/IESCache.h"
#include "rules/PureFormula/Pure.h"
#include "services/WebGameService/StoredCharacter.h"

using IES::IESTableManager::GetClass, IES::IESTableManager::GetTable;

namespace {

// A missing row gives 0, so a first level without a row before it starts from 0.
int32_t Number(std::string_view table, int32_t row, std::string_view column) {
  const auto found = GetClass(table, row);
  return found ? found->GetIntOrDefault(column) : 0;
}

}  // namespace

int32_t GetLevel(const IES::IESClass& pc, int64_t exp) { return GetLevel(exp, pc.GetStringOrDefault("ExpType")); }
int32_t GetLevel(int64_t exp, std::string_view expType) {
  const auto table = GetTable("Exp");
  // Family experience has its own formula, which takes a double; the other types are columns of
  // "Exp".
  return expType == "FamilyExp" ? PureFormula::Pure::CalcFamilyLevel(table, static_cast<double>(exp))
                                : PureFormula::Pure::CalcLevel(table, exp, expType);
}
int32_t GetFamilyLevel(uint64_t exp) { return GetLevel(static_cast<int64_t>(exp), "FamilyExp"); }
Str GetFamilyEffects(int32_t level) {
  const auto row = GetClass("FamilyLevelEffect", level);
  std::vector<Str> lines;
  for (const Str& name : row ? IES::GetStringArray(*row, "BuffName", Seq<Str>{empty}) : Seq<Str>{empty})
    if (const auto buff = GetClass("Buff", name)) lines.push_back(GetDescriptionCalcProperty(*buff, "Description1", level));
  return Join("\n", lines);
}

int32_t GetExp(std::string_view expType, int32_t level) { return Number("Exp", level, expType); }
// With totals of 100 and 250 for levels 1 and 2, level 2 is 150 long. Past the last row the total
// is 0, and max keeps the length from going negative.
int32_t GetSectionExp(std::string_view expType, int32_t level) { return std::max(0, GetExp(expType, level) - GetExp(expType, level - 1)); }
int32_t GetExpInLevel(std::string_view expType, int32_t level, int32_t exp) { return exp - GetExp(expType, level - 1); }
float GetLevelFill(std::string_view expType, int32_t level, int32_t exp) {
  // In that example 175 experience is 75 into level 2, half of its 150.
  return Share(GetExpInLevel(expType, level, exp), GetSectionExp(expType, level));
}

int32_t GetFellowMaxLimitLevel() {
  const auto row = GetClass("MaxLevelLimit", "Fellow");
  // 40 stands in both for a missing row and for a missing column.
  return row ? row->GetIntOrDefault("MaxLimitValue", 40) : 40;
}
bool IsFellowMaxLevel(const ClientLib::Family::FellowItem& fellow) { return fellow.Level() >= GetFellowMaxLimitLevel(); }

bool IsFellowLevelHigher(const ClientLib::Family::FellowItem& fellow) {
  int32_t highest = 0;
  // Finds the highest level among the family's characters; those without a "PC" row are passed
  // over.
  for (const auto& [slot, character] : client().FamilyData->Chars->All())
    if (const auto pc = GetClass("PC", character->ClassId)) highest = std::max(highest, GetLevel(*pc, character->Exp));
  // With a character above the fellow, experience decides: what the fellow has gained in its
  // present level must not exceed the section of the level below the highest.
  if (highest > fellow.Level()) return GetCurrentFellowExp(fellow.Level(), fellow.Exp()) <= GetOneSectionFellowExp(highest - 1);
  const auto player = client().Player;
  // Reached if no character is above the fellow. The player's present level then decides, and
  // without a player the answer is false.
  return player && fellow.Level() < player->Level();
}

int32_t GetVidaruLevel(int32_t exp, int32_t grade) { return PureFormula::Pure::CalcVidaruLevel(GetTable("VidaruExp"), exp, grade); }
int32_t GetCurrentVidaruExp(int32_t grade, int32_t level, int32_t exp) {
  // Each grade has its own column of totals, such as "Grade3".
  return exp - Number("VidaruExp", level - 1, Format("Grade{0}", grade));
}
int32_t GetTotalVidaruExp(int32_t grade, int32_t level) {
  const auto row = GetClass("VidaruExp", level);
  const Str column = Format("Grade{0}", grade);
  const int32_t total = row ? row->GetIntOrDefault(column, 1) : 1;
  // Totals below 2, including the 1 that stands in for a missing row, are returned as they are.
  // Others lose the total of the level before: 300 after 120 gives 180.
  return total < 2 ? total : total - Number("VidaruExp", level - 1, column);
}
bool IsVidaruMaxLevel(int32_t exp, int32_t grade) {
  return GetVidaruLevel(exp, grade) >= PureFormula::IESCache::VidaruCache(GetTable("MaxLevelLimit")).MaxLevel;
}

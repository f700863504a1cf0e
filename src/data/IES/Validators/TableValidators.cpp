/*
 * Judges whole tables by walking their rows. IsValidTable is the entry point of each rule, and
 * what it has seen lives in local variables, so one validator can check several tables in turn
 * without carrying anything over. The rules for exclusive columns, ratios and single values stop
 * at the first offence, while the one for texts across properties gathers them all. A table
 * without rows breaks none of them.
 */
#include "data/IES/Validators/TableValidators.h"

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Numbers.h"
#include "data/IES/IESTable.h"
#include "foundation/Util/StringFormatter.h"

namespace IES::Validators {
namespace {

RowList RowsOf(const IESTable& table, const Str& category) { return category.empty() ? table.Rows() : table.GetByCategory(category); }

}  // namespace

bool TableValidator::IsValid(std::string_view) { throw NotImplementedError(); }
bool TableValidator::IsValid(const IESProperty&) { throw NotImplementedError(); }

// Presence of the column is what counts, not what it holds. A row with none or one of the columns
// passes.
bool ExclusiveValidator::IsValidTable(const IESTable& table, std::string& error) {
  for (Ptr<IESClass> row : table.Rows()) {
    std::string present;
    int count = 0;
    for (const Str& column : Columns) {
      if (!row->ContainsKey(column)) continue;
      AppendItem(present, Format("'{0}'", column));
      ++count;
    }
    if (count < 2) continue;
    error += Format("{0}-only one column could have value among below columns\n{1}", row->ClassName(), present);
    return false;
  }
  return true;
}

bool TotalRatioValidator::IsValidTable(const IESTable& table, std::string& error) {
  for (const Str& category : table.GetCategoryList()) {
    const Dict<Str, RowList> subCategories = table.GetSubCategories(category);
    for (const auto& [name, rows] : subCategories)
      if (!IsValid(rows, name, error)) return false;
    // The category as a whole is summed only if it has no subcategories; otherwise each of those
    // must reach the total by itself.
    if (subCategories.empty() && !IsValid(table.GetByCategory(category), category, error)) return false;
  }
  return true;
}
// With a total of 100, rows of 60 and 40 pass. If a third row lacks the ratio, the group fails
// whatever the sum is.
bool TotalRatioValidator::IsValid(const RowList& categoryClasses, const Str& cat, std::string& error) const {
  size_t count = 0;
  double sum = 0;
  for (Ptr<IESClass> row : categoryClasses) {
    count += row->ContainsKey(ratioName_);
    sum += row->GetOrDefault(ratioName_);
  }
  // A group in which no row has a ratio doesn't use them and passes.
  if (count == 0) return true;
  const bool isPartial = count < categoryClasses.size();
  if (isPartial) error += Format("Category '{0}' - 카테고리의 일부 항목만 Ratio가 있음. Only some of its rows have a ratio.\n", cat);
  if (sum == TotalRatio) return !isPartial;
  error += Format("Category '{0}' - TotalRatio [{1}], Validator [{2}]\n", cat, sum, TotalRatio);
  return false;
}

bool UniqueValueValidator::IsValidTable(const IESTable& table, std::string& error) {
  OrderedSet<IESProperty> seen;
  for (Ptr<IESClass> row : RowsOf(table, TargetCategory)) {
    // Two rows that both lack the property aren't duplicates of each other.
    if (!row->ContainsKey(PropName)) continue;
    const IESProperty value = row->GetPropertyOrEmpty(PropName);
    // Add is false if an equal value was there already.
    if (seen.Add(value)) continue;
    error += Format("{0}의 {1} 값 중복 - : {2}. An earlier row has the same {1}.\n", row->ClassId(), PropName, value);
    return false;
  }
  return true;
}

// Values are compared as text, and two properties of the same row clash just as those of two rows
// do.
bool UniqueValuesValidator::IsValidTable(const IESTable& table, std::string& error) {
  OrderedSet<Str> seen;
  bool good = true;
  for (Ptr<IESClass> row : RowsOf(table, TargetCategory)) {
    for (auto [name, value] : row->Properties()) {
      const Str text = value.GetString();
      if (seen.Add(text)) continue;
      // The heading is written only into an empty text, so the caller should pass one in.
      error += error.empty() ? "중복 : " : ", ";
      error += Format("{0} - {1}:{2}", row->ClassName(), name, text);
      good = false;
    }
  }
  if (!good) error += ". These values stand there twice.";
  return good;
}

// As the schema declares them.

IESValidator::Attributes ExclusiveValidator::Declaration() const { return {{"Columns", Util::StringFormatter::ToStringList(Columns)}}; }
IESValidator::Attributes TotalRatioValidator::Declaration() const { return {{"Accumulated", R(TotalRatio)}}; }
IESValidator::Attributes UniqueValueValidator::Declaration() const { return {{"TargetCategory", TargetCategory}}; }
IESValidator::Attributes UniqueValuesValidator::Declaration() const { return {{"TargetCategory", TargetCategory}}; }

}  // namespace IES::Validators

// Rules about a table as a whole. They accept every row; a value alone can't be judged.
#pragma once

#include "data/IES/IESValidator.h"

namespace IES::Validators {

// No row has more than one of the columns.
class ExclusiveValidator final : public IESValidator {
 public:
  explicit ExclusiveValidator(const Seq<Str>& columns) : IESValidator(ValidatorType::Exclusive), Columns(columns) {}
  bool IsValidTable(const IESTable& table, std::string& error) override;
  Attributes Declaration() const override;

  const Seq<Str> Columns;
};

// The others throw NotImplementedError for a value alone.
class TableValidator : public IESValidator {
 public:
  using IESValidator::IESValidator;
  using IESValidator::IsValid;
  bool IsValid(std::string_view text) override;
  bool IsValid(const IESProperty& value) override;
};

// In each category, or each subcategory if there are any, the ratios add up to the total.
class TotalRatioValidator final : public TableValidator {
 public:
  TotalRatioValidator(const Str& ratioName, double totalRatio)
      : TableValidator(ValidatorType::TotalRatio), TotalRatio(totalRatio), ratioName_(ratioName) {}
  bool IsValidTable(const IESTable& table, std::string& error) override;
  Attributes Declaration() const override;
  using TableValidator::IsValid;
  bool IsValid(const RowList& categoryClasses, const Str& cat, std::string& error) const;

  const double TotalRatio;

 private:
  const Str ratioName_;
};

// No value of the property comes twice, in the category or, without one, in the table.
class UniqueValueValidator final : public TableValidator {
 public:
  UniqueValueValidator(const Str& targetCategory, const Str& propName)
      : TableValidator(ValidatorType::UniqueValue), TargetCategory(targetCategory), PropName(propName) {}
  bool IsValidTable(const IESTable& table, std::string& error) override;
  Attributes Declaration() const override;

  const Str TargetCategory, PropName;
};

// No text comes twice, whatever the property.
class UniqueValuesValidator final : public TableValidator {
 public:
  explicit UniqueValuesValidator(const Str& targetCategory) : TableValidator(ValidatorType::UniqueValues), TargetCategory(targetCategory) {}
  Str ToString() const override { return Describe(TargetCategory); }
  bool IsValidTable(const IESTable& table, std::string& error) override;
  Attributes Declaration() const override;

  const Str TargetCategory;
};

}  // namespace IES::Validators

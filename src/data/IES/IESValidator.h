// The base of all rules about the values of a table's column. See ValidatorFactory.h
// for how they are made.
#pragma once

#include <string>

#include "base/Counted.h"
#include "data/IES/Fwd.h"
#include "data/IES/IESProperty.h"

namespace IES {

ENUM(ValidatorType, int32_t, Reference, ReferenceArgs, ReferenceRange, Symbol, Number, Type, TupleType, Count, LengthMatch, RefValueCount,
     Translate, Required, TotalRatio, Exclusive, StrictClassRef, UniqueValue, UniqueValues, UniqueProperties);

class IESValidator : public Counted {
 public:
  explicit IESValidator(ValidatorType type) : Type(type) {}
  IESValidator(const IESValidator&) = delete;
  virtual ~IESValidator() = default;

  const ValidatorType Type;
  // To how many rows it was applied.
  int32_t ValidateHitCount = 0;

  // Shown in reports.
  virtual Str ToString() const;
  // A value alone.
  virtual bool IsValid(std::string_view value) = 0;
  virtual bool IsValid(const IESProperty& value) = 0;
  // A value of that row; a refusal may explain itself.
  virtual bool IsValid(const IESClass& cls, const IESProperty& value, std::string& error) = 0;
  // The table as a whole.
  virtual bool IsValidTable(const IESTable& table, std::string& error);
};

}  // namespace IES

// The base of all rules about the values of a table's column. They accept or refuse and
// change nothing. See ValidatorFactory.h for how they are made.
#pragma once

#include <string>

#include "base/Ref.h"
#include "base/Seq.h"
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
  // Check a text or a value without its row. By default all are valid.
  virtual bool IsValid(std::string_view text);
  virtual bool IsValid(const IESProperty& value);
  // The value of a row; a refusal may explain itself.
  virtual bool IsValid(const IESClass& cls, const IESProperty& value, std::string& error);
  // The table as a whole.
  virtual bool IsValidTable(const IESTable& table, std::string& error);

  // How a schema declares it: the type's name, and the attributes that aren't empty.
  using Attributes = Seq<std::pair<const char*, Str>>;
  virtual Str DeclaredType() const;
  virtual Attributes Declaration() const = 0;

 protected:
  // "[Kind] - detail"
  Str Describe(std::string_view detail) const;
  // Behind ", " if there is something already.
  static void AppendItem(std::string& error, std::string_view item);
};

// "name:text" as a pair: the rule is for rows whose property of that name has that text.
// Without a name it is for all.
StringPair ReadCondition(std::string_view text);
Str WriteCondition(const StringPair& condition);
bool MeetsCondition(const IESClass& cls, const StringPair& condition);

}  // namespace IES

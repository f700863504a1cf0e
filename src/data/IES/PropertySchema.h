// The validators that a table has for one of its columns, in the order in which they
// were declared.
#pragma once

#include "base/Func.h"
#include "data/IES/IESValidator.h"

namespace IES {

class PropertySchema : public Counted {
 public:
  explicit PropertySchema(const Seq<Ref<IESValidator>>& validators);

  const Seq<Ref<IESValidator>>& Validators() const { return validators_; }
  void AddValidator(const Ref<IESValidator>& validator);

  // A row may leave the column out, and then means what its reader takes for it, mostly 0, false or nothing. Who reads any other one in
  // vain has found a mistake.
  bool IsOptional = false;

  // Whether every validator accepts the value alone.
  bool IsValid(const IESProperty& property) const;
  // Checks every row, then the table as a whole; each refusal is one text for `reporting`.
  bool IsValid(const IESTable& table, std::string_view propertyName, const Func<void(std::string_view)>& reporting) const;

 private:
  Seq<Ref<IESValidator>> validators_;
  bool passContainProperty_ = false;  // rows without the property are checked too
};

}  // namespace IES

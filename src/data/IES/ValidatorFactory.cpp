/*
 * Turns the parameters of a declared rule into a validator object, one function for each kind of
 * rule. Conditions are split by ReadCondition here, so that the validators receive name and text
 * apart. The two type functions look their names up in TypeValidator's list of supported types and
 * send wrong ones to IESCallback::Error, so their callers must be ready for null. The rest hand
 * their arguments on almost untouched; which rows are exempt is worked out later, by the
 * validators themselves.
 */
#include "data/IES/ValidatorFactory.h"

#include "base/Text.h"
#include "data/IES/IESCallback.h"
#include "data/IES/Validators/ReferenceValidators.h"
#include "data/IES/Validators/TableValidators.h"
#include "data/IES/Validators/ValueValidators.h"
#include "foundation/Util/StringParserNew.h"

namespace IES {

using namespace Validators;

// The bounds may come in either order, since the validator sorts them.
Ref<IESValidator> ValidatorFactory::CreateNumberValidator(double min, double max, const Str& condition) {
  return Ref<NumberValidator>::New(min, max, ReadCondition(condition));
}
Ref<IESValidator> ValidatorFactory::CreateSymbolValidator(const Seq<Str>& symbols) { return Ref<SymbolValidator>::New(symbols); }
Ref<IESValidator> ValidatorFactory::CreateReferenceValidator(const Str& foreignTable, const Str& category, const Str& condi,
                                                             const Str& separators, const Str& excludeCategory) {
  return Ref<ReferenceValidator>::New(foreignTable, category, ReadCondition(condi), separators, excludeCategory);
}
Ref<IESValidator> ValidatorFactory::CreateReferenceRangeValidator(const Str& targetProp, const Str& foreignTable, const Str& foreignProp,
                                                                  const Str& category, const Str& condi) {
  return Ref<ReferenceRangeValidator>::New(targetProp, foreignTable, foreignProp, category, ReadCondition(condi));
}
Ref<IESValidator> ValidatorFactory::CreateExclusiveValidator(const Seq<Str>& columns) { return Ref<ExclusiveValidator>::New(columns); }
// The first condition is about the row being checked, the second about the row that its value
// names.
Ref<IESValidator> ValidatorFactory::CreateStrictClsRefValidator(const Str& targetTable, const Str& condProp, const Str& targetCondProp) {
  return Ref<StrictClassRefValidator>::New(targetTable, ReadCondition(condProp), ReadCondition(targetCondProp));
}

Ref<IESValidator> ValidatorFactory::CreateTypeValidator(const Str& type, const Str& condProp) {
  if (const ValueCheck* check = TypeValidator::Find(type)) return Ref<TypeValidator>::New(*check, ReadCondition(condProp));
  // A wrong name may stand at many properties: it is reported once.
  static auto& reported = *new OrderedSet<Str>;
  // The set is empty only until the first wrong name is added below, so the supported types are
  // listed once, ahead of that first report. With "foo", "foo" and "bar" in turn, the errors are
  // the list, "foo" and "bar".
  if (reported.empty()) {
    Seq<Str> names;
    for (const ValueCheck& check : TypeValidator::GetSupportedTypes()) names.Add(check.Name);
    IESCallback::Error({}, "CreateTypeValidator - supported types : {0}", Join(",", names));
  }
  if (reported.Add(type)) IESCallback::Error({}, "CreateTypeValidator - {0} is not a valid type name.", type);
  return nullptr;
}
Ref<IESValidator> ValidatorFactory::CreateTupleTypeValidator(const Str& typeStr, const Str& condProp) {
  const Seq<Str> names = Util::StringParserNew::ToStringArraySafe(typeStr);
  if (names.empty()) return nullptr;
  // The pointers stay good because the list of types is built once and never freed.
  Seq<const ValueCheck*> checks;
  for (const Str& name : names) {
    if (const ValueCheck* check = TypeValidator::Find(name)) {
      checks.Add(check);
    } else {
      IESCallback::Error({}, "CreateTupleTypeValidator - {0} validator not exist", name);
    }
  }
  // The names serve the description and the declaration; values are judged by the checks alone.
  return Ref<TupleTypeValidator>::New(names, checks, ReadCondition(condProp));
}

Ref<IESValidator> ValidatorFactory::CreateCountValidator(int32_t min, int32_t max, int32_t fix) {
  // Limits of 1 and 5 with a fix of 3 become 3 and 3; with a fix of 0 they stay 1 and 5. To demand
  // a count of 0, min and max must both be 0.
  return Ref<CountValidator>::New(fix ? fix : min, fix ? fix : max);
}
// The name is only shown in the error text and doesn't choose what is checked.
Ref<IESValidator> ValidatorFactory::CreateCharacterLimitValidator(const Str& name, int32_t characterLimit) {
  return Ref<CharacterLimitValidator>::New(name, characterLimit);
}
Ref<IESValidator> ValidatorFactory::CreateLengthMatchValidator(const Str& targetProp) { return Ref<LengthMatchValidator>::New(targetProp); }
Ref<IESValidator> ValidatorFactory::CreateRefValueCountValidator(const Str& referencePropertyName) {
  return Ref<RefValueCountValidator>::New(referencePropertyName);
}
Ref<IESValidator> ValidatorFactory::CreateTextTranslateValidator(const Str& teller) { return Ref<TextTranslateValidator>::New(teller); }
Ref<IESValidator> ValidatorFactory::CreateRequiredValidator(const Str& target) { return Ref<RequiredValidator>::New(target); }
// The name is that of the property holding the ratio.
Ref<IESValidator> ValidatorFactory::CreateTotalRatioValidator(const Str& name, double totalRatio) {
  return Ref<TotalRatioValidator>::New(name, totalRatio);
}
Ref<IESValidator> ValidatorFactory::CreateUniqueValueValidator(const Str& targetCategory, const Str& propName) {
  return Ref<UniqueValueValidator>::New(targetCategory, propName);
}
Ref<IESValidator> ValidatorFactory::CreateUniqueValuesValidator(const Str& targetCategory) {
  return Ref<UniqueValuesValidator>::New(targetCategory);
}
Ref<IESValidator> ValidatorFactory::CreateUniquePropertiesValidator(const Str& foreignTable, const Seq<Str>& allowDuples) {
  return Ref<UniquePropertiesValidator>::New(foreignTable, allowDuples);
}

}  // namespace IES

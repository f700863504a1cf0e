// Makes the rules about table columns from what a table's schema declares. See the
// classes in Validators/ for what each of them wants.
#pragma once

#include "data/IES/IESValidator.h"

namespace IES::ValidatorFactory {

// `condition` and its like are "name:text": see ReadCondition.
Ref<IESValidator> CreateNumberValidator(double min, double max, const Str& condition = {});
Ref<IESValidator> CreateSymbolValidator(const Seq<Str>& symbols);
// ArgumentNullError without foreignTable.
Ref<IESValidator> CreateReferenceValidator(const Str& foreignTable, const Str& category = {}, const Str& condi = {},
                                           const Str& separators = {}, const Str& excludeCategory = {});
Ref<IESValidator> CreateReferenceRangeValidator(const Str& targetProp, const Str& foreignTable, const Str& foreignProp, const Str& category,
                                                const Str& condi);
Ref<IESValidator> CreateExclusiveValidator(const Seq<Str>& columns);
Ref<IESValidator> CreateStrictClsRefValidator(const Str& targetTable, const Str& condProp, const Str& targetCondProp);
// Null for an unknown type; each is reported once.
Ref<IESValidator> CreateTypeValidator(const Str& type, const Str& condProp = {});
// Null for an empty list. An unknown type is reported and left out.
Ref<IESValidator> CreateTupleTypeValidator(const Str& typeStr, const Str& condProp = {});
// A `fix` that isn't 0 stands for both ends.
Ref<IESValidator> CreateCountValidator(int32_t min, int32_t max, int32_t fix);
Ref<IESValidator> CreateCharacterLimitValidator(const Str& name, int32_t characterLimit);
Ref<IESValidator> CreateLengthMatchValidator(const Str& targetProp);
Ref<IESValidator> CreateRefValueCountValidator(const Str& referencePropertyName);
Ref<IESValidator> CreateTextTranslateValidator(const Str& teller);
Ref<IESValidator> CreateRequiredValidator(const Str& target);
Ref<IESValidator> CreateTotalRatioValidator(const Str& name, double totalRatio);
Ref<IESValidator> CreateUniqueValueValidator(const Str& targetCategory, const Str& propName);
Ref<IESValidator> CreateUniqueValuesValidator(const Str& targetCategory);
Ref<IESValidator> CreateUniquePropertiesValidator(const Str& foreignTable, const Seq<Str>& allowDuples);

}  // namespace IES::ValidatorFactory

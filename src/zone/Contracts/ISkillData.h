// The numbers of a skill: of a character's skill, or of one use.
#pragma once

#include <optional>

#include "base/Seq.h"
#include "data/IES/IPropertyView.h"
#include "foundation/Util/Range.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Contracts {

// The type of a number for readers: an unset optional is read as 0.
template <class T>
struct SkillValueOf {
  using Type = T;
};
template <class T>
struct SkillValueOf<std::optional<T>> {
  using Type = T;
};
template <class T>
using SkillValue = typename SkillValueOf<T>::Type;

class ISkillData : public IES::IIESEntity {
 public:
#define SKILL_NUMBER(Type, Name) virtual Type Name() = 0;
#include "zone/Contracts/SkillNumbers.def"

 protected:
  ~ISkillData() = default;
};

}  // namespace ZoneServerLib::Contracts

/*
 * Checks a pose's two lists of requirements, either of which is enough, through callbacks supplied
 * by the caller.
 */
#include "rules/PureFormula/PoseUtil.h"

#include "data/IES/IESClass.h"
#include "data/IES/IPropertyViewExtensions.h"

namespace PureFormula::PoseUtil {

bool MayStrike(const IES::IESClass& pose, const Func<bool(const Seq<Str>& buffs)>& hasBuff,
               const Func<bool(const Seq<Str>& categories)>& wears) {
  const Seq<Str> buffs = IES::GetStringArray(pose, "CheckFamilyBuffNames"), categories = IES::GetStringArray(pose, "CheckEquipItemCategorys");
  // If only categories are listed, hasBuff is still asked, with an empty list, and must then
  // answer false.
  return (buffs.empty() && categories.empty()) || hasBuff(buffs) || wears(categories);
}

}  // namespace PureFormula::PoseUtil

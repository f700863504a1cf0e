// A buff on a field object.
#pragma once

#include "client/World/IESProxy.h"
#include "client/World/PropNames.h"
#include "rules/GameCommon/Battle.h"
#include "rules/GameCommon/Enums.h"

namespace ClientLib {

// Apart from HidingType, which the constructor fills, the accessors look their property up by name
// on each call, so they follow later changes.
class BuffInstance final : public IESProxy {
 public:
  GameCommon::BuffHidingType HidingType;  // how it hides its owner

  BuffInstance(Ptr<IESClass> baseClass, int32_t handle);

  // In seconds.
  double LifeTime() const { return GetIntOrDefault("LifeTime"); }
  // Read as a whole number and widened to double only afterwards, as in LifeTime and CreatedTime,
  // so the result has no fraction of a second.
  double PassedTime() const { return GetIntOrDefault("PassedTime"); }
  double CreatedTime() const { return GetIntOrDefault("CreatedTime"); }
  int32_t Level() const { return GetIntOrDefault("Level"); }
  int32_t StackCount() const { return GetIntOrDefault("StackCount"); }
  int32_t MaxStackCount() const { return GetIntOrDefault("MaxStackCount"); }
  double DetectionRange() const { return GetOrDefault("DetectionRange"); }
  bool IsInfinite() const { return GetBoolOrDefault("Infinite"); }
  bool UnableToAttack() const { return GetBoolOrDefault(PropNames::UnableToAttack); }
  bool UnusableActiveSkill() const { return GetBoolOrDefault(PropNames::UnusableActiveSkill); }
  bool UnableToMove() const { return GetBoolOrDefault(PropNames::UnableToMove); }
  bool UnusableConsumeItem() const { return GetBoolOrDefault(PropNames::UnusableConsumeItem); }
  bool IgnoreAttached() const { return GetBoolOrDefault(PropNames::IgnoreAttached); }
  bool IgnoreTargeting() const { return GetBoolOrDefault(PropNames::IgnoreTargeting); }
  bool IgnoreTargetChange() const { return GetBoolOrDefault(PropNames::IgnoreTargetChange); }
  bool Save() const { return GetBoolOrDefault("Save"); }
  bool Detectable() const { return GetBoolOrDefault("Detectable"); }
  // Asks whether the property is there, not what it holds: an entry counts even if its value
  // leaves the HidingType field at None.
  bool IsHiding() const { return ContainsKey(PropNames::HidingType); }
  // Likewise by presence, so a buff with a DetectionRange of 0 still counts as detecting.
  bool IsDetecting() const { return ContainsKey("DetectionRange"); }
  Seq<Str> BuffTags() const { return GetStringArray(PropNames::BuffTag); }
  // The names of skills exempt from UnusableActiveSkill; CheckIgnoreUnusableActiveSkill searches
  // them.
  Seq<Str> IgnoreUnusableActiveSkillArray() const { return GetStringArray("IgnoreUnusableActiveSkill"); }
  // Whether the skill may be used although the buff forbids active skills.
  bool CheckIgnoreUnusableActiveSkill(std::string_view name) const;
};

namespace BuffFactory {
// Null without such a row.
Ref<BuffInstance> CreateInstance(int32_t buffId, int32_t handle);
}  // namespace BuffFactory

namespace Events {
// Holds a Ref, so the buff lives at least as long as the event arguments, even once it has left
// its owner.
struct FieldObjectBuffEventArgs {
  int32_t OwnerHandle = 0;
  GameCommon::Battle::AttachedInfo AttachInfo;
  Ref<ClientLib::BuffInstance> BuffInstance;
};
}  // namespace Events

}  // namespace ClientLib

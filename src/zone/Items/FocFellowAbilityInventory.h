// A fellow's abilities.
#pragma once

#include <memory>
#include <vector>

#include "base/Seq.h"
#include "base/Str.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib {
class AbilityInstance;
}

namespace ZoneServerLib::Components::Basic {

class FocFellowAbilityInventory : public FOComponent {
 public:
  void LoadAbility(const Seq<Str>& abilityNames) {}
  void Refresh() {}
  const std::vector<std::shared_ptr<AbilityInstance>>& Abilities() const { return abilities_; }

 private:
  std::vector<std::shared_ptr<AbilityInstance>> abilities_;
};

}  // namespace ZoneServerLib::Components::Basic

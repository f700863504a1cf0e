// A fellow's abilities. Its owner's client hears of them.
#pragma once

#include <memory>
#include <vector>

#include "base/Seq.h"
#include "base/Str.h"
#include "wire/Packet/Message/DataObject.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib {
class AbilityInstance;
}

namespace ZoneServerLib::Components::Basic {

class FocFellowAbilityInventory : public FOComponent {
 public:
  FocFellowAbilityInventory();
  ~FocFellowAbilityInventory();

  // Adds the abilities that the fellow doesn't have yet.
  void LoadAbility(const Seq<Str>& abilityNames);
  // Finds out anew which of them work.
  void Refresh();
  const std::vector<std::shared_ptr<AbilityInstance>>& Abilities() const { return abilities_; }
  // For trials: an ability that works for anybody, and no client hears of it.
  void ForceToAddAbility(FieldObject& owner, std::string_view className);
  void ForceToClearAbilities();

  void OnUpdate(double deltaTime) override;
  void OnDispose() override { abilities_.clear(); }

 private:
  // Null if there is no such ability, or it is there already.
  std::shared_ptr<AbilityInstance> Make(FieldObject& owner, std::string_view className);

  std::vector<std::shared_ptr<AbilityInstance>> abilities_;
  Seq<Packet::Message::PKS_ZC_IESOBJECT> added_{empty};  // that the owner has yet to hear of
};

}  // namespace ZoneServerLib::Components::Basic

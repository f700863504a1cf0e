// A fellow's abilities. Its owner's client is told of them.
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
  // Checks anew which abilities are active.
  void Refresh();
  const std::vector<std::shared_ptr<AbilityInstance>>& Abilities() const { return abilities_; }
  // For tests: adds an ability to any owner, without telling a client.
  void ForceToAddAbility(FieldObject& owner, std::string_view className);
  void ForceToClearAbilities();

  void OnUpdate(double deltaTime) override;
  void OnDispose() override { abilities_.clear(); }

 private:
  // Null if there is no such ability, or it is there already.
  std::shared_ptr<AbilityInstance> Make(FieldObject& owner, std::string_view className);

  std::vector<std::shared_ptr<AbilityInstance>> abilities_;
  Seq<Packet::Message::PKS_ZC_IESOBJECT> added_{empty};  // abilities that the owner's client hasn't been told of
};

}  // namespace ZoneServerLib::Components::Basic

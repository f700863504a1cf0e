/*
 * Holds a fellow's abilities, updates them every frame and reports them to the owner's client.
 * Loading creates the abilities and queues their packets; the frame update sends that queue and
 * the changes when the owner can be found on the fellow's map. Loading can therefore come before
 * the owner is reachable.
 */
#include "zone/Items/FocFellowAbilityInventory.h"

#include <algorithm>

#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "zone/Combat/AbilityInstance.h"
#include "zone/Items/FocFellow.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components::Basic {

using namespace Packet::Message;

FocFellowAbilityInventory::FocFellowAbilityInventory() = default;
FocFellowAbilityInventory::~FocFellowAbilityInventory() = default;

std::shared_ptr<AbilityInstance> FocFellowAbilityInventory::Make(FieldObject& owner, std::string_view className) {
  const auto row = IES::IESTableManager::GetClass("Ability", className);
  // Abilities are compared by class id, so loading a name again creates nothing. New ones start at
  // level 1 if the last argument is read as their level in the constructor's terms.
  if (!row || std::ranges::any_of(abilities_, [&](const auto& held) { return held->ClassId() == row->ClassId(); })) return nullptr;
  return abilities_.emplace_back(std::make_shared<AbilityInstance>(owner, *row, 1));
}

void FocFellowAbilityInventory::LoadAbility(const Seq<Str>& abilityNames) {
  for (const Str& name : abilityNames) {
    const auto ability = Make(*Parent(), name);
    if (!ability) continue;
    Parent()->IES()->AddChild(ability->IES());
    ability->RefreshActivate();
    // Queued rather than sent, because the owner may not be on the map yet.
    added_.Add(*ability->GetAddPacket());
  }
}

void FocFellowAbilityInventory::Refresh() {
  // The index and the copied pointer keep the loop valid and the ability alive if a refresh
  // changes the list.
  for (size_t i = 0; i < abilities_.size(); ++i) std::shared_ptr(abilities_[i])->RefreshActivate();
}

void FocFellowAbilityInventory::ForceToAddAbility(FieldObject& owner, std::string_view className) {
  const auto ability = Make(owner, className);
  if (!ability) return;
  // Set before the refresh, which then has the last word on the state.
  ability->IsActivated(true);
  ability->RefreshActivate();
}
void FocFellowAbilityInventory::ForceToClearAbilities() {
  for (const auto& ability : abilities_) Parent()->IES()->RemoveChild(ability->IES());
  abilities_.clear();
}

void FocFellowAbilityInventory::OnUpdate(double deltaTime) {
  if (abilities_.empty() || !Parent()->CurrentMap()) return;
  PKS_ZC_IESOBJECT_UPDATE_LIST changes;
  for (size_t i = 0; i < abilities_.size(); ++i) {
    const auto ability = abilities_[i];
    ability->Update(deltaTime);
    if (const auto packet = ability->GetUpdatePacket()) changes.objects.Add(*packet);
  }
  if (added_.empty() && changes.objects.empty()) return;
  auto fellow = Parent()->Fellow();
  const auto owner = fellow ? Parent()->CurrentMap()->GetFieldObject(fellow->OwnerHandle()) : nullptr;
  // Without an owner the queue in added_ stays for a later frame.
  if (!owner) return;
  if (!added_.empty()) {
    PKS_ZC_IESOBJECT_ADD_LIST news;
    news.ownerHandle = Parent()->Handle();
    // The exchange empties the queue, so each ability is announced once. This packet goes out
    // before the changes, which may concern the same new objects.
    news.objects = std::exchange(added_, empty);
    owner->SendPacket(news);
  }
  if (!changes.objects.empty()) {
    changes.ownerHandle = Parent()->Handle();
    owner->SendPacket(changes);
  }
}

}  // namespace ZoneServerLib::Components::Basic

// What may be done with an item, so that screens offer nothing that the zone would refuse.
#pragma once

#include "client/Fwd.h"

namespace ItemValidCheck {

using ClientLib::ItemInstance;

bool IsEquipped(const ItemInstance& item);

bool AbleToEnchant(const ItemInstance& item);
bool AbleToStorage(const ItemInstance& item);
bool AbleToSell(const ItemInstance& item);

bool AbleToFusion(const ItemInstance& item);
bool AbleToFusionMaterial(const ItemInstance& item, const ItemInstance& material);
bool AbleToLevelUp(const ItemInstance& item);
bool AbleToLevelUpMaterial(const ItemInstance& item, const ItemInstance& material);
bool AbleToTranscendence(const ItemInstance& item);
bool AbleToTranscendenceMaterial(const ItemInstance& item, const ItemInstance& material);

bool AbleToReinforceItem(const ItemInstance& item);
bool IsMaxReinforce(const ItemInstance& item);
// Whether refining can break it.
bool IsDurabilityZero(const ItemInstance& item);

}  // namespace ItemValidCheck

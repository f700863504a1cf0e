// What opens over the house's shop.
#pragma once

#include "frontend/house/FurnitureShop.h"

void ShowPurchase(const Ref<ViewModel::FurnitureGood>& good, bool isIndoor);
void ShowPurchase(const Ref<ViewModel::FurniturePackage>& package);
void ShowPackagePreview(Ptr<IES::IESClass> package);

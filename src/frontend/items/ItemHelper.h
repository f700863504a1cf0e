// Who can wear an item, and how long it lasts.
#pragma once

#include "data/IES/IESClass.h"

// Whether the player's job may wear it.
bool IsAvailableEquip(const IES::IESClass& item);
// The first job of each kind that may.
IES::RowList AvailableJobs(const IES::IESClass& item);
// 0 for what can't be refined.
int32_t GetItemDurability(const IES::IPropertyView& item);

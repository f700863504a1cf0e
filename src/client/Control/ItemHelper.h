// How automatic play chooses items.
#pragma once

#include "client/Fwd.h"

namespace ClientLib::Behaviors::ItemHelper {

// Whether the job may wear it.
bool IsAvailableEquip(Ptr<const ItemInstance> itemInstance, Ptr<const JobInstance> jobInstance);
bool IsAvailableEquip(Ptr<const IES::IESClass> itemClass, Ptr<const IES::IESClass> jobClass);
// Whether it is a weapon that jobs of that category favour.
bool IsValuableEquipments(Ptr<const ItemInstance> itemInstance, Ptr<const JobInstance> jobInstance);
// Attack and defence together.
int32_t GetItemOverAllPoint(const IES::IESClass& itemClass);

}  // namespace ClientLib::Behaviors::ItemHelper

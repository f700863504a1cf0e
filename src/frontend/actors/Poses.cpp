/*
 * Builds the list of poses open to the hero by putting each row of the "Emotion" table to
 * MayStrike. The rule itself lies there; this code only answers the two questions it may ask,
 * about the family's buffs and about the things in the hero's slots.
 */
#include "frontend/actors/Poses.h"

#include <algorithm>

#include "client/Account/Character.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "data/IES/IESTable.h"
#include "data/IES/IESTableManager.h"
#include "frontend/kit/Client.h"
#include "rules/PureFormula/PoseUtil.h"

using IES::IESTableManager::GetTable;

IES::RowList UsablePoses() {
  const auto hasBuff = [&](const Seq<Str>& names) {
    return std::ranges::any_of(client().FamilyData->BuffInventory->All(),
                               [&](const auto& buff) { return names.Contains(buff.second->ClassName()); });
  };
  const auto wears = [&](const Seq<Str>& categories) {
    return std::ranges::any_of(client().Character->EquipSlots(), [&](const auto& slot) {
      const auto item = client().ItemInventory->FindByHandle(slot.second);
      // A slot whose handle finds no item counts as bare.
      return item && categories.Contains(item->Category());
    });
  };
  IES::RowList poses{empty};
  // Without the table the list stays empty.
  for (const auto& pose : GetTable("Emotion") ? GetTable("Emotion")->Rows() : IES::RowList())
    if (PureFormula::PoseUtil::MayStrike(*pose, hasBuff, wears)) poses.Add(pose);
  return poses;
}

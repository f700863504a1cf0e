#include "frontend/items/CardReinforce.h"

#include <algorithm>

#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "data/IES/IESTableManager.h"
#include "frontend/items/Cards.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Text.h"
#include "frontend/rules/Descriptions.h"
#include "rules/PureFormula/CardUtil.h"

namespace ViewModel {

using ClientLib::ItemInstance, IES::IESTableManager::GetTable;
namespace CardUtil = PureFormula::CardUtil;

void CardReinforceViewModel::ReadStep() {
  Card = {};
  CardMaterialList = Seq<Ref<IconViewModel>>{empty};
  TotalSuccessProbability = 0;
  if (!HasTarget()) return;

  const ItemInstance& card = *TargetItemInstance();
  Card.Name = TargetItemVm->ItemName();
  Card.Picture = card.GetStringOrDefault("BossCardImage");
  Card.Level = card.Level();
  Card.NextLevel = TargetItemVm->IsMaxLevel() ? Card.Level : Card.Level + 1;
  const auto describe = [&](int32_t level) { return GetDescriptionCalcProperty(*card.BaseClass, "Description2", level, true); };
  Card.Description = describe(Card.Level);
  Card.NextDescription = describe(Card.NextLevel);

  std::vector<CardUtil::Card> materials;
  for (const auto& chosen : Inventory.SelectedItems) {
    materials.push_back({chosen->ItemInstance->Level(), chosen->ClassId()});
    const auto& icon = CardMaterialList.Add(chosen->Clone());
    icon->OnlySelected(false);
    icon->ClickCommand = ViewModel::ClickCommand{[this](IconViewModel& clicked) {
                                                   TakeBack(clicked);
                                                   return false;
                                                 },
                                                 {}};
  }
  if (materials.empty()) return;
  const auto exp = GetTable("CardExp"), needed = GetTable("CardFusionExp"), costs = GetTable("CardFusionCost");
  if (exp && needed)
    TotalSuccessProbability =
        std::min(100., CardUtil::GetFusionSucceedRate(*exp, *GetTable("Item"), *needed, card.ClassId(), Card.Level, materials).value_or(0));
  if (costs) RequiredMoney = CardUtil::GetFusionCostGameMoney(*costs, card.GetIntOrDefault("Grade"), Card.Level);
}

int32_t CardReinforceViewModel::RefusalOfMaterial(const IconViewModel&) const {
  if (TotalSuccessProbability >= 100) return TextId(1214);
  if (CardMaterialList.size() >= kMaterialMaxCount) return TextId(540);
  return TargetItemVm->IsMaxLevel() ? TextId(399) : 0;
}
bool CardReinforceViewModel::AddMaterial(IconViewModel& listed) {
  Inventory.SelectMaterialItem(listed);
  Update();
  return true;
}
bool CardReinforceViewModel::TakeBack(IconViewModel& icon) {
  Inventory.RemoveMaterial(icon);
  Update();
  return true;
}
void CardReinforceViewModel::ClearCardMaterials() {
  Inventory.ClearSelectedItems();
  Update();
}

bool CardReinforceViewModel::IsPrecious() const {
  return std::ranges::any_of(CardMaterialList, [](const auto& icon) { return icon->Level() > 1 || icon->Grade() >= 4; });
}
Str CardReinforceViewModel::Shortage() const { return IsReady() ? Str("") : Text(IsAffordable ? 171 : 51); }

void CardReinforceViewModel::RequestReinforce() {
  Seq<int32_t> materials{empty};
  for (const auto& icon : CardMaterialList) materials.Add(icon->ItemInstanceHandle());
  if (!HasTarget() || materials.empty()) return;
  Asked = Card;
  ReqZoneCardItemFusion(client(), TargetItemInstance()->Handle, materials);
}

}  // namespace ViewModel

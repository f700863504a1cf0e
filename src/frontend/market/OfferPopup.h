// One thing on the market, or in the bag: how many to buy, what to ask for it, or whether to take it back.
#pragma once

#include "frontend/items/ItemView.h"
#include "frontend/kit/CountPicker.h"
#include "frontend/market/Market.h"

class UIElement_MarketItemInfo final : public Slot {
 public:
  void Buy(const Ref<ViewModel::MarketInstance>& offer);
  void Sell(const Ref<ClientLib::ItemInstance>& item);
  void TakeBack(const Ref<ViewModel::MarketInstance>& offer);

  One<UISlot_ItemView> ItemIcon;
  Use<Label> label_Title, label_ItemName, label_Attribute, label_Durability, label_ItemDesc, label_Stats, label_Action;
  Use<Sprite> sprite_Attribute;
  Use<engine::ScrollView> scrollView_Stat;
  Use<CountPicker> Count;
  Use<GameObject> obj_Buy, obj_Sell, obj_Selling, Btn_Action, Btn_CancelSellingItem;
  Use<Label> label_BuyCost, label_BuyTotalCost;
  Use<Input> input_SellCost;
  Use<Label> label_SellTotalCost, label_Commission, label_Proceeds, label_Token;
  Use<Label> label_SellingCount, label_SellingCost, label_SellingTotalCost;
  FIELDS(ItemIcon, label_Title, label_ItemName, label_Attribute, label_Durability, label_ItemDesc, label_Stats, label_Action,
         sprite_Attribute, scrollView_Stat, Count, obj_Buy, obj_Sell, obj_Selling, Btn_Action, Btn_CancelSellingItem, label_BuyCost,
         label_BuyTotalCost, input_SellCost, label_SellTotalCost, label_Commission, label_Proceeds, label_Token, label_SellingCount,
         label_SellingCost, label_SellingTotalCost)

  void OnClick_Action();
  void OnClick_CancelSellingItem();
  void OnClick_Close() { Object().Active(false); }
  ACTIONS(OnClick_Action, OnClick_CancelSellingItem, OnClick_Close)

 private:
  void OnShown() override;

  enum class Mode : uint8_t { Buy, Sell, TakeBack };
  void Show(Mode mode, const Ref<ClientLib::ItemInstance>& item, int64_t cost);
  void UpdateCost();

  Mode mode_{};
  Ref<ViewModel::MarketInstance> offer_;
  Ref<ClientLib::ItemInstance> item_;
  int64_t cost_ = 0;
};

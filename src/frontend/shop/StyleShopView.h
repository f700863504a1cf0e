// The part of the shop where heroes try on looks and costumes.
#pragma once

#include "engine/Ui/FigureView.h"
#include "frontend/actors/Actor.h"
#include "frontend/items/ItemView.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/Tabs.h"
#include "frontend/shop/ShopRow.h"
#include "frontend/shop/StyleShop.h"

// One group's place in the row of picks. A tap calls Select unchecked, so whoever fills the row
// must set it for each slot.
struct UISlot_SelectShopItem final : Slot {
  Use<engine::Texture> texture_icon;
  Use<Sprite> sprite_Empty;
  FIELDS(texture_icon, sprite_Empty)

  Func<void()> Select;
  void UpdateSlot(Ptr<IES::IESClass> ies);  // null: nothing is picked
  void OnClick_SelectItem() { Select(); }
  ACTIONS(OnClick_SelectItem)
};

// One colour of the picked hair, with its cost. UpdateSlot leaves sprite_Select alone; ShowPicks
// sets it, as only the view model knows the chosen colour.
struct UISlot_SelectShopHairColor final : Slot {
  Use<Sprite> sprite_Color, sprite_Select;
  Use<Label> label_Cost;
  FIELDS(sprite_Color, sprite_Select, label_Cost)

  Func<void()> Select;
  void UpdateSlot(const Str& color, int32_t cost);
  void OnClick_SelectHairColor() { Select(); }
  ACTIONS(OnClick_SelectHairColor)
};

// The buttons change nothing on screen themselves: they call the view model, and the drawing
// methods read the result back from it.
class UIelement_ShopStyle final : public Follows<UIElement, ViewModel::StyleShopViewModel> {
 public:
  Tabs grid_StyleTab;
  Rows<Slot_ShopNormal> grid_Style;
  Rows<UISlot_SelectShopItem> grid_Pick;
  Rows<UISlot_SelectShopHairColor> grid_HairColor;
  One<UISlot_ItemView> obj_Coupon;
  Use<engine::ScrollView> scrollView_Style;
  Use<engine::FigureView> ActorView;
  // obj_NoPrev and obj_NoNext stand in for their arrows when there is no coupon that way;
  // obj_BuyLock shows while nothing is picked.
  Use<GameObject> obj_HairColor, obj_Prev, obj_NoPrev, obj_Next, obj_NoNext, obj_BuyLock;
  Use<Label> label_TotalCost;
  FIELDS(grid_StyleTab, grid_Style, grid_Pick, grid_HairColor, obj_Coupon, scrollView_Style, ActorView, obj_HairColor, obj_Prev, obj_NoPrev,
         obj_Next, obj_NoNext, obj_BuyLock, label_TotalCost)

  void OnClick_ResetStyleShop() { vm->Reset(); }
  void OnClick_Coupone_Prev() { vm->ChooseCoupon(-1); }
  void OnClick_Coupon_Next() { vm->ChooseCoupon(1); }
  void OnClick_BuyAllItem() { vm->Buy(); }
  ACTIONS(OnClick_ResetStyleShop, OnClick_Coupone_Prev, OnClick_Coupon_Next, OnClick_BuyAllItem)

 private:
  CHANGES;
  void OnShown() override;
  void ShowPicks();
  void ShowTotal();
  void UpdateModel();

  // Made by the first UpdateModel that finds a player and an active screen, then dressed anew for
  // later picks.
  engine::Live<Actor> actor_;
};

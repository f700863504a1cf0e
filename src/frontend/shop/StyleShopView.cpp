/*
 * Shows the try-on part of the shop and passes each tap on to the view model, which holds the
 * state. Changed redraws what the view model reports: new groups rebuild the tabs, a new list
 * refills the goods, and new picks redraw the pick slots, the total and the dressed figure.
 * OnShown adds the events from outside, since money, a finished purchase or a changed shop alter
 * the screen without a tap here.
 */
#include "frontend/shop/StyleShopView.h"

#include "base/Text.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Tables.h"
#include "frontend/session/Events.h"
#include "frontend/widgets/ActorView.h"

LAYOUT_CLASS(UIelement_ShopStyle);

// For the place of what isn't chosen.
static Str SignOf(const Str& group) {
  // A group missing from this table gets its own name in lower case, so "Wig" would give
  // "icon_wig".
  constexpr std::pair<std::string_view, const char*> kSigns[] = {{"Hair", "icon_hero"},          {"Eyebrow", "icon_browplain"},
                                                                 {"FaceTatoo", "icon_warpaint"}, {"Costume", "icon_dress"},
                                                                 {"HairAcc0", "icon_hat"},       {"HairAcc1", "icon_helm"}};
  for (const auto& [name, sign] : kSigns)
    if (group == name) return sign;
  return Format("icon_{0}", ToLower(group));
}

void UISlot_SelectShopItem::UpdateSlot(Ptr<IES::IESClass> ies) {
  SetActive(texture_icon, !!ies);
  SetActive(sprite_Empty, !ies);
  if (ies) ShowIcon(*texture_icon, IconOf(ies)->IconName());
}

void UISlot_SelectShopHairColor::UpdateSlot(const Str& color, int32_t cost) {
  const Str html = TextIn("CustomizeHairColor", color, "Color1");
  const std::string_view text = html;
  engine::Color tint;
  // The leading '#' is optional: "#ff8000" and "ff8000" are read alike. Text that is no colour
  // leaves a warning in the log and a white sprite, so the slot can still be chosen.
  if (!engine::ReadValue(tint, text.starts_with('#') ? text.substr(1) : text)) {
    Logger::Log::Warn("StyleShop", "Hair colour {0}: \"{1}\"", color, html);
    tint = {1, 1, 1, 1};
  }
  sprite_Color->Tint = tint;
  SetLabelText(label_Cost, Grouped(cost));
}

void UIelement_ShopStyle::Changed(const Change& change) {
  DRAW(Groups) {
    std::vector<TabInfo> groups;
    for (const Str& group : vm->Groups()) groups.push_back({group, ViewModel::NameOfGroup(group)});
    grid_StyleTab.Fill(groups, IfAlive([this](const Str& group) { vm->ChooseGroup(group); }));
    // Guarded because groups[0] must not be read from an empty list.
    if (!groups.empty()) grid_StyleTab.Choose(groups[0].Key);
  }
  DRAW(SlotList) {
    grid_Style.Fill(vm->SlotList());
    scrollView_Style->ToStart();
  }
  DRAW(Picks) {
    ShowPicks();
    ShowTotal();
    UpdateModel();
  }
}
void UIelement_ShopStyle::OnShown() {
  // The total turns red by what the player can pay, so it must be judged again when his money
  // changes.
  Listen(CashChangedHandler, [this](const auto&...) { ShowTotal(); });
  Listen(CustomizeChangedEventHandler, [this](const auto&) { vm->Bought(); });
  Listen(ShopChangedEventHandler, [this](const ShopChangedEventArgs& change) {
    if (change.Reload) vm->Reload();
  });
}

void UIelement_ShopStyle::ShowPicks() {
  // Filled by group and not by pick, so a group without a pick keeps its slot and shows its sign
  // there.
  grid_Pick.Fill(vm->Groups(), [this](UISlot_SelectShopItem& slot, const Str& group) {
    slot.UpdateSlot(vm->PickOf(group));
    slot.sprite_Empty->Name = SignOf(group);
    slot.Select = IfAlive([this, group] { vm->Unpick(group); });
  });
  const auto colors = vm->HairColors();
  SetActive(obj_HairColor, !colors.empty() && vm->Group() == "Hair");
  // Each slot compares index first and raises it only in the capture below, so the mark and the
  // tap mean the same colour. Swapping these two steps would shift the mark by one.
  size_t index = 0;
  grid_HairColor.Fill(colors, [&](UISlot_SelectShopHairColor& slot, const auto& color) {
    slot.UpdateSlot(color.Name, color.Cost);
    SetActive(slot.sprite_Select, index == vm->ChosenColor());
    slot.Select = IfAlive([this, at = index++] { vm->ChooseColor(at); });
  });
}
void UIelement_ShopStyle::ShowTotal() {
  const auto coupon = vm->Coupon();
  SetActive(obj_Coupon, !!coupon);
  if (coupon) {
    obj_Coupon->Has.IsClickable = false;
    obj_Coupon->Bind(IconOf(coupon));
  }
  // One object of each pair is shown. At the first of two coupons, obj_NoPrev and obj_Next are
  // visible.
  SetActive(obj_Prev, vm->HasCoupon(-1)), SetActive(obj_NoPrev, !vm->HasCoupon(-1));
  SetActive(obj_Next, vm->HasCoupon(1)), SetActive(obj_NoNext, !vm->HasCoupon(1));
  const int64_t total = vm->Total();
  SetLabelText(label_TotalCost, RedIf(!Price{PriceType::Tp, total}.Shortage().empty(), Grouped(total)));
  SetActive(obj_BuyLock, vm->Picks().empty());
}

// The player, in what is picked.
void UIelement_ShopStyle::UpdateModel() {
  const auto player = client().Player;
  if (!player || !IsActive()) return;
  if (!actor_) actor_ = &ShowActor(ActorView, *this, *player);
  // The player's own looks are put back first, so a good that was unpicked disappears from the
  // figure; the picks then go on top.
  actor_->ChangeCustomize(player->Customize);
  auto worn = player->Equipments;
  if (vm->IsLook()) {
    if (vm->PickOf("Hair")) actor_->ChangeHair(vm->HairValue());
    if (const auto brow = vm->PickOf("Eyebrow")) actor_->ChangeEyebrow(brow->ClassName());
    if (const auto tattoo = vm->PickOf("FaceTatoo")) actor_->ChangeFaceTatoo(tattoo->ClassName());
  } else {
    // A costume takes the first slot of its EquipSlot range and replaces what the player wears
    // there; his other equipment stays visible.
    for (const auto& [group, slot] : vm->Picks()) worn[IES::GetIntRange(*slot->IesData, "EquipSlot").min] = {slot->IesData->ClassId()};
  }
  // A Gender of 0 is passed on as 1.
  actor_->BuildActorViaEquipItem(worn, player->JobName(), player->StanceName(), player->Gender ? player->Gender : 1);
}

// The screens that the guild's tabs open, and the popups above them:
//
//   struct UIElement_GuildInfo final : GuildScreen<ViewModel::GuildInfoViewModel> {
//     UIElement_GuildInfo() : GuildScreen(EGuildElement::Info) {}
//
// The hub, which has the tabs, is told when one of them closes, and goes with the last.
#pragma once

#include "frontend/kit/Screen.h"

namespace ViewModel {

ENUM(EGuildElement, int32_t, SearchList, Create, JoinRequestList, Info, Member, Watting, SetUp, MemberShop, MasterShop);

}  // namespace ViewModel

using ViewModel::EGuildElement;

struct UIEvent_GuildElementClose {
  EGuildElement Element{};
};
// To the shop: "Buff" or "Item".
struct UIEvent_GuildShopCategory {
  Str Category;
};

template <class Model>
struct GuildScreen : Follows<UIElement, Model> {
  explicit GuildScreen(EGuildElement element) : Element(element) {
    this->UIGroupName = ViewModel::UIGroupName::Guild;
    this->UIContentName = ViewModel::UIContentName::Ignore;
    this->ContentManager = "Guild";
  }
  void OnClose() override { this->SendEvent(UIEvent_GuildElementClose{Element}); }

 protected:
  EGuildElement Element;
};

template <class Base = UIElement>
struct GuildPopup : Base {
  GuildPopup() {
    this->UIGroupName = ViewModel::UIGroupName::Popup;
    this->UIContentName = ViewModel::UIContentName::Ignore;
    this->ContentManager = "Guild";
  }
  void OnClick_Close() { this->Close(); }
};

// Above the screen, which stays as it is.
inline constexpr Opening kAbove{.HidesPrevious = false};

/*
 * Holds screens under a shared top bar and a row of tabs. Before a screen opens, the head of the
 * one it covers is kept in heads_; then the new one sets title, bar and tabs, and hiding it gives
 * the head back or closes the window. ChangeTab and OpenTab fill the grid through Show, which sets
 * content_, owner_ and the dots along with it, and Tell passes a chosen tab on to a screen. Sub
 * tabs are an element of their own, driven by events.
 */
#include "frontend/windows/ContentView.h"

#include <algorithm>

#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/TryGet.h"
#include "frontend/dots/Dot.h"
#include "frontend/dots/MenuTrees.h"
#include "frontend/shell/GameManager.h"
#include "frontend/windows/ContentTabs.h"
#include "frontend/windows/UIGlobal.h"

WINDOW(UIWindow_ContentView, Normal);
DOT(CategoryRedDotHandler, UIWindow_ContentView, Exists, SetRedDotNotify(name, on, true))
DOT(CategoryNewDotHandler, UIWindow_ContentView, Exists, SetRedDotNotify(name, on, false))

using ViewModel::TopBarType, ViewModel::UIContentName;

namespace {

// Above the screens that the window holds.
constexpr int32_t kBarDepth = 500, kPopupDepth = 600;

}  // namespace

// An empty `first` chooses the first tab. Without tabs the element is shown, but nothing is
// chosen.
void UIElement_SubTabView::Show(const std::vector<TabInfo>& tabs, const Str& first) {
  Object().Active(true);
  Grid.Fill(tabs, [](const Str& tab) { Broadcast(UIEvent_ClickSubTab{tab}); });
  if (!tabs.empty()) Grid.Choose(first.empty() ? tabs.front().Key : first);
}
void UIElement_SubTabView::On(const UIEvent_SubTabSet& event) {
  std::vector<TabInfo> tabs;
  for (const auto& row : IES::IESTableManager::GetByCategory("UISubTab", event.Category))
    tabs.push_back({row->GetStringOrDefault("FilterValue"), IES::GetName(*row)});
  Show(tabs, event.FirstInitFilterValue);
}
// Here the keys are the rows' class names, while a set by category uses their "FilterValue".
void UIElement_SubTabView::On(const UIEvent_SubTabSetToList& event) {
  std::vector<TabInfo> tabs;
  for (const auto& row : event.TasList) tabs.push_back({row->ClassName(), IES::GetName(*row)});
  Show(tabs, event.FirstInitFilterValue);
}
// Also one that is chosen already.
void UIElement_SubTabView::On(const UIEvent_RefreshSubTab& event) {
  // Hands over a copy of the tabs, since Show fills the same grid that All reads from.
  if (Object().Active() && !event.FilterValue.empty()) Show(std::vector(Grid.All()), event.FilterValue);
}

void UIWindow_ContentView::OnShowWindow() {
  for (const char* name : {"UIWindow_Menu", "UIWindow_FieldEvent", "UIWindow_DailyQuest", "UIWindow_GameEvent"})
    UIGlobal::CloseWindow(name, {.WithScreens = false, .WithHooks = false});
  // With screens still on the stack, their heads and tabs must outlast the window being shown
  // again.
  if (ElementStackCount() == 0) {  // the tabs belonged to the last screen
    heads_.clear();
    opensMenu_ = true;
    SetActive(TabParent, false);
    SubTabs->On(UIEvent_SubTabClear{});
  }
  Topbar->SetDepth(kBarDepth);
  Topbar->SetTitle(Text(1685));
  Topbar->SetRightAction(IfAlive([this] { Exit(); }));
  GameManager::uiState(GameManager::UIState::Menu);
}
void UIWindow_ContentView::OnHidden() {
  heads_.clear();
  GameManager::uiState(GameManager::UIState::Main);
}

void UIWindow_ContentView::Exit() {
  // Set before closing: OnHideChildElement reads it, and would open the menu if closing hides the
  // last screen.
  opensMenu_ = false;
  UIGlobal::CloseWindow("UIWindow_ContentView", {.IsForced = true});
}

// The one that comes may change them as soon as it is shown.
void UIWindow_ContentView::OnBeforeOpenChildElement(UIElement& screen) {
  const auto top = Peek();
  // Kept under the name of the screen that gets covered. Opening the one that is already on top
  // stores nothing.
  if (top && top.get() != &screen) heads_[top->Object().Name] = {Topbar->UILabel_Name->Text, content_, TabParent && TabParent->Active()};
}
void UIWindow_ContentView::OnOpenChildElement(UIElement& screen) {
  const Str& name = screen.ContentManager.empty() ? screen.Object().Name : screen.ContentManager;
  const auto row = IES::IESTableManager::TryGetClass("ContentManager", name);
  if (row) {
    Topbar->SetTitle(IES::GetName(*row));
    Topbar->SetUrlClass(row->GetStringOrDefault("HelpIconUrl"));
  }
  // A small panel leaves the bar to the screen that it belongs to.
  const bool isPanel = !row && screen.tutorialType == Tutorial::None && screen.UIContentName == UIContentName::Ignore;
  if (!isPanel) Topbar->On(UIEvent_TutorialReplay{screen.tutorialType});
  // Comes after the row's title, since the tabs may bring one of their own, as a dungeon's
  // category does.
  if (screen.UIContentName != UIContentName::Ignore) {
    SubTabs->On(UIEvent_SubTabClear{});
    ChangeTab(screen.UIContentName);
  }
  // A popup lies at 600, above the bar at 500, and leaves the bar's state as it is.
  if (screen.UIGroupName == ViewModel::UIGroupName::Popup) {
    screen.SetDepth(kPopupDepth);
  } else if (screen.UIGroupName == ViewModel::UIGroupName::Guild) {
    Topbar->ChangeState(TopBarType::ZoneGuild);
  } else if (!isPanel || screen.TopBar != TopBarType::Zone) {
    Topbar->ChangeState(screen.TopBar);
  }
}

void UIWindow_ContentView::OnHideChildElement(UIElement& screen) {
  // The hidden screen's own head is dropped, so that a later screen of that name doesn't find it.
  heads_.erase(screen.Object().Name);
  const auto top = Peek();
  // Taken out of the map, as it serves once; the next screen that covers this one stores a new
  // head.
  if (const auto head = top ? heads_.extract(top->Object().Name) : decltype(heads_)::node_type()) {
    Topbar->SetTitle(head.mapped().Title);
    // If another content has filled the grid meanwhile, the old visibility would bring up the
    // wrong tabs, so it is left alone.
    if (head.mapped().Content == content_) SetActive(TabParent, head.mapped().HasTabs);
  }
  // A screen that remains keeps the window open, unless it is the inventory: then the window
  // closes as if none were left.
  if (top && top->UIContentName != UIContentName::Inventory) return;
  // Copied, since closing may change or end this window before the value is used.
  const bool opensMenu = opensMenu_;
  UIGlobal::CloseWindow("UIWindow_ContentView", {.IsForced = true});
  if (opensMenu) UIGlobal::OpenWindow("UIWindow_Menu");
}

// Tabs.

// Below the screen, which may have something beside them in their line; above it if the table wants that.
void UIWindow_ContentView::SetTabDepth(int32_t depth) {
  // The tabs get a panel of their own on first use, so that their depth can differ from the
  // screen's.
  if (!TabParent->GetComponent<engine::Panel>()) TabParent->AddComponent<engine::Panel>();
  TabParent->GetComponent<engine::Panel>()->Depth = depth;
}

// Without tabs it only hides their parent; content_ and the grid keep what they had. A First of -1
// chooses none.
void UIWindow_ContentView::ChangeTab(UIContentName content) {
  using enum UIContentName;
  const auto tabs = ViewModel::TabsOf(content);
  SetActive(TabParent, !!tabs);
  if (!tabs) return;
  Topbar->SetTitle(tabs->Title);
  SetTabDepth(tabs->Depth);
  Show(content, tabs->Tabs);
  // The others leave it to the player.
  for (const UIContentName choosing : {Achievement, Inventory, Craft, QuestList, Dungeon, Revelation, Guild, Friend})
    if (content == choosing && tabs->First >= 0) SelectTab(tabs->First);
}

// Chooses by key instead of by First, and leaves the title and the depth alone.
void UIWindow_ContentView::OpenTab(UIContentName content, const Str& tab) {
  const auto tabs = ViewModel::TabsOf(content);
  if (!tabs) return;
  SetActive(TabParent, true);
  Show(content, tabs->Tabs);
  Grid_Tab.Choose(tab);
}

// These tabs come from the screen itself, which becomes their owner, so that Tell goes to it
// rather than by content.
void UIWindow_ContentView::ChangeTab(UIElement& screen, const std::vector<TabInfo>& tabs, size_t chosen) {
  SetActive(TabParent, !tabs.empty());
  Show(screen.UIContentName, tabs, &screen);
  SelectTab(chosen);
}

void UIWindow_ContentView::SelectTab(size_t index) {
  const auto& tabs = Grid_Tab.All();
  // An index past the end falls back to the first tab: 5 of 3 tabs chooses 0. The key is copied,
  // as a choice may lead to the grid being filled again.
  if (!tabs.empty()) Grid_Tab.Choose(Str(tabs[index < tabs.size() ? index : 0].Key));
}

void UIWindow_ContentView::Show(UIContentName content, const std::vector<TabInfo>& tabs, Ptr<UIElement> owner) {
  // Must come first: BindDots finds the nodes by content_ and the grid's tabs, and after the
  // change the old ones couldn't be found to unbind.
  BindDots(false);
  content_ = content;
  owner_ = owner;
  Grid_Tab.Fill(tabs, IfAlive([this](const Str& tab) { Tell(tab); }));
  BindDots(true);
}

void UIWindow_ContentView::BindDots(bool isBound) {
  // The handler's type comes in through an empty type_identity value, so that one lambda serves
  // both trees. A tree that isn't there is skipped.
  const auto bind = [&]<class Handler>(Ptr<Dots::Tree> dots, const Str& tab, std::type_identity<Handler>) {
    if (!dots) return;
    const auto node = dots->Find("Menu", EnumName(content_), tab);
    isBound ? dots->Bind(node, Ref<Handler>::New(this)) : dots->Unbind(node);
  };
  for (const TabInfo& tab : std::vector(Grid_Tab.All())) {
    bind(RedDots(), tab.Key, std::type_identity<CategoryRedDotHandler>());
    bind(NewDots(), tab.Key, std::type_identity<CategoryNewDotHandler>());
  }
}

// The screen that has brought the tabs hears which one was chosen, else that of their content.
void UIWindow_ContentView::Tell(const Str& key) {
  Broadcast(UIEvent_OnClickedTab{key});
  // The tabs of CardReinforce are answered by the inventory's screen.
  const UIContentName content = content_ == UIContentName::CardReinforce ? UIContentName::Inventory : content_;
  for (UIElement* screen : ChildElements()) {
    if (owner_ ? screen != owner_.get() : screen->UIContentName != content) continue;
    // Returns with the first match, so only one screen is told, and neither list is read again
    // after its handler, which may change them.
    for (const TabInfo& tab : Grid_Tab.All())
      if (tab.Key == key) return tab.IsSlot ? screen->OnChangedCurrentSlot(key) : screen->OnChangedCurrentTab(key);
  }
}

// The window in which most screens open: tabs above the screen, and above them the bar with its title and the player's goods.
#pragma once

#include "frontend/kit/Tabs.h"
#include "frontend/windows/TopBar.h"

class UIWindow_ContentView final : public UIWindow, public Hears<UIEvent_ContentViewTab> {
 public:
  // The tabs of that content, the named one of which is chosen.
  void OpenTab(ViewModel::UIContentName content, const Str& tab);
  // Those that a screen gives. It is told of the chosen one by OnChangedCurrentTab, or by OnChangedCurrentSlot for those of the second
  // kind.
  void ChangeTab(UIElement& screen, const std::vector<TabInfo>& tabs, size_t chosen = 0);
  void SelectTab(size_t index);  // the first one if there are fewer
  // What the dots' trees tell.
  void SetRedDotNotify(const Str& tab, bool isActive, bool isRedDot) { Grid_Tab.SetDot(tab, isActive, isRedDot); }

  // Whether the menu opens once the last screen is closed.
  void SetOpenMenuWhenCloseWindow(bool isOpened) { opensMenu_ = isOpened; }

  void On(const UIEvent_ContentViewTab& event) override { ChangeTab(event.ContentsName); }

  Use<GameObject> TabParent;
  Tabs Grid_Tab;
  Use<UIElement_TopBarView> Topbar;
  FIELDS(TabParent, Grid_Tab, Topbar)

 private:
  void ChangeTab(ViewModel::UIContentName content);
  void Show(ViewModel::UIContentName content, const std::vector<TabInfo>& tabs);
  void Tell(const Str& tab);
  void Exit();
  void OnShowWindow() override;
  void OnShown() override { opensMenu_ = true; }
  void OnHidden() override;
  void OnOpenChildElement(UIElement& screen) override;
  void OnHideChildElement(UIElement& screen) override;

  ViewModel::UIContentName content_{};  // of the tabs
  bool opensMenu_ = true;
};

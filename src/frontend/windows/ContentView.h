// The window in which most screens open: tabs above the screen, and above them the bar with its title and the player's goods.
#pragma once

#include <map>

#include "frontend/kit/Tabs.h"
#include "frontend/windows/TopBar.h"

// The second row of tabs, for screens that ask for it. A UIEvent_ClickSubTab tells all which tab is chosen there.
class UIElement_SubTabView final : public UIElement,
                                   public Hears<UIEvent_SubTabSet>,
                                   public Hears<UIEvent_SubTabSetToList>,
                                   public Hears<UIEvent_SubTabClear>,
                                   public Hears<UIEvent_RefreshSubTab> {
 public:
  void On(const UIEvent_SubTabSet& event) override;
  void On(const UIEvent_SubTabSetToList& event) override;
  void On(const UIEvent_SubTabClear&) override { Object().Active(false); }
  void On(const UIEvent_RefreshSubTab& event) override;

  Tabs Grid;
  FIELDS(Grid)

 private:
  void Show(const std::vector<TabInfo>& tabs, const Str& first);
};

class UIWindow_ContentView final : public UIWindow,
                                   public Hears<UIEvent_ContentViewTab>,
                                   public Hears<UIEvent_InitTabByTable>,
                                   public Hears<UIEvent_ClickTabByKey>,
                                   public Hears<UIEvent_ClickTabByIndexer>,
                                   public Hears<UIEvent_SetTabState> {
 public:
  UIWindow_ContentView() { TakesTouches = true; }

  // The tabs of that content, the named one of which is chosen.
  void OpenTab(ViewModel::UIContentName content, const Str& tab);
  // Tabs that a screen gives. It is told of the chosen one by OnChangedCurrentTab, or by OnChangedCurrentSlot for tabs of the second
  // kind.
  void ChangeTab(UIElement& screen, const std::vector<TabInfo>& tabs, size_t chosen = 0);
  void SelectTab(size_t index);  // the first one if there are fewer
  // Called by the dots' trees.
  void SetRedDotNotify(const Str& tab, bool isActive, bool isRedDot) { Grid_Tab.SetDot(tab, isActive, isRedDot); }

  // Whether the menu opens once the last screen is closed.
  void SetOpenMenuWhenCloseWindow(bool isOpened) { opensMenu_ = isOpened; }

  void On(const UIEvent_ContentViewTab& event) override { ChangeTab(event.ContentsName); }
  void On(const UIEvent_InitTabByTable& event) override { ChangeTab(event.ContentName); }
  void On(const UIEvent_ClickTabByKey& event) override { Grid_Tab.Choose(event.Key); }
  void On(const UIEvent_ClickTabByIndexer& event) override { SelectTab(event.Index); }
  void On(const UIEvent_SetTabState& event) override { Grid_Tab.Mark(event.Key); }

  Use<GameObject> TabParent;
  Tabs Grid_Tab;
  Use<UIElement_SubTabView> SubTabs;
  Use<UIElement_TopBarView> Topbar;
  FIELDS(TabParent, Grid_Tab, SubTabs, Topbar)

 private:
  void ChangeTab(ViewModel::UIContentName content);
  void Show(ViewModel::UIContentName content, const std::vector<TabInfo>& tabs, Ptr<UIElement> owner = nullptr);
  void BindDots(bool isBound);  // to the tabs
  void Tell(const Str& tab);
  void SetTabDepth(int32_t depth);
  void Exit();
  void OnShowWindow() override;
  void OnHidden() override;
  void OnBeforeOpenChildElement(UIElement& screen) override;
  void OnOpenChildElement(UIElement& screen) override;
  void OnHideChildElement(UIElement& screen) override;

  ViewModel::UIContentName content_{};  // of the tabs
  engine::Live<UIElement> owner_;       // the screen that has brought them; null: the table
  bool opensMenu_ = true;
  struct Head {
    Str Title;
    ViewModel::UIContentName Content;
    bool HasTabs;
  };
  std::map<Str, Head> heads_;  // of the screens that are covered by now
};

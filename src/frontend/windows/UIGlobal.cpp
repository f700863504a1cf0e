#include "frontend/windows/UIGlobal.h"

#include <algorithm>

#include "base/OrderedMap.h"
#include "client/Account/CharacterInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "engine/Log.h"
#include "frontend/kit/Client.h"
#include "frontend/movies/TimeLinePlayer.h"
#include "frontend/shell/GameManager.h"
#include "frontend/windows/AllScreens.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/PanelManager.h"

namespace UIGlobal {

using engine::Live, engine::Log::Error;

namespace {

struct KnownWindow {
  WindowCategory Category{};
  WindowClass::Make Make = nullptr;
  Live<UIWindow> Made;
  float Closed = 0;  // seconds
};
struct KnownScreen {
  ScreenClass::Make Make = nullptr;
  const char* Window = nullptr;
  Live<UIElement> Made;
  float Closed = 0;
};
template <class T>
OrderedMap<Str, T>& Known() {
  static auto& all = *new OrderedMap<Str, T>;
  return all;
}

// Windows that were opened together.
struct OpenInfo {
  uint32_t Number;
  bool IsFocus;  // over a focus window
  WindowCategory Category;
  std::vector<Live<UIWindow>> Windows;

  bool Has(Ptr<const UIWindow> window) const {
    return std::any_of(Windows.begin(), Windows.end(), [&](const auto& each) { return window && each.get() == window.get(); });
  }
};

constexpr std::string_view kDungeonPopups = "UIWindow_DungeonPopUp", kLoading = "UIWindow_ZoneLoading";

std::vector<OpenInfo> openWindows;  // the oldest first
Live<UIWindow> focusWindow;
bool hasFocus;  // the others are out of sight, even if it was destroyed
uint32_t opened;
bool isZoneUIInit;

// Windows that were opened twice and closed once, or are gone, are none to close.
void ForgetClosed() {
  std::erase_if(openWindows, [](const OpenInfo& each) {
    return std::none_of(each.Windows.begin(), each.Windows.end(), [](const auto& window) { return window && window->IsWanted(); });
  });
}
// Then only these can be seen, and closed one by one.
bool IsFocusActive() {
  return std::any_of(openWindows.begin(), openWindows.end(), [](const OpenInfo& each) { return each.IsFocus; });
}

void AddOpenWindows(WindowCategory category, std::vector<Live<UIWindow>> windows) {
  if (category != WindowCategory::Ignore) openWindows.push_back({++opened, !!focusWindow, category, std::move(windows)});
}
void RemoveOpenWindow(const OpenInfo& info) {
  std::erase_if(openWindows, [number = info.Number](const OpenInfo& each) { return each.Number == number; });
}

// The newest of its kind covers the others.
int32_t DepthOf(const UIWindow& opened) {
  using enum WindowCategory;
  switch (opened.windowCategory) {
    case MainUI:
    case BarrackUI:
      return 0;
    case LoadingUI:
      return 400'000;
    case SystemPopupUI:
      return 500'000;
    case HibernateUI:
    case Ignore:
      return 600'000;
    default:
      break;
  }
  int32_t depth = 0;
  for (const OpenInfo& info : openWindows)
    for (const auto& window : info.Windows)
      if (window && window.get() != &opened && (info.Category == Normal || info.Category == MenuUI))
        depth = std::max(depth, window->Object().GetComponent<engine::Panel>()->Depth);
  return depth + 1000;
}

void Show(UIWindow& window, bool backToMain) {
  ForgetClosed();
  if (backToMain) {
    std::vector<Str> others;
    for (const OpenInfo& info : openWindows)
      if (info.IsFocus == IsFocusActive() && info.Category == WindowCategory::Normal && info.Windows.front() &&
          !info.Has(FindWindow(kDungeonPopups)))
        others.push_back(info.Windows.front()->Object().Name);
    for (const Str& other : others) CloseWindow(other, {.WithScreens = false, .WithHooks = false, .IsForced = true});
  }
  if (!window.IsOpen()) window.Object().GetComponent<engine::Panel>()->Depth = window.Depth != 0 ? window.Depth : DepthOf(window);
  window.Active();
}

}  // namespace

bool IsWindow(std::string_view name) { return Known<KnownWindow>().contains(name); }

Ptr<UIWindow> FindWindow(std::string_view name) {
  const KnownWindow* known = Known<KnownWindow>().Find(name);
  return known ? known->Made.get() : nullptr;
}

Ptr<UIWindow> FindOrCreateWindow(std::string_view name) {
  KnownWindow* known = Known<KnownWindow>().Find(name);
  if (!known) return Error(Format("There is no window \"{0}\".", name)), nullptr;
  if (!known->Made) {
    GameObject& object = GameObject::Create(name, &engine::Root::Window());
    object.Active(false);
    object.AddComponent<engine::Panel>();
    UIWindow& window = known->Make ? known->Make(object) : engine::Attach<UIWindow>(object, name);
    window.windowCategory = known->Category;
    known->Made = &window;
  }
  return known->Made.get();
}

bool IsOpen(std::string_view window) {
  const auto found = FindWindow(window);
  return found && found->IsOpen();
}

Ptr<UIElement> FindElement(std::string_view screen) {
  const KnownScreen* known = Known<KnownScreen>().Find(screen);
  return known ? known->Made.get() : nullptr;
}
bool IsScreenOpen(std::string_view screen) {
  const auto found = FindElement(screen);
  return found && found->IsActive();
}

// Opening.

Ptr<UIWindow> OpenWindow(std::string_view name, bool backToMain) {
  const auto window = FindOrCreateWindow(name);
  if (!window) return nullptr;
  Show(*window, backToMain);
  AddOpenWindows(window->windowCategory, {window});
  return window;
}

void OpenWindowByCategory(WindowCategory category) {
  std::vector<Live<UIWindow>> windows;
  for (const auto& [name, known] : Known<KnownWindow>()) {
    if (known.Category != category) continue;
    const auto window = FindOrCreateWindow(name);
    if (name != kDungeonPopups) {
      windows.push_back(window);
      Show(*window, false);
    } else if (client().IsDungeon()) {
      OpenWindow(name);
    } else {
      CloseWindow(name, {.WithHooks = false, .IsForced = true});
    }
  }
  AddOpenWindows(category, windows);
}

namespace {

Ptr<UIElement> OpenElement(std::string_view name, Ptr<const AnyEvent> message, Opening how) {
  KnownScreen* screen = Known<KnownScreen>().Find(name);
  if (!screen) return Error(Format("There is no screen \"{0}\".", name)), nullptr;
  const auto window = FindOrCreateWindow(screen->Window);
  if (!window) return nullptr;
  if (!screen->Made) {
    GameObject& object = GameObject::Create(name, &window->Object());
    object.Active(false);
    screen->Made = &screen->Make(object);
  }
  if (!window->IsOpen()) {
    Show(*window, how.BackToMain);
    AddOpenWindows(window->windowCategory, {window});
    window->IsWarp = window->windowCategory != WindowCategory::MainUI;  // those belong to the field, and stay
  }
  window->Open(*screen->Made, message, how);
  return screen->Made.get();
}

}  // namespace

// Closing.

bool CloseWindow(std::string_view name, Closing how) {
  using enum WindowCategory;
  const auto window = FindWindow(name);
  if (!window) return false;
  if (!how.IsForced) {
    const bool hasNobody = client().FamilyData && client().FamilyData->Chars->All().empty();
    if (window->windowCategory == BarrackUI || (hasNobody && name == "UIWindow_CreateCharacter")) return GameManager::AskLogout(), false;
    if (window->windowCategory == MainUI) {
      client().IsDungeon() ? GameManager::AskToDungeonEnd() : GameManager::AskToReturnBarrack();
      return false;
    }
  }
  const auto close = [&](UIWindow& each) {
    if (how.WithScreens) each.PopAll(how.WithHooks);
    return each.InActive(how.WithHooks, how.IsForced);
  };
  if (window->windowCategory == Ignore) return close(*window), true;

  ForgetClosed();
  const OpenInfo* found = nullptr;
  for (const bool isFocus : {false, true})
    for (const OpenInfo& info : openWindows)
      if (info.IsFocus == isFocus && info.Has(window) && (how.FindsAll || isFocus == IsFocusActive())) found = &info;
  if (!found) return false;
  if (focusWindow && found->Has(focusWindow.get())) return false;  // it goes when what it shows is over
  const OpenInfo info = *found;
  for (const auto& each : info.Windows)
    if (each && close(*each)) RemoveOpenWindow(info);
  return true;
}

bool CloseElement(std::string_view window, std::string_view screen) {
  const auto found = FindWindow(window);
  if (!found || !found->CloseTargetElement(screen)) return false;
  if (found->IsWarpEnd()) CloseWindow(window);
  return true;
}
bool CloseElement(UIElement& screen) {
  const auto window = screen.ParentWindow();
  return window && CloseElement(window->Object().Name, screen.Object().Name);
}

void CloseAllUI(bool doNotCloseFocusWindow) {
  SystemPopup::CloseAll();
  if (!doNotCloseFocusWindow) CloseFocusWindow();
  for (const OpenInfo& info : std::vector(openWindows))
    if (!info.IsFocus && info.Category != WindowCategory::BarrackUI && info.Category != WindowCategory::LoadingUI)
      for (const auto& window : info.Windows)
        if (window) CloseWindow(window->Object().Name, {.WithHooks = false, .IsForced = true});
}

void CloseAllBut(std::initializer_list<std::string_view> kept) {
  for (const auto& [name, known] : Known<KnownWindow>())
    if (std::find(kept.begin(), kept.end(), std::string_view(name)) == kept.end()) CloseWindow(name, {.IsForced = true});
}

void CloseAllElementExceptMainUI(bool ignoreSysPopupClose) {
  for (const std::string_view name : {"UIWindow_WorldMap", "UIWindow_ItemLog", "UIWindow_ContentView", "UIWindow_Menu", "UIWindow_Event"})
    if (IsOpen(name)) CloseWindow(name, {.WithScreens = name != "UIWindow_Menu", .WithHooks = name != "UIWindow_Menu"});
  CloseElement("UIWindow_Map", "ZoneMap");
  if (!ignoreSysPopupClose) SystemPopup::CloseAll();
}

void CloseUnused(float seconds) {
  constexpr float kLifeTime = 10;
  const auto grow = [seconds](auto& known, bool isUsed) {
    if (isUsed || known.Closed < kLifeTime) {
      known.Closed = isUsed ? 0 : known.Closed + seconds;
    } else {
      known.Closed = 0;
      known.Made->Object().Destroy();
    }
  };
  // The others are made with the field or the lobby, and live with them.
  for (auto& [name, known] : Known<KnownWindow>())
    if (known.Made && known.Category == WindowCategory::Normal) grow(known, known.Made->IsWanted());
  for (auto& [name, known] : Known<KnownScreen>())
    if (known.Made) {
      const auto window = known.Made->ParentWindow();
      grow(known, known.Made->Object().Active() || (window && window->Holds(*known.Made)));
    }
}

// Focus windows.

bool FocusWindowIsOpened() { return !!focusWindow; }

Ptr<UIWindow> OpenFocusWindow(std::string_view name, std::string_view screen) {
  using enum WindowCategory;
  CloseFocusWindow();
  const auto focus = FindOrCreateWindow(name);
  if (!focus) return nullptr;
  for (const OpenInfo& info : std::vector(openWindows)) {
    if (info.Category == MainUI) CloseElement("UIWindow_Map", "ZoneMap");
    if (info.Category == MainUI || info.Category == LoadingUI || info.Category == SystemPopupUI || info.Category == HibernateUI) continue;
    for (const auto& window : info.Windows) {
      if (!window) continue;
      window->PopAll(false);
      if (window->InActive(true, true)) RemoveOpenWindow(info);
    }
  }
  focusWindow = focus;
  hasFocus = true;
  if (screen.empty() ? !OpenWindow(name) : !OpenElement(screen, nullptr, {})) return CloseFocusWindow(), nullptr;
  SystemPopup::ShowAll(!screen.empty());
  for (const OpenInfo& info : openWindows) {
    if (info.IsFocus || (!screen.empty() && (info.Category == SystemPopupUI || info.Category == HibernateUI))) continue;
    for (const auto& window : info.Windows)
      if (window && window.get() != focus.get()) window->SetActiveWindow(false);
  }
  return focus;
}

void CloseFocusWindow() {
  if (!std::exchange(hasFocus, false)) return;
  SystemPopup::ShowAll(true);
  const Live<UIWindow> focus = std::exchange(focusWindow, nullptr);
  for (const OpenInfo& info : std::vector(openWindows))
    for (const auto& window : info.Windows) {
      if (!window) continue;
      if (!info.IsFocus) {
        window->SetActiveWindow(true);
      } else if (window.get() != focus.get()) {
        window->PopAll(false);
        window->InActive(false, true);
      }
    }
  std::erase_if(openWindows, [](const OpenInfo& each) { return each.IsFocus; });
  if (focus) focus->InActive(true, true);
}

// The back key.

bool IsSomethingOpen() {
  ForgetClosed();
  // The field's own windows may have a screen, too, such as the map.
  const auto isCovering = [](const Live<UIWindow>& window) {
    const auto top = window && window->IsOpen() ? window->Peek() : nullptr;
    return top && top->TakesTouches;
  };
  return std::ranges::any_of(openWindows, [&](const OpenInfo& each) {
    return each.Category == WindowCategory::Normal || each.Category == WindowCategory::MenuUI ||
           (each.Category == WindowCategory::MainUI && std::ranges::any_of(each.Windows, isCovering));
  });
}

Ptr<GameObject> TopObject() {
  Ptr<GameObject> top;
  for (const OpenInfo& info : openWindows)
    for (const auto& window : info.Windows) {
      if (!window || !window->IsOpen()) continue;
      if (const auto screen = window->Peek())
        top = &screen->Object();
      else if (info.Category == WindowCategory::Normal || info.Category == WindowCategory::MenuUI)
        top = &window->Object();
    }
  return top;
}

void CloseTopUI() {
  if (const auto player = client().Player; player && !player->IsAlive()) return;
  if (SystemPopup::CloseTop()) return;
  ForgetClosed();
  const OpenInfo* top = nullptr;
  for (const OpenInfo& info : openWindows)
    if (info.IsFocus == IsFocusActive()) top = &info;
  if (!top || top->Category == WindowCategory::LoadingUI) return;
  const OpenInfo info = *top;
  bool hasScreens = false;
  for (const auto& window : info.Windows) {
    if (!window || window->ElementStackCount() == 0) continue;
    hasScreens = true;
    if (window.get() == focusWindow.get()) continue;
    window->Pop();
    if (window->IsWarpEnd()) CloseWindow(window->Object().Name);
  }
  if (!hasScreens && !info.Windows.empty() && info.Windows.front()) CloseWindow(info.Windows.front()->Object().Name);
}

// Between two zones.

bool IsZoneUIInit() { return isZoneUIInit; }
void OnZoneChange() {
  if (!IsOpen(kLoading)) OpenWindow(kLoading);
  isZoneUIInit = false;
  CloseAllUI();
}
void ZoneUIInit() {
  const bool hasMovie = TimeLinePlayer::IsPlay();
  if (!hasMovie) CloseAllUI();
  CloseWindow(kLoading, {.WithScreens = false, .FindsAll = true});
  GameManager::ToDoChannelInfoUpdate();
  UIPanelManager::Begin();
  if (!hasMovie) {
    OpenWindowByCategory(WindowCategory::MainUI);
    OpenUI::OpenEventViewOnlyFromZoneInit();
  }
  isZoneUIInit = true;
}

std::vector<Str> AllScreens(bool areOfHouse) {
  std::vector<Str> names;
  for (const auto& [name, known] : Known<KnownScreen>()) {
    const KnownWindow* window = Known<KnownWindow>().Find(known.Window);
    if (window && (window->Category == WindowCategory::BarrackUI) == areOfHouse) names.push_back(name);
  }
  std::ranges::sort(names);
  return names;
}

}  // namespace UIGlobal

namespace kit {

using UIGlobal::Known, UIGlobal::KnownScreen, UIGlobal::KnownWindow;

ScreenClass::ScreenClass(Make make, const char* name, const char* window) { Known<KnownScreen>()[name] = {make, window, {}}; }
WindowClass::WindowClass(const char* name, WindowCategory category, Make make) { Known<KnownWindow>()[name] = {category, make, {}}; }

Ptr<UIElement> Open(std::string_view screen, Opening how) { return UIGlobal::OpenElement(screen, nullptr, how); }
Ptr<UIElement> Open(std::string_view screen, const AnyEvent& message, Opening how) { return UIGlobal::OpenElement(screen, &message, how); }

void SendTo(std::string_view name, const AnyEvent& event) {
  const auto window = UIGlobal::FindWindow(name);
  if (!window) return;
  event.TellTo(*window);
  UIElement::Tell(window, event);
}
void Broadcast(const AnyEvent& event) {
  for (const auto& [name, window] : Known<KnownWindow>())
    if (window.Made) event.TellTo(*window.Made);
  UIElement::Tell(nullptr, event);
}

}  // namespace kit

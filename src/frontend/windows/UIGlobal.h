// All windows, which of them are open, and in which order they close. A window is known by the name of its class.
//
// While a focus window is open, the others wait out of sight, and come back when it closes.
#pragma once

#include <initializer_list>

#include "frontend/windows/Window.h"

namespace UIGlobal {

bool IsWindow(std::string_view name);
// Null if nobody has asked for it yet.
Ptr<UIWindow> FindWindow(std::string_view name);
template <class T>
Ptr<T> FindWindow() {
  return static_cast<T*>(FindWindow(engine::ClassName<T>()).get());
}
Ptr<UIWindow> FindOrCreateWindow(std::string_view name);
Ptr<UIElement> FindElement(std::string_view screen);
bool IsOpen(std::string_view window);
bool IsScreenOpen(std::string_view screen);  // and nothing hides it

Ptr<UIWindow> OpenWindow(std::string_view name, bool backToMain = false);
template <class T>
Ptr<T> OpenWindow(bool backToMain = false) {
  return static_cast<T*>(OpenWindow(engine::ClassName<T>(), backToMain).get());
}
// All windows of the category as one, which also close together.
void OpenWindowByCategory(WindowCategory category);

struct Closing {
  bool WithScreens = true;  // else they are still there when it opens again
  bool WithHooks = true;    // OnHideWindow and the screens' OnClose
  bool IsForced = false;    // without asking anybody
  bool FindsAll = false;    // also behind a focus window
};
// False if it stays or wasn't open. The field's and the lobby's main windows ask the player whether to leave instead.
bool CloseWindow(std::string_view name, Closing how = {});
void CloseAllUI(bool doNotCloseFocusWindow = false);
void CloseAllBut(std::initializer_list<std::string_view> kept);
void CloseAllElementExceptMainUI(bool ignoreSysPopupClose = false);

// False if it isn't one of its window's open screens.
bool CloseElement(UIElement& screen);
bool CloseElement(std::string_view window, std::string_view screen);

// With a screen of that window, or on its own. Null if that can't be done.
Ptr<UIWindow> OpenFocusWindow(std::string_view name, std::string_view screen = {});
void CloseFocusWindow();
bool FocusWindowIsOpened();

// The back key.
void CloseTopUI();
// It would close more than the field's own windows.
bool IsSomethingOpen();
// The newest screen that can be seen, or window that has none. Null if there are only the field's own windows.
Ptr<GameObject> TopObject();

// Windows and screens that nobody has opened for ten seconds go; they are made anew when somebody does. In each frame.
void CloseUnused(float seconds);

// Between two zones: behind a picture, which the new one closes.
void OnZoneChange();
void ZoneUIInit();
bool IsZoneUIInit();

}  // namespace UIGlobal

namespace kit {

// To all windows and their screens; to one window and its screens. Hidden ones hear it too.
void Broadcast(const AnyEvent& event);
void SendTo(std::string_view window, const AnyEvent& event);

}  // namespace kit

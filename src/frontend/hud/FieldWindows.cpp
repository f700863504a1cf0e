// The windows that lie over the field. Their layouts say what they hold; each part of it that has code is a screen of its own, marked
// LAYOUT_CLASS. A window that does more than hold its screens is a class instead of a line here.
#include "frontend/windows/Window.h"

HOST_WINDOW(UIWindow_Joystick, MainUI);
HOST_WINDOW(UIWindow_Map, MainUI);
HOST_WINDOW(UIWindow_Chat, MainUI);
HOST_WINDOW(UIWindow_ItemLog, Normal);

struct UIWindow_DungeonPopUp final : UIWindow {
  UIWindow_DungeonPopUp() { Depth = 400; }  // over the news of what was won
};
WINDOW(UIWindow_DungeonPopUp, MainUI);

// The windows that lie over the field. Their layouts say what they hold; each part of it that has code is a screen of its own, marked
// LAYOUT_CLASS. A window that does more than hold its screens is a class instead of a line here.
#include "frontend/kit/Screen.h"

HOST_WINDOW(UIWindow_Joystick, MainUI);
HOST_WINDOW(UIWindow_Map, MainUI);
HOST_WINDOW(UIWindow_Chat, MainUI);
HOST_WINDOW(UIWindow_ChatDisplay, MainUI);
HOST_WINDOW(UIWindow_DungeonPopUp, MainUI);
HOST_WINDOW(UIWindow_Hud, Ignore);

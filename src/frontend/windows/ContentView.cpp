#include "frontend/kit/Screen.h"

HOST_WINDOW(UIWindow_ContentView, Normal);

#include "frontend/shell/NetworkConnectionChecker.h"

#include "engine/Application.h"
#include "frontend/shell/ServerList.h"

// Servers on this machine need no network.
bool NetworkConnectionChecker::Check() { return !ServerList::Local.WaitQueue.empty() || engine::Application::IsInternetReachable(); }

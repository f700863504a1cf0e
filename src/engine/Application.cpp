#include "engine/Application.h"

#include <ifaddrs.h>
#include <net/if.h>

#include <fstream>
#include <iterator>
#include <string>
#include <utility>

namespace engine {

Str Application::Version = "", Application::DataPath = "", Application::SavedPath = "";
Application::PlatformKind Application::Platform{};
base::Event<bool> Application::OnPause;
base::Event<> Application::OnQuit;

namespace {
bool isPaused = false, isQuitting = false;
}

void Application::Pause(bool paused) {
  if (std::exchange(isPaused, paused) != paused) OnPause(paused);
}

void Application::Quit() {
  if (isQuitting) return;
  isQuitting = true;
  OnQuit();
}
bool Application::IsQuitting() { return isQuitting; }

bool Application::IsInternetReachable() {
  ifaddrs* all = nullptr;
  if (getifaddrs(&all)) return false;
  bool found = false;
  for (const ifaddrs* each = all; each && !found; each = each->ifa_next)
    found = each->ifa_addr && (each->ifa_flags & IFF_RUNNING) && !(each->ifa_flags & IFF_LOOPBACK) &&
            (each->ifa_addr->sa_family == AF_INET || each->ifa_addr->sa_family == AF_INET6);
  freeifaddrs(all);
  return found;
}

Str Resources::LoadText(const Str& path) {
  std::ifstream in(std::string(Application::DataPath.view()) + "/resources/" + path.c_str(), std::ios::binary);
  if (!in) return {};
  return std::string{std::istreambuf_iterator<char>(in), {}};
}

}  // namespace engine

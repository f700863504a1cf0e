#include "engine/Device/Device.h"

#include <SDL2/SDL.h>
#include <sys/sysinfo.h>
#include <sys/utsname.h>
#include <unicode/coll.h>
#include <unicode/locid.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <memory>
#include <string>

#include "base/Format.h"
#include "engine/Application.h"

namespace engine {
namespace {

std::string clipboard;
bool staysAwake = false;
int32_t sceneWidth = 0, frameRate = 60;

// Reads a value of the system's first battery.
std::string ReadBattery(const char* what) {
  std::error_code error;
  for (const auto& entry : std::filesystem::directory_iterator("/sys/class/power_supply", error)) {
    std::string kind, value;
    std::ifstream(entry.path() / "type") >> kind;
    if (kind != "Battery") continue;
    std::getline(std::ifstream(entry.path() / what), value);
    return value;
  }
  return {};
}

}  // namespace

float Device::Battery() {
  const std::string percent = ReadBattery("capacity");
  return percent.empty() ? -1 : std::strtof(percent.c_str(), nullptr) / 100;
}
Device::PowerState Device::Power() {
  const std::string state = ReadBattery("status");
  if (state == "Not charging") return PowerState::NotCharging;
  PowerState known = PowerState::Unknown;
  TryParseEnum(state, known);
  return known;
}
Device::NetworkKind Device::Network() { return Application::IsInternetReachable() ? NetworkKind::Local : NetworkKind::None; }

// Without a window there is still a clipboard, of this program alone.
Str Device::Clipboard() {
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return clipboard;
  char* text = SDL_GetClipboardText();
  const Str copy(text ? text : "");
  SDL_free(text);
  return copy;
}
void Device::Clipboard(const Str& text) {
  clipboard = text.view();
  if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(clipboard.c_str());
}

bool Device::StaysAwake() { return staysAwake; }
void Device::StaysAwake(bool value) {
  staysAwake = value;
  if (SDL_WasInit(SDL_INIT_VIDEO)) value ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}
int32_t Device::SceneWidth() { return sceneWidth; }
void Device::SceneWidth(int32_t pixels) { sceneWidth = std::max(pixels, 0); }
int32_t Device::FrameRate() { return frameRate; }
void Device::FrameRate(int32_t value) { frameRate = std::max(value, 1); }

int64_t Device::MemoryMegabytes() {
  struct sysinfo info;
  return sysinfo(&info) ? 0 : static_cast<int64_t>(info.totalram) * info.mem_unit >> 20;
}
int64_t Device::UsedMemoryMegabytes() {
  int64_t whole = 0, here = 0;
  std::ifstream("/proc/self/statm") >> whole >> here;
  return here * sysconf(_SC_PAGESIZE) >> 20;
}

Str Device::Language() { return icu::Locale::getDefault().getLanguage(); }
Str Device::Region() { return icu::Locale::getDefault().getCountry(); }

Str Device::Graphics = "";
Str Device::Description() {
  utsname system{};
  uname(&system);
  std::string processor;
  std::ifstream list("/proc/cpuinfo");
  while (std::getline(list, processor) && !processor.starts_with("model name")) {
  }
  const size_t colon = processor.find(": ");
  return Format("{0} {1}\n{2}\n{3}", system.sysname, system.release,
                colon == std::string::npos ? std::string(system.machine) : processor.substr(colon + 2), Graphics);
}

int32_t Device::CompareTexts(std::string_view a, std::string_view b) {
  UErrorCode error = U_ZERO_ERROR;
  static const std::unique_ptr<icu::Collator> order(icu::Collator::createInstance(icu::Locale::getUS(), error));
  const auto piece = [](std::string_view text) { return icu::StringPiece(text.data(), static_cast<int32_t>(text.size())); };
  if (order) return order->compareUTF8(piece(a), piece(b), error);
  return a.compare(b);
}

Str Device::PictureFolder(std::string_view album) {
  const char* home = std::getenv("HOME");
  return Format("{0}/Pictures/{1}", home ? home : ".", album);
}
bool Device::OpenAddress(const Str& address) {
  const std::string_view text = address;
  return (text.starts_with("https://") || text.starts_with("http://")) && SDL_OpenURL(address.c_str()) == 0;
}

}  // namespace engine

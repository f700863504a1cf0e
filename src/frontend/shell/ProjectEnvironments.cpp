#include "frontend/shell/ProjectEnvironments.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Text.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Log.h"
#include "engine/PlayerPrefs.h"

namespace ProjectEnvironments {

Str ServerListUrl = "", Drubek_AppToken = "", PushSenderId = "", PublisherGameId = "", PublisherHomePage = "";

bool IsRegionBlock(std::string_view country) {
  engine::Log::Message(Format("Check the blocked country - ClassName({0})", BuildSymbol::CurrentBuildSymbol));
  const auto row = IES::IESTableManager::GetClass("RegionBlock", BuildSymbol::CurrentBuildSymbol);
  if (row && IES::GetStringArray(*row, "BlockList").Contains(country)) return true;
  const Str list = engine::PlayerPrefs::GetString("RegionBlockList");
  return std::ranges::any_of(Split(list.view(), ','), [&](std::string_view part) {
    const auto names = Split(part, ';');
    return std::ranges::find(names, country) != names.end();
  });
}

}  // namespace ProjectEnvironments

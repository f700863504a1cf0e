// What a player has discovered.
#pragma once

#include "base/Str.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components {

class FocPlayWikiChecker : public FOComponent {
 public:
  void Load(const Seq<PlayWikiData>& wiki) {}
  bool FindDistrictObj(std::string_view name) { return {}; }
  // Whether the player has discovered it; the category is one of PlayWikiMsg.
  bool IsFind(std::string_view category, std::string_view name) { return {}; }
  void OnReceiveWikiMsg(std::string_view kind, std::string_view name) {}
};

}  // namespace ZoneServerLib::Components

// Categories of the collection wiki, the record of what a family has discovered.
#pragma once

#include <cstdint>
#include <string_view>

#include "base/Enum.h"

namespace ServiceCommon {

ENUM(EPlayWikiCategory, uint8_t, ItemWiki = 1, MonsterWiki, NpcWiki, QuestWiki, ZoneWiki, CollectingResourceWiki, DistrictObjWiki,
     WarpStatueWiki);

namespace PlayWiki {
// Throws ArgumentError for a text that names none.
EPlayWikiCategory ParseNameToEnum(std::string_view name);
}  // namespace PlayWiki

}  // namespace ServiceCommon

// Tables of the places where items and monsters are found, built from the drops of monsters
// and the monsters of zones: "ItemInfo", "MonsterInfo" and "ZoneInfo". They are
// registered beside the loaded tables, once; a second call changes nothing.
#pragma once

#include "data/IES/Fwd.h"

namespace ServiceCommon::DropInfo {

// `save` also writes them as XML files.
void InitDropInfo(bool save = false);
void InitItemMonDropInfo(bool save = false);
void InitZoneInfo(bool save = false);

}  // namespace ServiceCommon::DropInfo

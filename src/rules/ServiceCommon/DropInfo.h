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

// The first zone in which the thing grows or lies, by its row of "ItemInfo"; null if it is nowhere to be gathered.
Ptr<IES::IESClass> ZoneToGather(const IES::IESClass& itemInfo);

}  // namespace ServiceCommon::DropInfo

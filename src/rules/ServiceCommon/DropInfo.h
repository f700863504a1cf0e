// Tables that tell where things are to be found, made from those that say what each monster
// drops and what each zone spawns: "ItemInfo", "MonsterInfo" and "ZoneInfo". They are
// registered beside the loaded tables, once; a second call changes nothing.
#pragma once

namespace ServiceCommon::DropInfo {

// `save` also writes them as XML files.
void InitDropInfo(bool save = false);
void InitItemMonDropInfo(bool save = false);
void InitZoneInfo(bool save = false);

}  // namespace ServiceCommon::DropInfo

#include "frontend/house/RoomLoad.h"

#include "data/IES/IESTableManager.h"

using ClientLib::Family::EFurnitureType;

ToRoomMessage_Load MakeRoomLoad(const ClientLib::Family::FurnitureInventory::PiecesByGuid& pieces, int32_t room) {
  ToRoomMessage_Load load{.RoomId = room};
  const struct {
    const char *Group, *Otherwise;
    Str& Name;
  } surfaces[] = {{"Floor", "FloorTile_000", load.FloorTileName},
                  {"Wall", "WallTile_000", load.WallTileName},
                  {"FloorDecoration", "FloorDecoration_000", load.FloorDecorationName},
                  {"WallDecoration", "WallDecoration_000", load.WallDecorationName},
                  {"Outdoor", "Outdoor_000", load.OutdoorName}};
  for (const auto& [guid, piece] : pieces) {
    if (!piece || !IsInRoom(*piece, room)) continue;
    const Str name = piece->IES->ClassName();
    if (piece->Type != EFurnitureType::Surface) {
      load.Items.push_back(
          {guid, name, static_cast<int32_t>(piece->X), static_cast<int32_t>(piece->Y), WallOf(piece->Wall), piece->Direction});
      continue;
    }
    for (const auto& surface : surfaces)
      if (piece->IES->Group() == surface.Group) surface.Name = name;
  }
  if (room == ToRoomMessage_Load::kYard) return load;
  for (const auto& surface : surfaces)
    if (surface.Name.empty()) surface.Name = surface.Otherwise;
  const auto tile = IES::IESTableManager::GetClass("CustomizeRoomSurface", load.FloorTileName);
  load.FloorName = tile ? tile->GetStringOrDefault("Floor", "Floor_Basic") : Str("Floor_Basic");
  if (load.FloorName.empty()) load.FloorName = "Floor_Basic";
  load.WallName = "Wall_Basic";
  return load;
}

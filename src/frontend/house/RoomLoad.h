// Which furniture stands in which room: 0 to 19 are those of the house, 20 is the yard.
#pragma once

#include "client/Account/FurnitureInventory.h"
#include "frontend/house/RoomMessages.h"

// Each room has ten codes of places: its floor, and its walls behind that.
inline bool IsInRoom(const ClientLib::Family::Furniture& piece, int32_t room) {
  return piece.Wall >= room * 10 - 1 && piece.Wall <= room * 10 + 1;
}
// -1 is the floor, 0 and 1 are the walls.
inline int32_t WallOf(int32_t place) { return (place + 1) % 10 - 1; }

// With what covers its floor and walls; what nobody has chosen is as in a new house.
ToRoomMessage_Load MakeRoomLoad(const ClientLib::Family::FurnitureInventory::PiecesByGuid& pieces, int32_t room);

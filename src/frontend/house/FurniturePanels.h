// What opens over the house for a piece of furniture.
#pragma once

#include "client/Account/Furniture.h"

using ClientLib::Family::Furniture;

// Describes a piece of furniture: new, or as the family has it.
void ShowFurniture(Ptr<IES::IESClass> furniture);
void ShowFurniture(const Ref<Furniture>& piece);

// What the next level would bring, and how far the way there is. Nothing for furniture without levels.
void ShowNextLevel(const Ref<Furniture>& piece);
void ShowImprovement(const Ref<Furniture>& piece);

// Where it is to stand: one from the inventory, or one that is bought once it has a place.
struct PieceToPlace {
  Ref<Furniture> Piece;
  int32_t ToBuy = 0;  // its class id, without a piece
};
bool PlaceFurniture(const PieceToPlace& piece);

// Back into the inventory, with all that stands in the room.
void AskToClearRoom(int32_t room);

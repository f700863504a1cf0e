// Loot as it is picked up: its icon hops out of the ground, lies there for a moment and flies to the player's character.
#pragma once

#include "base/Str.h"
#include "client/Fwd.h"
#include "engine/Math.h"

namespace DropItem {

// An item that was won. Once it arrives, the player is told of it.
void Add(const Ref<ClientLib::ItemInstance>& item, engine::Vector3 place);
// Things that are only shown: an item by its row, coins by their picture.
void Add(const IES::IESClass& row, engine::Vector3 place);
void Add(const Str& path, const Str& icon, engine::Vector3 place, const Str& sound = "", float size = 1);

// The things fly on unseen while a cutscene plays.
void HideDropItemPanel();
void ShowDropItemPanel();

}  // namespace DropItem

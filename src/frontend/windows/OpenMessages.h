// What screens are opened with, where a name alone doesn't tell it.
#pragma once

#include "client/Account/ItemInstance.h"
#include "frontend/kit/Contents.h"

namespace UISystem {

struct UIOpenMessage {
  ViewModel::UIContentName ContentName{};
  Str Text;
};
struct RankingViewOpenMessage {
  ViewModel::UIContentName ContentName{};  // that opens it
  int32_t ContentsId = 0;
};
// A material that a recipe still needs.
struct CraftMaterialObtainInfoOpenMessage {
  Ptr<IES::IESClass> ItemIes, CraftIes;
  int32_t StackCount = 0, RequiredMaterialCountount = 0;
};

// For "Inventory": what opens beside the list, and the item that is chosen there.
struct InventoryOpenMessage {
  Str Panel;  // "LevelUp", "Reinforce", "Enchant", "Transcendence", "CharacterEquipInfo", "CardReinforce", "FamilyStorage" ...
  int32_t ItemHandle = -1;
};
// For "FellowRecruitmentPopup": the box that holds one of several fellows.
struct FellowRecruitMessage {
  Ref<ClientLib::ItemInstance> Box;
};
// For "Craft": what its list is to show.
struct CraftOpenMessage {
  Str Recipe;
};
// For "Dungeon": how far the way there is known.
struct DungeonQuestInfo {
  Str DungeonCategoryName, DungeonInfoName, DungeonEpisodeName, DungeonName;
  int32_t DungeonClassId = 0;
};

}  // namespace UISystem

using namespace UISystem;

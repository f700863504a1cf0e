// What screens are about, and the tutorial that belongs to each. The names are those of the tables' rows and of the family's flags.
#pragma once

#include <cstdint>

#include "base/Enum.h"

namespace ViewModel {

ENUM(UIContentName, int32_t, None, Ignore, Achievement, Inventory, CharacterEquipInfo, Craft, Quest, QuestList, LevelUp, MasterAchievement,
     Dungeon, CardReinforce, FamilyStorage, ItemBundleSell, BarrackShop, BarrackJukeBox, BarrackWallBoard, BarrackFriendWallBoard, Shop,
     Revelation, Ranking, Guild, Friend, SkillAbility);
ENUM(UIGroupName, int32_t, None, Guild, Popup);

// Which goods the bar above a screen counts.
ENUM(TopBarType, int32_t, Zone, Job, ZoneGuild, Barrack, BarrackShop, Dungeon, EventShop, Reinforce, Enchant, Transcendence, FamilyItem,
     RemovalEventShop, GachaShop);

}  // namespace ViewModel

namespace kit {

ENUM(Tutorial, int32_t, None, FieldAchievement, Achievement, Partner, Craft, QuestList, Event, CardReinforce, Job, Market, Inventory,
     MyFamilyInfo, DailyQuest, MasterAchievement, Rank, Guild, Friend, ItemInfo, Item_LevelUp, Item_Reinforce, Enchant, Fusion,
     Transcendence, Channel, QuestWarp, CameraMode, Revelation, BarrackCook, BarrackTask, BarrackStorageDisplay, DungeonUI, Shop, LootBox,
     ChallengeUI);

// Which backgrounds beside the window's safe area are there while a window or a screen is open.
ENUM(NotchOpenType, int32_t, None, LeftActive, LeftActive_RightOff, RightActive, RightActive_LeftOff, AllActive, AllOff);

}  // namespace kit

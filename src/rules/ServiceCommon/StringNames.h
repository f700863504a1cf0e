// Small enumerations and names of channels, queues and messages between processes.
#pragma once

#include <cstdint>

#include "base/Enum.h"
#include "rules/Names.h"

namespace ServiceCommon {

namespace StringNames {
// How an item came into being.
ENUM(EItemBorn, uint8_t, Drop, Craft);

// Where a zone's channels run, its row's "ChannelType": in this process, on a remote zone server, or either.
ENUM(ChannelType, uint8_t, PrivateOnly, PublicOnly, BothAvailable);

// Answer of the login's wait queue.
ENUM(EWaitQueueState, int32_t, None, StartWait, KeepWait, EndWait, InvalidTokenError, InvalidWorldError, InternalError, NotFoundWorld,
     NotServiceTime, MaxQueue);

// Names of the collection wiki's categories; see PlayWiki.h.
namespace PlayWikiStr {
NAMES(CollectingResourceWiki, DistrictObjWiki, MonsterWiki, NpcWiki, ItemWiki, QuestWiki, WarpStatueWiki, ZoneWiki);
}

// Kinds of messages between server processes.
namespace RedisChannelType {
NAMES(KickOut, Notice, AddDungeon);
}

// Where the queue inside this process sends "AddDungeon".
namespace MockMQType {
NAMES(FieldMapManager);
}
}  // namespace StringNames

namespace Util {
// Family properties that cheat commands set and the dungeon screens read.
namespace CheatUtil {
NAMES(DungeonConditionUnlock, Cheat_ReinforceRate, Cheat_DungeonRewardRate);
}

// The two places where a piece of furniture can be.
namespace FurnitureLocation {
NAME(Barrack, "barrack");
NAME(Inventory, "Inven");
}  // namespace FurnitureLocation
}  // namespace Util

}  // namespace ServiceCommon

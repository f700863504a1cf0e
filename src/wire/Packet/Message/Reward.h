// Rewards on the field and in local play, uncovered maps, the collection wiki.
#pragma once

#include "base/Dict.h"
#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Seq.h"
#include "wire/Packet/Message/DataObject.h"
#include "wire/Packet/PKS_BASE.h"

namespace Packet::Message {

struct PKS_CZ_MAPFOG_OPENED_GROUP : PKS_BASE {
  int32_t mapFogZoneId{};
  FIELDS(mapFogZoneId)
};

// targetHandle: where it came from, or the player. rewardProperties: Exp, JobExp, GameMoney.
struct PKS_ZC_REWARD : PKS_BASE {
  int32_t targetHandle{};
  Seq<PKS_ZC_PROPERTY> rewardProperties{empty};
  Dict<int32_t, int32_t> rewardItems{empty};
  bool LuckyFinish{};
  FIELDS(targetHandle, rewardProperties, rewardItems, LuckyFinish)
};

struct PKS_CZ_MAPFOG : PKS_BASE {
  int32_t mapZoneId{};
  FIELDS(mapZoneId)
};

// updateGroupId: the fog group, 0 for none.
struct PKS_ZC_MAPFOG_UPDATE : PKS_BASE {
  ENUM(STATE, int32_t, UPDATE_GROUPID, COMPLETE, INVALID_GROUPID, DUPLICATE_GROUPID, NOT_FOUND_CURRENT_FIELDMAP, NOT_FOUND_MAPFOGDATA,
       FAILED_NOT_COLLISION);
  STATE state{};
  int32_t mapZoneId{};
  bool isComplete{};
  int32_t updateGroupId{};
  FIELDS(state, mapZoneId, isComplete, updateGroupId)
};

// For each category: the page's class id to the bits of its entries found; -1 when all are.
struct PKS_ZC_PLAY_WIKI_UPDATE : PKS_BASE {
  ENUM(CATEGORY, uint8_t, COLLECTING, DISTRICT, ITEM, MONSTER, NPC, QUEST, WARP, MAP);
  Dict<CATEGORY, Dict<int32_t, int32_t>> typePageValues{empty};
  FIELDS(typePageValues)
};

// The earnings in local play since StartTime (ticks of 100 ns since year 1, UTC).
struct PKS_ZC_LOCAL_REWARDS_INIT : PKS_BASE {
  int64_t StartTime{};
  int32_t Exp{}, JobExp{}, GameMoney{}, Equip_Item{}, Material_Normal{}, Material_Rare{}, Level{};
  FIELDS(StartTime, Exp, JobExp, GameMoney, Equip_Item, Material_Normal, Material_Rare, Level)
};

// The new total of one of these earnings, and the increase.
struct PKS_ZC_LOCAL_REWARDS_UPDATE : PKS_BASE {
  Str PropName;
  int32_t Value{}, AddValue{};
  FIELDS(PropName, Value, AddValue)
};

struct PKS_CZ_GET_REST_POINT_REWARD : PKS_BASE {
  NO_FIELDS
};

struct PKS_ZC_GET_REST_POINT_REWARD : PKS_BASE {
  ENUM(RESULT, int32_t, SUCCESS, FAILED);
  RESULT result{};
  int32_t resultPoint{};
  FIELDS(result, resultPoint)
};

}  // namespace Packet::Message

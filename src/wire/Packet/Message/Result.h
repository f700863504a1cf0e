// Results of dungeons, battlegrounds and field bosses.
#pragma once

#include "base/Dict.h"
#include "base/Fields.h"
#include "base/Seq.h"
#include "wire/Packet/PKS_BASE.h"

namespace Packet::Message {

// usedFee: entries used of the dungeon's category.
struct PKS_ZC_DUNGEON_REWARD : PKS_BASE {
  int32_t dungeonClassId{};
  double elapsedTime{};
  // Both map a text key to a count, unlike the item dictionaries keyed by integer handles.
  Dict<Str, int32_t> rewardItem, rewardItemHost;
  bool firstClear{};
  int32_t usedFee{}, rewardGameMoney{}, rewardExp{}, rewardJobExp{};
  // A signed 8-bit value, narrower than the other numbers here; a rank above 127 would not fit.
  int8_t rewardRankValue{};
  FIELDS(dungeonClassId, elapsedTime, rewardItem, rewardItemHost, firstClear, usedFee, rewardGameMoney, rewardExp, rewardJobExp,
         rewardRankValue)
};

// Repeats the first fields of PKS_ZC_DUNGEON_REWARD but leaves out money and experience and adds
// points. The two share no base beyond PKS_BASE, so a change to common fields must be made in
// both.
struct PKS_ZC_RANK_DUNGEON_REWARD : PKS_BASE {
  int32_t dungeonClassId{};
  double elapsedTime{};
  Dict<Str, int32_t> rewardItem, rewardItemHost;
  bool firstClear{};
  int32_t usedFee{};
  int8_t rewardRankValue{};
  int32_t RankPoint{}, TotalPoint{}, HighScorePoint{};
  bool hasToWinPose{};
  FIELDS(dungeonClassId, elapsedTime, rewardItem, rewardItemHost, firstClear, usedFee, rewardRankValue, RankPoint, TotalPoint,
         HighScorePoint, hasToWinPose)
};

// members: family name to points, best first; their order is the ranking.
struct PKS_ZC_SANCTUMWAR_RESULT : PKS_BASE {
  struct SanctumWarTeam {
    bool Win{};
    int32_t Point{}, Kill{}, Death{};
    // Place follows from position, so keep the entries in order: {"A": 90, "B": 70} puts A first.
    // Rebuilding this in a container that reorders its keys would lose the ranking.
    Dict<Str, int32_t> members;
    FIELDS(Win, Point, Kill, Death, members)
  };
  int32_t dungeonClassId{};
  // Clone copies each of these by name; a further team reference needs its own line there, or the
  // copies would share it.
  Ref<SanctumWarTeam> Goddess, Demon, Human;
  int32_t exp{}, jobExp{}, gameMoney{};
  Dict<Str, int32_t> firstClearItemList, rewardItem;
  int32_t usedFee{};
  FIELDS(dungeonClassId, Goddess, Demon, Human, exp, jobExp, gameMoney, firstClearItemList, rewardItem, usedFee)
  Ref<PKS_BASE> Clone() override;
};

// Three independent flags, so several can be set in one notice.
struct PKS_ZC_RANK_REWARD_CHECK_NOTIFY : PKS_BASE {
  bool SanctumWar{}, RepeatQuest{}, Enchant{};
  FIELDS(SanctumWar, RepeatQuest, Enchant)
};

// The players with the first hit, the last hit and the highest contributions.
struct PKS_ZC_FIELD_BOSS_REWARD : PKS_BASE {
  struct FieldbossKillUserData {
    int32_t rank{}, jobId{};
    Str familyName;
    int32_t point{};
    FIELDS(rank, jobId, familyName, point)
  };
  Str firstAttackerName;
  int32_t firstAttackerJobClassId{};
  Str lastAttackerName;
  int32_t lastAttackerJobClassId{};
  // The first and last attackers have fields of their own, so they need not appear in this list.
  Seq<FieldbossKillUserData> rankUserDataList{empty};
  FIELDS(firstAttackerName, firstAttackerJobClassId, lastAttackerName, lastAttackerJobClassId, rankUserDataList)
};

// map_idx: the player's place on the battleground.
struct PKS_ZC_SANCTUM_WAR_START_INFO : PKS_BASE {
  struct PLAYER_INFO {
    // handle identifies the player's object, while map_idx is a position; do not use one for the
    // other.
    int32_t handle{}, map_idx{};
    Str name;
    int32_t factionId{}, jobId{};
    FIELDS(handle, map_idx, name, factionId, jobId)
  };
  Seq<PLAYER_INFO> PlayerList;
  FIELDS(PlayerList)
};

}  // namespace Packet::Message

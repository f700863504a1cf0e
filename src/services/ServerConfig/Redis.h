// The cache that the server processes share: its databases, its keys, and the
// messages sent through it.
#pragma once

#include <string_view>

#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Seq.h"
#include "base/Str.h"

namespace ServerConfig::Redis {

namespace RedisDBId {
// WebServerDb and SessionUserDb are the same database, so their keys share one space and must
// differ. A Redis server with default settings has databases 0 to 15, which makes RankingId the
// last one it accepts.
inline constexpr int32_t PubSubDb = 0, WebServerDb = 1, SessionUserDb = 1, TCPServerDb = 2, ContentsDb = 3, ChannelHandle = 10,
                         RankDungeonId = 13, AgentSeverDb = 14, RankingId = 15;
}

namespace RedisKey {
// Fixed keys, some under the same prefixes as the built ones. "User:Notice" stays apart from
// GetUserKey's results, which end in a number.
inline constexpr std::string_view UserNotice = "User:Notice", UserLevelAndLastSession = "User:LevelAndLastSession",
                                  UpdateCCULogKey = "CCU:UpdateLog", EnterStartIdKey = "WaitQ:EnterStartId",
                                  EnterEndIdKey = "WaitQ:EnterEndId", NodeStatusInfoKey = "NodeStatusInfo", DaemonIdKey = "DaemonId",
                                  DaemonInfoClientCountKey = "Daemon:Info:ClientCount", DaemonTable = "Daemon:Table",
                                  ChannelHandleKey = "ChannelHandleKey", MatchingServerKey = "MatchingServer", GuildKey = "Guild",
                                  GuildListKey = "Guild:GuildList", GuildTagKey = "Guild:Tag";

// An empty sub-key stands for "Default".
Str GetRankKey(int32_t contentsIdx, std::string_view subKey, int32_t seasonIdx, std::string_view type);
// "Daily" and the day stand where GetRankKey has the type, so the two never need a type argument
// in common.
Str GetDailyRankKey(int32_t contentsIdx, std::string_view subKey, int32_t seasonIdx, int32_t day);
Str GetRankMetaDataKey(uint64_t familyIdx);
Str GetRankMetaDataHashKey(int32_t contentsId, std::string_view subKey);
Str GetCurSeasonIdxKey(int32_t contentsId, std::string_view type);
Str GetRewardSeasonIdxKey(int32_t contentsId, std::string_view type);
Str GetSessionKey(std::string_view accessToken);
Str GetUserKey(uint64_t guid);
Str GetAfkKey(std::string_view world, std::string_view state);
Str GetCCUKey(std::string_view world, std::string_view state);
Str GetLoginInfoKey(uint64_t accountGuid);
Str DaemonInfo(int32_t daemonId);
Str ChannelTable(int32_t daemonId, int32_t tableId);
Str WebServerKey(std::string_view world);
}  // namespace RedisKey

// The envelope of a message. A receiver has to look at `msg` first to know which record to read
// `body` as.
struct RedisDataStruct {
  Str msg;
  Str body;  // JSON of whatever kind belongs to the message
  FIELDS(msg, body)
};

// The family name is all that identifies the player; there is no account or world to narrow it
// down.
struct KickOut {
  Str FamilyName;
  FIELDS(FamilyName)
};

struct Notice {
  Str Key;
  // Can name several worlds. It starts without `{empty}`, so it may be null and not just empty;
  // test it before going through it.
  Seq<Str> World;
  Str DirectMessage;
  FIELDS(Key, World, DirectMessage)
};

// The choices of a member of a dungeon's party at the entrance.
struct UserChoiceData {
  Str FamilyName, CharacterName;
  bool IsHost{}, IsAdditionalReward{}, ReEnter{};
  FIELDS(FamilyName, CharacterName, IsHost, IsAdditionalReward, ReEnter)
};

// Carries a port but no host, so a receiver has to know the machine's address by other means.
struct AddDungeon {
  int32_t Port{};
  Str DungeonName, ChannelCode;
  int32_t maxPlayerCount{};
  // Nothing here ties its length to `maxPlayerCount`, and like the worlds of a notice it may be
  // null.
  Seq<UserChoiceData> UserChoices;
  FIELDS(Port, DungeonName, ChannelCode, maxPlayerCount, UserChoices)
};

}  // namespace ServerConfig::Redis

// The packets of the matching service. Each travels as one line: its wire name, an
// at sign and its fields as a JSON object. The two directions have names of their own.
#pragma once

#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Seq.h"
#include "base/Str.h"

namespace MatchingService::Contracts {

// To the service.

struct PKS_CM_PING {
  static constexpr char WireName[] = "Ping";
  NO_FIELDS
};

struct PKS_CM_CHEAT {
  static constexpr char WireName[] = "Cheat";
  Str Cheat;
  FIELDS(Cheat)
};

struct PKS_CM_MATCH_START {
  static constexpr char WireName[] = "MatchStart";
  int32_t DungeonId{};
  Str FamilyName, PlayerName;
  bool IsHost{};              // opens a party
  bool IsAdditionalReward{};  // asks for the extra reward
  Str Keyword;                // of a private party; may be absent
  int32_t LastJobId{}, LastLevel{}, LastCombatPower{};
  FIELDS(DungeonId, FamilyName, PlayerName, IsHost, IsAdditionalReward, Keyword, LastJobId, LastLevel, LastCombatPower)
};

struct PKS_CM_MATCH_CANCEL {
  static constexpr char WireName[] = "MatchCancel";
  Str familyName;
  FIELDS(familyName)
};

struct PKS_CM_MATCH_ENTER {
  static constexpr char WireName[] = "MatchEnter";
  Str Id, FamilyName;
  FIELDS(Id, FamilyName)
};

// From the service.

struct PKS_MC_PING {
  static constexpr char WireName[] = "Ping";
  NO_FIELDS
};

struct PKS_MC_FORCE_OUT {
  static constexpr char WireName[] = "ForceOut";
  Str Reason;
  FIELDS(Reason)
};

struct PKS_MC_ERROR_CODE {
  static constexpr char WireName[] = "Error";
  ENUM(EErrorCode, int32_t, Disconnecting);
  EErrorCode ErrorCode{};
  FIELDS(ErrorCode)
};

struct PKS_MC_MATCH_START {
  static constexpr char WireName[] = "MatchStart";
  int32_t dungeonId{};
  bool isSuccess{};  // the player joined the queue
  int32_t matchQueueId{}, isHost{};
  FIELDS(dungeonId, isSuccess, matchQueueId, isHost)
};

struct PKS_MC_MATCH_UPDATE {
  static constexpr char WireName[] = "MatchUpdate";
  struct Member {
    bool Host{};
    Str FamilyName, LastCharName;
    int32_t LastCharLevel{}, LastCharJobId{}, LastCombatPower{};
    FIELDS(Host, FamilyName, LastCharName, LastCharLevel, LastCharJobId, LastCombatPower)
  };
  Seq<Member> Members;
  FIELDS(Members)
};

struct PKS_MC_MATCH_CANCEL {
  static constexpr char WireName[] = "MatchCancel";
  Str playerName;
  FIELDS(playerName)
};

// The zone server that runs the dungeon, and the channel to join there.
struct PKS_MC_MATCH_RESULT {
  static constexpr char WireName[] = "MatchResult";
  Str ip;
  int32_t port{};
  Str channelCode;
  FIELDS(ip, port, channelCode)
};

}  // namespace MatchingService::Contracts

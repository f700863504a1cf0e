// Messages of a map: entering and leaving, waves, field bosses, dungeons and
// the sanctum war.
#pragma once

#include <optional>

#include "base/Dict.h"
#include "base/Enum.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "data/IES/MessageBase.h"
#include "foundation/Util/Vec3.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Messages {

// The position at which an object enters the map.
struct EnteredMapMessage : IES::Message<EnteredMapMessage> {
  double posYToAdd = 0;
  int32_t polyIdToAdd = 0;
};

struct WarpDestMessage : IES::Message<WarpDestMessage> {
  double x = 0, y = 0, lookX = 0, lookY = 0;
  double targetPosX = 0, targetPosY = 0, range = 0;  // for a warp past a target
};

// Body of FieldMapMsg::createWave. The id's text is "_createWave" with a leading underscore, and
// ids are matched by text, so use the constant.
struct CreateWaveMessage : IES::Message<CreateWaveMessage> {
  Str waveName;
  Seq<Str> additionalTags;
  Vec3 WavePoint;
};

struct RemoveWaveMessage : IES::Message<RemoveWaveMessage> {
  Str tag, tag2;
};

struct DialogAndMovieMessage : IES::Message<DialogAndMovieMessage> {
  int32_t npcHandle = 0;
  Str dialog, movie, video, questName;
  bool triggered = false;
  Seq<int32_t> skipQuests;
};

struct FieldMapBossStartMessage : IES::Message<FieldMapBossStartMessage> {
  int32_t firstAttackterHandle = 0, fieldBossHandle = 0, fieldBossId = 0, fieldBossLevel = 0;
  float fieldBossPosX = 0, fieldBossPosY = 0;
};

// Not a message itself: FieldMapBossKillMessage carries one of these by value for each entry of
// its userList.
struct FieldBossKillUserData {
  Ptr<FieldObject> user;
  int32_t rank = 0, score = 0;
  Dict<int32_t, int32_t> RewardItems;  // how many of each class id
};

// Identifies the player by job id and family name and holds no pointer to an object, unlike
// FieldBossKillUserData.
struct FieldBossKillRankingUserData {
  int32_t rank = 0, jobId = 0;
  Str familyName;
  int32_t point = 0;
};

// Body of FieldMapMsg::fieldbossKill, whose text is "fieldbosskill" with a small k. The first and
// last attackers are given by handle, job and name, so a receiver can name them without looking up
// the objects.
struct FieldMapBossKillMessage : IES::Message<FieldMapBossKillMessage> {
  int32_t firstAttackerHandle = 0, firstAttackerJobId = 0;
  Str firstAttackerName;
  int32_t lastAttackerHandle = 0, lastAttackerJobId = 0;
  Str lastAttackerName;
  int32_t fieldBossHandle = 0, fieldBossId = 0, fieldBossLevel = 0;
  float fieldBossPosX = 0, fieldBossPosY = 0;
  int64_t elapsedTimeSec = 0;
  Dict<int32_t, FieldBossKillUserData> userList;  // by handle
};

// The counterpart of FieldMapBossKillMessage for a boss that was not killed: the same boss fields,
// but RemainHp in place of attackers and rewards.
struct FieldBossTimeOverMessage : IES::Message<FieldBossTimeOverMessage> {
  int32_t fieldBossHandle = 0, fieldBossId = 0, fieldBossLevel = 0;
  float fieldBossPosX = 0, fieldBossPosY = 0;
  int32_t RemainHp = 0;
  int64_t elapsedTimeSec = 0;
};

// A player's reward for a dungeon, as the service stored it.
struct DungeonRewardMessage : IES::Message<DungeonRewardMessage> {
  int32_t dungeonId = 0;
  Seq<DbItemObject> updatedItemList, createdItemList;
  Seq<DbFamilyItem> familyItems;
  Seq<DbItemObject> updatedHostItemList, createdHostItemList;
  // An empty optional means that no value was given, which differs from a value of 0. Test each
  // one before reading it; the three are independent.
  std::optional<int32_t> CurrentGameMoney;
  std::optional<int64_t> CurrentCharExp;
  std::optional<int32_t> CurrentJobExp;
};

// Body of FieldMapMsg::reqEndDungeonToUser.
struct DungeonLeaveMessage : IES::Message<DungeonLeaveMessage> {
  ENUM(LeaveType, int32_t, Leave, End, Exile);

  Ptr<FieldObject> fo;
  // No enumerator stands for an unset reason, so fill this in before sending.
  LeaveType Reason{};
};

struct RankDungeonEventMessage : IES::Message<RankDungeonEventMessage> {
  ENUM(BossName, int32_t, Bramble, Neop);

  BossName bossName{};
};

// One side's result, held by Ref in SanctumWarResultMessage and not sent alone.
struct SanctumWarTeam {
  ENUM(Team, int32_t, Goddess, Demon, Human);

  Team team{};
  bool won = false;
  int32_t point = 0, kill = 0, death = 0;
  Dict<Str, int32_t> members;  // points by family name
};

struct SanctumWarResultMessage : IES::Message<SanctumWarResultMessage> {
  // One slot for each Team enumerator. Nothing here ties an index to a side, so read the side from
  // the element's own team field.
  Ref<SanctumWarTeam> teams[3];
};

}  // namespace ZoneServerLib::Messages

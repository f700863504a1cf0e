// The family as the service stores it: what a zone loads, and what others may see.
#pragma once

#include "base/Dict.h"
#include "base/Fields.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "services/WebGameService/Fwd.h"
#include "services/WebGameService/GuildInfo.h"
#include "services/WebGameService/StoredCharacter.h"

namespace WebGameService::Contracts {

namespace Models::Persistency {

// A kupole (family partner) owned by the family.
struct DbFamilyVidaru {
  int32_t ClassId{}, Exp{}, Rank{};
  FIELDS(ClassId, Exp, Rank)
};

// Dungeon entry fees used.
struct DbFamilyDungeonFee {
  int32_t CategoryId{}, UsedFee{}, ResetCount{};
  FIELDS(CategoryId, UsedFee, ResetCount)
};

// A companion of the family.
struct DbCompanionInfo {
  DbCompanionInfo() = default;
  // Throws KeyNotFoundError unless the object has "level", "exp" and "status".
  explicit DbCompanionInfo(const DbIESObject& iesObj);

  uint64_t AccountIdx{};
  int32_t ClassId{};
  uint64_t FollowCharIdx{};  // the character it follows; 0 for none
  int32_t Level{};
  int64_t Exp{};
  int16_t Status{};
  FIELDS(AccountIdx, ClassId, FollowCharIdx, Level, Exp, Status)
};

// A family buff.
struct FamilyBuffData {
  int32_t ClassId{};
  double RemainTimeSec{};
  int32_t ExtraValue{};
  FIELDS(ClassId, RemainTimeSec, ExtraValue)
};

// Crafting progress of one craft category.
struct DbCraftInfo {
  int32_t CraftCategory{};
  Seq<Str> FirstRewardCraft{empty};  // the crafts whose first-time reward was given
  FIELDS(CraftCategory, FirstRewardCraft)
};

struct PlayWikiData {
  ServiceCommon::EPlayWikiCategory CategoryId{};
  Dict<int32_t, int32_t> PagePerBits;  // page bit sets of the category
  FIELDS(CategoryId, PagePerBits)
};

// The family as loaded into a zone.
struct FamilyLoadInfo {
  uint64_t Uid{};
  Str UserName, WorldName, FamilyName;
  int32_t Exp{};  // family experience
  Ref<ServiceCommon::CashSimpleInfo> CurrentCash;
  int32_t CurrentGameMoney{}, MaxCharSlot{}, RestPoint{};
  Dict<Str, int32_t> Props{empty};
  Seq<int32_t> Unlocks{empty};
  Seq<BasicCharInfo> PlayerInfos{empty};  // all characters of the family
  Str GuildName;
  int32_t GuildEmblemIndex{};
  Seq<DbCraftInfo> CraftCategories{empty};
  Seq<DbFamilyItem> FamilyItems{empty};
  Seq<DbFamilyVidaru> FamilyVidarus{empty};
  Seq<FellowData> FamilyFellows{empty};
  Seq<DbCompanionInfo> FamilyCompanions{empty};
  Seq<DbItemObject> FamilyStorage{empty};
  Dict<int32_t, uint64_t> FamilyStorageDisplaySlots{empty};  // display slot to item id
  Seq<PremiumFurniture> FamilyFurnitures{empty};
  Seq<FamilyBuffData> FamilyBuffList{empty};
  Seq<DailyQuestModel> DailyQuestList{empty};
  Seq<PlayWikiData> WikiList{empty};
  Seq<AchievementModel> Achievements{empty};
  Seq<FieldAchievementRewardInfo> FieldAchievements{empty};
  Seq<int32_t> MapfogCompleteList;  // zones whose map fog is complete
  Ref<PcLoadInfo> Player;           // the character that enters
  FIELDS(Uid, UserName, WorldName, FamilyName, Exp, CurrentCash, CurrentGameMoney, MaxCharSlot, RestPoint, Props, Unlocks, PlayerInfos,
         GuildName, GuildEmblemIndex, CraftCategories, FamilyItems, FamilyVidarus, FamilyFellows, FamilyCompanions, FamilyStorage,
         FamilyStorageDisplaySlots, FamilyFurnitures, FamilyBuffList, DailyQuestList, WikiList, Achievements, FieldAchievements,
         MapfogCompleteList, Player)
};

struct OtherCharacterJobInfo {
  int32_t JobExp{}, JobId{};
  Str IdSpace = "Job";
  FIELDS(JobExp, JobId, IdSpace)
};

struct OtherCharacterItemInfo {
  int32_t ClassId{};
  Str Idspace;
  int32_t EquipPos{}, Level{};
  Dict<Str, int32_t> Props{empty};
  FIELDS(ClassId, Idspace, EquipPos, Level, Props)
};

struct OtherCharacterLoadInfo {
  int32_t ClassId{};
  Str Name, Customize;
  int32_t Gender{}, CharTitleId{};
  int64_t Exp{};
  bool IsRepresent{};
  Seq<OtherCharacterItemInfo> EquipItemsInfo{empty};
  Ref<OtherCharacterJobInfo> JobInfo;
  Ref<DbSkillInventory> Skills = Ref<DbSkillInventory>::New();
  FIELDS(ClassId, Name, Customize, Gender, CharTitleId, Exp, IsRepresent, EquipItemsInfo, JobInfo, Skills)
};

// Another family's public data.
struct OtherFamilyLoadInfo {
  Str Name = "", GuildName = "";
  bool IsConnected{};
  double LastSessionTimeMin{};  // minutes since the last session
  uint64_t FamilyPoint{};       // family experience
  Ref<FamilyRepresentChar> RepresentChar = Ref<FamilyRepresentChar>::New();
  Seq<OtherCharacterLoadInfo> Chars{empty};
  FIELDS(Name, GuildName, IsConnected, LastSessionTimeMin, FamilyPoint, RepresentChar, Chars)
};

}  // namespace Models::Persistency

}  // namespace WebGameService::Contracts

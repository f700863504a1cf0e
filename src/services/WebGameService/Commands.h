// The changes of a player's state that the zone stores in batches, and the envelope that they travel in.
#pragma once

#include <optional>
#include <string_view>
#include <type_traits>

#include "base/Dict.h"
#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "services/WebGameService/Common.h"
#include "services/WebGameService/Fwd.h"

namespace base {
// Declared here without its definition, as CommandWrapper needs just pointers and references to
// it. Code that reads its members includes base/Reflect.h.
struct Type;
}

namespace WebGameService::Contracts {

// Carries no data of its own: being the member that is set in the envelope is the whole request.
struct QueryAFK {
  // Each command needs a nested type of this name, as CommandWrapper::Answer takes Each::Response
  // for every member of the envelope.
  struct Response : CommonResult {
    // One second is 10,000,000 ticks, so dividing the difference of two such times by that gives
    // seconds.
    int64_t AfkStartTime{};  // UTC, in ticks of 100 ns since the year 1
    FIELDS_OF(CommonResult, AfkStartTime)
  };
  NO_FIELDS
};

// Sends the balance together with the change, so the earlier balance can be worked out:
// ResultMoney 1500 with AddMoney 200 means 1300 before.
struct QueryUpdateFamilyGameMoney {
  struct Response : CommonResult {
    int32_t AddedMoney{}, CurMoney{};
    Ref<LocalRewardsInfo> LocalRewards;
    FIELDS_OF(CommonResult, AddedMoney, CurMoney, LocalRewards)
  };
  int32_t ResultMoney{};  // the family's game money after the change
  int32_t AddMoney{};     // the change
  FIELDS(ResultMoney, AddMoney)
  static constexpr EBeforeProperty Properties[] = {EBeforeProperty::GameMoney};
};

// Level and experience each come as a gain and a resulting value. AddLevel 2 with Level 12 means
// that the character rose from level 10.
struct QueryUpdateCharacterExp {
  struct Response : CommonResult {
    int64_t AddedExp{}, CurExp{};
    Ref<LocalRewardsInfo> LocalRewards;
    FIELDS_OF(CommonResult, AddedExp, CurExp, LocalRewards)
  };
  int32_t AddLevel{};  // levels gained
  int32_t Level{};     // level after
  // Experience is 64 bits wide here and in the answer, while levels are 32 bits; keep the width
  // when copying these values.
  int64_t AddExp{};    // experience gained
  int64_t Exp{};       // experience after
  FIELDS(AddLevel, Level, AddExp, Exp)
  static constexpr EBeforeProperty Properties[] = {EBeforeProperty::Exp};
};

struct QueryUpdateCharacterLocation {
  // Adds nothing of its own, so it inherits the field list of CommonResult along with Success and
  // Error. It is still a separate type, which lets Answer tell the commands' responses apart.
  struct Response : CommonResult {};
  int32_t MapId{};
  float X{}, Y{};
  FIELDS(MapId, X, Y)
};

// There is no marker for a value that stayed the same, so fill in both: one left unset is 0.
struct QueryUpdateCharacterHpMp {
  struct Response : CommonResult {};
  int32_t Hp{}, Mp{};
  FIELDS(Hp, Mp)
};

// The item travels as a whole record, and the id under which it was stored comes back in Guid.
struct QueryCreateCharacterItem {
  struct Response : CommonResult {
    uint64_t Guid{};  // the stored item's id
    Dict<Str, int32_t> ItemProps;
    Ref<LocalRewardsInfo> LocalRewards;
    FIELDS_OF(CommonResult, Guid, ItemProps, LocalRewards)
  };
  bool NeedLearnCraft{};
  Ref<Models::Persistency::DbIESObject> Item;
  FIELDS(NeedLearnCraft, Item)
};

// Changes the count of an item that exists already, given by ItemGuid; a new item goes through
// QueryCreateCharacterItem.
struct QueryAddCharacterItemCount {
  struct Response : CommonResult {
    Ref<LocalRewardsInfo> LocalRewards;
    FIELDS_OF(CommonResult, LocalRewards)
  };
  uint64_t ItemGuid{};
  int32_t ItemClassId{};
  // A difference and not a total: a stack going from 5 to 3 gives -2.
  int32_t AddCount{};  // change of the stack count
  // Spelled differently from NeedLearnCraft in QueryCreateCharacterItem. FIELDS passes member
  // names on to its visitors, so renaming this one changes the name that they see.
  bool Consumed{}, NeedLearCraft{};
  int32_t DungeonId{};
  FIELDS(ItemGuid, ItemClassId, AddCount, Consumed, NeedLearCraft, DungeonId)
};

struct QueryDeleteCharacterItem {
  struct Response : CommonResult {};
  // The 64-bit id of the single item, as opposed to the 32-bit ItemId beside it.
  uint64_t ItemGuid{};
  int32_t ItemId{}, DungeonId{};
  FIELDS(ItemGuid, ItemId, DungeonId)
};

struct QueryEquipCharacterItem {
  struct Response : CommonResult {
    Dict<Str, int32_t> Props;
    FIELDS_OF(CommonResult, Props)
  };
  int32_t ItemClassId{};
  uint64_t ItemGuid{};
  int32_t SlotIndex{}, ItemLevel{}, ItemReinforce{};
  FIELDS(ItemClassId, ItemGuid, SlotIndex, ItemLevel, ItemReinforce)
};

// Has no slot, unlike QueryEquipCharacterItem; the item itself is what identifies the change.
struct QueryUnEquipCharacterItem {
  struct Response : CommonResult {};
  int32_t ItemId{};
  uint64_t ItemGuid{};
  int32_t ItemLevel{}, ItemReinforce{};
  FIELDS(ItemId, ItemGuid, ItemLevel, ItemReinforce)
};

struct QueryMergetCharacterItem {
  struct Response : CommonResult {
    // Fail is the zero value, so a Response that nobody filled in reads as a failure.
    ENUM(ErrorCode, int32_t, Fail, Ok);
    ErrorCode Result{};
    Dict<uint64_t, int32_t> UpdateItems{empty};  // item id to new stack count
    // A single id where UpdateItems is a list, since a merge has one source stack that can
    // disappear.
    uint64_t RemoveItem{};
    FIELDS_OF(CommonResult, Result, UpdateItems, RemoveItem)
  };
  uint64_t SrcItem{};
  uint64_t DestItem{};  // the stack merged into
  FIELDS(SrcItem, DestItem)
};

struct QueryUpdateCharacterJobChange {
  struct Response : CommonResult {};
  int32_t NextJob{}, NextJobLevel{};
  FIELDS(NextJob, NextJobLevel)
};

// Covers experience and level of one job. JobLevel 7 with JobPrevLevel 5 means two levels gained,
// and equal values mean none.
struct QueryUpdateCharacterJobProps {
  struct Response : CommonResult {
    int64_t AddedExp{}, CurExp{};
    Ref<LocalRewardsInfo> LocalRewards;
    FIELDS_OF(CommonResult, AddedExp, CurExp, LocalRewards)
  };
  int32_t ClassId{};  // job class id
  // 32 bits wide, although the answer reports AddedExp and CurExp in 64 bits.
  int32_t AddExp{};
  int32_t JobExp{};        // job experience after
  int32_t JobLevel{};      // job level after
  int32_t JobPrevLevel{};  // job level before
  int32_t JobLastStanceClassId{};
  FIELDS(ClassId, AddExp, JobExp, JobLevel, JobPrevLevel, JobLastStanceClassId)
};

// Sends the stance alone, for a change that leaves job experience and level as they are;
// QueryUpdateCharacterJobProps carries the same stance field along with those.
struct QueryUpdateCharacterJobStance {
  struct Response : CommonResult {};
  int32_t JobId{}, JobLastStanceClassId{};
  FIELDS(JobId, JobLastStanceClassId)
};

// Needs no input; the quests come back as records in the answer.
struct QueryRestoreMainQuest {
  struct Response : CommonResult {
    Seq<Models::Persistency::DbIESObject> Quests;
    FIELDS_OF(CommonResult, Quests)
  };
  NO_FIELDS
};

struct QueryUpdateProgressCount {
  struct Response : CommonResult {};
  int32_t ClassId{};  // progress class id
  // The step to add and not the new total, so going from 3 to 5 is sent as 2.
  int32_t AddCount{};
  FIELDS(ClassId, AddCount)
};

// Names just the progress class. Rewards, removed items and follow-up quests are all reported in
// the answer, so the caller has to take its new state from there.
struct QueryCompleteProgress {
  struct Response : CommonResult {
    // Success is the zero value here, so a Result that was never set reads as Success. The Success
    // flag of CommonResult starts as false and tells the two cases apart.
    ENUM(ResultCode, int32_t, Success, Failed, FailedRemove, FailedReward, FailedRewardRecipe);
    ResultCode Result{};
    Seq<Models::Persistency::DbItemObject> CreatedItems;
    Dict<uint64_t, int32_t> UpdatedItems;  // item id to new stack count
    Seq<uint64_t> RemovedItems;
    Seq<int32_t> RecipeList, UnlockList;
    // Optional, so that a value which isn't reported differs from a reported 0. Check for presence
    // before overwriting the current experience or money.
    std::optional<int64_t> CurrentCharExp;
    std::optional<int32_t> CurrentJobExp, CurrentGameMoney;
    Ref<ServiceCommon::CashSimpleInfo> CurrentCash;
    Dict<Str, int32_t> RewardProps{empty};
    Seq<Models::Persistency::DbFamilyItem> UpdateFamilyItems;
    Seq<int32_t> StartedQuests;
    Seq<Models::Persistency::DbIESObject> ClearedQuest;
    FIELDS_OF(CommonResult, Result, CreatedItems, UpdatedItems, RemovedItems, RecipeList, UnlockList, CurrentCharExp, CurrentJobExp,
              CurrentGameMoney, CurrentCash, RewardProps, UpdateFamilyItems, StartedQuests, ClearedQuest)
  };
  int32_t ClassId{};  // progress class id
  FIELDS(ClassId)
  static constexpr EBeforeProperty Properties[] = {EBeforeProperty::GameMoney, EBeforeProperty::Exp};
};

struct QueryOnEndDungeonClearQuest {
  struct Response : CommonResult {};
  int32_t DungeonId{};
  FIELDS(DungeonId)
};

// Both flags start as false, so a caller that wants the cancellation stored has to set SaveDB
// itself.
struct QueryCancelProgress {
  struct Response : CommonResult {};
  int32_t ClassId{};
  bool SaveDB{};  // store the cancellation
  bool Interaction{};
  FIELDS(ClassId, SaveDB, Interaction)
};

// Sends the complete record, where QueryUpdateProgressCount sends a class id and a step.
struct QueryUpdateCraftProgress {
  struct Response : CommonResult {};
  Ref<Models::Persistency::DbIESObject> QuestProgress;  // the craft progress record to insert or update
  FIELDS(QuestProgress)
};

// Takes the class id alone; the SaveDB and Interaction choices of QueryCancelProgress don't exist
// here.
struct QueryCancelCraftProgress {
  struct Response : CommonResult {};
  int32_t ClassId{};
  FIELDS(ClassId)
};

struct QuerySaveBuff {
  struct Response : CommonResult {};
  Seq<Models::Persistency::BuffData> BuffList;
  FIELDS(BuffList)
};

// Shares its shape with QuerySaveGroupItemCooldown but not the meaning of the keys: key 3 is skill
// class 3 here and cooldown group 3 there. The command type is what tells them apart.
struct QuerySaveSkillCooldown {
  struct Response : CommonResult {};
  Dict<int32_t, int32_t> CoolDownList;  // skill class id to remaining cooldown
  FIELDS(CoolDownList)
};

struct QuerySaveGroupItemCooldown {
  struct Response : CommonResult {};
  Dict<int32_t, int32_t> CoolDownList;  // cooldown group to remaining cooldown
  FIELDS(CoolDownList)
};

// Finding an object can give several kinds of reward, so the answer lists new items, changed
// items, family items and crafts separately.
struct QueryFindDistrictObj {
  struct Response : CommonResult {
    Seq<Models::Persistency::DbItemObject> CreatedItems, UpdatedItems;
    Seq<Models::Persistency::DbFamilyItem> FamilyItems;
    Seq<int32_t> RewardCrafts;
    FIELDS_OF(CommonResult, CreatedItems, UpdatedItems, FamilyItems, RewardCrafts)
  };
  int32_t DistrictId{};  // class id of the found object
  int32_t WikiId{}, WikiIndex{};
  FIELDS(DistrictId, WikiId, WikiIndex)
};

struct QuerySubQuestStart {
  struct Response : CommonResult {};
  int32_t QuestId{};
  FIELDS(QuestId)
};

// The list form of QuerySubQuestStart. Quests can fail one by one, so read FailQuests as well as
// the overall Success.
struct QuerySubQuestAdd {
  struct Response : CommonResult {
    Seq<int32_t> FailQuests;
    FIELDS_OF(CommonResult, FailQuests)
  };
  Seq<int32_t> Quests;
  FIELDS(Quests)
};

// The request holds the destination and no price. The balance comes back in CurrentGameMoney, and
// NotEnoughGameMoney is an outcome of its own.
struct QueryStatueWarp {
  struct Response : CommonResult {
    ENUM(ResultCode, int32_t, Success, Failed, InvalidRequest, NotEnoughGameMoney);
    ResultCode Result{};
    Str ActionId;
    int32_t CurrentGameMoney{};
    FIELDS_OF(CommonResult, Result, ActionId, CurrentGameMoney)
  };
  int32_t DestZone{};
  FIELDS(DestZone)
};

// The draws are reported one by one in GachaList, while the records that changed because of them
// come in the lists after it. A draw with Duplicate set points to a family item instead of a new
// kupole.
struct QueryVidaruBoxOpen {
  struct Response : CommonResult {
    ENUM(ResultCode, int32_t, Success, InvalidRequest, NotEnoughTP, NotEnoughItem, Failed);
    // One kupole drawn.
    struct Gacha {
      int32_t ClassId{};
      bool Duplicate{};        // the family had it already
      // Has a meaning just when Duplicate is true; it starts as 0.
      int32_t FamilyItemId{};  // the family item given instead for a duplicate
      FIELDS(ClassId, Duplicate, FamilyItemId)
    };
    ResultCode Result{};
    Seq<Gacha> GachaList{empty};
    Seq<Models::Persistency::DbFamilyVidaru> CreateVidarus;
    Seq<Models::Persistency::DbFamilyItem> UpdatedFamilyItems;
    Ref<ServiceCommon::CashSimpleInfo> CurrentCash;
    Ref<Models::Persistency::FamilyBuffData> UpdatedBuffData;
    FIELDS_OF(CommonResult, Result, GachaList, CreateVidarus, UpdatedFamilyItems, CurrentCash, UpdatedBuffData)
  };
  int32_t VidaruBoxId{};
  FIELDS(VidaruBoxId)
};

struct QueryVidaruPresentItem {
  struct Response : CommonResult {
    ENUM(ResultCode, int32_t, Success, InvalidVidaru, InvalidPresent, Failed, FailedMaxLevel, FailedGrade, FailedCategory,
         FailedInvalidLevelData);
    ResultCode Result{};
    Ref<Models::Persistency::DbFamilyVidaru> Updated;
    Ref<Models::Persistency::DbFamilyItem> ResultFamilyItem;
    // Separate from Result, because ResultCode has no value for a great success.
    bool GreatSuccess{};
    FIELDS_OF(CommonResult, Result, Updated, ResultFamilyItem, GreatSuccess)
  };
  int32_t VidaruId{}, VidaruPresentId{}, Count{};
  FIELDS(VidaruId, VidaruPresentId, Count)
};

struct QueryVidaruRankUp {
  struct Response : CommonResult {
    // Ordered the other way round from the ResultCode enums of the neighbouring commands: Fail is
    // 0 and Ok, the last of six, is 5. A test for 0 would mean failure here but success in
    // QueryVidaruEquip, so compare by name.
    ENUM(ErrorCode, int32_t, Fail, NotFoundVidaru, DataSettingError, AlreadyMaxRank, ShortageCost, Ok);
    ErrorCode Result{};
    Ref<Models::Persistency::DbFamilyVidaru> ChangedVidaru;
    Ref<Models::Persistency::DbFamilyItem> ChangedFamilyItem;
    FIELDS_OF(CommonResult, Result, ChangedVidaru, ChangedFamilyItem)
  };
  int32_t VidaruId{};
  FIELDS(VidaruId)
};

struct QueryVidaruEquip {
  struct Response : CommonResult {
    ENUM(ResultCode, int32_t, Success, NotFoundVidaru, Failed);
    ResultCode Result{};
    FIELDS_OF(CommonResult, Result)
  };
  // The new and the previous vidaru travel together, each with level and rank, so one command
  // describes a whole swap.
  int32_t VidaruId{}, VidaruLevel{}, VidaruRank{}, PrevVidaruId{}, PrevVidaruLevel{}, PrevVidaruRank{}, UnequipType{};
  FIELDS(VidaruId, VidaruLevel, VidaruRank, PrevVidaruId, PrevVidaruLevel, PrevVidaruRank, UnequipType)
};

struct QueryUpdatePlayWiki {
  struct Response : CommonResult {};
  // One category of the play-wiki pages.
  struct PlayWiki {
    uint8_t CategoryId{};
    // Each value has room for 32 flags. A value of 5, for example, has bits 0 and 2 set.
    Dict<int32_t, int32_t> PageBits;  // page bit sets
    FIELDS(CategoryId, PageBits)
  };
  Seq<PlayWiki> WikiList{empty};
  FIELDS(WikiList)
};

struct QueryUpdateAchievementCount {
  struct Response : CommonResult {
    // Unknown is 0 and None is 1, so a Result that was never set reads as Unknown and not as None.
    ENUM(ErrorCode, int32_t, Unknown, None, NotFoundFamily, NotExistAchievement, AlreadyOver, NotFoundAchieveDataTable,
         NotFoundAchieveRewardTable, ValueIsLessThen);
    ErrorCode Result{};
    // Entries can succeed or fail separately within one command, so one call may fill both lists.
    Dict<int32_t, int32_t> SuccessList{empty}, FailedList{empty};
    FIELDS_OF(CommonResult, Result, SuccessList, FailedList)
  };
  Dict<int32_t, int32_t> UpdateList{empty};  // achievement class id to count
  FIELDS(UpdateList)
};

// Has no result code of its own: apart from Success and Error, the outcome is told by which of the
// three lists an entry is in.
struct QueryUpdateDailyQuest {
  struct Response : CommonResult {
    Dict<int32_t, int32_t> SuccessList{empty}, SuccessRefreshList{empty}, FailedList{empty};
    FIELDS_OF(CommonResult, SuccessList, SuccessRefreshList, FailedList)
  };
  Dict<int32_t, int32_t> UpdateList{empty};
  FIELDS(UpdateList)
};

struct QueryUpdateMapfog {
  struct Response : CommonResult {
    // Repeats the zone, so that the cell lists can be matched to a map without the request at
    // hand.
    int32_t ZoneId{};
    Seq<int32_t> UpdatedData, FailedData;
    FIELDS_OF(CommonResult, ZoneId, UpdatedData, FailedData)
  };
  int32_t ZoneId{};
  Seq<int32_t> UpdateData;  // explored cells
  bool ToBeCompleted{};
  FIELDS(ZoneId, UpdateData, ToBeCompleted)
};

// Like QueryUpdateAchievementCount, but tied to a season by SeasonIdx and without a result code in
// the answer.
struct QueryUpdateMasterAchievement {
  struct Response : CommonResult {
    Dict<int32_t, int32_t> SuccessList{empty}, FailedList{empty};
    FIELDS_OF(CommonResult, SuccessList, FailedList)
  };
  int32_t SeasonIdx{};
  Dict<int32_t, int32_t> UpdateList;
  FIELDS(SeasonIdx, UpdateList)
};

// Has the same fields as the two ranking commands that follow. The type alone decides which
// ranking is meant, and the compiler can't notice a mix-up, so choose it with care.
struct QueryUpdateDailyRankingPoint {
  struct Response : CommonResult {};
  int32_t ContentsId{};
  Str CharName;
  int32_t JobId{}, Point{};
  FIELDS(ContentsId, CharName, JobId, Point)
};

struct QueryUpdateHighScoreRankingPoint {
  struct Response : CommonResult {};
  int32_t ContentsId{};
  Str CharName;
  int32_t JobId{}, Point{};
  FIELDS(ContentsId, CharName, JobId, Point)
};

struct QueryUpdatePeriodRankingPoint {
  struct Response : CommonResult {};
  int32_t ContentsId{};
  Str CharName;
  int32_t JobId{}, Point{};
  FIELDS(ContentsId, CharName, JobId, Point)
};

// One command on its way: the member named after it is set, the others are null.
struct CommandWrapper {
  // A new command needs a member here and its name in FIELDS below. Give each command type one
  // member only, since the constructor would set every member of that type.
  Ref<QueryAFK> _QueryAFK;
  Ref<QueryUpdateFamilyGameMoney> _QueryUpdateFamilyGameMoney;
  Ref<QueryUpdateCharacterExp> _QueryUpdateCharacterExp;
  Ref<QueryUpdateCharacterLocation> _QueryUpdateCharacterLocation;
  Ref<QueryUpdateCharacterHpMp> _QueryUpdateCharacterHpMp;
  Ref<QueryCreateCharacterItem> _QueryCreateCharacterItem;
  // The one member whose name differs from its type. Visitors of the field list see
  // _QueryUpdateCharacterItemCount, while Name returns the name of the type, so don't derive one
  // from the other.
  Ref<QueryAddCharacterItemCount> _QueryUpdateCharacterItemCount;
  Ref<QueryDeleteCharacterItem> _QueryDeleteCharacterItem;
  Ref<QueryEquipCharacterItem> _QueryEquipCharacterItem;
  Ref<QueryUnEquipCharacterItem> _QueryUnEquipCharacterItem;
  Ref<QueryMergetCharacterItem> _QueryMergetCharacterItem;
  Ref<QueryUpdateCharacterJobChange> _QueryUpdateCharacterJobChange;
  Ref<QueryUpdateCharacterJobProps> _QueryUpdateCharacterJobProps;
  Ref<QueryUpdateCharacterJobStance> _QueryUpdateCharacterJobStance;
  Ref<QueryRestoreMainQuest> _QueryRestoreMainQuest;
  Ref<QueryUpdateProgressCount> _QueryUpdateProgressCount;
  Ref<QueryCompleteProgress> _QueryCompleteProgress;
  Ref<QueryOnEndDungeonClearQuest> _QueryOnEndDungeonClearQuest;
  Ref<QueryCancelProgress> _QueryCancelProgress;
  Ref<QueryUpdateCraftProgress> _QueryUpdateCraftProgress;
  Ref<QueryCancelCraftProgress> _QueryCancelCraftProgress;
  Ref<QuerySaveBuff> _QuerySaveBuff;
  Ref<QuerySaveSkillCooldown> _QuerySaveSkillCooldown;
  Ref<QuerySaveGroupItemCooldown> _QuerySaveGroupItemCooldown;
  Ref<QueryFindDistrictObj> _QueryFindDistrictObj;
  Ref<QuerySubQuestStart> _QuerySubQuestStart;
  Ref<QuerySubQuestAdd> _QuerySubQuestAdd;
  Ref<QueryStatueWarp> _QueryStatueWarp;
  Ref<QueryVidaruBoxOpen> _QueryVidaruBoxOpen;
  Ref<QueryVidaruPresentItem> _QueryVidaruPresentItem;
  Ref<QueryVidaruRankUp> _QueryVidaruRankUp;
  Ref<QueryVidaruEquip> _QueryVidaruEquip;
  Ref<QueryUpdatePlayWiki> _QueryUpdatePlayWiki;
  Ref<QueryUpdateAchievementCount> _QueryUpdateAchievementCount;
  Ref<QueryUpdateDailyQuest> _QueryUpdateDailyQuest;
  Ref<QueryUpdateMapfog> _QueryUpdateMapfog;
  Ref<QueryUpdateMasterAchievement> _QueryUpdateMasterAchievement;
  Ref<QueryUpdateDailyRankingPoint> _QueryUpdateDailyRankingPoint;
  Ref<QueryUpdateHighScoreRankingPoint> _QueryUpdateHighScoreRankingPoint;
  Ref<QueryUpdatePeriodRankingPoint> _QueryUpdatePeriodRankingPoint;

  // Leaves all members null. Answer uses such an envelope to go through the command types.
  CommandWrapper() = default;
  // Stores the command in the member of its type, so callers needn't know the member's name. A
  // null command gives an envelope that Get reports as empty.
  template <class Command>
  explicit CommandWrapper(Ref<Command> command) {
    // Visits all members in one call, which lets the assertion see the full list of types and
    // reject an unlisted command at compile time. The fold then offers the command to each member,
    // and Put picks the matching one.
    auto put = [&]<class... Each>(const char*, Ref<Each>&... members) {
      static_assert((std::is_same_v<Each, Command> || ...), "not a persistency command");
      (Put(members, command), ...);
    };
    fields(put);
  }
  // The command itself and what it is; nulls when there is none.
  struct Content {
    // Command is a plain pointer that owns nothing, so the command must stay alive while it is in
    // use. Of says which type to read it as.
    const Type* Of;
    const void* Command;
  };
  // Searches the members anew on each call, and so do Name and Answer. Keep the result when
  // several parts of it are needed.
  Content Get() const;
  // The class name of the command, empty when there is none.
  std::string_view Name() const;
  // The type of the command's Response.
  const Type& Answer() const;

  // Constructor and Answer both work from this list. A member left out of it makes the constructor
  // reject that command type.
  FIELDS(_QueryAFK, _QueryUpdateFamilyGameMoney, _QueryUpdateCharacterExp, _QueryUpdateCharacterLocation, _QueryUpdateCharacterHpMp,
         _QueryCreateCharacterItem, _QueryUpdateCharacterItemCount, _QueryDeleteCharacterItem, _QueryEquipCharacterItem,
         _QueryUnEquipCharacterItem, _QueryMergetCharacterItem, _QueryUpdateCharacterJobChange, _QueryUpdateCharacterJobProps,
         _QueryUpdateCharacterJobStance, _QueryRestoreMainQuest, _QueryUpdateProgressCount, _QueryCompleteProgress,
         _QueryOnEndDungeonClearQuest, _QueryCancelProgress, _QueryUpdateCraftProgress, _QueryCancelCraftProgress, _QuerySaveBuff,
         _QuerySaveSkillCooldown, _QuerySaveGroupItemCooldown, _QueryFindDistrictObj, _QuerySubQuestStart, _QuerySubQuestAdd,
         _QueryStatueWarp, _QueryVidaruBoxOpen, _QueryVidaruPresentItem, _QueryVidaruRankUp, _QueryVidaruEquip, _QueryUpdatePlayWiki,
         _QueryUpdateAchievementCount, _QueryUpdateDailyQuest, _QueryUpdateMapfog, _QueryUpdateMasterAchievement,
         _QueryUpdateDailyRankingPoint, _QueryUpdateHighScoreRankingPoint, _QueryUpdatePeriodRankingPoint)

 private:
  // Chosen when member and command have the same type: it binds the member without adding const,
  // which makes it a better match than the catch-all below.
  template <class T>
  static void Put(Ref<T>& member, const Ref<T>& command) {
    member = command;
  }
  // Takes the pairs whose types differ and leaves those members null. Without it the fold in the
  // constructor wouldn't compile.
  static void Put(const auto&, const auto&) {}
};

}  // namespace WebGameService::Contracts

// Characters as the service stores them, in the views that the barrack, the zone and visitors get.
#pragma once

#include "base/DateTime.h"
#include "base/Dict.h"
#include "base/Fields.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "services/WebGameService/Fwd.h"
#include "services/WebGameService/Progress.h"

namespace WebGameService::Contracts {

namespace Models::Persistency {

// One character as the barrack lists it.
struct BasicCharInfo {
  uint64_t Guid{};
  Str Name;
  int32_t Level{};
  int64_t Exp{};
  int32_t ClassId{};  // the character's "PC" class
  int32_t JobId{}, JobExp{}, JobLevel{}, Gender{}, Slot{};
  bool Deleted{};              // deletion pending
  double DeletedRemainTime{};  // seconds until the deletion completes
  int32_t CharTitleId{};
  DateTime CreateTime, LastLoginTime;
  int32_t ZoneId{};  // zone of the last location
  float PosX{}, PosY{};
  FIELDS(Guid, Name, Level, Exp, ClassId, JobId, JobExp, JobLevel, Gender, Slot, Deleted, DeletedRemainTime, CharTitleId, CreateTime,
         LastLoginTime, ZoneId, PosX, PosY)
};

struct CharInfoWithCT : BasicCharInfo {
  Str Customize;

  // Takes over all but the times and the place, which stay at their defaults.
  static CharInfoWithCT Create(const BasicCharInfo& basic, Str customize);

  FIELDS_OF(BasicCharInfo, Customize)
};

// A character with its equipment, for the barrack.
struct SimplePcLoadInfo : CharInfoWithCT {
  bool IsRepresent{};  // the family's representative character
  Seq<DbEquippedItem> EquippedItemInventory{empty};
  DateTime DeleteTime;
  FIELDS_OF(CharInfoWithCT, IsRepresent, EquippedItemInventory, DeleteTime)
};

// A character as a visitor of the barrack sees it.
struct VisitPCLoadInfo {
  int32_t ClassId{};
  Str Name, Customize;
  int32_t Gender{}, JobId{};
  bool IsRepresent{};
  int64_t Exp{};
  Seq<DbEquippedItem> EquippedItemInventory{empty};
  FIELDS(ClassId, Name, Customize, Gender, JobId, IsRepresent, Exp, EquippedItemInventory)
};

struct CharacterHpMpInfo {
  int32_t Hp{}, Mp{};
  FIELDS(Hp, Mp)
};

struct CharacterLocationInfo {
  uint64_t CharGuid{};
  int32_t MapId{};
  float X{}, Y{};
  FIELDS(CharGuid, MapId, X, Y)
};

struct CharacterStyleInfo {
  int32_t Ver{};
  Str HairValue, TempVariable;
  FIELDS(Ver, HairValue, TempVariable)
};

struct DbSkillObject {
  int32_t ClassId{}, Cooldown{};
  FIELDS(ClassId, Cooldown)
};

struct DbSkillInventory {
  Seq<DbSkillObject> SkillList{empty};
  FIELDS(SkillList)
};

struct DbAbility {
  int32_t ClassId{}, Level{};
  FIELDS(ClassId, Level)
};

// One saved buff.
struct BuffData {
  int32_t ClassId{};
  Str ClassName;
  int32_t Level{};
  bool IsNotSaved{}, IsInfinite{};
  int32_t Duration{};  // remaining duration
  FIELDS(ClassId, ClassName, Level, IsNotSaved, IsInfinite, Duration)
};

struct CooldownData {
  int32_t ClassId{};   // cooldown group
  int32_t Cooldown{};  // time left
  FIELDS(ClassId, Cooldown)
};

// A character with everything the zone needs.
struct PcLoadInfo : CharInfoWithCT {
  int32_t StanceId{};
  Seq<DbItemObject> Items{empty};
  Ref<CharacterHpMpInfo> HpMp;
  Dict<Str, int32_t> Props{empty};
  Seq<DbJobObject> Jobs{empty};
  Ref<DbSkillInventory> Skills;
  Seq<DbIESObject> QuestProgressCheckers{empty}, CraftProgressCheckers{empty};
  Seq<BuffData> BuffList{empty};
  Seq<CooldownData> GroupItemCooldowns{empty};
  Dict<int32_t, DbAbility> Abilities{empty};
  Ref<LocalRewardsInfo> LocalRewards = Ref<LocalRewardsInfo>::New();
  int32_t EquipVidaruId{}, SummonedFellowId{};
  FIELDS_OF(CharInfoWithCT, StanceId, Items, HpMp, Props, Jobs, Skills, QuestProgressCheckers, CraftProgressCheckers, BuffList,
            GroupItemCooldowns, Abilities, LocalRewards, EquipVidaruId, SummonedFellowId)
};

}  // namespace Models::Persistency

}  // namespace WebGameService::Contracts

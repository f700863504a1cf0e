// Messages of a fight other than hits: buffs, heals, skills and the rewards of a kill.
#pragma once

#include "base/Dict.h"
#include "data/IES/IESProperty.h"
#include "data/IES/MessageBase.h"
#include "foundation/Util/Vec2.h"
#include "rules/GameCommon/Fwd.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Messages {

struct AddBuffMessage : IES::Message<AddBuffMessage> {
  Str buffName;
  GameCommon::EBuffType buffType{};
  Str crowdControlGroup;
  int32_t casterLevel = 0, casterHandle = 0;
  bool IsOverRide = false, IsDebuff = false;
  Str buffGroup;
  int32_t buffRank = 0, deBuffRank = 0;
  double applyChance = 0, applyResist = 100;  // percent
  Str applyType;
  int32_t buffLevel = 0;
  bool buffActivate = false;
  bool buffSuccess = false;  // a handler clears it to refuse the buff
  Dict<Str, IESProperty> overrideProps;
  bool Save = true;  // kept with the player
};

// A companion's new level.
struct ChangeBuffMessage : IES::Message<ChangeBuffMessage> {
  int32_t Level = 0;
};

// A handler clears the success flag of a heal to cancel it.
struct HealMessage : IES::Message<HealMessage> {
  double healpower = 0;
  Str SkillName;
  bool HealSuccess = true;
  int32_t SkillObjectEventClassId = 0;
};

struct ItemHealMessage : IES::Message<ItemHealMessage> {
  double healpower = 0;
  Str ItemSubCategory;
  int32_t ItemGrade = 0;
  bool ItemHealSuccess = true;
};

struct MpHealMessage : IES::Message<MpHealMessage> {
  double value = 0;
  bool clientVisible = false;
  int32_t SkillObjectEventClassId = 0;
};

struct MpReduceMessage : IES::Message<MpReduceMessage> {
  double value = 0;
  bool clientVisible = false;
  int32_t SkillObjectEventClassId = 0;
};

// A skill before its use. Handlers may change its power, its cost and the SP that it gives back.
struct ActiveSkillPropertyMessage : IES::Message<ActiveSkillPropertyMessage> {
  Str SkillName, SkillType, ActiveType;
  GameCommon::EDamageType DamageType{};
  GameCommon::ESkillAttribute SkillAttribute{};
  double MulAttackPower = 0, ConsumeMP = 0;
  Vec2 Position;
  double RegenSPUseSkill = 0;
  int32_t skillObjHandle = 0;
};

struct SkillUseMessage : IES::Message<SkillUseMessage> {
  int32_t LevelOfCharge = 0, SkillId = 0, TargetHandle = 0;
};

struct SkillAreaMessage : IES::Message<SkillAreaMessage> {
  int32_t SkillOwnerHandle = 0;
  Str SkillObjKey, SkillObjName;
  Ptr<SkillInstance> Skill;
  Vec2 SkillPos;
  double TotalHitTime = 0;
};

struct FSMAttackMessage : IES::Message<FSMAttackMessage> {
  GameCommon::ESkillType SkillType{};
};

// Factors of a kill's rewards. The sender sets them, handlers change them.
struct BoostMessage : IES::Message<BoostMessage> {
  double BoostGameMoney = 0, BoostExp = 0, BoostJobExp = 0, BoostItemDropRate = 0;
  double AddNormalItemDropRate = 0, AddRareItemDropRate = 0;
  int32_t BoostItemDropCount = 0;
};

struct SendRewardMessage : IES::Message<SendRewardMessage> {
  int32_t Exp = 0, JobExp = 0;
  double GameMoney = 0;
  Dict<int32_t, int32_t> Items;  // how many of each class id
  bool LuckyFinish = false;
};

}  // namespace ZoneServerLib::Messages

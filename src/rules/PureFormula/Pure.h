// Levels and experience, rewards of a kill, and other numbers that client and zone must agree on.
//
// The experience table has a row for each level, by id: its value is the total at which the
// next level begins. Its last row is never reached.
#pragma once

#include <cstdint>

#include "base/Ptr.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "data/IES/Fwd.h"

namespace PureFormula::Pure {

// Levels from totals. 1 without a table.
int32_t CalcLevel(Ptr<const IES::IESTable> expTable, int64_t exp, std::string_view expType);  // 100 at most
int32_t CalcCompanionLevel(Ptr<const IES::IESTable> expTable, int32_t exp);
int32_t CalcJobLevel(Ptr<const IES::IESTable> expTable, double jobexp, int32_t jobTier);
int32_t CalcFamilyLevel(Ptr<const IES::IESTable> expTable, double familyPoint);
// 10 at most; -1 without a table and beyond its last row.
int32_t CalcVidaruLevel(Ptr<const IES::IESTable> expTable, int32_t stackCount, int32_t grade);
int32_t GetStatusByStatPoint(Ptr<const IES::IESTable> expTable, int32_t baseStatPoint, int32_t usedStatPoint);

// Where a level begins. Beyond 100 it is that of 100, but not for jobs.
int32_t CalcExp(Ptr<const IES::IESTable> expTable, int32_t level, std::string_view expType);
int32_t CalcJobExp(Ptr<const IES::IESTable> expTable, int32_t jobLevel, int32_t jobTier);

// The cash for deleting a character at once.
inline int32_t CalcImmediatelyDeleteCashByLevel(int32_t level) { return 10 * level; }
inline int32_t CalcImmediatelyDeleteCashByExp(Ptr<const IES::IESTable> expTable, int64_t exp, std::string_view type) {
  return CalcImmediatelyDeleteCashByLevel(CalcLevel(expTable, exp, type));
}

// The reward of a kill: the monster's own reward unless that is negative, else the value of its
// level times all boosts. The phase bonus is in percent.
int32_t CalcMonsterExp(int32_t monRewardExp, double expTableValue, double mapExpBoost, double expBoost, double spkPhaseExpBonus);
double CalcMonsterJobExp(double monRewardJobExp, double expTableValue, double mapJobExpBoost, double jobExpBoost, double spkPhaseExpBonus);
int32_t CalcMonsterCompanionExp(double monLevel, int32_t companionLevel, double expBoost, double monMaxHpFix);
// Drawn: more than half of all kills give no money.
int32_t GetRewardGameMoney(int32_t rewardGameMoney, int32_t killerLevel, int32_t monLevel, double boostGameMoney);

// Companions.
double CalcRewardExp(int32_t level, int32_t grade);
inline double CalcCompanionConsumeExp(int32_t reinforce, int32_t grade) { return CalcRewardExp(reinforce, grade); }
int32_t GetCompanionConsumeCost(const IES::IESClass& costCls, int32_t grade, int32_t count);
// How many of a stack of food it takes to the highest experience; one more than there are if they don't suffice.
int32_t GetMaxLevelStackCount(const IES::IPropertyView& familyItem, int32_t count, int32_t currExp, int32_t maxExp, bool greatSuccess,
                              float rate);

int64_t CalcDonationPerGuildSymbol(int64_t donation);
double GetFellowStatus(std::string_view statClassName, int32_t rank, double level, std::string_view propName);
// The game money for travelling by statues along a way of zones. A family with a token pays its "MulSpendGameMoneyOnWarp" of that.
int32_t CalcStatueWarpCostGameMoney(const Seq<Str>& path, const IES::IESTable& staticNpcTable, const IES::IESTable& warpTable,
                                    Ptr<const IES::IPropertyView> token = nullptr);

// The price of an item's level-up, and the experience that an item gives as material.
double CalcItemLevelUpCostGameMoney(int32_t level, int32_t grade, std::string_view category, const IES::IESTable& table);
double CalcItemLevelUpRewardExp(int32_t level, int32_t grade, std::string_view category, const IES::IESTable& table);

}  // namespace PureFormula::Pure

// When shops, dungeons, loot boxes and storage are open to a family, and small facts about them.
#pragma once

#include <vector>

#include "base/Enum.h"
#include "base/Ptr.h"
#include "base/Str.h"
#include "data/IES/Fwd.h"

namespace base {
class DateTime;
}

namespace PureFormula {

namespace FamilyItemUtil {
bool AbleToSell(const IES::IPropertyView& prop);
bool AbleToUse(const IES::IPropertyView& prop);
}  // namespace FamilyItemUtil

// Of a dungeon's entry type.
namespace DungeonUtil {
bool IsFeeEnterLimit(std::string_view entryType);
bool IsFeeAdditionalReward(std::string_view entryType);
bool UseEntranceTicket(std::string_view entryType);
}  // namespace DungeonUtil

// Hours and days that rows name. A text that is empty, or can't be read, limits nothing.
namespace ScheduleUtil {
// Each day from one hour until the other, which may come after midnight: "10:00", or any moment of that hour.
bool IsItsHour(std::string_view open, std::string_view close, const DateTime& now);
// "Monday", or "Monday:9" by clocks that are 9 hours ahead of UTC, in place of 1. On Sundays all days' things are open.
bool IsItsDay(std::string_view dayOfTheWeek, const DateTime& utcNow);
}  // namespace ScheduleUtil

namespace ShopUtil {
// Whether the moment lies between the row's "DisplayStartTime" and "DisplayEndTime", as far as it has them.
bool Display(const DateTime& utcNow, Ptr<const IES::IESClass> iesClass);
// The colours that a hair comes in, by the numbers of their columns "Color1", "Color2" ..., and what each costs besides.
std::vector<std::pair<Str, int32_t>> HairColors(const IES::IESClass& hair);
}  // namespace ShopUtil

namespace GachaUtil {
// The same for loot boxes now, from "OpenDateTime" to "CloseDateTime", both included. By name: a row of "GachaScheduling".
bool Display(std::string_view className);
bool Display(const IES::IESClass& gacha);

// A family buff opens one of its boxes a day for nothing. It keeps when it last did, in seconds of local time since 1970; 0 is never.
bool IsFreeToday(int32_t openedAt, const DateTime& now);
int32_t OpenedAt(const DateTime& now);
}  // namespace GachaUtil

namespace StorageUtil {
ENUM(ECost, int32_t, InvalidData, AlreadyMax, Ok);
// The price of extending the family storage by that many steps, and the resulting step. Both are 0 unless the answer is Ok.
ECost GetCostTp(const IES::IESTable& storageTable, int32_t currentExtendClassId, int32_t increase, int32_t& costTp, int32_t& nextId);
}  // namespace StorageUtil

// What sellers on the market pay and get, and how much buyers may spend.
namespace MarketUtil {
// The row of "Market" that is open to a family of that level; with a token it is the last one. Null if there is none.
Ptr<IES::IESClass> GetLevel(const IES::IESTable& marketTable, const IES::IESTable& familyLevelEffectTable, int32_t familyLevel,
                            bool hasToken);
// Of 100.
int32_t GetShare(Ptr<const IES::IESClass> level);
// Both are rounded up.
int64_t GetProceeds(int64_t price, Ptr<const IES::IESClass> level);
int64_t GetCommission(int64_t price);  // is due with the offer
// What a family may spend there in a day. 0: nothing limits it.
int64_t GetDailyLimit(Ptr<const IES::IESClass> level);
}  // namespace MarketUtil

namespace PackageUtil {
namespace Type {
inline constexpr char FamilyBuff[] = "FamilyBuff", BattlePass[] = "BattlePass";
}
// Family buffs that packages bring.
namespace FamilyBuff {
inline constexpr int32_t Token = 1001, VidaruLootBox = 1301, FellowLootBox = 1302;
}
}  // namespace PackageUtil

}  // namespace PureFormula

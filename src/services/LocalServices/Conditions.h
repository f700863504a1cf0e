// What has to be true before a row counts for a family.
#pragma once

#include "base/DateTime.h"
#include "base/Enum.h"
#include "services/LocalServices/WebGameServer.h"

namespace LocalServices {

ENUM(Unmet, int32_t, None, Level, Unlock, Quest, Dungeon, Date, Time, DayOfWeek);

// The first of the row's conditions that isn't met: the hero's level, what the family has open, what he has done, and the time, which is
// local. Columns that the row hasn't ask for nothing.
Unmet FirstUnmet(Account& account, const GameData& data, const GameData::Row& row, const DateTime& now = DateTime::Now());

// From the moment of the one column until that of the other, as far as the row has them; never if it can't be read.
bool IsWithin(const GameData::Row& row, std::string_view from, std::string_view until, const DateTime& now);
// The same of "OpenDateTime" and "CloseDateTime", as the client reckons: without both ends it is always open.
bool IsOpen(const GameData::Row& row, const DateTime& now = DateTime::Now());
bool IsQuestDone(Account& account, const GameData& data, std::string_view quest);
bool IsDungeonCleared(const Account& account, const GameData& data, std::string_view dungeon);

}  // namespace LocalServices

// How the list of a guild's members is sorted.
#pragma once

#include <vector>

#include "base/Enum.h"
#include "services/WebGameService/GuildInfo.h"

namespace ClientLib::Family {
inline namespace GuildInfoExtensions {

using WebGameService::Contracts::Models::GuildInfo;
using WebGameService::Contracts::Models::GuildMemberInfo;

ENUM(ESort, uint8_t, Grade, LastLoginDate, Contribution, Unknown);

// What the member has given, in guild symbols; 0 for nobody.
int32_t GetContribution(Ptr<const GuildMemberInfo> member);
// By that, then by name. "Ascending" by the last login: who was online long ago comes first.
std::vector<GuildMemberInfo> MemberOrderBy(const GuildInfo& info, ESort type);
std::vector<GuildMemberInfo> MemberOrderByDesc(const GuildInfo& info, ESort type);

}  // namespace GuildInfoExtensions
}  // namespace ClientLib::Family

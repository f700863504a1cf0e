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

// The member's contribution in guild symbols; 0 for null.
int32_t GetContribution(Ptr<const GuildMemberInfo> member);
// By the sort's value, then by name. Ascending by the last login: members who were online long ago come first.
std::vector<GuildMemberInfo> MemberOrderBy(const GuildInfo& info, ESort type);
std::vector<GuildMemberInfo> MemberOrderByDesc(const GuildInfo& info, ESort type);

}  // namespace GuildInfoExtensions
}  // namespace ClientLib::Family

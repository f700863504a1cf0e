/*
 * Sorts a copy of a guild's members by one number each, with the family name to settle ties, and
 * leaves the guild's own list as it is. Both public orders share one routine and differ only in
 * the direction they pass, which is turned round for the last login.
 */
#include "client/Account/GuildMembers.h"

#include <algorithm>

#include "rules/PureFormula/Pure.h"

namespace ClientLib::Family {

namespace {

// The value by which members are sorted.
double Rank(const GuildMemberInfo& member, ESort type) {
  switch (type) {
    case ESort::Contribution:
      return GetContribution(&member);
    case ESort::LastLoginDate:
      return member.LastSessionTimeMin;
    // Unknown sorts by grade, too.
    default:
      return static_cast<double>(member.MemberGrade);
  }
}

std::vector<GuildMemberInfo> Sorted(const GuildInfo& info, ESort type, bool isAscending) {
  std::vector<GuildMemberInfo> members(info.GuildMembers.begin(), info.GuildMembers.end());
  const auto isBefore = [type](const GuildMemberInfo& a, const GuildMemberInfo& b) {
    const double rankA = Rank(a, type), rankB = Rank(b, type);
    return rankA != rankB ? rankA < rankB : a.FamilyName.view() < b.FamilyName.view();
  };
  // Descending swaps the arguments, so names run backwards as well; members equal in both keep the
  // guild's order.
  if (isAscending)
    std::ranges::stable_sort(members, isBefore);
  else
    std::ranges::stable_sort(members, [&](const auto& a, const auto& b) { return isBefore(b, a); });
  return members;
}

}  // namespace

int32_t GuildInfoExtensions::GetContribution(Ptr<const GuildMemberInfo> member) {
  return member ? static_cast<int32_t>(PureFormula::Pure::CalcDonationPerGuildSymbol(member->AccumulateMoney)) : 0;
}
std::vector<GuildMemberInfo> GuildInfoExtensions::MemberOrderBy(const GuildInfo& info, ESort type) {
  // The login value grows with the time since the last session, so ascending by date needs
  // descending numbers: 500 minutes comes before 10.
  return Sorted(info, type, type != ESort::LastLoginDate);
}
std::vector<GuildMemberInfo> GuildInfoExtensions::MemberOrderByDesc(const GuildInfo& info, ESort type) {
  return Sorted(info, type, type == ESort::LastLoginDate);
}

}  // namespace ClientLib::Family

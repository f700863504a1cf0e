// Attachments of mails, and their text form.
#pragma once

#include "base/Dict.h"
#include "base/Ptr.h"
#include "data/IES/Fwd.h"
#include "rules/ServiceCommon/Mail.h"

namespace base {
template <class Signature>
class Func;
}

namespace ServiceCommon::Util {

// The types of attachments. Items, recipes, family items and furniture have a class id and a
// count as their values, the others an amount.
namespace AttachMailType {
inline constexpr int32_t Item = 1, GameMoney = 2, BonusTP = 3, Recipe = 4, Artifact = 5, FamilyItem = 6, FamilyPoint = 7, Furniture = 8;

constexpr bool IsIES(int32_t type) { return type == Item || type == Recipe || type == FamilyItem || type == Furniture; }
// Whether it belongs to one character, not to the family.
constexpr bool IsCharacterScope(int32_t type) { return type == Item; }
}  // namespace AttachMailType

namespace MailUtil {

// Categories of the table "Mail", which translates senders and titles, and the keys in them.
inline constexpr char Sender[] = "Sender", Title[] = "Title";
namespace ESender {
inline constexpr char System[] = "System", Market[] = "Market";
}
namespace ETitle {
inline constexpr char FieldAchieve[] = "FieldAchieve", Task[] = "Task", Product[] = "Product", Guild[] = "Guild",
                      RankingDungeonSeason[] = "RankingDungeonSeason", RankingDungeonDaily[] = "RankingDungeonDaily",
                      RankingDungeonBossKill[] = "RankingDungeonBossKill", Ranking[] = "Ranking", Token[] = "Token", Market[] = "Market",
                      BattlePass[] = "BattlePass";
}
namespace DurationHours {
inline constexpr int32_t TokenBonus = 720, BattlePass = 720, GuildItemShop = 720;
}

// The key itself if the table has no text for it.
Str GetText(std::string_view category, const Str& text);

// A count of 0 becomes 1.
MailAttached CreateMailAttached(int32_t type, int32_t value, int32_t value2);
// Of class names and counts; names that the table doesn't hold are left out.
Seq<MailAttached> CreateMailAttachedByIES(Ptr<const IES::IESTable> table, int32_t type, const Dict<Str, int32_t>& dic);
FamilyMail CreateFamilyMail(const Str& sender, const Str& title, uint64_t recvUser, int32_t expireTimeHour,
                            const Seq<MailAttached>& attached);
CharMail CreateCharMail(const Str& sender, const Str& title, uint64_t aIdx, uint64_t cIdx, int32_t duration, const Seq<MailAttached>& list);

// "type:value:value2" for each, separated by commas: 1:1001:3,2:500. Without a second value it
// is 1. IndexError for an entry without a value. Also tells whether one belongs to a character.
std::pair<bool, Seq<MailAttached>> ConvertToAttach(std::string_view attachString);
// The other way, of those that pass.
Str AttachFormattingByDatabase(const MailBase& mail, const Func<bool(int32_t type)>& pred);
Str AttachFormattingByDatabase(const MailBase& mail);

MailInfo ConvertDbInfoToLoadBase(const DbMailInfo& base);
Seq<MailInfo> ConvertDbInfoToLoadBase(const Seq<DbMailInfo>& list);
Seq<MailInfo> ConvertDbMarketInfoToLoadBase(const Seq<DbMarketMailInfo>& list);

}  // namespace MailUtil
}  // namespace ServiceCommon::Util

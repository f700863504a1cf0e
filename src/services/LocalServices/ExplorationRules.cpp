// A family's discoveries and their rewards, and the prices of journeys between statues.
#include "data/IES/IESTable.h"
#include "rules/PureFormula/Pure.h"
#include "rules/ServiceCommon/MailUtil.h"
#include "rules/ServiceCommon/ZoneLinkGraph.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models;
using namespace WebGameService::Contracts::Models::Persistency;
using enum GoodsKind;
namespace ETitle = ServiceCommon::Util::MailUtil::ETitle;

void WebGameServer::AddExplorationRules() {
  On<QueryUpdatePlayWiki>([](Account& account, const QueryUpdatePlayWiki& command) {
    for (const auto& [category, pages] : command.WikiList) {
      PlayWikiData& known = FindOrAdd(account.Family.WikiList, ServiceCommon::EPlayWikiCategory{category}, &PlayWikiData::CategoryId);
      // The bits sent replace those of the page and are not merged with them, so the command has
      // to carry the old bits as well. Pages that it does not name stay as they are.
      for (const auto& [page, bits] : pages) known.PagePerBits.Set(page, bits);
    }
    return Granted<QueryUpdatePlayWiki::Response>();
  });

  // A treasure belongs to the family that finds it first.
  On<QueryFindDistrictObj>([this](Account& account, const QueryFindDistrictObj& command) {
    using enum ServiceCommon::EPlayWikiCategory;
    const auto* treasure = options_.Data.Find("StaticNpc", command.DistrictId);
    auto& pages = FindOrAdd(account.Family.WikiList, DistrictObjWiki, &PlayWikiData::CategoryId).PagePerBits;
    const int32_t* page = pages.Find(command.WikiId);
    // A page not yet stored counts as 0. Index 3 gives the bit 8; an index outside 0 to 31 gives 0
    // and is refused below. The shift is unsigned because index 31 reaches the sign bit.
    const int32_t known = page ? *page : 0,
                  bit = command.WikiIndex >= 0 && command.WikiIndex < 32 ? static_cast<int32_t>(1u << command.WikiIndex) : 0;
    if (!treasure || !bit || (known & bit)) return Refused<QueryFindDistrictObj::Response>("Nothing is left there.");
    // The bit is set before anything is given, and a repeated command then fails the test above.
    // The other bits of the page are kept.
    pages.Set(command.WikiId, known | bit);
    auto answer = Granted<QueryFindDistrictObj::Response>();
    const Goods goods = RewardsOf(options_.Data, *treasure) += RecipesOf(options_.Data, "DistrictObj", treasure->ClassName);
    const Given given = Give(account, MailOthers(account, goods, {Item, FamilyItem, CraftCategory}, ETitle::FieldAchieve));
    answer.CreatedItems = given.CreatedItems;
    answer.UpdatedItems = given.UpdatedItems;
    answer.FamilyItems = given.FamilyItems;
    answer.RewardCrafts = given.Recipes;
    return answer;
  });

  // Found, and then rewarded.
  On<CompleteFieldAchievement>([](Account& account, const CompleteFieldAchievement& request) {
    using enum CompleteFieldAchievement::Response::ErrorCode;
    auto& known = account.Family.FieldAchievements;
    if (Find(known, request.FieldAchievementId, &FieldAchievementRewardInfo::FieldAchievementId))
      return CompleteFieldAchievement::Response{Duplicate};
    // False means found but not yet rewarded; RewardFieldAchievement turns it to true. The test
    // above keeps one entry for an achievement, so it cannot be rewarded twice.
    known.Add({request.FieldAchievementId, false});
    return CompleteFieldAchievement::Response{Success};
  });
  On<RewardFieldAchievement>([this](Account& account, const RewardFieldAchievement& request) {
    using enum RewardFieldAchievement::Response::ErrorCode;
    RewardFieldAchievement::Response answer;
    // This stands unless at least one goal is rewarded in the loop.
    answer.Result = CannotReward;
    Goods goods;
    for (FieldAchievementRewardInfo& goal : account.Family.FieldAchievements.Edit()) {
      const auto* row = options_.Data.Find("FieldAchievement", goal.FieldAchievementId);
      const bool isWanted = request.AllReceive || goal.FieldAchievementId == request.FieldAchievementId;
      // With AllReceive the id in the request plays no part. A goal without a row is passed over
      // and stays unrewarded.
      if (goal.IsRewarded || !isWanted || !row) continue;
      goal.IsRewarded = true;
      answer.Result = None;
      answer.FieldAchievementIds.Add(goal.FieldAchievementId);
      // The operators work from right to left: the recipes join the goal's rewards, and both then
      // join the goods of all goals, which are given together after the loop.
      goods += RewardsOf(options_.Data, *row) += RecipesOf(options_.Data, "FieldAchievement", row->ClassName);
    }
    // The number of bonuses before the goods are given, to tell the new ones apart afterwards.
    const auto bonuses = BonusesOf(account, options_.Data).size();
    const Given given =
        Give(account, MailOthers(account, goods, {Item, CraftCategory, Furniture, GameMoney, BonusTP}, ETitle::FieldAchieve));
    answer.RewardGameMoney = given.GameMoney;
    answer.RewardBonusTp = given.BonusTP;
    answer.RewardRecipes = answer.Recipes = given.Recipes;
    answer.RewardFurniture = empty;
    for (const BarrackFurniture& piece : given.Furniture) answer.RewardFurniture.Add(piece.ClassId);
    answer.Furnitures = empty;
    const auto all = BonusesOf(account, options_.Data);
    // The entries past the old number are taken as new: with 3 before and 5 now, those at 3 and 4
    // are sent. This holds as long as BonusesOf puts new ones at the end.
    for (size_t i = bonuses; i < all.size(); ++i) answer.Furnitures.Add(all[i]);
    answer.RewardItems = empty;
    // Items are stored by id, but the answer names them by class name.
    for (const auto& [id, count] : given.ItemCounts) answer.RewardItems.Set(options_.Data.Find("Item", id)->ClassName, count);
    answer.CreateItems = given.CreatedItems;
    answer.UpdateItems = given.UpdatedItems;
    answer.GameMoney = account.Family.CurrentGameMoney;
    answer.Cash = CashOf(account);
    return answer;
  });

  // From where the hero was stored last, which is the land that he is in.
  On<QueryStatueWarp>([this, ways = std::make_shared<ServiceCommon::ZoneLinkGraph>()](Account& account, const QueryStatueWarp& command) {
    using enum QueryStatueWarp::Response::ResultCode;
    const GameData& data = options_.Data;
    const auto *zone = data.Find("Zone", command.DestZone), *from = data.Find("Zone", account.Player().ZoneId);
    if (ways->GetKeys().empty()) ways->Initialize([&data](std::string_view name) { return &data.Table(name); });
    // The path is empty if either zone is unknown or no way was found. The price is then 0 and no
    // cost is worked out.
    const Seq<Str> path = zone && from ? ways->FindPath(from->ClassName, zone->ClassName) : Seq<Str>();
    const int32_t price = path.empty() ? 0
                                       : PureFormula::Pure::CalcStatueWarpCostGameMoney(path, data.Table("StaticNpc"), data.Table("Warp"),
                                                                                        TokenOf(account, data));
    // An unknown destination stops here before Pay is called, and below the same test tells a bad
    // request from a lack of money.
    const bool isPaid = zone && Pay(account, price);
    // A refusal is an answer, too: a failed one would carry no reason to the player.
    auto answer = Granted<QueryStatueWarp::Response>();
    answer.Result = isPaid ? Success : zone ? NotEnoughGameMoney : InvalidRequest;
    answer.CurrentGameMoney = account.Family.CurrentGameMoney;
    return answer;
  });
}

}  // namespace LocalServices

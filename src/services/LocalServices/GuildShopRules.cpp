// Families' gifts to their guild, and its levels, its symbols, and the goods of its shop.
#include <algorithm>

#include "base/Format.h"
#include "base/Numbers.h"
#include "rules/PureFormula/Pure.h"
#include "rules/ServiceCommon/MailUtil.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using Models::GuildBuff, Models::GuildGoodsType, Models::GuildMemberInfo, Models::GuildShopGoods, Models::UserEvent;
using Models::Persistency::BuffData, Models::Persistency::DbItemObject;

namespace {

// How long until the goods can be bought again. Goods never bought, or whose time has passed, give
// 0. Fractions are cut off, so with 0.9 seconds left they are on sale already.
int32_t SecondsLeft(const StoredGuild& guild, int32_t goods) {
  const DateTime* until = guild.SoldOut.Find(goods);
  return until ? std::max(0, static_cast<int32_t>((*until - DateTime::Now()).TotalSeconds())) : 0;
}

// Members pay in symbols, the master with the guild's money. What has no price in it isn't sold there.
struct Shop {
  const char *Category, *Price;  // with what the categories of its goods begin, and the column

  // The price decides as well as the category: a row with 0 in the shop's price column is neither
  // shown nor sold.
  bool Sells(const GameData::Row& goods) const { return goods.Category.starts_with(Category) && goods.Int(Price) > 0; }
};
constexpr Shop kMembers{"Member", "CostGuildSymbol"}, kMaster{"Master", "CostGameMoney"};

// Lists the goods of one of the two shops, split by whether the guild's level suffices. Without a
// guild both lists stay empty and IsEmpty is true.
GuildShopLoadResponse GoodsOf(const GameData& data, const StoredGuild* guild, const Shop& sold) {
  GuildShopLoadResponse shop;
  for (const GameData::Row* row : data.All("GuildShop")) {
    if (!guild || !sold.Sells(*row)) continue;
    // The required level itself is enough: at level 3, goods for level 3 are unlocked and those
    // for level 4 locked.
    auto& list = row->Int("GuildLevel") > guild->Level ? shop.LockGoodsList : shop.UnlockGoodsList;
    list.Add(GuildShopGoods{row->Category, row->ClassId, SecondsLeft(*guild, row->ClassId)});
  }
  shop.IsEmpty = shop.LockGoodsList.empty() && shop.UnlockGoodsList.empty();
  return shop;
}

// Puts goods to the same test as the list does, so that a request to one shop can't buy what only
// the other sells. Null if the row is missing or fails the test.
const GameData::Row* FindGoods(const GameData& data, int32_t classId, const Shop& shop) {
  const auto* row = data.Find("GuildShop", classId);
  return row && shop.Sells(*row) ? row : nullptr;
}

// How long a buff lasts, in seconds: as the shop's row says, or else as its own does. 0 is for ever.
int32_t LifeTimeOf(const GameData& data, const GameData::Row& goods) {
  const auto* buff = data.Find("Buff", goods.Text("TradeName"));
  return goods.Int("LifeTime", buff ? buff->Int("LifeTime") : 0);
}

}  // namespace

// Registers the handlers for levels, attendance, donations, both shops and buffs. Those that spend
// first settle the result code, change the state only on OK, and then report the balances in
// either case, except that a refused GuildLevelUp returns early.
void WebGameServer::AddGuildShopRules() {
  On<GuildLevelUp>([this](Account& account, const GuildLevelUp&) {
    using enum GuildLevelUpResponse::ErrorCode;
    GuildLevelUpResponse answer;
    StoredGuild* guild = GuildOf(account.Family.FamilyName);
    // Null also when there is no guild, so testing it first lets the later cases use both
    // pointers.
    const auto* level = guild ? options_.Data.Find("Guild", guild->Level) : nullptr;
    const int32_t price = level ? level->Int("LevelUpPriceGameMoney") : 0;
    // The highest level is the one marked "Last" or the one with no row after it. Without the
    // second test a guild could reach a level that has no data.
    answer.Error = !level                                                                  ? NOT_FOUND_IES_DATA
                   : guild->MasterName != account.Family.FamilyName                        ? NOT_MASTER
                   : level->Bool("Last") || !options_.Data.Find("Guild", guild->Level + 1) ? ALREADY_MAX_LEVEL
                   : guild->GameMoney < price                                              ? NOT_ENOUGH_GAME_MONEY
                                                                                           : OK;
    if (answer.Error != OK) return answer;
    guild->GameMoney -= price;
    // Raised before it is read: a guild of level 2 answers with 3.
    answer.CurrentLevel = ++guild->Level;
    answer.CurrentGuildGameMoney = guild->GameMoney;
    return answer;
  });
  // Members can't attend on the day on which they joined; the master, who founded the guild, can.
  On<GuildAttendance>([this](Account& account, const GuildAttendance&) {
    using enum GuildAttendanceResponse::ErrorCode;
    using enum GuildMemberInfo::Grade;
    GuildAttendanceResponse answer;
    Membership& membership = account.Membership;
    StoredGuild* guild = GuildOf(account.Family.FamilyName);
    const auto* level = guild ? options_.Data.Find("Guild", guild->Level) : nullptr;
    const auto* self = guild ? Find(guild->GuildMembers, account.Family.FamilyName, &GuildMemberInfo::FamilyName) : nullptr;
    // The grade exempts the master from the rule of the first day. Dates are compared, not hours:
    // who joined at 23:50 can attend at 0:10. The member can't be null here, as level is set only
    // if GuildOf found the family in the guild.
    answer.Error = !level                                                                           ? NOT_FOUND_GUILD
                   : membership.HasAttended                                                         ? TODAY_ALREADY_ATTENDANCE
                   : self->MemberGrade != Master && self->JoinDate.Date() == DateTime::Now().Date() ? JOINED_FIRST_DAY_DOES_NOT_ATTENDANCE
                                                                                                    : OK;
    if (answer.Error == OK) {
      membership.HasAttended = true;
      // The reward follows the guild's present level.
      membership.Asset.GuildSymbol += level->Int("PaidSymbol");
    }
    answer.CurrentFamilyGuildSymbol = membership.Asset.GuildSymbol;
    return answer;
  });
  On<GuildMoneyDonation>([this](Account& account, const GuildMoneyDonation& request) {
    using enum GuildMoneyDonation::Response::ErrorCode;
    GuildMoneyDonation::Response answer;
    auto& asset = account.Membership.Asset;
    const int32_t amount = request.GuildMoneyDonationAmount;
    StoredGuild* guild = GuildOf(account.Family.FamilyName);
    const auto* level = guild ? options_.Data.Find("Guild", guild->Level) : nullptr;
    // With a MaxDonationPoint of 1000 and 800 given today, 200 more are accepted and 201 refused.
    // Pay takes the money, so it stands last, after the limit has been checked.
    answer.Error = !level                                                                     ? NOT_FOUND_GUILD
                   : asset.TodayDonationMoneyAmount + amount > level->Int("MaxDonationPoint") ? MAX_DONATION_OVER
                   : !Pay(account, amount)                                                    ? NOT_ENOUGH_GAME_MONEY
                                                                                              : OK;
    if (answer.Error == OK) {
      // The balance is stored in 32 bits, hence INT32_MAX as the limit given to Grow.
      guild->GameMoney = static_cast<int32_t>(Grow(guild->GameMoney, amount, INT32_MAX));
      // By all that it has given, so that many small gifts bring no more than a great one.
      const int64_t before = PureFormula::Pure::CalcDonationPerGuildSymbol(asset.AccumulateDonationMoney);
      // Both sums have to grow after "before" was taken and ahead of the next call of the formula,
      // or the difference would be wrong.
      asset.TodayDonationMoneyAmount += amount;
      asset.AccumulateDonationMoney += amount;
      // Only the gain is paid out: if the formula gives 7 for the old total and 9 for the new one,
      // this gift brings 2 symbols.
      const int64_t symbols = PureFormula::Pure::CalcDonationPerGuildSymbol(asset.AccumulateDonationMoney) - before;
      asset.GuildSymbol = static_cast<int32_t>(Grow(asset.GuildSymbol, symbols, INT32_MAX));
    }
    // A refused request may come from a family without a guild.
    answer.CurrentGuildMoney = guild ? guild->GameMoney : 0;
    answer.CurrentFamilyGuildSymbol = asset.GuildSymbol;
    answer.CurrentCharacterGameMoney = account.Family.CurrentGameMoney;
    answer.CurrentTodayDonationMoney = static_cast<int32_t>(asset.TodayDonationMoneyAmount);
    answer.CurrentAccumulateDonationMoney = static_cast<int32_t>(asset.AccumulateDonationMoney);
    return answer;
  });

  On<GuildMemberShopLoad>([this](Account& account, const GuildMemberShopLoad&) {
    return GoodsOf(options_.Data, GuildOf(account.Family.FamilyName), kMembers);
  });
  On<GuildMasterShopLoad>(
      [this](Account& account, const GuildMasterShopLoad&) { return GoodsOf(options_.Data, GuildOf(account.Family.FamilyName), kMaster); });
  On<GuildMemberShopBuy>([this](Account& account, const GuildMemberShopBuy& request) {
    using enum GuildMemberShopBuy::Response::ErrorCode;
    GuildMemberShopBuy::Response answer;
    // A reference: the subtraction below changes the account itself, and the answer reads the same
    // value afterwards.
    int32_t& symbols = account.Membership.Asset.GuildSymbol;
    const StoredGuild* guild = GuildOf(account.Family.FamilyName);
    const auto* goods = FindGoods(options_.Data, request.GoodsClassId, kMembers);
    // A TradeName that isn't in "Item" is taken for a buff. That is how the two kinds of goods are
    // told apart.
    const auto* item = goods ? options_.Data.Find("Item", goods->Text("TradeName")) : nullptr;
    // Guild and goods are tested for null before the cases that read them.
    answer.ResultCode = !guild                                    ? NOT_FOUND_GUILD
                        : !goods                                  ? NOT_FOUND_IES_CLASS
                        : guild->Level < goods->Int("GuildLevel") ? SHORTAGE_GUILD_LEVEL
                        : symbols < goods->Int("CostGuildSymbol") ? SHORTAGE_GUILD_SYMBOL
                                                                  : OK;
    if (answer.ResultCode == OK) {
      symbols -= goods->Int("CostGuildSymbol");
      if (item) {
        Seq<DbItemObject> created{empty};
        AddStacks(account.Player().Items, item->ClassId, 1, created);
        answer.GoodsType = GuildGoodsType::Item;
        answer.ItemGoods = Ref<DbItemObject>::New(created[0]);
      } else {
        answer.GoodsType = GuildGoodsType::Buff;
        // A member's buff is only described in the answer. Nothing of it is stored with the guild,
        // unlike the buffs that the master buys.
        answer.BuffGoods =
            Ref<GuildBuff>::New(GuildBuff{goods->Text("TradeName"), "Force", goods->Int("BuffLevel"), LifeTimeOf(options_.Data, *goods)});
      }
    }
    answer.CurrentGuildSymbol = symbols;
    return answer;
  });
  // Items come by mail. Buffs are for all members, who hear of them and fetch them.
  On<GuildMasterShopBuy>([this](Account& account, const GuildMasterShopBuy& request) {
    using enum GuildMasterShopBuy::Response::ErrorCode;
    GuildMasterShopBuy::Response answer;
    StoredGuild* guild = GuildOf(account.Family.FamilyName);
    const auto* goods = FindGoods(options_.Data, request.GoodsClassId, kMaster);
    const auto* item = goods ? options_.Data.Find("Item", goods->Text("TradeName")) : nullptr;
    // Goods are checked before the permission, so an unknown id gives NOT_FOUND_IES_CLASS to
    // members too. Only the master gets as far as the level, the waiting time and the price.
    answer.resultCode = !guild                                           ? NOT_FOUND_GUILD
                        : !goods                                         ? NOT_FOUND_IES_CLASS
                        : guild->MasterName != account.Family.FamilyName ? NO_PERMISSION
                        : guild->Level < goods->Int("GuildLevel")        ? SHORTAGE_GUILD_LEVEL
                        : SecondsLeft(*guild, goods->ClassId) > 0        ? NOT_YET_REPEAT_TIME
                        : guild->GameMoney < goods->Int("CostGameMoney") ? SHORTAGE_GUILD_MONEY
                                                                         : OK;
    if (answer.resultCode == OK) {
      guild->GameMoney -= goods->Int("CostGameMoney");
      // Starts the wait that SecondsLeft measures, by the same local clock. With a RepeatTime of
      // 3600 the goods are back after an hour; with 0 they can be bought again at once.
      guild->SoldOut.Set(goods->ClassId, DateTime::Now().AddSeconds(goods->Int("RepeatTime")));
      if (item) {
        StoredMail mail;
        mail.Sender = guild->Name;
        mail.Title = ServiceCommon::Util::MailUtil::ETitle::Guild;
        // An item with ClassId 42 gives "1:42:1".
        mail.attach = Format("1:{0}:1", item->ClassId);
        // To the buyer, who is the master, and not to the other members.
        SendMail(account, mail);
      } else {
        // One entry for each buff: buying it again overwrites level and end of the present one.
        // The time left isn't added to the new time.
        GuildsBuff& buff = FindOrAdd(guild->Buffs, Str(goods->Text("TradeName")), &GuildsBuff::ClassName);
        buff.Level = goods->Int("BuffLevel");
        const int32_t lifeTime = LifeTimeOf(options_.Data, *goods);
        // A life time of 0 has no end, which is stored as the greatest date so that GuildBuffLoad
        // needs no special case. The time is UTC, as it is there; the two have to agree.
        buff.Until = lifeTime > 0 ? DateTime::UtcNow().AddSeconds(lifeTime) : DateTime::MaxValue;
        // Members without an account are skipped. The event carries no data; the buffs themselves
        // come with GuildBuffLoad.
        for (const GuildMemberInfo& member : guild->GuildMembers)
          if (Account* each = FindAccount(member.FamilyName)) each->Events.Add({UserEvent::GUILD_ADD_BUFF, ""});
      }
    }
    answer.CurrentGuildMoney = guild ? guild->GameMoney : 0;
    return answer;
  });
  On<GuildBuffLoad>([this](Account& account, const GuildBuffLoad&) {
    GuildBuffLoad::Response answer{empty};
    if (const StoredGuild* guild = GuildOf(account.Family.FamilyName))
      for (const GuildsBuff& buff : guild->Buffs)
        if (const double left = (buff.Until - DateTime::UtcNow()).TotalSeconds(); left >= 1)
          answer.BuffList.Add(buff).Duration = ToInt(left);
    return answer;
  });
}

}  // namespace LocalServices

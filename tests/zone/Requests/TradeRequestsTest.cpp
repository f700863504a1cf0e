/*
 * Checks the requests that move money and goods: shop, pick-ups, events, mails, guilds and the
 * market. They pass the dispatcher to a fake web service or a fake market, which record the call
 * and return a promise. A test reads the recorded calls, settles the promise with a chosen answer
 * and compares the reply with the player's items and money. Many tests also send a request twice,
 * or again after a failure, to see that only one is open at a time and that the lock is released.
 * Market calls and their log records share one string, so their order is checked too.
 */
#include <gtest/gtest.h>

#include "data/IES/GUID.h"
#include "rules/GameCommon/Idspace.h"
#include "rules/ServiceCommon/Services.h"
#include "services/Market/Records.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "tests/zone/FakeService.h"
#include "wire/Packet/Message/Shop.h"
#include "wire/Packet/Message/Social.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Items/FamilyItem.h"
#include "zone/Items/FocFamilyCash.h"
#include "zone/Items/FocFamilyCompanions.h"
#include "zone/Items/FocFamilyFellowInventory.h"
#include "zone/Items/FocFamilyItems.h"
#include "zone/Items/FocFamilyVidarus.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Requests/ClientPacketDispatcher.h"

using namespace ZoneServerLib;
using namespace Packet::Message;
using namespace Market::Interfaces;

namespace {

// Each request waits for the test's answer.
struct FakeMarket : ClientLib::Market::MarketServiceClient {
  // Refers to the string of the service that owns this market, so one Take returns the calls of
  // both in order.
  std::string& Calls;
  // Shared by registering and by market actions. A test has to settle one before it starts the
  // other, or the first promise is lost.
  Promise<UpdateItemResponse> Listing;
  Promise<CalculateConsumeResponse> Sales;
  Promise<Seq<CalculateModel>> SaleList;
  Promise<ExpireItemsResponse> Expired;

  explicit FakeMarket(std::string& calls) : Calls(calls) {}
  Promise<UpdateItemResponse> RegisterItem(uint64_t, uint64_t, int32_t, int32_t amount, int32_t price) override {
    Calls += Format("sell {0} for {1} ", amount, price);
    return Listing = {};
  }
  Promise<UpdateItemResponse> UpdateItem(Str action, uint64_t, int32_t) override {
    Calls += Format("{0} ", action);
    return Listing = {};
  }
  // This and the two calls below record nothing; tests see them through their promises and
  // replies.
  Promise<CalculateConsumeResponse> DeleteCalculate(Seq<uint64_t>) override { return Sales = {}; }
  Promise<Seq<CalculateModel>> GetCalculate() override { return SaleList = {}; }
  Promise<ExpireItemsResponse> ExpireItems(Seq<uint64_t>) override { return Expired = {}; }
};
struct Service : FakeService {
  // Calls belongs to the base class and so exists before this member is built with a reference to
  // it.
  FakeMarket Trades{Calls};
  Promise<Web::CharItemShopTrade::Response> Shop;
  Promise<Web::PickUpTrade::Response> PickUp;
  Promise<Web::UserEventReward::Response> Event;
  Promise<Web::CharacterMailRecv::Response> CharMail;
  Promise<Web::FamilyMailRecv::Response> FamilyMail;
  Promise<Web::MarketMailRecv::Response> MarketMail;
  Promise<Web::CreateGuild::Response> Guild;
  Promise<Web::GuildMoneyDonation::Response> Donation;
  Promise<Web::GuildMemberShopBuy::Response> GuildShop;
  Promise<Web::GuildBuffLoad::Response> GuildBuffs;
  Promise<Web::QueryUpdateFamilyGameMoney::Response> Earned;

  // Sends the zone's market requests to the fake above.
  ClientLib::Market::MarketServiceClient& Market() override { return Trades; }

  Service() {
    On([this](const Web::CharItemShopTrade& asked) {
      Calls += Format("buy {0}:{1}:{2} ", asked.Category, asked.ItemId, asked.Count);
      return Shop = {};
    });
    On([this](const Web::PickUpTrade& asked) {
      Calls += Format("pick up {0}:{1} ", asked.GachaId, asked.PickUpId);
      return PickUp = {};
    });
    On([this](const Web::UserEventReward&) { return Event = {}; });
    On([this](const Web::CharacterMailRecv& asked) {
      Calls += Format("mails {0} ", asked.MailGuidList.size());
      return CharMail = {};
    });
    On([this](const Web::FamilyMailRecv&) { return FamilyMail = {}; });
    On([this](const Web::MarketMailRecv&) {
      Calls += "market mail ";
      return MarketMail = {};
    });
    On([this](const Web::CreateGuild&) { return Guild = {}; });
    On([this](const Web::GuildMoneyDonation&) { return Donation = {}; });
    On([this](const Web::GuildMemberShopBuy&) { return GuildShop = {}; });
    On([this](const Web::GuildBuffLoad&) { return GuildBuffs = {}; });
    // The log handlers return no promise: the zone has nothing to wait for here. The stack is read
    // at the moment of logging, which shows whether it was reduced before.
    On([this](const Web::MarketRegisterLogging& log) {
      Calls += Format("log {0} of {1}, {2}-{3}$ ", log.Amount, log.ItemInfo->StackCount(), log.CurrentGameMoney, log.NextGameMoney);
    });
    On([this](const Web::MarketUpdateLogging& log) { Calls += Format("log {0}-{1}$ ", log.CurrentGameMoney, log.NextGameMoney); });
    On([this](const Web::MarketCalculateLogging& log) {
      // Reads the first entry, so a test that gets this far must answer with at least one.
      Calls += Format("log {0}-{1}$ ", log.CurrentGameMoney, log.Calculates[0].NextGameMoney);
    });
    On([this](const Web::MarketExpireLogging& log) { Calls += Format("log {0} ", log.Markets.size()); });
    On([this](const Web::QueryUpdateFamilyGameMoney& asked) {
      Calls += Format("earned {0} ", asked.AddMoney);
      return Earned = {};
    });
  }
};

struct TradeRequestsTest : testing::Test {
  Service service;
  // Comes after the service, so the zone is gone before the service it points to.
  Tests::Fight stage;
  FieldObject& player = stage.Player;
  FocItemInventory& items = *player.Items();
  LogLines log;

  TradeRequestsTest() {
    stage.Client.Zone->PersistencyClient(&service);
    // Tests count from 100. The two calls below then drop whatever the setup recorded or logged.
    player.FamilyCash()->LoadGameMoney(100);
    service.Take();
    log.Take();
  }
  void Ask(const auto& request) { stage.Client.Zone->PacketDispatchInst().OnPacketReceive(request); }
  // The one reply of that class since the last call.
  template <class Reply>
  Reply Take() {
    const auto replies = stage.Client.Take<Reply>();
    // Fails the test on none or several replies. This is also how a dropped second request shows
    // that it got no reply of its own.
    EXPECT_EQ(replies.size(), 1u);
    return replies.empty() ? Reply() : replies[0];
  }
  static DbItemObject Stored(uint64_t guid, int32_t classId, int32_t count) {
    DbItemObject item;
    item.Guid = guid;
    item.ClassId = classId;
    item.Idspace = "Item";
    // A single item keeps its stack count unset, so both forms of a stored item are used.
    if (count != 1) item.StackCount(count);
    return item;
  }
};

// The class id of the item that the inventory counts as Ore.
constexpr int32_t kOre = 40;

}  // namespace

TEST_F(TradeRequestsTest, TheShopSellsOneThingAtATime) {
  using Answer = Web::CharItemShopTrade::Response;
  PKS_CZ_SHOP_TRADE request;
  request.category = "cash";
  request.shopId = 7;
  request.count = 2;
  // Entry n - 1 belongs to result code n. Codes 1, 7 and 13 end in the general FAILURE.
  const char* results[] = {"FAILURE", "INVALID_CATEGORY",  "INVALID_ITEMID", "INVALID_COSTTYPE", "NOT_ENOUGH_MONEY", "NOT_ENOUGH_TP",
                           "FAILURE", "NO_LOCAL_PLAYTIME", "REFRESH",        "OVER_LIMIT_COUNT", "NOT_FOUND_ADID",   "NOT_FOUND_IDFV",
                           "FAILURE"};
  for (int32_t result = 1; result <= 13; ++result) {
    Ask(request);
    // The second request vanishes while the first is open: one call is recorded and Take finds one
    // reply.
    Ask(request);
    EXPECT_EQ(service.Take(), "buy cash:7:2 ");
    service.Shop.Resolve({.Result = static_cast<Answer::ResultCode>(result)});
    EXPECT_EQ(Format("{0}", Take<PKS_ZC_SHOP_TRADERESULT>().result), results[result - 1]);
  }
  Ask(request);
  // A rejected promise gives FAILURE too, but leaves a log line. It also frees the shop for the
  // next request.
  service.Shop.Reject(Error("no service"));
  EXPECT_EQ(Take<PKS_ZC_SHOP_TRADERESULT>().result, PKS_ZC_SHOP_TRADERESULT::RESULT::FAILURE);
  EXPECT_EQ(log.Take(), "E ClientPacketDispatcher: PKS_CZ_SHOP_TRADE error - no service\n");

  // The goods are there even if their idspace is unknown.
  Ask(request);
  Answer answer;
  answer.CurrentGameMoney = 30;
  answer.IdSpace = "Spoon";
  answer.ClassId = kOre;
  // The stack of 3 is added to the inventory as the service sends it, whatever was asked for.
  answer.CreatedItems = Seq<DbItemObject>{Stored(501, kOre, 3)};
  service.Shop.Resolve(answer);
  const auto reply = Take<PKS_ZC_SHOP_TRADERESULT>();
  EXPECT_EQ(reply.result, PKS_ZC_SHOP_TRADERESULT::RESULT::SUCCESS);
  // Spoon is no idspace of the game, so the reply says None while the item and the money still
  // arrive.
  EXPECT_EQ(reply.IdSpace, GameCommon::EIdspace::None);
  // The count comes from the request, not from the 3 created items.
  EXPECT_EQ(reply.BuyingCount, 2);
  EXPECT_FALSE(reply.shopInfo);
  EXPECT_EQ(items.GetItemStackCount("Ore"), 3);
  EXPECT_EQ(player.GameMoney(), 30);
}

TEST_F(TradeRequestsTest, EarnedMoneyCanBeSpentAtOnce) {
  // The zone adds this money itself, so the service doesn't know of it yet.
  player.FamilyCash()->AddGameMoneyByZone(50);
  Ask(PKS_CZ_SHOP_TRADE());
  // The purchase waits: only the earned money has been sent.
  EXPECT_EQ(service.Take(), "earned 50 ");
  Web::QueryUpdateFamilyGameMoney::Response stored;
  stored.Success = true;
  stored.CurMoney = 150;
  stored.AddedMoney = 50;
  service.Earned.Resolve(stored);
  // Goes out once the money is stored. The empty category and the zeros are the defaults of the
  // request.
  EXPECT_EQ(service.Take(), "buy :0:0 ");
  // The purchase has the last word: 5 replaces the 150 that storing gave.
  service.Shop.Resolve({.CurrentGameMoney = 5});
  EXPECT_EQ(player.GameMoney(), 5);
}

TEST_F(TradeRequestsTest, PartnersOfAPackageAreThereAtOnce) {
  const auto load = [&](const char* idspace) {
    // The request must come first, as it creates the promise that the next line resolves.
    Ask(PKS_CZ_SHOP_TRADE());
    service.Shop.Resolve({.IdSpace = idspace});
  };
  const auto family = Ref<FamilyLoadInfo>::New();
  // One partner of each kind, all with the same id, so that one number finds them all.
  family->FamilyFellows = {{.ClassId = 10101}};
  family->FamilyVidarus = {{.ClassId = 10101, .Rank = 1}};
  family->FamilyCompanions.Add({}).ClassId = 10101;
  // Settled before the purchases, so that nothing holds up the load when a package is bought.
  service.Family.Resolve({family});
  const auto count = [&] {
    // Each term is 0 or 1, and 3 means that every kind has come. Companions are looked up by class
    // name, the others by id.
    return int{player.FellowInventory()->Contains(10101)} + !!player.VidaruInventory()->Find(10101) +
           !!player.FamilyCompanions()->Find(IES::IESTableManager::GetClass("Companion", 10101)->ClassName());
  };
  load("Item");
  // The family record already holds the partners, but an ordinary item gives no reason to load it.
  EXPECT_EQ(count(), 0) << "nobody can have come";
  load("Package");
  EXPECT_EQ(count(), 3);
}

TEST_F(TradeRequestsTest, FamilyItemsBuyPickUps) {
  using enum PKS_ZC_PICK_UP_TRADE::EErrorCode;
  stage.Data.Add(R"(<idspace id="FamilyItem" partial="true"><class ClassId="9001" ClassName="ticket"/></idspace>)");
  // Four tickets: too few for category 1, which costs 5, but enough for category 2, which names no
  // number.
  player.FamilyItems()->Load({{9001, 4}});
  stage.Data.Add(R"(<idspace id="PickUpGroupCategory">
    <class ClassId="1" ClassName="a" CostFamilyItem="ticket:5"/><class ClassId="2" ClassName="b" CostFamilyItem="ticket"/>
    <class ClassId="3" ClassName="c" CostFamilyItem="coin"/></idspace>)");
  const auto ask = [&](int32_t id) {
    PKS_CZ_PICK_UP_TRADE request;
    request.GachaId = 9;
    request.PickUpId = id;
    Ask(request);
  };
  // 99 is no category. 1 costs more tickets than there are, and 3 costs a coin the player doesn't
  // have.
  for (const auto& [id, error] : {std::pair(99, Fail), {1, NotEnoughCount}, {3, NotEnoughCount}}) {
    ask(id);
    EXPECT_EQ(Take<PKS_ZC_PICK_UP_TRADE>().ErrorCode, error);
  }
  // All three were refused by the zone itself.
  EXPECT_EQ(service.Take(), "");
  ask(2);
  EXPECT_EQ(service.Take(), "pick up 9:2 ");
  ask(2);
  // Unlike the shop, a second pick-up is answered, while the first stays open and is still
  // completed below.
  EXPECT_EQ(Take<PKS_ZC_PICK_UP_TRADE>().ErrorCode, DuplicateRequest);
  Web::PickUpTrade::Response answer;
  answer.Error = Web::PickUpTrade::Response::ErrorCode::Ok;
  // The answer brings a fellow as well as an item; the reply names the item by idspace and class
  // id.
  answer.Fellow = Ref<Web::FellowData>::New();
  answer.RewardType = "Item";
  answer.RewardClassId = kOre;
  service.PickUp.Resolve(answer);
  const auto reply = Take<PKS_ZC_PICK_UP_TRADE>();
  EXPECT_EQ(reply.ErrorCode, Ok);
  EXPECT_EQ(reply.Idspace, GameCommon::EIdspace::Item);
  EXPECT_EQ(reply.ClassId, kOre);
}

TEST_F(TradeRequestsTest, AnEventCountsWhatItBrings) {
  // The player starts with 3 ore, against which the update below is measured.
  items.AddItems({Stored(501, kOre, 3)}, false, false);
  PKS_CZ_CHECK_EVENT request;
  request.eventId = 4;
  Ask(request);
  Web::UserEventReward::Response answer;
  answer.Created = Seq<DbItemObject>{Stored(502, 50, 1), Stored(503, 50, 2)};
  // Updates carry the new total, not the gain: 501 goes from 3 to 5.
  answer.Updated = {{999, 8}, {501, 5}};  // the player hasn't got item 999
  service.Event.Resolve(answer);
  const auto reply = Take<PKS_ZC_CHECK_EVENT>();
  EXPECT_EQ(reply.result, PKS_ZC_CHECK_EVENT::RESULT::SUCCESS);
  // Class 50 adds up two created stacks, 1 + 2 = 3. Ore counts only its growth, 5 - 3 = 2, and
  // item 999 adds nothing.
  EXPECT_EQ(reply.rewardItems, (Dict<int32_t, int32_t>{{50, 3}, {kOre, 2}}));
  EXPECT_EQ(items.GetItemStackCount("Ore"), 5);
  EXPECT_EQ(items.GetItemStackCount("Potion"), 3);
}

TEST_F(TradeRequestsTest, MailsBringItemsToTheirReceiver) {
  // Without a list of ids nothing is asked. A list that is empty but present, as below, does reach
  // the service.
  Ask(PKS_CZ_RECEIVE_CHAR_MAILS());
  EXPECT_EQ(service.Take(), "");
  PKS_CZ_RECEIVE_CHAR_MAILS request;
  request.MailIds = Seq<uint64_t>(empty);
  Ask(request);
  EXPECT_EQ(service.Take(), "mails 0 ");
  {
    using enum Web::CharacterMailRecv::Response::ResultCode;
    Web::CharacterMailRecv::Response answer;
    // Mail 2 fails, so it is missing from the finished ones. Character mails don't report it as
    // failed either.
    answer.MailGuid = {{1, Ok}, {2, FailRecvMail}, {3, Ok}};
    answer.RecvItems = Seq<DbItemObject>{Stored(501, kOre, 2), Stored(502, kOre, 1)};
    service.CharMail.Resolve(answer);
  }
  auto reply = Take<PKS_ZC_NOTIFY_MAIL_RECV_FINISH>();
  EXPECT_EQ(reply.MailGuids, (Seq<uint64_t>{1, 3}));
  EXPECT_TRUE(reply.FailedMail.IsNull());
  // Two stacks of one class are summed: 2 + 1 = 3.
  EXPECT_EQ(reply.ReceiveItemIds, (Dict<int32_t, int32_t>{{kOre, 3}}));
  EXPECT_EQ(items.GetItemStackCount("Ore"), 3);

  // The items are for another character of the family, the money is for all.
  stage.Data.Add(R"(<idspace id="CraftCategory"><class ClassId="6" ClassName="swords"/></idspace>)");
  PKS_CZ_RECEIVE_FAMILY_MAILS family;
  family.MailIds = Seq<uint64_t>{1};
  // Not this player's guid, so the reply lists the items but the inventory doesn't get them.
  family.playerGuid = 77;
  Ask(family);
  {
    using enum Web::FamilyMailRecv::Response::ResultCode;
    Web::FamilyMailRecv::Response answer;
    answer.MailGuidList = {{1, Ok}, {2, OverCount}};
    answer.RecvItems = Seq<DbItemObject>{Stored(503, kOre, 5)};
    // The reply keeps 6, which has a class in the table above, and leaves out 5.
    answer.ReceivedRecipeId = Seq<int32_t>{5, 6};
    answer.AddedGameMoney = 20;
    answer.CurrentGameMoney = 120;
    answer.AddedBonusTp = 3;  // the answer lacks the sum
    service.FamilyMail.Resolve(answer);
  }
  reply = Take<PKS_ZC_NOTIFY_MAIL_RECV_FINISH>();
  // Family mails do name the failed mail and its reason.
  EXPECT_EQ(
      reply.FailedMail,
      (Dict<uint64_t, PKS_ZC_NOTIFY_MAIL_RECV_FINISH::MailResultCode>{{2, PKS_ZC_NOTIFY_MAIL_RECV_FINISH::MailResultCode::OverCount}}));
  EXPECT_EQ(reply.ReceiveItemIds, (Dict<int32_t, int32_t>{{kOre, 5}}));
  EXPECT_EQ(reply.ReceiveRecipeId, Seq<int32_t>{6});
  EXPECT_EQ(reply.RewardBonusTP, 0);
  // Still the 3 of the character mails; the 5 new ones went elsewhere. The money does change, to
  // the 120 of the answer.
  EXPECT_EQ(items.GetItemStackCount("Ore"), 3);
  EXPECT_EQ(player.GameMoney(), 120);

  PKS_CZ_RECEIVE_MARKET_MAIL market;
  market.Mails = Seq<uint64_t>{1};
  Ask(market);
  // Dropped while the first is open, so one call is recorded.
  Ask(market);
  EXPECT_EQ(service.Take(), "market mail ");
  service.MarketMail.Reject(Error("no service"));
  EXPECT_NE(log.Take().find("E OnWebResponseException: RecvMarketMails occured exception. no service\n"), std::string::npos);
  // The failure must have released the lock for this one to get through.
  Ask(market);
  EXPECT_EQ(service.Take(), "market mail ");
}

TEST_F(TradeRequestsTest, GuildsAreFoundedAndGetDonations) {
  PKS_CZ_CREATE_GUILD found;
  found.guildName = "Wolves";
  // Indexed by error code. The guild's name comes back only with code 0, and the number of the
  // name message only with code 6.
  const char* founded[] = {"SUCCESS Wolves 0",
                           "FAILED  0",
                           "FAILED  0",
                           "FAILED  0",
                           "REMAIN_COOLTIME  0",
                           "FAILED_NOT_ENOUGH_MONEY  0",
                           "FAILED_INVALID_NAME  3",
                           "FAILED_DUPLICATE_GUILD_NAME  0",
                           "FAILED  0"};
  // Counts down so that success comes last. Until then the money must stay at 100, although every
  // answer offers 60.
  for (int32_t error = 8; error >= 0; --error) {
    Ask(found);
    service.Guild.Resolve({.Error = static_cast<Web::CreateGuild::Response::ErrorCode>(error), .InvalidNameMsg = 3, .ResultGameMoney = 60});
    const auto reply = Take<PKS_ZC_CREATE_GUILD_RESULT>();
    EXPECT_EQ(Format("{0} {1} {2}", reply.Error, reply.GuildName, reply.InvalidNameMsg), founded[error]);
    EXPECT_EQ(player.GameMoney(), error == 0 ? 60 : 100);
  }

  // Also indexed by error code. From 5 on the numbers of the two enums differ: 5 becomes 9, 6
  // becomes 5, and 10 falls back to 0.
  const int32_t donated[] = {0, 1, 2, 3, 4, 9, 5, 6, 7, 8, 0};
  for (int32_t error = 10; error >= 0; --error) {
    Ask(PKS_CZ_DONATION_MONEY_GUILD());
    Web::GuildMoneyDonation::Response answer;
    answer.Error = static_cast<Web::GuildMoneyDonation::Response::ErrorCode>(error);
    answer.CurrentGuildMoney = 5;
    answer.CurrentCharacterGameMoney = 40;
    service.Donation.Resolve(answer);
    const auto reply = Take<PKS_ZC_DONATION_MONEY_GUILD_RESULT>();
    EXPECT_EQ(static_cast<int32_t>(reply.Error), donated[error]);
    // The guild's money is passed on with failures, too.
    EXPECT_EQ(reply.CurrentGuildMoney, 5);
    // The player's money keeps the 60 of the founding down to code 2 and turns to 40 with code 1.
    EXPECT_EQ(player.GameMoney(), error > 1 ? 60 : 40);
  }
}

TEST_F(TradeRequestsTest, AGuildsShopSellsItemsAndBuffs) {
  using Answer = Web::GuildMemberShopBuy::Response;
  const auto buy = [&](const Answer& answer) {
    Ask(PKS_CZ_GUILD_MEMBER_SHOP_BUY());
    service.GuildShop.Resolve(answer);
    return static_cast<int32_t>(Take<PKS_ZC_GUILD_SHOP_BUY_RESULT>().Error);
  };
  // Codes 3, 7, 9, 11 and 12 share the general error 8. The entry for code 1 is never read, since
  // the loop leaves that code out; purchases that succeed follow below.
  const int32_t codes[] = {0, -1, 2, 8, 3, 5, 4, 8, 6, 8, 7, 8, 8};
  for (int32_t code : {0, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12}) {
    Answer answer;
    answer.ResultCode = static_cast<Answer::ErrorCode>(code);
    EXPECT_EQ(buy(answer), codes[code]) << code;
  }
  const std::string lines = log.Take();
  // Two of the codes that become 8 are still told apart in the log.
  EXPECT_NE(lines.find("E Guild: Unintentional Error Code : NO_PERMISSION\n"), std::string::npos);
  EXPECT_NE(lines.find("E Guild: Unknown Error Code : NOT_YET_REPEAT_TIME\n"), std::string::npos);

  Answer item;
  item.ResultCode = Answer::ErrorCode::OK;
  item.GoodsType = Web::Models::GuildGoodsType::Item;
  item.ItemGoods = Ref<DbItemObject>::New(Stored(501, kOre, 2));
  EXPECT_EQ(buy(item), 1);
  EXPECT_EQ(items.GetItemStackCount("Ore"), 2);
  // GoodsType keeps its default here; the item above had to set it.
  Answer buff;
  buff.ResultCode = Answer::ErrorCode::OK;
  buff.BuffGoods = Ref<Web::Models::GuildBuff>::New();
  buff.BuffGoods->BuffName = "AttackUp";
  buff.BuffGoods->BuffType = "Force";
  buff.BuffGoods->BuffLevel = 2;
  buff.BuffGoods->LifeTime = 60;
  EXPECT_EQ(buy(buff), 1);
  EXPECT_EQ(player.BuffLevel("AttackUp"), 2);
  buff.BuffGoods->BuffName = "Nothing";
  // The service agreed, but the zone can't apply a buff it doesn't know and reports the general
  // error.
  EXPECT_EQ(buy(buff), 8);

  // An unknown buff doesn't keep off the others.
  Scripting::BuffHelper::TryRemove(&player, "AttackUp");
  Ask(PKS_CZ_GUILD_RELOAD());
  Web::GuildBuffLoad::Response buffs;
  // The unknown buff stands first, so the load has to go on past it. Level 3 differs from the 2
  // bought before, so an old buff can't pass for the new one.
  buffs.BuffList = Seq<Web::Models::Persistency::BuffData>{{.ClassName = "Nothing"}, {.ClassName = "AttackUp", .Level = 3, .Duration = 60}};
  service.GuildBuffs.Resolve(buffs);
  EXPECT_EQ(player.BuffLevel("AttackUp"), 3);
}

TEST_F(TradeRequestsTest, TheMarketTakesPartOfAStackOrAllOfIt) {
  using enum PKS_ZC_MARKET_RESPONSE::EErrorCode;
  // Bound to both character and family, which makes it the item that can't be traded.
  stage.Data.Add(R"(<idspace id="Item"><class ClassId="901" ClassName="Heirloom" BindOnChar="true" BindOnFamily="true"/></idspace>)");
  items.AddItems({Stored(501, kOre, 5), Stored(502, 3, 1), Stored(503, 901, 1)}, false, false);
  // Held here so that its count and lock can be read between the requests.
  const ItemPtr ore = items.GetByGuid(501);
  const auto sell = [&](uint64_t guid, int32_t amount, int32_t price = 10) {
    PKS_CZ_MARKET_REGISTER request;
    // Guid 0 stands for no item and sends a handle that belongs to none.
    request.ItemHandle = guid ? items.GetByGuid(guid)->Handle() : 12345;
    request.Amount = amount;
    request.SellPrice = price;
    Ask(request);
  };
  const struct {
    uint64_t guid;
    int32_t amount, price;
    // The cases change one thing at a time. A negative amount counts as zero, 6 is more than the 5
    // ore there are, and a single item can't be sold twice.
    PKS_ZC_MARKET_RESPONSE::EErrorCode error;
  } refusals[] = {{0, 1, 10, NotFoundItem},   {503, 1, 10, IsNotTrade},         {501, -5, 10, AmountZero},       {501, 0, 10, AmountZero},
                  {501, 1, 0, SellPriceZero}, {501, 6, 10, ShortageStackCount}, {502, 2, 10, ShortageStackCount}};
  for (const auto& [guid, amount, price, error] : refusals) {
    sell(guid, amount, price);
    EXPECT_EQ(Take<PKS_ZC_MARKET_RESPONSE>().Error, error);
  }
  // None of the refusals reached the market.
  EXPECT_EQ(service.Take(), "");

  const auto answer = [&](EMarketServiceStatusCode status, int32_t money) {
    service.Trades.Listing.Resolve({.MarketIdx = 8, .CurrentMoney = money, .StatusCode = status});
    return Take<PKS_ZC_MARKET_RESPONSE>().Error;
  };
  sell(501, 3);
  // The lock sits on the item, from the request to the answer. The sale of 1 below is dropped
  // because of it.
  EXPECT_TRUE(ore->IsAwaitWebResponse());
  sell(501, 1);
  EXPECT_EQ(service.Take(), "sell 3 for 10 ");
  EXPECT_EQ(answer(EMarketServiceStatusCode::Ok, 90), Ok);
  // The stack is reduced before the log is written: 5 - 3 leaves 2. The money is still the old 100
  // with the new 90 beside it.
  EXPECT_EQ(service.Take(), "log 3 of 2, 100-90$ ");
  EXPECT_EQ(ore->StackCount(), 2);
  EXPECT_FALSE(ore->IsAwaitWebResponse());
  EXPECT_EQ(player.GameMoney(), 90);

  // Codes up to 15 keep their number; 16 and 17 have no counterpart and become 0. Each failure has
  // to release the ore, or the next sale would be dropped.
  for (int32_t status : {0, 2, 15, 16, 17}) {
    sell(501, 2);
    EXPECT_EQ(static_cast<int32_t>(answer(static_cast<EMarketServiceStatusCode>(status), 0)), status > 15 ? 0 : status);
  }
  EXPECT_NE(log.Take().find("E Market: MarketServiceStatusCode UnhandledStatusCode : NotFoundVIP\n"), std::string::npos);
  sell(501, 2);
  service.Trades.Listing.Reject(Error("no market"));
  // A rejected promise acts like a failed answer: the lock goes, and the stack and the money stay.
  EXPECT_EQ(Take<PKS_ZC_MARKET_RESPONSE>().Error, Unknown);
  EXPECT_FALSE(ore->IsAwaitWebResponse());
  EXPECT_EQ(ore->StackCount(), 2);
  // The failed answers carried a money of 0, which must not be taken over.
  EXPECT_EQ(player.GameMoney(), 90);
  service.Take();

  sell(501, 2);
  EXPECT_EQ(answer(EMarketServiceStatusCode::Ok, 80), Ok);
  // When the whole stack is sold, the count isn't reduced first: the log still sees 2 of 2, and
  // the item then leaves the inventory.
  EXPECT_EQ(service.Take(), "sell 2 for 10 log 2 of 2, 90-80$ ");
  EXPECT_EQ(items.GetItemStackCount("Ore"), 0);
}

TEST_F(TradeRequestsTest, TheMarketPaysAndTakesPayment) {
  using enum PKS_ZC_MARKET_RESPONSE::EErrorCode;
  PKS_CZ_MARKET_ACTION buy;
  buy.Action = "buySome";
  buy.MarketIdx = 8;
  buy.Amount = 2;
  const struct {
    int32_t money;
    bool changes;
    int32_t after;
  } purchases[] = {{70, false, 100}, {-1, true, 100}, {70, true, 70}};
  for (const auto& [money, changes, after] : purchases) {
    Ask(buy);
    // Dropped, as one call and one reply below show.
    Ask(buy);
    service.Trades.Listing.Resolve({.CurrentMoney = money, .ChangeMoney = changes, .StatusCode = EMarketServiceStatusCode::Ok});
    // The log gets the sum from the answer even when the player's money stays as it was.
    EXPECT_EQ(service.Take(), Format("buySome log 100-{0}$ ", money));
    // The count is the amount of the request; the answer holds none.
    EXPECT_EQ(Take<PKS_ZC_MARKET_RESPONSE>().Count, 2);
    EXPECT_EQ(player.GameMoney(), after);
  }

  Ask(PKS_CZ_MARKET_CALCULATE());
  CalculateConsumeResponse sales;
  sales.StatusCode = EMarketServiceStatusCode::Ok;
  sales.CurrentGameMoney = 200;
  sales.Calculates = Seq<CalculateInfo>{{.CurrentGameMoney = 200}};
  service.Trades.Sales.Resolve(sales);
  // The first number is what the player had after the last purchase, so the log is written with
  // the money from before the payment.
  EXPECT_EQ(service.Take(), "log 70-200$ ");
  EXPECT_EQ(Take<PKS_ZC_MARKET_RESPONSE>().Error, Ok);
  EXPECT_EQ(player.GameMoney(), 200);
  Ask(PKS_CZ_MARKET_CALCULATE_LOAD());
  service.Trades.SaleList.Reject(Error("no market"));
  // A failure still brings a reply, with an empty list.
  EXPECT_TRUE(Take<PKS_ZC_MARKET_CALCULATE_LOAD>().CalcList.empty());

  PKS_CZ_MARKET_EXPIRE expire;
  // Without ids there is no reply and no lock; otherwise the next request would be dropped or Take
  // would find two replies.
  Ask(expire);
  expire.MarketIds = Seq<uint64_t>{1, 2};
  Ask(expire);
  // An answer without results counts as a failure, and the lock is free again for the next
  // request.
  service.Trades.Expired.Resolve({});
  EXPECT_EQ(Take<PKS_ZC_MARKET_RESPONSE>().Error, ExpireFail);
  Ask(expire);
  ExpireItemsResponse expired;
  expired.Results = Seq<ExpireItemsResponse::Result>{{.MarketIdx = 1}, {.MarketIdx = 2}};
  service.Trades.Expired.Resolve(expired);
  // One log record covers both markets.
  EXPECT_EQ(service.Take(), "log 2 ");
  EXPECT_EQ(Take<PKS_ZC_MARKET_RESPONSE>().Error, Ok);
}

// Goods, prices and conditions of every kind that rows may name, in a world that has one of each.
#include <gtest/gtest.h>

#include <cmath>

#include "services/LocalServices/Rules.h"
#include "services/WebGameService/QuestNames.h"
#include "tests/services/LocalServices/Game.h"

namespace {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;
using LocalServices::Account;
using LocalServices::GameData;
using LocalServices::Lack;
using LocalServices::Unmet;
using Tests::Data, Tests::Game;

// The world's tables, and those of the test. A Key teaches smithing, and stays with whoever gets it.
struct World : Data {
  explicit World(Tables more = {}) : Data(more) {
    Write({{"Item",
            "<class ClassId='1' ClassName='Leaf' MaxStackPerSlot='9'/><class ClassId='2' ClassName='Key' BindWay='pick' BindType='char'/>"},
           {"FamilyItem", "<class ClassId='1' ClassName='Badge'/><class ClassId='2' ClassName='Star'/>"},
           {"Furniture", "<class ClassId='1' ClassName='Chair'/>"},
           {"CraftCategory", "<class ClassId='1' ClassName='Sewing'/><class ClassId='2' ClassName='Smithing' Value='Key'/>"},
           {"Unlock", "<class ClassId='1' ClassName='Door'/>"},
           {"CharacterTitle", "<class ClassId='1' ClassName='Sir'/>"},
           {"Fellow", "<class ClassId='1' ClassName='Ann' RankUpCategory='Usual' MaxStamina='7'/>"},
           {"FellowRankUp", "<category name='Usual'><class ClassId='1' Rank='1' CostItem='Badge:3'/></category>"},
           {"Vidaru", "<class ClassId='1' ClassName='Lu' Grade='2'/>"},
           {"VidaruRankUp", "<category name='Grade2'><class ClassId='1' Rank='2' CostFamilyItem='Star:5'/></category>"},
           {"Companion", "<class ClassId='1' ClassName='Donkey'/>"},
           {"FamilyBuff", "<class ClassId='1' ClassName='Luck'/>"},
           {"PC", "<class ClassId='1' ClassName='Smith'/>"}});
  }
};

// All that a family has, by kind, number and count.
std::string Belongings(Account& account) {
  std::string all;
  const auto add = [&](const char* kind, int32_t id, int64_t count) {
    if (count) all += Format("{0}{1} {2}, ", kind, id, count);
  };
  const auto& family = account.Family;
  for (const DbItemObject& item : account.Player().Items)
    add(item.GetOrDefault("BindOnChar", 0) ? "own item" : "item", item.ClassId, item.StackCount());
  for (const auto& item : family.FamilyItems) add("family item", item.ClassId, item.StackCount);
  for (const auto& piece : account.Progress.Furniture) add("furniture", piece.ClassId, 1);
  for (const auto& recipes : family.CraftCategories) add("recipes", recipes.CraftCategory, 1);
  for (const auto& [name, value] : family.Props) all += Format("{0} {1}, ", name, value);
  for (const int32_t title : account.Progress.Titles) add("title", title, 1);
  for (const auto& fellow : family.FamilyFellows) add("fellow", fellow.ClassId, fellow.Stamina);
  for (const auto& vidaru : family.FamilyVidarus) add("vidaru", vidaru.ClassId, vidaru.Rank);
  for (const auto& companion : family.FamilyCompanions) add("companion", companion.ClassId, companion.Level);
  for (const auto& buff : family.FamilyBuffList) add("buff", buff.ClassId, static_cast<int64_t>(std::lround(buff.RemainTimeSec / 86400)));
  add("money", 0, family.CurrentGameMoney);
  add("TP", 0, family.CurrentCash->TP);
  add("gift", 0, family.CurrentCash->BonusTP);
  add("fame", 0, family.Exp);
  add("exp", 0, account.Player().Exp);
  add("job exp", 0, account.Player().JobExp);
  for (const auto& mail : account.Mails) all += Format("mail {0}, ", mail.attach);
  return all;
}

// As it was, with a purse of its own.
void Restore(Account& account, const Account& fresh) {
  account = fresh;
  account.Family.CurrentCash = Ref<ServiceCommon::CashSimpleInfo>::New();
}

TEST(Goods, QuestsGiveAllThatTheirRowsName) {
  const struct {
    const char *Row, *Brings;
  } cases[] = {{"RewardItem='{Leaf:12,Key}'", "item1 9, item1 3, own item2 1, recipes2 1, "},
               {"RewardItem='Leaf' RewardItem_Smith='Leaf:2' RewardItem_Baker='Key'", "item1 3, "},
               {"RewardFamilyItems='{Badge:3,Nothing:2}'", "family item1 3, "},
               {"RewardFurniture='Chair:2'", "furniture1 1, furniture1 1, "},
               {"RewardCraft='{Sewing,Smithing}'", "recipes1 1, recipes2 1, "},
               {"RewardUnlock='Door'", "Door 1, "},
               {"RewardFamilyProperty='{Door:1,Rooms:4}'", "Door 1, Rooms 4, "},
               {"CharacterTitle='Sir'", "title1 1, "},
               {"RewardGameMoney='5' RewardTP='6' RewardBonusTP='7' FamilyPoint='8'", "money0 5, TP0 6, gift0 7, fame0 8, "},
               {"RewardGameMoney='-5' RewardBonusTP='much'", ""},
               {"RewardExp='5' RewardJobExp='6'", "exp0 5, job exp0 6, "}};
  std::string quests;
  for (int32_t id = 1; const auto& each : cases) quests += Format("<class ClassId='{0}' ClassName='Quest{0}' {1}/>", id++, each.Row);
  const World world({{"Quest", quests.c_str()}});
  Game game(world.Options());
  const Account fresh = game.With([](Account& account) { return account; });
  for (int32_t id = 1; const auto& [row, brings] : cases) {
    game.With([&](Account& account) { Restore(account, fresh); });
    game.Run(QuerySubQuestStart{id});
    const auto answer = game.Run(QueryCompleteProgress{id++});
    EXPECT_TRUE(answer.Success);
    const std::string has = game.With([](Account& account) { return Belongings(account); });
    EXPECT_EQ(has, brings) << row;
    EXPECT_EQ(answer.UnlockList.size(), Contains(has, "Door") ? 1u : 0u) << "the zone opens only what it is told";
    EXPECT_EQ(answer.RecipeList.size(), game.With([](Account& account) { return account.Family.CraftCategories.size(); }));
  }
}

TEST(Goods, MailsBringAllThatMailsCanCarry) {
  const struct {
    const char *Attached, *Brings;
  } cases[] = {{"1:1:12", "item1 9, item1 3, "},
               {"1:2,6:2:3", "own item2 1, family item2 3, recipes2 1, "},
               {"2:5,3:6,7:8", "money0 5, gift0 6, fame0 8, "},
               {"4:1,8:1:2", "furniture1 1, furniture1 1, recipes1 1, "},
               {"5:9,6:9", "mail 5:9,6:9, "}};  // stays, as there is nothing of that kind
  const World world;
  Game game(world.Options());
  const Account fresh = game.With([](Account& account) { return account; });
  const auto has = [&] { return game.With([](Account& account) { return Belongings(account); }); };
  const auto send = [&](const char* attached, bool isHeros) {
    game.With([&](Account& account) {
      Restore(account, fresh);
      LocalServices::StoredMail mail;
      mail.attach = attached;
      mail.CharGuid = isHeros ? account.Player().Guid : 0;
      game.Server.SendMail(account, mail);
    });
    const auto mails = game.Ask(LoadMail());
    return (isHeros ? mails.CharacterMailList : mails.FamilyMailList)[0].MailGuid;
  };
  for (const auto& [attached, brings] : cases) {
    const uint64_t mail = send(attached, false);
    const auto answer = game.Ask(FamilyMailRecv{0, {mail}});
    EXPECT_EQ(has(), brings) << attached;
    using enum FamilyMailRecv::Response::ResultCode;
    EXPECT_EQ(answer.MailGuidList[mail], Contains(brings, "mail") ? FailRecvMail : Ok);
  }
  game.Ask(CharacterMailRecv{{send("1:1,2:5", true)}});
  EXPECT_EQ(has(), "item1 1, mail 2:5, ") << "what a hero's answer has no room for";
}

TEST(Goods, PackagesHoldWhatTheyShow) {
  const struct {
    const char *Row, *Brings;  // two for 10 each
  } cases[] = {{"Buff='Luck'", "buff1 60, "},
               {"BundleTypeList='{Item,FamilyItem,Costume}' BundleList='{Leaf:2,Badge,Key}'",
                "item1 4, own item2 1, own item2 1, family item1 2, recipes2 1, "},
               {"BundleTypeList='{Fellow,Vidaru}' BundleList='{Ann,Lu}'", "family item1 1, family item2 1, fellow1 7, vidaru1 1, "},
               {"BundleTypeList='{Companion,CharacterTitle}' BundleList='{Donkey,Sir}'", "title1 1, companion1 1, "},
               {"BundleTypeList='{Furniture,Recipe}' BundleList='{Chair,Sewing}'", "mail 8:1:2,4:1:2, "},
               {"BundleTypeList='{Item,Moon}' BundleList='{Nothing,Leaf}'", "money0 20, "},
               {"", "money0 20, "}};
  std::string packages, offers;
  for (int32_t id = 1; const auto& each : cases) {
    packages += Format("<class ClassId='{0}' ClassName='Package{0}' {1}/>", id, each.Row);
    offers += Format(
        R"({0}{{"Category": "All", "ShopId": {1}, "Idspace": "Package", "ClassId": {1}, "CostType": "GameMoney", "CostGameMoney": 10}})",
        id == 1 ? "" : ",", id);
    ++id;
  }
  const World world({{"Package", packages.c_str()}});
  auto options = world.Options();
  options.Shop = "[" + offers + "]";
  Game game(std::move(options));
  const Account fresh = game.With([](Account& account) { return account; });
  for (int32_t id = 1; const auto& [row, brings] : cases) {
    game.With([&](Account& account) { Restore(account, fresh), account.Family.CurrentGameMoney = 20; });
    const auto answer = game.Ask(CharItemShopTrade{"All", id++, 2});
    const std::string has = game.With([](Account& account) { return Belongings(account); });
    EXPECT_EQ(has, brings) << row;
    EXPECT_EQ(answer.Result == CharItemShopTrade::Response::ResultCode::Success, !Contains(has, "money"));
  }
  game.With([&](Account& account) { account.Family.CurrentGameMoney = 20; });
  game.Ask(CharItemShopTrade{"All", 4, 1});
  game.Ask(CharItemShopTrade{"All", 4, 1});
  EXPECT_EQ(game.With([](const Account& account) { return account.Family.CurrentGameMoney; }), 10) << "nobody needs two donkeys";
}

TEST(Prices, AreTakenWholeOrNotAtAll) {
  using enum Lack;
  constexpr int64_t kHuge = int64_t{1} << 62;
  const struct {
    const char* Row;
    int64_t Count;
    Lack Missing;
    const char* Left;  // of 2 leaves in two stacks, 5 badges, 10 of money, 3 TP and 4 as a gift
  } cases[] = {{"CostGameMoney='5'", 2, None, "item1 1, item1 1, family item1 5, TP0 3, gift0 4, "},
               {"CostGameMoney='5'", 3, GameMoney, nullptr},
               {"CostGameMoney='5'", -3, GameMoney, nullptr},
               {"CostGameMoney='5'", kHuge, GameMoney, nullptr},
               {"CostGameMoney='3000000000'", 1, GameMoney, nullptr},
               {"CostGameMoney='few'", 1, GameMoney, nullptr},
               {"CostGameMoney='-5'", 1, GameMoney, nullptr},
               {"CostType='TP' CostTP='5' CostGameMoney='99'", 1, None, "item1 1, item1 1, family item1 5, money0 10, TP0 2, "},
               {"CostTP='3' IsPurchaseCashTP='True'", 1, None, "item1 1, item1 1, family item1 5, money0 10, gift0 4, "},
               {"CostTP='4' IsPurchaseCashTP='1'", 1, TP, nullptr},
               {"CostType='ITEM' CostFamilyItem='Badge:2'", 2, None, "item1 1, item1 1, family item1 1, money0 10, TP0 3, gift0 4, "},
               {"CostItem='Badge:6' CostGameMoney='5'", 1, FamilyItem, nullptr},
               {"CostItemSet='Leaf' CostItemCount='2'", 1, None, "family item1 5, money0 10, TP0 3, gift0 4, "},
               {"CostItemSet='{Leaf,Key}' CostGameMoney='5'", 1, Item, nullptr},
               {"CostFamilyItem='Moon'", 1, GameMoney, nullptr},
               {"CostGuildSymbol='1'", 1, GuildSymbol, nullptr},
               {"CostType='Etc' CostGameMoney='1'", 1, GameMoney, nullptr}};
  std::string rows;
  for (int32_t id = 1; const auto& each : cases) rows += Format("<class ClassId='{0}' {1}/>", id++, each.Row);
  const World world({{"Sold", rows.c_str()}});
  const GameData data(world.Root.string());
  Account fresh;
  fresh.Characters.Add({}).Items = {DbItemObject{{.Guid = 1, .ClassId = 1}}, DbItemObject{{.Guid = 2, .ClassId = 1}}};
  fresh.Family.FamilyItems = {{1, 5}};
  fresh.Family.CurrentGameMoney = 10;
  for (int32_t id = 1; const auto& [row, count, missing, left] : cases) {
    Account account = fresh;
    account.Family.CurrentCash = Ref<ServiceCommon::CashSimpleInfo>::New(ServiceCommon::CashSimpleInfo{3, 4});
    const std::string before = Belongings(account);
    EXPECT_EQ(PayFor(account, data, *data.Find("Sold", id++), count).Missing, missing) << row;
    EXPECT_EQ(Belongings(account), left ? left : before) << row;
  }
}

TEST(Prices, ABuffPaysForOneADay) {
  const World world({{"Sold", "<class ClassId='1' CostTP='5' CheckFamilyBuffName='Luck'/>"}});
  const GameData data(world.Root.string());
  const auto& box = *data.Find("Sold", 1);
  Account account;
  EXPECT_FALSE(PayFor(account, data, box));
  account.Family.FamilyBuffList = {{.ClassId = 1, .RemainTimeSec = 9}};
  EXPECT_TRUE(PayFor(account, data, box).FreeBy);
  EXPECT_FALSE(PayFor(account, data, box));
}

TEST(Prices, OfCostumesFallByCoupons) {
  using enum CustomizeChange::Response::ErrorCode;
  const Data data{{"Item",
                   "<class ClassId='1' ClassName='Hat'/><class ClassId='2' ClassName='Crown'/><class ClassId='3' ClassName='Mask'/>"
                   "<class ClassId='9' ClassName='Coupon' CouponTP='5'/>"}};
  auto options = data.Options();
  options.Shop = R"([{"Category": "costume", "Idspace": "Item", "ClassId": 1, "CostTp": 8},
                     {"Category": "costume", "Idspace": "Item", "ClassId": 2, "CostTp": 6, "IsPurchaseCashTP": true},
                     {"Category": "costume", "Idspace": "Item", "ClassId": 3, "CostTp": 1, "EndUtcTime": "2020-01-01T00:00:00Z"}])";
  Game game(std::move(options));
  const Account fresh = game.With([](Account& account) { return account; });
  const struct {
    Seq<int32_t> Costumes;
    uint64_t Coupon;
    CustomizeChange::Response::ErrorCode Result;
    const char* Left;  // of 6 TP, 4 as a gift and a coupon
  } cases[] = {{{1}, 0, Ok, "item9 1, item1 1, TP0 2, "},
               {{1}, 7, Ok, "item1 1, TP0 6, gift0 1, "},
               {{1, 2}, 7, Ok, "item1 1, item2 1, gift0 1, "},
               {{1, 2}, 0, NotEnoughTp, nullptr},
               {{2, 2}, 7, NotEnoughTp, nullptr},
               {{1, 3}, 7, Refresh, nullptr},
               {{4}, 0, InvalidClassId, nullptr},
               {{1}, 8, InvalidData, nullptr}};
  for (const auto& [costumes, coupon, result, left] : cases) {
    const std::string before = game.With([&](Account& account) {
      Restore(account, fresh);
      *account.Family.CurrentCash = {6, 4};
      account.Player().Items = {DbItemObject{{.Guid = 7, .ClassId = 9}}};
      return Belongings(account);
    });
    EXPECT_EQ(game.Ask(CustomizeChange{.Items = costumes, .CouponItem = coupon}).TotalError, result) << costumes[0] << " " << coupon;
    EXPECT_EQ(game.With([](Account& account) { return Belongings(account); }), left ? left : before) << costumes[0] << " " << coupon;
  }
}

TEST(Conditions, AreAllAskedFor) {
  using enum Unmet;
  const struct {
    const char* Row;
    Unmet Missing;  // for a hero of level 5 who has done the first quest and dungeon, on Thursday the 2nd of May 2024 at 12:30
  } cases[] = {{"", None},
               {"LevelCondition='5' UnlockKey='Door' UnlockConditionQuest='First' UnlockConditionDungeon='First'", None},
               {"LevelCondition='6'", Level},
               {"UnlockConditionLevel='6'", Level},
               {"UnlockKey='Gate'", Unlock},
               {"UnlockKey='Cellar'", Unlock},
               {"UnlockConditionQuest='Second'", Quest},
               {"UnlockConditionDungeon='Second'", Dungeon},
               {"OpenDateTime='2024-05-02' CloseDateTime='2024-05-03'", None},
               {"OpenDateTime='2024-05-03' CloseDateTime='2024-05-04'", Date},
               {"OpenDateTime='2024-05-03'", None},
               {"DisplayStartTime='2024-05-02 12:31'", Date},
               {"DisplayEndTime='2024-05-02 12:29'", Date},
               {"StartDateTime='2024-05-01' EndDateTime='soon'", Date},
               {"DailyOpenTime='12:00' DailyCloseTime='13:00'", None},
               {"DailyOpenTime='13:00' DailyCloseTime='14:00'", Time},
               {"DailyOpenTime='22:00' DailyCloseTime='13:00'", None},
               {"DailyOpenTime='2020-01-01 22:00' DailyCloseTime='2020-01-01 12:00'", Time},
               {"DayoftheWeek='Thursday'", None},
               {"DayoftheWeek='Monday:1'", DayOfWeek}};
  std::string rows;
  for (int32_t id = 1; const auto& each : cases) rows += Format("<class ClassId='{0}' {1}/>", id++, each.Row);
  constexpr char kTwo[] = "<class ClassId='1' ClassName='First'/><class ClassId='2' ClassName='Second'/>";
  const World world({{"Entrance", rows.c_str()}, {"Quest", kTwo}, {"Dungeon", kTwo}});
  const GameData data(world.Root.string());
  Account account;
  account.Characters.Add({}).Level = 5;
  account.Family.Props = {{"Door", 1}, {"Cellar", 0}};
  LocalServices::SetQuest(account, 1, Models::Quest::ProgressCheckerState::Completed);
  LocalServices::SetQuest(account, 2, Models::Quest::ProgressCheckerState::Started);
  account.Progress.DungeonRecords.Add({.DungeonClass = 1});
  for (int32_t id = 1; const auto& [row, missing] : cases)
    EXPECT_EQ(FirstUnmet(account, data, *data.Find("Entrance", id++), DateTime(2024, 5, 2, 12, 30)), missing) << row;
}

}  // namespace

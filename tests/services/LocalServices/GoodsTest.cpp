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
  explicit World(Tables more = {}, std::string items = "") : Data(more) {
    items += "<class ClassId='1' ClassName='Leaf' MaxStackPerSlot='9'/><class ClassId='2' ClassName='Key' BindWay='pick' BindType='char'/>";
    Write({{"Item", items.c_str()},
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

TEST(Goods, QuestsEndAsTheirRowsSay) {
  const World world({{"Quest",
                      "<class ClassId='1' ClassName='Board' RepeatableCountLimit='true' RewardGameMoney='5'/>"
                      "<class ClassId='2' ClassName='Errand' RewardGameMoney='10' RewardQuestClear='{Tale,Board}'/>"
                      "<class ClassId='3' ClassName='Tale' MainQuest='true' RewardGameMoney='100'/>"}});
  Game game(world.Options());
  for (int32_t i = 0; i < 2; ++i) {
    EXPECT_TRUE(game.Run(QuerySubQuestStart{1}).Success) << i;
    EXPECT_TRUE(game.Run(QueryCompleteProgress{1}).Success) << i;
  }
  game.Run(QuerySubQuestStart{2});
  game.Run(QuerySubQuestStart{3});
  EXPECT_TRUE(game.Run(QueryCompleteProgress{2}).ClearedQuest.empty()) << "the tale goes on";
  EXPECT_TRUE(game.Run(QueryCompleteProgress{3}).Success);
  EXPECT_EQ(game.With([](const Account& account) { return account.Family.CurrentGameMoney; }), 120) << "and pays whole";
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

TEST(Goods, ThingsOpenAsTheirKindSays) {
  constexpr char kBoth[] = "RewardType='Item' RewardClassName='Leaf' RewardCount='2' Weight='0'|RewardType='GameMoney' RewardCount='5'";
  const struct {
    const char *Kind, *Holds;
    Seq<int32_t> Choices;
    bool All;  // two of them at once
    const char* Brings;
  } cases[] = {{"All", kBoth, {}, false, "box, item1 2, money0 5, "},
               {"All", kBoth, {}, true, "item1 4, money0 10, "},
               {"All", "RewardType='FamilyItem' RewardClassName='Badge' RewardCount='3'", {}, false, "box, family item1 3, "},
               {"All", "RewardType='TP' RewardCount='6'|RewardType='BonusTP' RewardCount='7'", {}, false, "box, TP0 6, gift0 7, "},
               {"All", "RewardType='Fellow' RewardClassName='Ann'", {}, true, "family item1 1, fellow1 7, "},
               {"All", "RewardType='Vidaru' RewardClassName='{Lu,Nobody}'", {}, false, "box, vidaru1 1, "},
               {"All", "RewardType='Companion' RewardClassName='Donkey'", {}, false, "box, companion1 1, "},
               {"All", "RewardType='Recipe' RewardClassName='Sewing'", {}, false, "box, mail 4:1, "},
               {"All", "RewardType='Item' RewardClassName='Nothing'", {}, false, "box, box, "},
               {"Choice' ItemBoxGroupChoiceCount='1", kBoth, {2}, false, "box, money0 5, "},
               {"Choice' ItemBoxGroupChoiceCount='1", kBoth, {1, 2}, false, "box, box, "},
               {"Choice' ItemBoxGroupChoiceCount='1", kBoth, {}, true, "box, box, "},
               {"Choice' ItemBoxGroupChoiceCount='1", "RewardType='Fellow' RewardClassName='Ann'", {}, false, "box, fellow1 7, "},
               {"Choice' ItemBoxGroupChoiceCount='3", kBoth, {2, 1}, false, "box, item1 2, money0 5, "},
               {"Choice' ItemBoxGroupChoiceCount='2", kBoth, {2, 2}, false, "box, box, "},
               {"Probability", kBoth, {}, true, "money0 10, "},
               {"", kBoth, {}, false, "box, box, "}};
  constexpr int32_t kFirst = 100;
  std::string boxes, rewards;
  for (int32_t id = kFirst; const auto& each : cases) {
    boxes += Format("<class ClassId='{0}' ClassName='Box{0}' BoxKind='{1}' ItemBoxGroup{2}='{0}'/>", id, each.Kind,
                    std::string_view(each.Kind).substr(0, std::string_view(each.Kind).find('\'')));
    rewards += Format("<category name='{0}'>", id);
    for (int32_t index = 1; const auto& reward : Split(each.Holds, '|'))
      rewards += Format("<class ClassId='{0}' Index='{1}' {2}/>", id * 10 + index, index, reward), ++index;
    rewards += "</category>", ++id;
  }
  const char* all = rewards.c_str();
  const World world({{"ItemBoxGroupAll", all}, {"ItemBoxGroupChoice", all}, {"ItemBoxGroupProbability", all}}, boxes);
  Game game(world.Options());
  const Account fresh = game.With([](Account& account) { return account; });
  for (int32_t id = kFirst; const auto& [kind, holds, choices, all, brings] : cases) {
    game.With([&](Account& account) {
      Restore(account, fresh);
      account.Player().Items = {DbItemObject{{.Guid = 1, .ClassId = id, .Props = {{"StackCount", 2}}}}};
    });
    const bool isOpen = all ? game.Ask(CharItemUseAll{1}).Error == CharItemUseAll::Response::ErrorCode::Success
                            : game.Ask(CharItemUse{1, choices}).Error == CharItemUse::Response::ErrorCode::Success;
    std::string has = game.With([](Account& account) { return Belongings(account); });
    for (const int32_t left : {2, 1}) has = Replace(has, Format("item{0} {1}, ", id, left), left == 2 ? "box, box, " : "box, ");
    EXPECT_EQ(has, brings) << kind << " " << holds;
    EXPECT_NE(isOpen, has == "box, box, ");
    ++id;
  }
}

TEST(Goods, ThingsTakenApartBecomeWhatTheirRowsSay) {
  const struct {
    const char *Row, *Left;  // of 2 that are taken from 3
  } cases[] = {{"RecycleItem='Leaf:4'", "thing 1, item1 8, "},
               {"RecycleFamilyItem='Badge:3'", "thing 1, family item1 6, "},
               {"RecycleItem='Nothing' RecycleFamilyItem='Badge'", "thing 1, family item1 2, "},
               {"", "thing 3, "}};
  constexpr int32_t kFirst = 100;
  std::string items;
  for (int32_t id = kFirst; const auto& each : cases) items += Format("<class ClassId='{0}' ClassName='Thing{0}' {1}/>", id++, each.Row);
  const World world({}, items);
  Game game(world.Options());
  const Account fresh = game.With([](Account& account) { return account; });
  for (int32_t id = kFirst; const auto& [row, left] : cases) {
    game.With([&](Account& account) {
      Restore(account, fresh);
      account.Player().Items = {DbItemObject{{.Guid = 1, .ClassId = id, .Props = {{"StackCount", 3}}}}};
    });
    const auto answer = game.Ask(CharItemRecycle{{{1, id, 2}}});
    EXPECT_EQ(game.With([&](Account& account) { return Replace(Belongings(account), Format("item{0} ", id), "thing "); }), left) << row;
    EXPECT_EQ(answer.Error == CharItemRecycle::Response::ErrorCode::Ok, left != std::string_view("thing 3, "));
    for (const auto& item : answer.UpdateItems) EXPECT_EQ(item.StackCount(), 1) << "the zone takes its count over";
    ++id;
  }
}

// One who has come already brings what his next rank costs.
TEST(Goods, BoxesBringPartnersAndWhatTheirRanksCost) {
  const World world(
      {{"GachaDropTable",
        "<category name='Fellows'><class ClassId='1' TargetClassName='Ann' Rate='1'/></category>"
        "<category name='Kupoles'><class ClassId='2' ItemId='1' Rate='0.5'/></category>"},
       {"FellowBox",
        "<class ClassId='1' CostType='TP' CostTP='2' IsPurchaseCashTP='True' Count='1' GroupCategory='Fellows' "
        "BonusCount='1' BonusGroupCategory='Fellows'/>"},
       {"VidaruBox", "<class ClassId='1' CostType='ITEM' CostFamilyItem='Badge' Count='2' VidaruBoxGroupCategory='Kupoles'/>"}});
  Game game(world.Options());
  const auto has = [&] { return game.With([](Account& account) { return Belongings(account); }); };
  game.With([](Account& account) {
    account.Family.CurrentCash = Ref<ServiceCommon::CashSimpleInfo>::New(ServiceCommon::CashSimpleInfo{3, 5});
  });
  const auto fellows = game.Ask(FellowLootBoxRequest{1}).GachaResult;
  ASSERT_EQ(fellows.size(), 2u);
  EXPECT_TRUE(fellows[0].Fellow && !fellows[1].Fellow);
  EXPECT_EQ(fellows[1].RankUpItem, 1);
  EXPECT_EQ(has(), "family item1 1, fellow1 7, TP0 1, gift0 5, ");
  EXPECT_EQ(game.Ask(FellowLootBoxRequest{1}).Result, FellowLootBoxRequest::Response::ResultCode::NotEnoughTp);

  const auto kupoles = game.Run(QueryVidaruBoxOpen{1}).GachaList;
  ASSERT_EQ(kupoles.size(), 2u);
  EXPECT_TRUE(!kupoles[0].Duplicate && kupoles[1].Duplicate);
  EXPECT_EQ(kupoles[1].FamilyItemId, 2);
  EXPECT_EQ(has(), "family item2 1, fellow1 7, vidaru1 1, TP0 1, gift0 5, ");
}

TEST(Goods, WhoeverIsPickedComes) {
  const World world(
      {{"PickUpGroupCategory",
        "<class ClassId='1' ClassName='A' Name='Ann' Type='Fellow' CostFamilyItem='Badge:3'/>"
        "<class ClassId='2' ClassName='B' Name='Lu' Type='Vidaru' CostFamilyItem='Badge:3'/>"
        "<class ClassId='3' ClassName='C' Name='Lu' Type='Fellow' CostFamilyItem='Badge:3'/>"
        "<category name='Spring'><class ClassId='4' ClassName='D' Name='Ann' Type='Fellow' CostFamilyItem='Badge'/></category>"},
       {"GachaScheduling",
        "<class ClassId='1' ClassName='Shut' PickUpClassName='Spring' OpenDateTime='2020-03-01' CloseDateTime='2020-06-01'/>"}});
  Game game(world.Options());
  game.With([](Account& account) { account.Family.FamilyItems = {{1, 10}}; });
  using enum PickUpTrade::Response::ErrorCode;
  EXPECT_EQ(game.Ask(PickUpTrade{1, 4}).Error, DataFail) << "its spring is over";
  EXPECT_EQ(game.Ask(PickUpTrade{1, 1}).Fellow->ClassId, 1);
  EXPECT_EQ(game.Ask(PickUpTrade{1, 2}).Vidaru->ClassId, 1);
  EXPECT_EQ(game.Ask(PickUpTrade{1, 1}).Error, AlreadyHave);
  EXPECT_EQ(game.Ask(PickUpTrade{1, 3}).Error, DataFail);
  EXPECT_EQ(game.With([](Account& account) { return Belongings(account); }), "family item1 4, fellow1 7, vidaru1 1, ");
}

// Each clear brings 10 of money at rank 1, to a family with two keys.
TEST(Goods, DungeonsTakeAndBringWhatTheirRowsSay) {
  using enum DungeonCreateStart::Response::ErrorCode;
  const struct {
    const char *Category, *Rewards;
    bool IsForMore;
    const char* Brings;  // after two clears and a third try
    DungeonCreateStart::Response::ErrorCode Third;
  } cases[] = {
      {"EnterType='Limit' MaxFee='2'", "", false, "family item1 2, money0 20, ", NotEnoughFee},
      {"EnterType='NoLimit' MaxFee='2'", "", true, "family item1 2, money0 20, ", Ok},
      {"", "", false, "family item1 2, money0 20, ", Ok},
      {"MaxFee='9' CostItem='Badge'", "", false, "money0 20, ", NotEnoughTicket},
      {"EnterType='Limit' CostItem='Badge'", "", false, "family item1 2, money0 20, ", Ok},
      {"EnterType='NoLimit'", "RewardFamilyItems='{Star,Badge}'", false, "family item1 4, family item2 2, money0 20, ", Ok},
      {"EnterType='NoLimit'", "RewardExp='5' RewardJobExp='6' RewardItemCategory='Ranked'", false,
       "item1 4, family item1 2, money0 20, exp0 10, job exp0 12, ", Ok},
      {"EnterType='NoLimit'", "FirstClearRewardItem='Leaf:2' HostItem='Leaf:3'", false, "item1 8, family item1 2, money0 20, ", Ok},
      {"EnterType='NoLimit'", "RewardFurniture='Chair'", false, "family item1 2, money0 20, mail 8:1, mail 8:1, ", Ok},
      {"EnterType='AdditionalReward' MaxFee='2' AdditionalRewardMulGameMoney='3'", "AdditionalRewardItemCategory='Ranked'", true,
       "item1 4, own item2 1, own item2 1, family item1 2, recipes2 1, money0 80, ", Ok},
      {"EnterType='AdditionalReward' MaxFee='2' AdditionalRewardMulGameMoney='3'", "AdditionalRewardItemCategory='Ranked'", false,
       "family item1 2, money0 20, ", Ok},
      {"EnterType='AdditionalReward' MaxFee='1' AdditionalRewardMulGameMoney='3'", "AdditionalRewardItemCategory='Few'", true,
       "family item1 2, money0 50, ", Ok}};
  std::string categories, dungeons, rewards;
  for (int32_t id = 1; const auto& each : cases) {
    categories += Format("<class ClassId='{0}' ClassName='C{0}' {1}/>", id, each.Category);
    dungeons += Format("<category name='C{0}'><class ClassId='{0}' ClassName='D{0}' DungeonReward='R{0}'/></category>", id);
    rewards += Format("<class ClassId='{0}' ClassName='R{0}' RewardGameMoney='10' {1}/>", id, each.Rewards), ++id;
  }
  const World world({{"DungeonCategory", categories.c_str()},
                     {"Dungeon", dungeons.c_str()},
                     {"DungeonRewards", rewards.c_str()},
                     {"DungeonRewardsCategory",
                      "<category name='Ranked'><class ClassId='1' RewardType='Item' RewardClassName='{Leaf}' RewardCount='2' Rank='1'/>"
                      "<class ClassId='2' RewardType='Item' RewardClassName='{Leaf,Key}' Rank='2'/></category>"}});
  Game game(world.Options());
  const Account fresh = game.With([](Account& account) { return account; });
  for (int32_t id = 1; const auto& [category, row, isForMore, brings, third] : cases) {
    game.With([&](Account& account) { Restore(account, fresh), account.Family.FamilyItems = {{1, 2}}; });
    const auto enter = [&] {
      return game.Ask(DungeonCreateStart{.DungeonId = id, .IsHost = true, .UserChoices = {{"Wolves", "Hero", true, isForMore}}}).Error;
    };
    for (int run = 0; run < 2; ++run) enter(), game.Ask(RegularlyDungeonEnd{.DungeonClassId = id, .RewardRank = 1});
    EXPECT_EQ(game.With([](Account& account) { return Belongings(account); }), brings) << category << " " << row;
    EXPECT_EQ(enter(), third) << category;
    ++id;
  }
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
                   "<class ClassId='5' ClassName='Cap'/>"
                   "<class ClassId='9' ClassName='Coupon' Group='Coupon' CouponTarget='Costume' CouponTP='5'/>"}};
  auto options = data.Options();
  options.Shop = R"([{"Category": "costume", "Idspace": "Item", "ClassId": 1, "CostTp": 8},
                     {"Category": "costume", "Idspace": "Item", "ClassId": 2, "CostTp": 6, "IsPurchaseCashTP": true},
                     {"Category": "costume", "Idspace": "Item", "ClassId": 3, "CostTp": 1, "EndUtcTime": "2020-01-01T00:00:00Z"},
                     {"Category": "costume", "Idspace": "Item", "ClassId": 5, "CostTp": 1, "EndUtcTime": "2020-01-01T00:00:00Z"},
                     {"Category": "costume", "Idspace": "Item", "ClassId": 5, "CostTp": 7}])";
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
               {{5}, 0, Ok, "item9 1, item5 1, TP0 3, "},  // which is sold again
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

TEST(Prices, OfHairAreThoseOfItsColours) {
  using enum CustomizeChange::Response::ErrorCode;
  const Data data{{"CustomizeShop", "<class ClassId='1' ClassName='Bob' Color1='Red:1' Color3='Blue:4'/>"},
                  {"CustomizeHairColor",
                   "<class ClassId='1' ClassName='Red'/><class ClassId='2' ClassName='Green'/><class ClassId='3' ClassName='Blue'/>"}};
  auto options = data.Options();
  options.Shop = R"([{"Category": "customize", "Group": "Hair", "ClassId": 1, "CostTp": 2}])";
  Game game(std::move(options));
  for (const auto& [color, result, left] : {std::tuple(1, Ok, 7), {2, InvalidClassId, 7}, {3, Ok, 1}}) {
    game.With([left](Account& account) { account.Family.CurrentCash->TP = left == 1 ? 7 : 10; });
    EXPECT_EQ(game.Ask(CustomizeChange{.Items = empty, .Customizes = {{Models::CustomizeType::Hair, 1, color}}}).TotalError, result)
        << color;
    EXPECT_EQ(game.With([](const Account& account) { return account.Family.CurrentCash->TP; }), result == Ok ? left : 10) << color;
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

TEST(Conditions, KeepHeroesOutOfDungeons) {
  using enum DungeonEntranceCheck::Response::ErrorCode;
  const int32_t later = (DateTime::Now().Hour() + 2) % 24;  // an hour may pass meanwhile
  const std::string hours = Format("DailyOpenTime='{0}:00' DailyCloseTime='{1}:00'", later, (later + 1) % 24);
  const struct {
    const char* Row;
    DungeonEntranceCheck::Response::ErrorCode Error;
  } cases[] = {{"LevelCondition='1'", Ok},
               {"LevelCondition='2'", NotEnoughLevel},
               {"OpenDateTime='2020-01-01' CloseDateTime='2020-01-02'", NotAvailDate},
               {hours.c_str(), NotAvailTime}};
  std::string dungeons, entrances;
  for (int32_t id = 1; const auto& each : cases) {
    dungeons += Format("<class ClassId='{0}' ClassName='Den{0}'/>", id);
    entrances += Format("<class ClassId='{0}' ClassName='Den{0}' {1}/>", id++, each.Row);
  }
  dungeons = "<category name='Dens'>" + dungeons + "</category>";
  const World world({{"DungeonCategory", "<class ClassId='1' ClassName='Dens'/>"},
                     {"Dungeon", dungeons.c_str()},
                     {"DungeonEntranceInfo", entrances.c_str()}});
  Game game(world.Options());
  for (const bool isAlwaysOpen : {false, true}) {
    game.With([&](Account& account) { account.Family.Props.Set("DungeonConditionUnlock", isAlwaysOpen); });
    for (int32_t id = 1; const auto& [row, error] : cases)
      EXPECT_EQ(game.Ask(DungeonEntranceCheck{.DungeonId = id++}).Error, isAlwaysOpen ? Ok : error) << row;
  }
}

}  // namespace

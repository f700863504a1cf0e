// What the harbour's screens promise comes, for the price that they show.
#include <gtest/gtest.h>

#include <map>

#include "services/LocalServices/Rules.h"
#include "tests/services/LocalServices/Harbour.h"

namespace {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;
using LocalServices::Account;
using LocalServices::GameData;
using Tests::Game, Tests::Harbour;

// What a family has, by the rows' names.
std::map<std::string, int64_t> Holdings(Account& account, const GameData& data) {
  std::map<std::string, int64_t> all;
  const auto add = [&](const char* table, int32_t id, int64_t count = 1) {
    const auto* row = data.Find(table, id);
    all[row ? row->ClassName : Format("{0} {1}", table, id)] += count;
  };
  const auto& family = account.Family;
  for (const DbItemObject& item : account.Player().Items) add("Item", item.ClassId, item.StackCount());
  for (const auto& item : family.FamilyItems) add("FamilyItem", item.ClassId, item.StackCount);
  for (const auto& piece : account.Progress.Furniture) add("Furniture", piece.ClassId);
  for (const auto& recipes : family.CraftCategories) add("CraftCategory", recipes.CraftCategory);
  for (const int32_t title : account.Progress.Titles) add("CharacterTitle", title);
  for (const auto& fellow : family.FamilyFellows) add("Fellow", fellow.ClassId, fellow.Rank);
  for (const auto& vidaru : family.FamilyVidarus) add("Vidaru", vidaru.ClassId, vidaru.Rank);
  for (const auto& companion : family.FamilyCompanions) add("Companion", companion.ClassId);
  for (const auto& buff : family.FamilyBuffList) add("FamilyBuff", buff.ClassId);
  for (const auto& [name, value] : family.Props) all[std::string(name)] = value;
  all["silver"] = family.CurrentGameMoney;
  all["TP"] = family.CurrentCash->TP;
  all["gift"] = family.CurrentCash->BonusTP;
  all["fame"] = family.Exp;
  all["exp"] = account.Player().Exp;
  all["rest"] = family.RestPoint;
  all["symbols"] = account.Membership.Asset.GuildSymbol;
  for (const auto& mail : account.Mails) all["mail with " + std::string(mail.attach)] += 1;
  return all;
}

// Two of each family item's price at least, and one of each box.
void FillPurse(Account& account) {
  account.Family.CurrentGameMoney = 500;
  *account.Family.CurrentCash = {100, 10};
  account.Family.FamilyItems = {{1, 20}, {2, 20}, {3, 20}, {4, 20}, {5, 1}};
  account.Family.RestPoint = 30;
  account.Player().Items = empty;
  for (const int32_t id : {1, 2, 3, 4, 6, 7, 8})
    account.Player().Items.Add(
        DbItemObject{{.Guid = static_cast<uint64_t>(id), .ClassId = id, .Props = {{"StackCount", id < 3 ? 10 : 1}}}});
}

// Mails that may have brought it are opened.
void OpenMails(Game& game) {
  const auto mails = game.Ask(LoadMail());
  for (const auto& mail : mails.FamilyMailList) game.Ask(FamilyMailRecv{0, {mail.MailGuid}});
  for (const auto& mail : mails.CharacterMailList) game.Ask(CharacterMailRecv{{mail.MailGuid}});
}

void Complete(Game& game, int32_t quest) {
  game.Run(QuerySubQuestStart{quest});
  game.Run(QueryCompleteProgress{quest});
}

void Clear(Game& game, int32_t dungeon, int32_t rank) {
  game.Ask(DungeonCreateStart{.DungeonId = dungeon, .IsHost = true});
  game.Ask(RegularlyDungeonEnd{.DungeonClassId = dungeon, .RewardRank = rank});
}

// A piece of furniture that stands there for a minute.
void Place(Game& game, int32_t classId) {
  game.With([&](Account& account) {
    BarrackFurniture& piece = account.Progress.Furniture.Add({});
    piece.Guid = 50, piece.ClassId = classId, piece.Location = "barrack", piece.ProductFlowTimeSec = 60;
  });
}

void SendMail(Game& game, const char* attached) {
  game.With([&](Account& account) {
    LocalServices::StoredMail mail;
    mail.attach = attached;
    game.Server.SendMail(account, mail);
  });
}

TEST(Harbour, PaysItsRegatta) {
  HeldClock clock(DateTime(2026, 3, 2, 12, 0, 0).ToUniversalTime());
  const Harbour harbour;
  const GameData data(harbour.Root.string());
  Game game(harbour.Options());
  game.Run(QueryUpdatePeriodRankingPoint{.ContentsId = 6, .CharName = "Hero", .JobId = 1, .Point = 100'000});
  EXPECT_EQ(game.With([&](Account& account) { return Holdings(account, data)["Rope"]; }), 0);
  clock.Advance(TimeSpan::FromDays(7));
  EXPECT_EQ(game.Ask(ReqRankReward{6}).Error, Models::Response::RankingRewardListResponse::ErrorCode::Ok);
  OpenMails(game);
  const auto has = game.With([&](Account& account) { return Holdings(account, data); });
  EXPECT_EQ(has.at("Rope"), 12) << "both for the first one and for the first ten";
  EXPECT_EQ(has.at("Harpoon"), 1);
}

TEST(Harbour, KeepsWhatItPromises) {
  const HeldClock clock(DateTime(2026, 3, 2, 12, 0, 0).ToUniversalTime());  // a Monday
  const Harbour harbour;
  const GameData data(harbour.Root.string());
  Game game(harbour.Options());
  const Account fresh = game.With([](Account& account) { return account; });
  const struct {
    const char* What;
    void (*Take)(Game& game);
    const char* Change;  // of what the family has
  } cases[] = {
      {"a quest for whalers", [](Game& game) { Complete(game, 1); },
       "Chart +1, Pearl +1, Rope +2, Ropework +1, Shell +3, Tar +2, silver +10"},
      {"a quest that opens", [](Game& game) { Complete(game, 2); }, "Cooking +1, Knots +1, Unlock_Lighthouse +1, exp +50, gift +4"},
      {"the story, which skips another quest",
       [](Game& game) {
         game.Run(QuerySubQuestStart{4});
         game.Run(QueryRestoreMainQuest());
         for (const int32_t landfallThenCustoms : {3, 5}) game.Run(QueryCompleteProgress{landfallThenCustoms});
       },
       "Rope +4, Unlock_Lighthouse +1, silver +32"},
      {"a mail without counts", [](Game& game) { SendMail(game, "6:3,1:3,4:2:0,7:9"); }, "Cooking +1, Harpoon +1, Medal +1, fame +9"},
      {"a box with all", [](Game& game) { game.Ask(CharItemUse{6}); }, "Chart +1, Crate -1, Ropework +1, Tar +1, TideKey +2"},
      {"a choice by index",
       [](Game& game) {
         game.Ask(CharItemUse{7, {1, 3}});
       },
       "Chest -1, Otter +1, silver +40"},
      {"a box by chance", [](Game& game) { game.Ask(CharItemUseAll{8}); }, "Bottle -1, Siren +1"},
      {"a loot box with a bonus", [](Game& game) { game.Ask(LootBoxRequest{1}); }, "Harpoon +1, Tar +2, silver -30"},
      {"a free one",
       [](Game& game) {
         game.With([](Account& account) { account.Family.FamilyBuffList = {{.ClassId = 1, .RemainTimeSec = 99}}; });
         game.Ask(LootBoxRequest{2});
       },
       "FairWind +1, Harpoon +1"},
      {"a loot box of former times", [](Game& game) { game.Ask(LootBoxRequest{3}); }, ""},
      {"a fellow who comes twice", [](Game& game) { game.Ask(FellowLootBoxRequest{1}); }, "Medal +1, Quill +1, Shell -5"},
      {"a fellow of the second rank who comes again",
       [](Game& game) {
         game.With([](Account& account) { account.Family.FamilyFellows = {{.ClassId = 2, .Level = 1, .Rank = 2}}; });
         game.Ask(FellowLootBoxRequest{1});
       },
       "Laurel +2, Quill +2, Shell -5"},
      {"a kupole", [](Game& game) { game.Run(QueryVidaruBoxOpen{1}); }, "Selkie +1, TP -2, gift -10"},
      {"a kupole who is wanted",
       [](Game& game) {
         game.Ask(PickUpTrade{3, 8});
       },
       "Pearl -4, Selkie +1"},
      {"a pass for levels",
       [](Game& game) {
         game.Ask(CharItemShopTrade{"Quay", 1, 1});
       },
       "Harpoon +1, Rope +3, TP -20, silver +20"},
      {"a package",
       [](Game& game) {
         game.Ask(CharItemShopTrade{"Quay", 2, 1});
       },
       "FairWind +1, Pearl -3, Rope +5, Selkie +1"},
      {"boxes from the shop",
       [](Game& game) {
         game.Ask(CharItemShopTrade{"Quay", 3, 3});
       },
       "Crate +3, silver -24"},
      {"keys from the shop",
       [](Game& game) {
         game.Ask(CharItemShopTrade{"Quay", 4, 2});
       },
       "TP -2, TideKey +2, gift -10"},
      {"an otter from the shop",
       [](Game& game) {
         game.Ask(CharItemShopTrade{"Quay", 5, 1});
       },
       "Otter +1, silver -60"},
      {"a fellow from the shop",
       [](Game& game) {
         game.Ask(CharItemShopTrade{"Quay", 6, 1});
       },
       "Marlow +1, Medal -2"},
      {"furniture from the shop",
       [](Game& game) {
         game.Ask(CharItemShopTrade{"Quay", 7, 2});
       },
       "Lantern +2, silver -20"},
      {"a title from the shop",
       [](Game& game) {
         game.Ask(CharItemShopTrade{"Quay", 8, 1});
       },
       "Captain +1, gift -1"},
      {"what is rare in the shop",
       [](Game& game) {
         for (const int32_t count : {5, 3, 2, 1}) game.Ask(CharItemShopTrade{"Quay", 9, count});
       },
       "Tar +4, silver -4"},
      {"the next port of a pass",
       [](Game& game) {
         game.With([](Account& account) { account.Player().Exp = 280; });
         game.Ask(CharItemShopTrade{"Quay", 1, 1});
         Complete(game, 2);
       },
       "Cooking +1, Harpoon +1, Knots +1, Rope +3, TP -20, Unlock_Lighthouse +1, exp +330, gift +12, silver +20"},
      {"two nets by recipe",
       [](Game& game) {
         game.With([](Account& account) { account.Family.CraftCategories = {{.CraftCategory = 1}}; });
         game.Ask(CharItemCraft{.CraftName = "MakeNet", .QuestClassId = -1, .CraftCount = 2});
       },
       "Net +2, Rope -8, Ropework +1, Tar -2, silver -30"},
      {"a harpoon taken apart",
       [](Game& game) {
         game.Ask(CharItemRecycle{{{3, 3, 1}}});
       },
       "Harpoon -1, Pearl +2"},
      {"a net taken apart",
       [](Game& game) {
         game.Ask(CharItemRecycle{{{4, 4, 1}}});
       },
       "Net -1, Rope +4"},
      {"shells taken apart",
       [](Game& game) {
         game.Ask(FamilyItemContents{EFamilyItemContents::Recycle, 2, 3});
       },
       "Pearl +6, Shell -3"},
      {"pearls sold",
       [](Game& game) {
         game.Ask(FamilyItemContents{EFamilyItemContents::Sell, 1, 3});
       },
       "Pearl -3, silver +21"},
      {"rope sold",
       [](Game& game) {
         game.Ask(CharItemsSell{{{1, 1, 4}}});
       },
       "Rope -4, silver +12"},
      {"a dungeon's first clear", [](Game& game) { Clear(game, 1, 3); },
       "Harpoon +1, Rope +8, Shell +1, Tar +5, TideKey -1, exp +60, silver +25"},
      {"a regatta of former times", [](Game& game) { Clear(game, 3, 3); }, ""},
      {"caves for other hours and days", [](Game& game) { Clear(game, 2, 3), Clear(game, 4, 3); }, ""},
      {"an achievement",
       [](Game& game) {
         game.Run(QueryUpdateAchievementCount{{{1, 2}}});
         game.Ask(AchievementReward{{1}});
       },
       "Captain +1, Shell +2, fame +15, gift +3"},
      {"an explored bay",
       [](Game& game) {
         game.Ask(CompleteFieldAchievement{1});
         game.Ask(RewardFieldAchievement{.AllReceive = true});
       },
       "Cooking +1, Lantern +2, Net +1, Rope +1, Ropework +1, gift +2, silver +30"},
      {"a treasure",
       [](Game& game) {
         game.Run(QueryFindDistrictObj{1, 1, 0});
       },
       "Carving +1, Chart +1, Pearl +2, Ropework +1"},
      {"a mastery's step",
       [](Game& game) {
         game.Run(QueryUpdateMasterAchievement{4, {{1, 8}}});
         game.Ask(MasterAchievementRewardRequest{4, 1});
       },
       "Harpoon +1, Medal +2, Pearl +1, Tar +1, gift +1, silver +11"},
      {"a day's quests",
       [](Game& game) {
         game.Run(QueryUpdateDailyQuest{{{1, 2}}});
         game.Ask(DailyQuestRewardRequest{1});
         game.Ask(DailyQuestTotalRewardRequest{2});
       },
       "Crate +1, Rope +1, Tar +2, silver +12"},
      {"a day's event", [](Game& game) { game.Ask(UserEventReward{1}); }, "Chart +1, Ropework +1"},
      {"rest", [](Game& game) { game.Ask(GetRestPointReward()); }, "Laurel +1, rest -30, silver +25"},
      {"too short a rest",
       [](Game& game) {
         game.With([](Account& account) { account.Family.RestPoint = 9; });
         game.Ask(GetRestPointReward());
       },
       "rest -21"},
      {"a dive",
       [](Game& game) {
         game.With([](Account& account) { account.Family.FamilyFellows = {{.ClassId = 1, .Level = 1, .Rank = 1}}; });
         Place(game, 3);
         const auto dive = game.Ask(StartTask{.FurnitureGuid = 50, .FurnitureId = 3, .ClassId = 1, .FellowIds = {1}});
         if (dive.Task) game.Ask(CompleteTask{.TaskGuid = dive.Task->TaskGuid});
       },
       "Laurel +1, Marlow +1, Pearl +3, Pier +1, Shell -2"},
      {"a dive for better fellows",
       [](Game& game) {
         game.With([](Account& account) { account.Family.FamilyFellows = {{.ClassId = 1, .Level = 1, .Rank = 1}}; });
         Place(game, 3);
         const auto dive = game.Ask(StartTask{.FurnitureGuid = 50, .FurnitureId = 3, .ClassId = 2, .FellowIds = {1}});
         if (dive.Task) game.Ask(CompleteTask{.TaskGuid = dive.Task->TaskGuid});
       },
       "Marlow +1, Pier +1"},
      {"hammocks",
       [](Game& game) {
         game.Ask(FurnitureShopBuy{1, 6}), game.Ask(FurnitureShopBuy{1, 2});
       },
       "Hammock +2, TP -10, gift -10"},
      {"an oyster bed", [](Game& game) { Place(game, 4), game.Ask(ProductComplete{50}); }, "OysterBed +1, Shell +6"},
      {"a furnished cabin", [](Game& game) { game.Ask(FurniturePackageShopBuy{1}); }, "Hammock +2, Lantern +1, TP -11, gift -10"},
      {"a fellow's rank",
       [](Game& game) {
         game.With([](Account& account) { account.Family.FamilyFellows = {{.ClassId = 1, .Level = 1, .Rank = 1}}; });
         for (int rank = 0; rank < 3; ++rank) game.Ask(RankUpFellow{1});
       },
       "Laurel -1, Marlow +3, Medal -2"},
      {"a kupole's rank",
       [](Game& game) {
         game.With([](Account& account) { account.Family.FamilyVidarus = {{.ClassId = 1, .Rank = 1}}; });
         for (int rank = 0; rank < 3; ++rank) game.Run(QueryVidaruRankUp{1});
       },
       "Laurel -3, Medal -1, Siren +3"},
      {"a guild's shop",
       [](Game& game) {
         game.With([](Account& account) { account.Family.CurrentGameMoney += 1000; });  // to found it
         game.Ask(CreateGuild{.GuildName = "Gulls"});
         game.Ask(GuildMoneyDonation{200});
         for (const int32_t lampThenAnchor : {1, 2}) game.Ask(GuildMemberShopBuy{lampThenAnchor});
         game.Ask(GuildMasterShopBuy{3});
         game.Ask(GuildLevelUp());
         game.Ask(GuildMemberShopBuy{2});  // which only greater guilds get
       },
       "Chart +1, Harpoon +1, Ropework +1, Tar +1, silver -200, symbols +17"}};
  for (const auto& [what, take, change] : cases) {
    const auto before = game.With([&](Account& account) {
      account = fresh;
      account.Family.CurrentCash = Ref<ServiceCommon::CashSimpleInfo>::New();
      FillPurse(account);
      return Holdings(account, data);
    });
    take(game);
    OpenMails(game);
    auto after = game.With([&](Account& account) { return Holdings(account, data); });
    for (const auto& [name, count] : before) after[name] -= count;
    std::string changed;
    for (const auto& [name, count] : after)
      if (count) changed += Format("{0}{1} {2}{3}", changed.empty() ? "" : ", ", name, count > 0 ? "+" : "", count);
    EXPECT_EQ(changed, change) << what;
  }
}

}  // namespace

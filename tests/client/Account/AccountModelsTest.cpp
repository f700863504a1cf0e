/*
 * Feeds server records to the mail, dungeon fee and character inventories and checks the models
 * they keep and the events they raise. Events are gathered into one string, so the expected texts
 * pin the order and number of the calls as well as their content. Time passes only where a test
 * moves its held clock.
 */
#include <gtest/gtest.h>

#include "base/DateTime.h"
#include "client/Account/CharacterInventory.h"
#include "client/Account/DungeonFeeInventory.h"
#include "client/Account/MailInventory.h"
#include "rules/ServiceCommon/Mail.h"
#include "services/WebGameService/StoredFamily.h"
#include "tests/support/LogLines.h"
#include "tests/support/Tables.h"

namespace ClientLib::Family {
namespace {

using ServiceCommon::Util::MailAttached;
using ServiceCommon::Util::MailInfo;
using WebGameService::Contracts::Models::Persistency::SimplePcLoadInfo;

// Subscribes just for the length of act: the subscription ends on return, so events from calls
// made outside are not in the answer.
std::string Listen(auto& event, const auto& act) {
  std::string names;
  const auto subscription = event.Subscribe([&](std::string_view name) { names += std::string(name) + ' '; });
  act();
  return names;
}

TEST(MailInventoryTest, EachLoadReplacesItsBoxes) {
  MailInventory mails;
  const auto mail = [](uint64_t guid, const char* title) {
    MailInfo info;
    info.MailGuid = guid;
    info.Title = title;
    return info;
  };
  // Loading three boxes reports all of them, even the empty market one, while the load of a single
  // type below reports that box alone.
  EXPECT_EQ(Listen(mails.OnChanged, [&] { mails.Load({mail(1, "f")}, {mail(2, "c")}, {}); }), "IsNew MarketMails FamilyMails CharMails ");
  EXPECT_EQ(mails.FamilyMails().size(), 1u);
  EXPECT_EQ(Listen(mails.OnChanged, [&] { mails.Load(MailInventory::EType::Character, {}); }), "IsNew CharMails ");
  EXPECT_TRUE(mails.CharMails().empty());
  EXPECT_TRUE(mails.IsNew());
  // Mails are kept by guid, so of two with guid 3 the later one stays.
  mails.Load(MailInventory::EType::Family, {mail(3, "old"), mail(3, "new")});
  ASSERT_EQ(mails.FamilyMails().size(), 1u);
  EXPECT_EQ(mails.FamilyMails().begin()->second.Title, "new");
  // Guid 9 is not in the box and is passed over. With the last family mail gone nothing is new any
  // more.
  EXPECT_EQ(Listen(mails.OnChanged, [&] { mails.Remove(MailInventory::EType::Family, {3, 9}); }), "IsNew FamilyMails ");
  EXPECT_FALSE(mails.IsNew());
}

TEST(MailInventoryTest, Attachments) {
  using EAttachType = MailAttachData::EAttachType;
  struct Case {
    int32_t type, value, value2;
    EAttachType Type;
    int32_t ClassId, Amount;
  };
  // For an item the first value is the class id and the second the amount: 5001 and 3. For money
  // and for unknown types the first value is the amount and the class id is 0, so {2, 1000, 1}
  // gives 1000.
  const Case cases[] = {{1, 5001, 3, EAttachType::Item, 5001, 3}, {2, 1000, 1, EAttachType::GameMoney, 0, 1000},
                        {4, 7, 1, EAttachType::Recipe, 7, 1},     {5, 8, 2, EAttachType::Unknown, 0, 8},
                        {8, 9, 1, EAttachType::Furniture, 9, 1},  {12, 8, 2, EAttachType::Unknown, 0, 8},
                        {0, 8, 2, EAttachType::Unknown, 0, 8}};
  MailInfo info;
  EXPECT_TRUE(MailData::ConvertWebDataToModel(info).AttachList.empty());
  for (const Case& given : cases) info.AttachList.Add(MailAttached{1, given.type, given.value, given.value2, true});
  const MailData mail = MailData::ConvertWebDataToModel(info);
  ASSERT_EQ(mail.AttachList.size(), std::size(cases));
  for (size_t i = 0; i < std::size(cases); ++i) {
    // The bindings follow the order of the struct, amount before classId, unlike the fields of
    // Case. Both are plain numbers, so a swap would still compile.
    const auto& [type, amount, classId, isCharacterScope] = mail.AttachList[i];
    EXPECT_EQ(std::tuple(type, classId, amount, isCharacterScope), std::tuple(cases[i].Type, cases[i].ClassId, cases[i].Amount, true))
        << cases[i].type;
  }
}

TEST(DungeonFeeInventoryTest, WhatIsLeftToSpend) {
  LogLines log;
  Tests::Tables tables{R"(<idspace id="DungeonCategory"><class ClassId="1" ClassName="a" MaxFee="3" ResetCount="2"/>
                          <class ClassId="2" ClassName="b" MaxFee="5"/></idspace>)"};
  DungeonFeeInventory fees;
  std::string told;
  const auto changes = fees.ChangedEventHandler.Subscribe(
      [&](const auto& args) { told += Format("{0}:{1},{2} ", args.CategoryId, args.CurFee, args.ResetCount); });
  // A category that the server has not sent is answered from its table row, with the full fee of
  // 5, but is not added to the list.
  EXPECT_EQ(fees.GetDungeonFee(2)->CurFee(), 5);
  EXPECT_TRUE(fees.All().empty());
  fees.Load({{1, 1, 0}});
  fees.UpdateUsedFee(2, 5);
  fees.UpdateResetCount(1, 1);
  // What is told is what is left: 3 - 1 = 2 fees and 2 - 0 = 2 resets for category 1, then 5 - 5 =
  // 0 for category 2, whose row has no resets.
  EXPECT_EQ(told, "1:2,2 2:0,0 1:2,1 ");
  EXPECT_EQ(fees.GetDungeonFee([](const DungeonFee& fee) { return !fee.CurFee(); })->CategoryId, 2);
  EXPECT_EQ(log.Take(), "");
  fees.UpdateUsedFee(9, 1);
  EXPECT_EQ(log.Take(), "E DungeonFee: not found dungeon category : 9\n");
}

TEST(CharacterInventoryTest, CharactersBySlotGuidAndName) {
  HeldClock clock{DateTime(2024, 3, 1, 0, 0, 0, DateTimeKind::Utc)};
  CharacterInventory chars;
  std::string told;
  const auto added =
      chars.AddOrUpdateEvent.Subscribe([&](const auto& info, bool isNew) { told += (isNew ? "+" : "=") + std::string(info->Name); });
  const auto removed = chars.RemoveEvent.Subscribe([&](const auto& info) { told += "-" + std::string(info->Name); });
  // A negative deletedIn stands for a character that is not being deleted; otherwise it is the
  // number of seconds left.
  const auto character = [](int32_t slot, uint64_t guid, const char* name, double deletedIn = -1) {
    SimplePcLoadInfo info;
    info.Slot = slot;
    info.Guid = guid;
    info.Name = name;
    info.Deleted = deletedIn >= 0;
    info.DeletedRemainTime = deletedIn;
    return info;
  };
  chars.Load({character(0, 1, "a"), character(1, 2, "b", 5)});
  // A null list changes nothing: b is still there to be removed below.
  chars.Load(nullptr);
  // Another one in the slot of the first, which is forgotten.
  chars.AddOrUpdate(CharacterInventory::Info::New(character(0, 3, "c")));
  EXPECT_FALSE(chars.GetOrDefault(uint64_t{1}));
  EXPECT_FALSE(chars.GetOrDefault("a"));
  // Guid 1 lost its slot to c, so removing it must neither tell anything nor take c away.
  chars.Remove(uint64_t{1});
  EXPECT_EQ(chars.GetOrDefault("c"), chars.GetOrDefault(0));
  EXPECT_EQ(std::exchange(told, ""), "+a+b=c");

  clock.Advance(TimeSpan::FromSeconds(4));
  // Of the 5 seconds 4 are over, so b stays. At exactly 5 it is removed, and a second call does
  // not report it again.
  chars.DeleteCounting();
  EXPECT_EQ(told, "");
  clock.Advance(TimeSpan::FromSeconds(1));
  chars.DeleteCounting();
  chars.DeleteCounting();
  EXPECT_EQ(told, "-b");
}

}  // namespace
}  // namespace ClientLib::Family

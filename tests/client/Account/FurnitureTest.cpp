/*
 * Checks the furniture of a family, with its production, cooking tasks and level-ups, and then its
 * fellows. Records as the server sends them are loaded into the inventories, and changes are
 * gathered into strings that show their order. In the furniture tests a held clock stands still
 * until Wait moves it, so remaining times can be compared exactly. The fellow test runs on the
 * real clock and leaves a margin instead.
 */
#include <gtest/gtest.h>

#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/FellowInventory.h"
#include "client/Account/FurnitureInventory.h"
#include "client/Session/Client.h"
#include "services/WebGameService/Furniture.h"
#include "services/WebGameService/Partners.h"
#include "tests/support/LogLines.h"
#include "tests/support/Tables.h"

namespace ClientLib::Family {
namespace {

using WebGameService::Contracts::ProgressTask;

struct FurnitureTest : testing::Test {
  LogLines log;
  Tests::Tables tables{
      R"(<idspace id="Furniture">
         <category name="Facility"><class ClassId="1" ClassName="Kitchen" FacilityType="Cook" Level="K" Task="{7,8,9}"/></category>
         <category name="Product"><class ClassId="2" ClassName="Field" class_group="Grain" Level="P" LimitCount="2" LimitCountPerLevel="0.5"/>
         <class ClassId="5" ClassName="Pen" class_group="Meat" Level="P"/></category>
         <class ClassId="3" ClassName="Carpet" Surface="true" Premium="true" Level="K"/><class ClassId="4" ClassName="Chair"/></idspace>)",
      R"(<idspace id="Furniture_Level"><category name="K"><class ClassId="1" ClassName="k1" Condition="1" Duration="90"/>
         <class ClassId="2" ClassName="k2" Condition="2"/><class ClassId="3" ClassName="k3" Condition="2" MaxSlotCount="5"/></category>
         <category name="P"><class ClassId="4" ClassName="p1" Condition="1" RewardTime="60" MaxReward="10"/></category></idspace>)",
      R"(<idspace id="Task"><class ClassId="7" ClassName="Soup"/><class ClassId="8" ClassName="Cake" FurnitureLimitLevel="2"/>
         <class ClassId="9" ClassName="Pie" QuestLimitLevel="Baker"/></idspace>)"};
  // Stands before the client and the inventory, so that whatever they time from the start uses the
  // held clock.
  HeldClock clock{DateTime(2024, 5, 1, 12, 0, 0, DateTimeKind::Utc)};
  Client client;
  FurnitureInventory& inventory = *client.FamilyData->FurnitureInven;
  std::string told;

  FurnitureTest() {
    // No token is kept: the handler writes to this fixture, which also owns the client and with it
    // the inventory.
    inventory.OnFurnituresChanged.SubscribeForever(
        [this](FurnitureInventory::EChange change, uint64_t guid) { told += std::string(EnumName(change)) + std::to_string(guid) + ' '; });
  }
  static Furniture::Record Piece(uint64_t guid, int32_t classId, const char* location = "barrack") {
    Furniture::Record record;
    record.Guid = guid;
    record.ClassId = classId;
    record.Location = location;
    return record;
  }
  static ProgressTask Run(uint64_t facility, int32_t taskId, uint64_t guid, double seconds) {
    return {facility, taskId, guid, seconds, {3}};
  }
  void Wait(double seconds) { clock.Advance(TimeSpan::FromSeconds(seconds)); }
  // Seconds from the held time until the given one, or -1 if there is none.
  double In(const std::optional<DateTime>& time) { return time ? (*time - DateTime::UtcNow()).TotalSeconds() : -1; }
};

TEST_F(FurnitureTest, PiecesAreFoundByWhatTheyAre) {
  // Guid 3 comes twice, and the first piece keeps it, so the carpet is listed as premium. Class 99
  // has no row: it is logged and left out, while the rest of the load goes on.
  inventory.Load(client, {Piece(1, 1), Piece(2, 2), Piece(3, 3, "Inven"), Piece(3, 4), Piece(9, 99)});
  EXPECT_EQ(told, "Load0 ");
  EXPECT_EQ(log.Take(), "E FurnitureInventory: not found furniture : 99\n");
  EXPECT_EQ(inventory.GetListToBarrack().size(), 2u);
  EXPECT_EQ(inventory.Facilities().size(), 1u);
  EXPECT_EQ(inventory.Products().size(), 1u);
  ASSERT_EQ(inventory.Premiums().size(), 1u);
  EXPECT_EQ(inventory.GetListByType(EFurnitureType::Surface).size(), 1u);
  EXPECT_EQ(inventory.Premiums()[0]->MaxLevel(), 3);
  // Rows k2 and k3 both have Condition 2; the later one answers for level 2, hence 5 slots.
  // MaxLevel is 3 all the same.
  EXPECT_EQ(inventory.Premiums()[0]->GetLevelTable(2)->MaxSlotCount, 5);
  EXPECT_EQ(inventory.Products()[0]->GetLimitCount(5), 4);

  told.clear();
  inventory.Add(client, {Piece(4, 4), Piece(1, 4), Piece(5, 4, "")});
  // Guid 1 is already taken by the kitchen, so that piece is dropped without an event.
  EXPECT_EQ(told, "Add4 Add5 ");
  EXPECT_EQ(inventory.GetCount(4), 2);
  EXPECT_EQ(inventory.FirstByClassId(4, "Inven"), nullptr);
  inventory.ChangeLocation(4, "Inven");
  EXPECT_EQ(inventory.FirstByClassId(4, "Inven"), inventory.GetByGuid(4));
  EXPECT_EQ(inventory.GetListToInven().size(), 2u);
  EXPECT_TRUE(inventory.Remove(1));
  // A second removal finds nothing and must not raise another event.
  EXPECT_FALSE(inventory.Remove(1));
  EXPECT_TRUE(inventory.Facilities().empty());
  EXPECT_EQ(inventory.GetListToBarrack().size(), 1u);
  EXPECT_EQ(told, "Add4 Add5 Location4 Remove1 ");
}

TEST_F(FurnitureTest, ProductsFillUp) {
  inventory.Load(client, {Piece(2, 2)});
  Product& field = *inventory.Products()[0];
  // Update brings the amount up to the current time, so it has to run before the amount is read.
  const auto ready = [&] {
    field.Update();
    return field.ReceivedProductEA;
  };
  Wait(59);
  EXPECT_EQ(ready(), 0);
  Wait(91);
  // 59 + 91 = 150 seconds at 60 each make 2 pieces. Full are 10 pieces after 600 seconds, so 450
  // remain.
  EXPECT_EQ(ready(), 2);
  EXPECT_EQ(field.SecondsUntilFull(), 450);
  Wait(600);
  // 750 seconds would make 12 pieces, but MaxReward holds the amount at 10.
  EXPECT_EQ(ready(), 10);
  EXPECT_EQ(field.SecondsUntilFull(), 0);
  // The 30 seconds passed in count towards the next piece: after 30 more the first one is ready.
  field.Receive(30);
  Wait(30);
  EXPECT_EQ(ready(), 1);
  // Nothing can be collected while the level-up runs. After the cancel the field is moved to the
  // inventory, where even 1000 seconds yield nothing.
  field.LevelUp();
  EXPECT_EQ(ready(), 0);
  field.LevelUpCancel();
  inventory.ChangeLocation(2, "Inven");
  Wait(1000);
  EXPECT_EQ(ready(), 0);
}

TEST_F(FurnitureTest, Tasks) {
  auto record = Piece(1, 1);
  // The second run names facility 2 and is not taken over by kitchen 1, so task 8 does not show as
  // Progress.
  record.ProgressTask = {Run(1, 7, 70, 3660), Run(2, 8, 80, 60)};
  inventory.Load(client, {record});
  Facility& kitchen = *inventory.Facilities()[0];
  const auto states = [&] {
    std::string text;
    for (const auto& [id, task] : kitchen.TaskList()) text += std::string(EnumName(task->Type)) + ' ';
    return text;
  };
  // Task 7 is running. Task 8 needs furniture level 2 and task 9 the family property Baker, so
  // both are locked.
  EXPECT_EQ(states(), "Progress Lock Lock ");
  EXPECT_EQ(kitchen.ProgressList().size(), 1u);
  const auto run = kitchen.GetTask(7)->ProgressData;
  EXPECT_EQ(run->CompleteTP(), 2);
  EXPECT_FALSE(run->Completed());
  Wait(3660);
  EXPECT_TRUE(run->Completed());

  kitchen.LevelUp();
  // The Duration of row k1, the level being left, is in minutes: 90 * 60 seconds.
  EXPECT_EQ(In(kitchen.LevelUpEndTime), 90 * 60);
  kitchen.LevelUpComplete();
  client.FamilyData->Set("Baker", 1);
  // The family property does not belong to the kitchen, so the tasks are worked out again once it
  // is set. Level 2 has opened task 8, and Baker opens task 9.
  FurnitureInventory::RefreshTask(client, kitchen);
  EXPECT_EQ(states(), "Progress Unlock Unlock ");
  // The run was completed long ago, but its task stays in Progress until the run is taken away.
  kitchen.RemoveProgressTask(70);
  EXPECT_EQ(states(), "Unlock Unlock Unlock ");
}

TEST_F(FurnitureTest, WhenThereIsSomethingToCollect) {
  inventory.RefreshReddotInvoke();
  // With nothing to wait for the time is MaxValue, so comparing it with the clock never finds it
  // reached.
  EXPECT_EQ(inventory.ReddotInvokeTime, DateTime::MaxValue);
  EXPECT_FALSE(inventory.GetProductsLastCompleteTime());

  auto first = Piece(2, 2), second = Piece(3, 2), kitchen = Piece(1, 1);
  // A field is full after 10 * 60 = 600 seconds, so 500 seconds of progress leave 100 and 300
  // seconds leave 300.
  first.ProductFlowTimeSec = 500;
  second.ProductFlowTimeSec = 300;
  kitchen.ProgressTask = {Run(1, 7, 70, 200), Run(1, 8, 80, 250)};
  // The pen lies in the inventory and does not count. Placed, it would need the full 600 seconds
  // and be the last to finish.
  inventory.Load(client, {first, second, Piece(4, 5, "Inven"), kitchen});
  inventory.RefreshReddotInvoke();
  EXPECT_EQ(In(inventory.ReddotInvokeTime), 250);  // all cooked; the later of the two fields takes 300
  EXPECT_EQ(In(inventory.GetProductsLastCompleteTime()), 300);
  EXPECT_EQ(In(inventory.GetCookTaskLastCompleteTime()), 250);
  EXPECT_FALSE(inventory.GetTaskLastCompleteTime());
  Wait(251);
  // Both runs have ended by now, and finished runs no longer give a time.
  EXPECT_FALSE(inventory.GetCookTaskLastCompleteTime());
}

// Fellows.

TEST(FellowInventoryTest, FellowsKnowTheirStatsAndRanks) {
  LogLines log;
  Tests::Tables tables{
      R"(<idspace id="Fellow"><class ClassId="12" ClassName="Rook" MaxStamina="52" ResumeStamina="300" RankUpCategory="R" StatusCategoryName="Strong"
         Abilities="{A:1,B:2,C:3,D:2}"/><class ClassId="13" ClassName="Broken" RankUpCategory="B"/></idspace>)",
      R"(<idspace id="FellowRankUp"><category name="R"><class ClassId="1" ClassName="r1" Rank="1" CostItem="Feather"/>
         <class ClassId="2" ClassName="r2" Rank="2" CostItem="Feather:30"/></category>
         <category name="B"><class ClassId="3" ClassName="b"/></category></idspace>)",
      R"(<idspace id="FellowStatus"><category name="Fellow_BaseStatus"><class ClassId="1" ClassName="l5" CharLevel="5" Speed="101"/></category>
         <category name="Fellow_StatusFix"><class ClassId="2" ClassName="Strong" SpeedFix="1"/></category></idspace>)",
      R"(<idspace id="Ability"><category name="Fellow_Common"><class ClassId="1" ClassName="A" MulStatusName="Speed" BaseStatusValue="10"/>
         <class ClassId="2" ClassName="B" MulStatusName="Speed" BaseStatusValue="10" MulStatusValuePerLevel="6"/></category></idspace>)",
      R"(<idspace id="FamilyItem"><class ClassId="40" ClassName="Feather"/></idspace>)"};
  FamilyInfo family;
  FellowInventory& fellows = *family.Fellows;
  std::string told;
  fellows.InvenChanged.SubscribeForever(
      [&](FellowInventory::EChanged change, int32_t id) { told += std::string(EnumName(change)) + std::to_string(id) + ' '; });

  fellows.Load({{12, 100, 5, 1, 50, false, false}, {99}, {13, 0, 1, 1}});
  ASSERT_EQ(fellows.All().size(), 1u);
  // The log is searched rather than compared as a whole, since fellow 13 is refused too: its rank
  // row has no Rank.
  EXPECT_NE(log.Take().find("E FellowInventory: not found fellow in FellowTable : 99\n"), std::string::npos);
  const auto rook = fellows.GetFellowData(12);
  // At rank 1 only ability A is open: 101 plus 10 percent is 111.1, rounded up to 112.
  EXPECT_EQ(*rook->Status.Find("Speed"), 112);
  // "Feather" without a number costs 1; the row of rank 2 names its count, 30.
  EXPECT_EQ(rook->RankUpCost(), 1);
  // One point comes back every 300 seconds, up to MaxStamina: 9000 seconds would give 50 + 30 =
  // 80, held at 52. The clock runs on during the test, so 299 and 301 leave a second on either
  // side.
  for (const auto& [seconds, stamina] : {std::pair{299, 50}, {301, 51}, {9000, 52}})
    EXPECT_EQ(rook->StaminaAt(DateTime::UtcNow().AddSeconds(seconds)), stamina);

  std::string changed;
  rook->OnChanged.SubscribeForever([&](std::string_view name) { changed += std::string(name) + ' '; });
  fellows.Update({12, 100, 5, 2, 50, true, false}, 0);
  // Stamina is the same as before and is not named. Cost and status follow from the new rank and
  // are told after the plain fields.
  EXPECT_EQ(changed, "Rank Locked RankUpCost Status ");
  EXPECT_EQ(rook->Abilities(), (Seq<Str>{"A", "B"}));  // not D, which comes behind one that is locked
  // B adds its 10 percent to the rounded 112, not to 101: 123.2 becomes 124.
  EXPECT_EQ(*rook->Status.Find("Speed"), 124);         // rounded up for each ability
  family.FamilyItems->Update(40, 3);
  EXPECT_EQ(RankUpItemCount(family, *rook), 3);
  EXPECT_EQ(told, "Load0 Update12 ");

  fellows.Equip(12, 3005);
  EXPECT_TRUE(rook->Equip());
  EXPECT_EQ(fellows.EquipFellowHandle(), 3005);
  // Clears the handle of the inventory but leaves the flag of the fellow as it was.
  fellows.Equip(0, 0);
  EXPECT_EQ(fellows.EquipFellowHandle(), 0);
  EXPECT_TRUE(rook->Equip());
}

}  // namespace
}  // namespace ClientLib::Family

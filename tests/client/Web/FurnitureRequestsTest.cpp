/*
 * Sends the client's furniture, task, product and storage requests to a local web game service and
 * checks what their answers change in the family's data. The fixture loads tables, pieces and a
 * fellow without asking the service. A test then installs a handler for a request type, lets Wait
 * or ErrorOf run client frames until the promise settles, and reads the family's data back. A
 * later handler for the same type replaces the earlier one.
 */
#include "client/Account/FamilyInventories.h"
#include "client/Account/FellowInventory.h"
#include "client/Account/FurnitureInventory.h"
#include "client/Web/FurnitureRequests.h"
#include "data/IES/GUID.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/client/Web/Online.h"
#include "tests/support/Tables.h"

namespace ClientLib {
namespace {

using namespace WebGameService::Contracts;
using Family::ETaskType;
using Family::Furniture;
using LocalServices::Account;
using Withdrawal = BarrackInteriorPlacementOrWithdrawResponse;

// Carpet 1 in the house and 2 in the inventory, field 3, kitchen 4.
struct FurnitureRequestsTest : Tests::Online {
  // As a member it is filled before the constructor's body loads pieces that refer to these
  // classes. Task 8 has a FurnitureLimitLevel of 2 while the one row of level table L has
  // Condition 1, so the kitchen keeps it locked; task 7 has no limit.
  Tests::Tables tables{
      R"(<idspace id="Furniture"><class ClassId="1" ClassName="Carpet" class_group="Floor" Surface="true"/>
         <category name="Product"><class ClassId="2" ClassName="Field" class_group="Grain" Level="L"/></category>
         <category name="Facility"><class ClassId="3" ClassName="Kitchen" Level="L" Task="{7,8}"/></category></idspace>)",
      R"(<idspace id="Furniture_Level"><category name="L"><class ClassId="1" ClassName="l1" Condition="1"/></category></idspace>)",
      R"(<idspace id="Task"><class ClassId="7" ClassName="Soup"/><class ClassId="8" ClassName="Cake" FurnitureLimitLevel="2"/></idspace>)",
      R"(<idspace id="Fellow"><class ClassId="5" ClassName="Rook"/></idspace>)",
      R"(<idspace id="Item"><class ClassId="6" ClassName="Cup"/></idspace>)",
      "<idspace id='FellowRankUp'/>",
      "<idspace id='FellowStatus'/>",
      "<idspace id='EquipmentQuality'/>"};
  Family::FurnitureInventory& inventory = *family.FurnitureInven;

  FurnitureRequestsTest() {
    Seq<BarrackFurniture> pieces;
    for (const auto& [guid, classId, location] : {std::tuple{1, 1, "barrack"}, {2, 1, "Inven"}, {3, 2, "barrack"}, {4, 3, "barrack"}}) {
      BarrackFurniture& piece = pieces.Add({});
      piece.Guid = guid;
      piece.ClassId = classId;
      piece.Location = location;
    }
    inventory.Load(client, pieces);
    family.Fellows->Load({{5, 0, 1, 1}});
  }
  // Sets the answer to the withdrawals that follow, with DoingTask for the guids in errors. The
  // list is copied into a vector because the array behind an initializer_list is gone when the
  // handler runs.
  void Withdraws(Withdrawal::ResultCode result, std::initializer_list<uint64_t> errors) {
    server.On<BarrackInteriorWithdraw>([result, list = std::vector(errors)](Account&, const auto&) {
      Withdrawal answer{result};
      for (const uint64_t guid : list) answer.Errors.Set(guid, Withdrawal::ResultCode::DoingTask);
      return answer;
    });
  }
  std::string Location(uint64_t guid) { return std::string(inventory.GetByGuid(guid)->Location); }
};

TEST_F(FurnitureRequestsTest, AFailedWithdrawalMovesNothing) {
  // 99 is no piece of the inventory: it goes along in the request and must not disturb the two
  // others.
  const Seq<uint64_t> pieces{1, 3, 99};
  Withdraws(Withdrawal::ResultCode::Fail, {});
  Wait(WebReqFurnitureWithdraw(client, pieces));
  EXPECT_EQ(Location(1), "barrack");
  // A partial success: 1 moves, while 3, named in the errors, stays where it is.
  Withdraws(Withdrawal::ResultCode::HaveSomeError, {3});
  Wait(WebReqFurnitureWithdraw(client, pieces));
  EXPECT_EQ(Location(1), "Inven");
  EXPECT_EQ(Location(3), "barrack");
}

TEST_F(FurnitureRequestsTest, ASurfaceTakesThePlaceOfAnother) {
  // Accepts a piece at X 5 and refuses others, which the last placement below, at X 0, runs into.
  server.On<FurniturePlacement>([](Account&, const FurniturePlacement& request) {
    return FurniturePlacement::Response{request.Adornment->X == 5 ? FurniturePlacement::Response::ErrorCode::Ok
                                                                  : FurniturePlacement::Response::ErrorCode::NotFoundObject};
  });
  EXPECT_EQ(ErrorOf(WebReqFurniturePlacement(client, 99, 5, 6, 0, 1)), "not found furniture");
  EXPECT_EQ(ErrorOf(WebReqFurniturePlacement(client, 1, 5, 6, 0, 1)), "already placement");
  // Piece 2 would take the surface where 1 lies, so 1 is withdrawn first. When that is refused,
  // the promise rejects with the name of the result code and 2 stays in the inventory.
  Withdraws(Withdrawal::ResultCode::CannotAnymore, {1});
  EXPECT_EQ(ErrorOf(WebReqFurniturePlacement(client, 2, 5, 6, 0, 1)), "CannotAnymore");
  EXPECT_EQ(Location(2), "Inven");
  Withdraws(Withdrawal::ResultCode::Ok, {});
  Wait(WebReqFurniturePlacement(client, 2, 5, 6, 0, 1));
  EXPECT_EQ(Location(1), "Inven");
  EXPECT_EQ(Location(2), "barrack");
  EXPECT_EQ(inventory.GetByGuid(2)->Y, 6);
  // Another wall is free; the service refuses.
  Wait(WebReqFurniturePlacement(client, 1, 0, 0, 3, 1));
  EXPECT_EQ(Location(1), "Inven");
}

TEST_F(FurnitureRequestsTest, FellowsAreBusyWhileTheirTaskRuns) {
  const auto kitchen = inventory.Facilities()[0];
  const auto rook = family.Fellows->GetFellowData(5);
  const auto start = [&](int32_t task) { return WebReqBarrackTaskStart(client, 4, 3, task, {5}); };
  EXPECT_EQ(ErrorOf(start(8)), "this task do not start, current type : Lock");
  EXPECT_EQ(ErrorOf(start(9)), "not found task");
  // Piece 3 is a field and no facility, so the call itself throws and there is no promise to
  // reject.
  EXPECT_THROW(WebReqBarrackTaskStart(client, 3, 2, 7, {5}), InvalidCastError);
  Wait(start(7));  // answered without a task
  EXPECT_FALSE(rook->Locked());
  server.On<StartTask>([](Account&, const StartTask& request) {
    StartTask::Response answer;
    // 70 is the guid by which the completions below name the task; {5} are its fellows, here Rook,
    // who is locked when this answer is applied.
    answer.Task = Ref<ProgressTask>::New(ProgressTask{request.FurnitureGuid, request.ClassId, 70, 60, {5}});
    answer.CurrentFamilyItems = {{30, 2}};
    return answer;
  });
  Wait(start(7));
  EXPECT_TRUE(rook->Locked());
  EXPECT_EQ(kitchen->GetTask(7)->Type, ETaskType::Progress);
  EXPECT_EQ(family.FamilyItems->GetCount(30), 2);
  EXPECT_EQ(ErrorOf(start(7)), "this task do not start, current type : Progress");

  using Code = CompleteTask::Response::EErrorCode;
  // A Normal completion comes too early and leaves the task running; the immediate one succeeds
  // and frees Rook. Its count of 0 removes item 30 instead of keeping an empty entry.
  server.On<CompleteTask>([](Account&, const CompleteTask& request) {
    return CompleteTask::Response{.Error = request.Type == CompleteTask::EType::Normal ? Code::RemainedTime : Code::Ok,
                                  .CurrentFamilyItems = {{30, 0}}};
  });
  Wait(WebReqBarrackTaskComplete(client, 4, 70));
  EXPECT_TRUE(rook->Locked());
  Wait(WebReqBarrackTaskImmediatelyComplete(client, 4, 70));
  EXPECT_FALSE(rook->Locked());
  EXPECT_TRUE(kitchen->ProgressList().empty());
  EXPECT_FALSE(family.FamilyItems->Find(30));
}

TEST_F(FurnitureRequestsTest, EachProductHasItsOwnAnswer) {
  using Code = ProductComplete::Response::ErrorCode;
  server.On<ProductsComplete>([](Account&, const auto&) {
    // Both products come from field 3. The Ok entry brings item 30 to 4, while NotYetTime leaves
    // item 31 at 0, although its entry also says 4.
    return ProductsComplete::Response{{{Code::Ok, 3, 30, 1, 4, 0}, {Code::NotYetTime, 3, 31, 1, 4, 0}}};
  });
  Wait(WebReqBarrackProductComplete(client, {3, 4}));
  EXPECT_EQ(family.FamilyItems->GetCount(30), 4);
  EXPECT_EQ(family.FamilyItems->GetCount(31), 0);
  EXPECT_EQ(ErrorOf(WebReqBarrackProductComplete(client, Seq<uint64_t>())), "furnituresGuid");
}

TEST_F(FurnitureRequestsTest, TheStorageShowsAnItem) {
  // Larger than 32 bits can hold, so a guid cut short on its way would show in seen.
  constexpr uint64_t kCup = 123'456'789'012;
  FamilyLoadByReturnBarrack::Response home;
  auto& cup = home.FamilyStorage.Add({});
  cup.Guid = kCup, cup.ClassId = 6;
  family.Update(client, home);
  // A field that closes later takes the handles that it had given out.
  IES::GUIDGroup::RemoveHandle(IES::GUIDGroup::GetHandle(kCup));
  std::string seen;
  server.On<FamilyStorageItemDisplay>([&](Account&, const FamilyStorageItemDisplay& request) {
    // Writes down what the slot held before and what comes next: "none 123456789012" when the cup
    // enters an empty slot, "1" when it is taken away and nothing follows.
    seen = (request.PrevStorageItems.IsNull() ? "none" : std::to_string(request.PrevStorageItems.size())) +
           (request.NextStorageItem ? " " + std::to_string(request.NextStorageItem->ItemGuid) : "");
    return FamilyStorageItemDisplay::Response{{}, request.SlotIdx, request.StorageItemGuid};
  });
  Wait(WebReqFamilyStorageItemDisplay(client, 1, kCup));
  EXPECT_EQ(seen, "none 123456789012");
  ASSERT_TRUE(family.Storage->FindDisplaySlot(1));
  Wait(WebReqFamilyStorageItemDisplay(client, 1, 0));
  EXPECT_EQ(seen, "1");
  EXPECT_FALSE(family.Storage->FindDisplaySlot(1));
}

}  // namespace
}  // namespace ClientLib

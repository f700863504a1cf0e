// Life in the house, as the player sees it: tasks and dishes, who lives where, and what visitors write.
#include <algorithm>

#include "client/Account/BarrackPartner.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/FurnitureInventory.h"
#include "client/Web/FurnitureRequests.h"
#include "frontend/house/FurniturePanels.h"
#include "frontend/house/RoomMessages.h"
#include "frontend/windows/UIGlobal.h"
#include "frontend/windows/Window.h"
#include "tests/frontend/house/House.h"

namespace {

constexpr int32_t kWheat = 31001, kPorridge = 31101;

// Which room is furnished.
struct Room final : engine::Component, Hears<ToRoomMessage_Load> {
  int32_t Id = 0;
  void On(const ToRoomMessage_Load& message) override { Id = message.RoomId; }

 private:
  void Update() override {
    for (RoomProxy::RoomMessage message; RoomProxy::TryGetRoomMessage(message);) message(*this);
  }
};

struct HouseLifeTest : Tests::House {
  HouseLifeTest() {
    UIGlobal::OpenWindow("UIWindow_BarrackMain");
    play->Run(0.2);
  }
  static bool Has(const std::string& look, const char* part) { return look.find(part) != look.npos; }
  // Buys a piece and puts it into the first room.
  uint64_t Place(int32_t furniture) {
    const int32_t owned = inventory.GetCount(furniture);
    ClientLib::WebReqFurnitureBuy(client, furniture, 1);
    play->WaitUntil("piece", [&] { return inventory.GetCount(furniture) == owned + 1; });
    const auto pieces = inventory.GetListByClassId(furniture);
    const uint64_t guid = (*std::ranges::find_if(pieces, [](const auto& piece) { return !piece->IsInBarrack(); }))->Guid;
    ClientLib::WebReqFurniturePlacement(client, guid, 3, 3, -1, 0);
    play->WaitUntil("its place", [&] { return inventory.GetByGuid(guid)->IsInBarrack(); });
    return guid;
  }
};

TEST_F(HouseLifeTest, CooksADish) {
  play.Service->With("me", [](LocalServices::Account& account) { account.Family.FamilyItems = {{kWheat, 20}}; });
  client.FamilyData->FamilyItems->Update(kWheat, 20);
  const uint64_t kitchen = Place(51);
  kit::Open("BarrackTask", Str(Format("{0}", kitchen)));
  EXPECT_TRUE(Has(Look("BarrackTask"), "Hunter's stew 15 min  Needs level 2"));
  EXPECT_TRUE(Has(Look("BarrackTask"), "Porridge 00:05:00 Attack +10 for an hour. (icon_grain 20/3) [Request]"));
  Element("BarrackTask").Click("Request");
  play->WaitUntil("the fire", [&] { return inventory.Facilities()[0]->ProgressList().size() == 1; });
  play->Run(0.2);
  EXPECT_EQ(client.FamilyData->FamilyItems->GetCount(kWheat), 17);
  Element("BarrackTask").Click("ShowTaskProgressionSlot");
  popups.Take();
  Element("BarrackTask").Click("ImmediateComplete");
  EXPECT_EQ(popups.Take(), "Finish this now? 1 Tp [Cancel] [Finish now]\n");
  popups.Press("Finish now");
  play->WaitUntil("porridge", [&] { return client.FamilyData->FamilyItems->GetCount(kPorridge) == 1; });
  play->Run(0.2);
  EXPECT_TRUE(Has(popups.Take(), "Porridge"));
  EXPECT_TRUE(inventory.Facilities()[0]->ProgressList().empty());
}

TEST_F(HouseLifeTest, WhatRunsHasAListOfItsOwn) {
  const auto kitchen = inventory.GetByGuid(Place(51))->AsFacility();
  uint64_t run = 0;
  for (const auto& [id, task] : kitchen->TaskList()) {
    task->Type = ClientLib::Family::ETaskType::Unlock;
    kitchen->AddProgressTask({.OwnerFurnitureGuid = kitchen->Guid, .TaskClassId = id, .TaskGuid = ++run, .RemainTimeSec = 300});
  }
  kit::Open("BarrackTask", Str(Format("{0}", kitchen->Guid)));
  EXPECT_FALSE(Has(Look("BarrackTask"), "Porridge"));
  Element("BarrackTask").Click("ShowTaskProgressionSlot");
  const std::string look = Look("BarrackTask");
  EXPECT_TRUE(Has(look, "Kitchen Lv.1") && Has(look, "Porridge") && Has(look, Format("{0}/1", run).c_str())) << look;
}

TEST_F(HouseLifeTest, TellsHowTheKitchenIs) {
  const auto says = [this](const char* text) {
    Show("ProgressionView");
    Look("ProgressionView");
    return Has(Element("ProgressionView").Row("Kitchen").Look(), text);
  };
  EXPECT_TRUE(says("Nothing to do")) << "there is none";
  auto& stove = *inventory.GetByGuid(Place(51))->AsFacility();
  stove.Level = 2;  // with two places
  const auto cook = [&](uint64_t dish) {
    stove.AddProgressTask({.OwnerFurnitureGuid = stove.Guid, .TaskClassId = 11, .TaskGuid = dish, .RemainTimeSec = 300});
  };
  const struct {
    const char *Is, *Says;
    Func<void()> Begin;
  } kCases[] = {{"a free place", "Nothing to do", [&] { cook(1); }},
                {"all taken", "Under way", [&] { cook(2); }},
                {"one is done", "Done", [&] { stove.GetProgressTask(1)->ProgressData->EndTime = DateTime::UtcNow(); }}};
  for (const auto& each : kCases) {
    each.Begin();
    EXPECT_TRUE(says(each.Says)) << each.Is << ": " << Element("ProgressionView").Row("Kitchen").Look();
  }
}

TEST_F(HouseLifeTest, HarvestsAllAtOnce) {
  const auto state = [this](const char* what) { return Element("ProgressionView").Row(what).Look(); };
  Show("ProgressionView");
  Look("ProgressionView");
  EXPECT_TRUE(Has(state("Grain"), "Nothing to do"));
  const uint64_t fields[] = {Place(41), Place(41)};
  Show("ProgressionView");
  Look("ProgressionView");
  EXPECT_TRUE(Has(state("Grain"), "At work"));

  constexpr int32_t kRipe = 600;  // seconds
  play.Service->With("me", [](LocalServices::Account& account) {
    for (auto& piece : account.Progress.Furniture.Edit()) piece.ProductFlowTimeSec -= kRipe;
  });
  for (const uint64_t field : fields) inventory.GetByGuid(field)->AsProduct()->ProductFlowTime = DateTime::UtcNow().AddSeconds(-kRipe);
  Look("ProgressionView");
  const int32_t before = client.FamilyData->FamilyItems->GetCount(kWheat);
  Element("ProgressionView").Row("Grain").Click("OnClickButton");
  play->WaitUntil("the harvest", [&] { return client.FamilyData->FamilyItems->GetCount(kWheat) > before; });
  EXPECT_EQ(client.FamilyData->FamilyItems->GetCount(kWheat), before + 2);

  // Only here it looks ripe again.
  for (const uint64_t field : fields) inventory.GetByGuid(field)->AsProduct()->ProductFlowTime = DateTime::UtcNow().AddSeconds(-kRipe);
  Look("ProgressionView");
  popups.Take();
  Element("ProgressionView").Row("Grain").Click("OnClickButton");
  play->Run(0.5);
  EXPECT_TRUE(Has(popups.Take(), "couldn't be taken"));
}

TEST_F(HouseLifeTest, ImprovesFurniture) {
  const uint64_t board = Place(52);
  ShowNextLevel(inventory.GetByGuid(board));
  EXPECT_TRUE(Has(Look("BarrackFurnitureLevelUpPopup"), "Task board Lv.1 Lv.2 Tasks at once +1 Tasks at once +2 30 min"));
  Element("BarrackFurnitureLevelUpPopup").Click("Ok");
  popups.Press("Start");
  play->WaitUntil("work", [&] { return inventory.Facilities()[0]->IsLevelUp; });
  play->Run(0.2);
  EXPECT_EQ(Look("BarrackFurnitureLevelUpPopup"), "");
  ShowImprovement(inventory.GetByGuid(board));
  EXPECT_TRUE(Has(Look("BarrackFurnitureCompletePopup"), " 29:5"));
  popups.Take();
  Element("BarrackFurnitureCompletePopup").Click("CompleteImmediately");
  EXPECT_EQ(popups.Take(), "Finish this now? 2 Tp [Cancel] [OK]\n");
  popups.Press("OK");
  play->WaitUntil("the next level", [&] { return inventory.Facilities()[0]->Level == 2; });
  EXPECT_TRUE(Has(Look("BarrackFurnitureLevelupResultPopup"), "Task board Lv.1 Lv.2 Tasks at once +1 Tasks at once +2"));
}

TEST_F(HouseLifeTest, TellsOfFurnitureOnceItIsInItsPlace) {
  int32_t wall = 0;
  const auto heard = inventory.OnFurnituresChanged.Subscribe([&](auto, uint64_t guid) {
    if (const auto piece = inventory.GetByGuid(guid); piece && piece->IsInBarrack()) wall = piece->Wall;
  });
  Place(41);
  EXPECT_EQ(wall, -1);
}

TEST_F(HouseLifeTest, KnowsWhoLivesWhere) {
  Show("BarrackMainPartnerPopUp");
  Look("BarrackMainPartnerPopUp");
  const Tests::Seen screen = Element("BarrackMainPartnerPopUp");
  screen.Click("Toggle");
  screen.Click("FellowList");
  screen.Click("Toggle");
  const std::string look = Look("BarrackMainPartnerPopUp");
  EXPECT_TRUE(look.starts_with("1. room [Tab]\n1 Vakarine [Item]\n[Select]\n1 ")) << look;
  screen.Click("Batch");
  play->WaitUntil("them to move in", [&] { return !!client.FamilyData->BarrackPartner->Get(1); });
  EXPECT_EQ(client.FamilyData->BarrackPartner->Get(1)->Fellows.size(), 1u);
  EXPECT_EQ(client.FamilyData->BarrackPartner->Get(1)->Vidarus.size(), 1u);
}

TEST_F(HouseLifeTest, HasAGuestBook) {
  Show("BarrackWallboardMain");
  Look("BarrackWallboardMain");
  const auto write = [&](const char* text) {
    engine::Scene::Find("Input_Memo")->GetComponent<engine::Input>()->Change(text);
    Element("BarrackWallboardMain").Click("WallboardInput");
    Look("BarrackWallboardMain");
  };
  write("First");
  write("Second");
  const std::string both = Look("BarrackWallboardMain");
  EXPECT_LT(both.find("Rovers Second"), both.find("Rovers First")) << "the newest one is on top";
  Element("BarrackWallboardMain").Click("RemoveThis");
  EXPECT_FALSE(Has(Look("BarrackWallboardMain"), "Rovers Second"));
  popups.Take();
  write("");
  EXPECT_EQ(popups.Take(), "Too short: it takes 1 letters, or 1 wide ones. [OK]\n");
}

TEST_F(HouseLifeTest, SellsRoomsAndLetsOneIn) {
  Show("BarrackRoomListPopUp");
  EXPECT_TRUE(Look("BarrackRoomListPopUp").starts_with("Outside [OnClick]\n1. room [OnClick]\nNew room [OnClick]\nNew room [OnClick]\n"));
  popups.Take();
  Element("BarrackRoomListPopUp").Row("New room").Click("OnClick");
  EXPECT_EQ(popups.Take(), "Buy a new room for 20 TP? 20 Tp [Cancel] [Buy]\n");
  popups.Press("Buy");
  play->WaitUntil("a second room", [&] { return client.FamilyData->MaxBarrackSlot() == 2; });
  EXPECT_TRUE(Has(Look("BarrackRoomListPopUp"), "2. room [OnClick]"));
  Element("BarrackRoomListPopUp").Row("2. room").Click("OnClick");
  Room& room = engine::GameObject::Create("Room").AddComponent<Room>();
  play->WaitUntil("the way in", [&] { return room.Id == 1; });
  room.Object().Destroy();
}

TEST_F(HouseLifeTest, PlaysMusicOfPlacesThatOneKnows) {
  Show("BarrackJukeBox");
  EXPECT_TRUE(Has(Look("BarrackJukeBox"), "By the fire [BGMPlay]\nWhere it all begins [BGMPlay]\n"));
  popups.Take();
  Element("BarrackJukeBox").Row("The Meadow").Click("Tab");
  EXPECT_EQ(popups.Take(), "This is still locked.\nQuest : Drive the slimes out of the meadow [OK]\n");
}

}  // namespace

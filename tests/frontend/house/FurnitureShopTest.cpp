// The house's shop and its inventory, as the player uses them: client, service and screens.
#include "client/Account/FamilyInfo.h"
#include "client/Account/FurnitureInventory.h"
#include "frontend/dots/Seen.h"
#include "frontend/house/FurnitureStore.h"
#include "frontend/house/RoomMessages.h"
#include "frontend/windows/UIGlobal.h"
#include "frontend/windows/Window.h"
#include "tests/frontend/house/House.h"

namespace {

struct FurnitureShopTest : Tests::House {
  void Await(int32_t furniture, int32_t count) {
    play->WaitUntil("furniture", [&] { return inventory.GetCount(furniture) == count; });
    play->Run(0.2);
  }
  static constexpr int32_t kChair = 1, kBed = 2, kBench = 11, kFloor = 31, kField = 41, kKitchen = 51;
  static Seq<WebGameService::Contracts::BarrackFurniture> Pieces(std::initializer_list<int32_t> classIds, const Str& location = "Inven") {
    Seq<WebGameService::Contracts::BarrackFurniture> pieces{empty};
    for (const int32_t id : classIds) {
      auto& piece = pieces.Add({});
      piece.Guid = pieces.size();
      piece.ClassId = id;
      piece.Location = location;
    }
    return pieces;
  }
};

TEST_F(FurnitureShopTest, SellsPackagesOnce) {
  Show("BarrackShop");
  Look("BarrackShop");
  const Tests::Seen shop = Element("BarrackShop");
  const auto package = [&] { return shop.Row("A first room").Look(); };
  EXPECT_TRUE(package().starts_with("A first room 0/1 18 20% "));
  EXPECT_FALSE(Dots::kSeenShopPackages.Has(1));
  shop.Row("A first room").Click("OpenPurchasePopup");
  EXPECT_TRUE(Dots::kSeenShopPackages.Has(1));
  EXPECT_TRUE(Look("BarrackFurniturePackagePurchasePopup")
                  .starts_with("A first room [888888][s]23[/s][-]  18 20% x1 0 / 2 [FurnitureInPackage]\nx2 0 / 6 [FurnitureInPackage]\n"
                               "x1 0 [FurnitureInPackage]\n"));
  popups.Take();
  Element("BarrackFurniturePackagePurchasePopup").Click("Buy");
  EXPECT_EQ(popups.Take(), "A first room 18 Tp [Cancel] [Buy]\n");
  popups.Press("Buy");
  Await(kChair, 2);
  EXPECT_EQ(client.FamilyData->BonusTp, 82);
  EXPECT_EQ(Element("BarrackFurniturePackagePurchasePopup").Look(), "");
  EXPECT_TRUE(package().starts_with("A first room 1/1 ")) << "sold out";
  shop.Row("A first room").Click("OpenPurchasePopup");
  EXPECT_EQ(Element("BarrackFurniturePackagePurchasePopup").Look(), "");
}

TEST_F(FurnitureShopTest, SellsAsManyAsTheFamilyMayHave) {
  Show("BarrackShop");
  Look("BarrackShop");
  const Tests::Seen shop = Element("BarrackShop");
  shop.Row("House").Click("Tab");
  shop.Row("Oak bed").Click("OpenPurchasePopup");
  const Tests::Seen popup = Element("BarrackFurniturePurchasePopup");
  popup.Click("Most");
  EXPECT_NE(popup.Look().find("from it. 0 / 2 24 ["), std::string::npos) << "of which it has none, for two";
  popups.Take();
  popup.Click("BuyAndDepoly");
  EXPECT_EQ(popups.Take(), "You can place only one at a time. [OK]\n");
  popup.Click("BuyAndCollect");
  EXPECT_EQ(popups.Take(), "Oak bed x2 24 Tp [Cancel] [Buy]\n");
  popups.Press("Buy");
  Await(kBed, 2);
  EXPECT_EQ(popup.Look(), "");
  EXPECT_NE(Look("BarrackShop").find("Oak bed 2/2 12 ["), std::string::npos);
  shop.Row("Oak bed").Click("OpenPurchasePopup");
  EXPECT_EQ(popup.Look(), "") << "there is no room for a third one";

  // Without a limit one can have many.
  shop.Row("Reed rug").Click("OpenPurchasePopup");
  popup.Click("Plus");
  popup.Click("Most");
  EXPECT_NE(popup.Look().find("bare feet. 0 6 2 ["), std::string::npos) << "the same two";
}

TEST_F(FurnitureShopTest, SaysWhyAPieceIsNotSold) {
  Show("BarrackShop");
  Look("BarrackShop");
  Element("BarrackShop").Row("House").Click("Tab");
  Element("BarrackShop").Row("Oak bed").Click("OpenPurchasePopup");
  // Meanwhile the family has bought all that it may have, on another device.
  play.Service->With("me", [](LocalServices::Account& account) {
    for (const uint64_t guid : {901, 902}) {
      auto& bed = account.Progress.Furniture.Add({});
      bed.Guid = guid, bed.ClassId = kBed;
    }
  });
  Element("BarrackFurniturePurchasePopup").Click("BuyAndCollect");
  popups.Press("Buy");
  popups.Take();
  play->AwaitServices();
  play->Run(0.2);
  EXPECT_NE(popups.Take().find("You can't buy that many."), std::string::npos);
}

TEST_F(FurnitureShopTest, KeepsWhatHasNoPlaceYet) {
  client.FamilyData->FurnitureInven->Load(client, Pieces({kBed, kChair, kChair, kBench, kFloor}));
  kit::Open("BarrackFurnitureInventory", RoomToFurnish{});
  const Tests::Seen store = Element("BarrackFurnitureInventory");
  const auto counts = [&] {
    const std::string look = store.Look();
    std::string counts;
    for (size_t at = 0; (at = look.find("\nx", at)) != look.npos; ++at) counts += look.substr(at + 1, 3);
    return counts;
  };
  EXPECT_EQ(counts(), "x1 x2 ") << "a bed, chairs; the bench belongs outside";
  store.Row("Floors, walls").Click("Select");
  EXPECT_EQ(counts(), "x1 ");
  store.Row("Noble").Click("Select");
  EXPECT_EQ(counts(), "");
}

TEST_F(FurnitureShopTest, ClearsARoom) {
  auto pieces = Pieces({kBed, kChair, kChair, kFloor, kField, kKitchen, kKitchen, kKitchen}, "barrack");
  const int32_t walls[] = {19, 21, 22, 20, 20, 20, 20, 20};
  for (size_t i = 0; i < pieces.size(); ++i) pieces.Edit().begin()[i].Place = walls[i];
  pieces.Edit().begin()[6].IsUpgrade = true;
  pieces.Edit().begin()[7].ProgressTask = {{.OwnerFurnitureGuid = 8, .TaskGuid = 1}};
  inventory.Load(client, pieces);
  using ViewModel::PiecesToWithdraw;
  EXPECT_EQ(PiecesToWithdraw(2, false, false), (Seq<uint64_t>{1, 2, 5, 6})) << "what is of another room, a floor or busy stays";
  EXPECT_EQ(PiecesToWithdraw(2, true, false), (Seq<uint64_t>{1, 2, 6}));
  EXPECT_EQ(PiecesToWithdraw(2, false, true), (Seq<uint64_t>{1, 2, 5}));
}

}  // namespace

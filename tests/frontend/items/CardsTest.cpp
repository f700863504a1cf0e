// Cards go into costumes and out of them, in the field.
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/ItemInventory.h"
#include "client/Session/ZoneRequests.h"
#include "frontend/items/Cards.h"
#include "frontend/kit/Tables.h"
#include "frontend/windows/UIGlobal.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/Game.h"
#include "wire/Packet/Message/Family.h"

namespace {

struct CardsTest : Tests::Game {
  const Str layouts = std::exchange(engine::Layouts::Folder, "");
  ~CardsTest() override {
    UIGlobal::CloseAllUI();
    engine::Layouts::Folder = layouts;
  }
  Ref<ClientLib::ItemInstance> Item(std::string_view name) const { return client.ItemInventory->FindByClassName(name); }
  // What is in the cloak, once it has changed.
  std::string Cards(size_t count, std::string_view first = "") {
    play->WaitUntil("the cards", [&] {
      const auto& cards = Item("Cloak")->Cards;
      return cards.size() == count && (first.empty() || FindRow("Item", cards[0].ClassId)->ClassName() == first);
    });
    play->Run(0.2);
    return popups.Take();
  }
};

TEST_F(CardsTest, OneMakesRoomForAnother) {
  CardEquipPopup(Item("Cloak"));
  const Tests::Seen popup = Find("CardEquip");
  popup.Row("Wolf Card").Click("Card");
  EXPECT_EQ(popups.Take(), "Put this card into Cloak? [Cancel] [Equip]\n");
  popups.Press("Equip");
  EXPECT_EQ(Cards(1), "");
  EXPECT_TRUE(popup.Look().starts_with("(icon_cloak Lv.1) Cloak [74CAFF][Wolf Card][-]\nAttack +[ffcb5d]6[-] You have no cards yet."));

  // The family has another one.
  for (const auto& [handle, item] : client.FamilyData->Storage->Items())
    if (item->ClassName() == "Card") ReqZoneStorageAction(client, Packet::Message::PKS_CZ_FAMILY_STORAGE_UPDATE::EType::Remove, handle, 1);
  play->WaitUntil("the queen", [&] { return !!Item("Card"); });
  play->Run(0.2);
  CardEquipPopup(Item("Card"));
  popup.Row("icon_cloak").Click("Select");
  EXPECT_EQ(popups.Take(), "Cloak has no room for another card. Exchange the first one? [Cancel] [Exchange]\n");
  popups.Press("Exchange");
  EXPECT_EQ(Cards(1, "Card"), "()The card is in the outfit now.\n") << "told once";
  EXPECT_TRUE(Item("WolfCard"));
  EXPECT_EQ(popup.Look(), "") << "it has closed";
}

}  // namespace

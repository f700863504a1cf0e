// Cards go into costumes and out of them, in the field.
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/ItemInventory.h"
#include "client/Session/ZoneRequests.h"
#include "engine/Device/Input.h"
#include "frontend/items/Cards.h"
#include "frontend/kit/Tables.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIGlobal.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/PlainGame.h"
#include "wire/Packet/Message/Family.h"

namespace {

struct CardsTest : Tests::PlainGame {
  Ref<ClientLib::ItemInstance> Item(std::string_view name) const { return client.ItemInventory->FindByClassName(name); }
  // The cards in the cloak, once they have changed.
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
  popup.Row("Wolf card").Click("Card");
  EXPECT_EQ(popups.Take(), "Put this card into Cloak? [Cancel] [Equip]\n");
  popups.Press("Equip");
  EXPECT_EQ(Cards(1), "");
  EXPECT_TRUE(popup.Look().starts_with("(icon_cloak) Cloak [74CAFF][Wolf card][-]\nAttack +[ffcb5d]6[-] You have no cards yet."));

  // The family has another one.
  for (const auto& [handle, item] : client.FamilyData->Storage->Items())
    if (item->ClassName() == "Card") ReqZoneStorageAction(client, Packet::Message::PKS_CZ_FAMILY_STORAGE_UPDATE::EType::Remove, handle, 1);
  play->WaitUntil("the queen", [&] { return !!Item("Card"); });
  play->Run(0.2);
  CardEquipPopup(Item("Card"));
  popup.Row("icon_cloak").Click("Select");
  EXPECT_EQ(popups.Take(), "Cloak has no room for another card. Exchange the first one? [Cancel] [Exchange]\n");
  popups.Press("Exchange");
  EXPECT_EQ(Cards(1, "Card"), "()The card is in. It helps while you wear the outfit.\n") << "told once";
  EXPECT_TRUE(Item("WolfCard"));
  EXPECT_EQ(popup.Look(), "") << "it has closed";
}

TEST_F(CardsTest, OneGrowsByOthers) {
  play->Restart();
  play.Service->With("me", [&](LocalServices::Account& account) {
    WebGameService::Contracts::Models::Persistency::DbItemObject card;
    card.ClassId = 10203;
    card.Idspace = "Item";
    for (int32_t i = 0; i < 2; ++i) {
      card.Guid = play.Service->NextGuid();
      card.Level = i + 1;
      account.Player().Items.Add(card);
    }
  });
  play.Enter();
  play->Run(0.5);
  popups.Take();
  OpenUI::OpenItemInventoryUI("CardReinforce");
  play->Run(0.5);
  const Tests::Seen panel(UIGlobal::FindElement("CardReinforce")->Object()), list(*engine::Scene::Find("GridForCard"));
  const std::string buttons = " [RequestReinforce] [DeSelectMainCard] [ClearAllMaterials]";
  panel.Click("RequestReinforce");
  panel.Click("DeSelectMainCard");
  EXPECT_EQ(popups.Take(), "Not enough materials\nNo card is chosen.\n");
  const auto click = [&](size_t row) {
    Tests::Seen(*engine::Scene::Find("GridForCard")->Children()[row]).Click("Card");
    play->Run(0.1);
  };
  click(0);
  click(2);
  click(1);  // which wouldn't help any more
  panel.Click("RequestReinforce");
  EXPECT_EQ(popups.Take(),
            "The chance can't get any better.\n"
            "Some of these cards are precious or have been improved. Give them away anyway? [Cancel] [Refine]\n");
  click(2);
  click(1);
  EXPECT_EQ(panel.Look(), "(Wolf Lv.1) Lv.1 Lv.2 10 Wolf card 1 Attack +[ffcb5d]6[-] Attack +[ffcb5d]7[-] 100 (Wolf Lv.1)" + buttons);
  panel.Click("RequestReinforce");
  EXPECT_EQ(list.Look(),
            "Wolf card Attack +[ffcb5d]6[-] *(Wolf Lv.1) [Card]\n"
            "Wolf card Attack +[ffcb5d]6[-] *(Wolf Lv.1) [Card]\n"
            "Wolf card Attack +[ffcb5d]7[-] (Wolf Lv.2) [Card]\n")
      << "it is done once the effect has ended";
  play->WaitUntil("the level", [&] { return client.ItemInventory->GetByType(ClientLib::ItemInstance::ItemTypes::CARD).size() == 2; });
  play->Run(0.5);
  EXPECT_EQ(Find("CardReinforcePopup").Look(), "Lv.1 Lv.2 Wolf card Attack +[ffcb5d]6[-] Attack +[ffcb5d]7[-] [ClosePopup]");
  EXPECT_EQ(panel.Look(), "(Wolf Lv.2) Lv.2 Lv.3 0 Wolf card 0 Attack +[ffcb5d]7[-] Attack +[ffcb5d]8[-] 0" + buttons);
  EXPECT_EQ(popups.Take(), "");
  Find("CardReinforcePopup").Click("ClosePopup");
  EXPECT_EQ(Find("CardReinforcePopup").Look(), "");
}

}  // namespace

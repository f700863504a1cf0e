// The bag, as the player uses it in the field.
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/ItemInventory.h"
#include "client/Quests/QuestAutoPlayScript.h"
#include "client/World/FieldObject.h"
#include "frontend/items/Equipment.h"
#include "frontend/items/ItemInfo.h"
#include "frontend/items/SidePanels.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/TopBar.h"
#include "frontend/windows/UIGlobal.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/PlainGame.h"

namespace {

// Plays the bag in a running game: the tests click its rows and buttons, let the game run for a
// moment or wait for a result, and compare the look of the panels and the text of the popups.
// InventoryWalkTest opens the bag and shortens the two looks read most, the equipment's in
// Status() and the list's in Items(). Tests that need certain belongings restart the game, write
// them into the account through the service and enter again. The potion's test works on a view
// model without a window, and BagTest looks at how far the list is scrolled.
constexpr IES::IESParseOptions kReplace{IES::IESParseOptions::ResolveAction::Replace, IES::IESParseOptions::ResolveAction::Replace,
                                        IES::IESParseOptions::ResolveAction::Replace};

struct InventoryWalkTest : Tests::PlainGame {
  // Opened as the fixture is built. Tests that restart the game and need the window call Show
  // again and use what that returns.
  const Tests::Seen bag = Show("Inventory");

  static Tests::Seen Panel() { return Tests::Seen(UIGlobal::FindElement("CharacterEquipInfo")->Object()); }
  static ViewModel::CharacterEquipViewModel& Equipment() {
    // FindElement knows the element by its name alone. The cast holds as long as
    // CharacterEquipInfo is a PanelView over this very member of InventoryViewModel.
    return *static_cast<PanelView<&ViewModel::InventoryViewModel::CharacterEquipVM>&>(*UIGlobal::FindElement("CharacterEquipInfo")).vm;
  }
  // The bar above offers to show again how the equipment works.
  static bool IsExplained() {
    const auto& window = UIGlobal::FindElement("Inventory")->ParentWindow()->Object();
    // The bar isn't part of the bag but of the window around it, so the search begins at the
    // parent. Without a bar, at(0) throws.
    return window.GetComponentsBelow<UIElement_TopBarView>().at(0)->Obj_BtnTutorialReplay->Active();
  }
  // Power, attack, defence, health, mana; name, level, title.
  std::string Status() {
    play->Run(0.3);
    // The figures stand in the last line. If there is no line break, rfind gives npos, and npos +
    // 1 is 0, so the whole look is taken.
    const std::string look = Panel().Look(), last = look.substr(look.rfind('\n') + 1);
    return last.substr(0, last.find(" ["));
  }
  // Without the free places.
  std::string Items() {
    play->Run(0.3);
    std::string look = bag.Look();
    // A chosen first item begins with its star, so the star counts as a beginning too. With
    // neither sign in the look, substr throws.
    look = look.substr(look.find_first_of("*("));
    // The search goes on from where it erased, so empty places in a row are all found: "(a) () ()
    // (b)" becomes "(a) (b)".
    for (size_t at = 0; (at = look.find(" ()", at)) != look.npos;) look.erase(at, 3);
    // Cuts off the buttons, which follow the last place.
    return look.substr(0, look.rfind(')') + 1);
  }
  Ref<ClientLib::ItemInstance> Item(std::string_view name) const { return client.ItemInventory->FindByClassName(name); }
};

TEST_F(InventoryWalkTest, TheHeroPutsOnASword) {
  EXPECT_EQ(Items(), "(icon_mail) (icon_sword Lv.1 10)");
  EXPECT_EQ(Status(), "498 17 15 140 100 Hero Lv. 1 None");

  // Its information offers it; two frames after the zone's answer the panel shows it.
  bag.Row("icon_sword").Click("Select");
  // An assertion that ends the test, because the clicks below act on the item shown here.
  ASSERT_EQ(Equipment().ItemInfoVM->TargetItemInstance(), Item("ShortSword"));
  EXPECT_EQ(Items(), "(icon_mail) *(icon_sword Lv.1 10)");
  Panel().Click("EquipItem");
  EXPECT_EQ(Items(), "(icon_mail) (icon_sword Lv.1)");
  // The sword adds 11 to attack, 17 to 28, and power rises by the same 11, from 498 to 509. Taking
  // it off must bring back the first line exactly.
  EXPECT_EQ(Status(), "509 28 15 140 100 Hero Lv. 1 None");
  EXPECT_EQ(Equipment().EquipSlots()[0]->ItemInstance, Item("ShortSword"));
  EXPECT_FALSE(Equipment().OpenItemInfo());

  // The worn sword is chosen in the equipment panel here, not in the bag.
  Panel().Row("Lv.1").Click("Select");
  Panel().Click("UnEquipItem");
  EXPECT_EQ(Status(), "498 17 15 140 100 Hero Lv. 1 None");
  EXPECT_TRUE(Equipment().EquipSlots()[0]->Empty());
}

// While quests play by themselves, what is too much in the bag is sold.
TEST_F(InventoryWalkTest, HatsAndPotionsArentSoldByThemselves) {
  constexpr int32_t kBoots = 87, kCrown = 75, kSolvent = 70, kNightcap = 27901;
  play->Restart();
  // The things are written between Restart and Enter, so that the player comes in with them
  // already in the bag.
  play.Service->With("me", [&](LocalServices::Account& account) {
    // With the three others this makes 45 things. The boots are what may be sold.
    std::vector<int32_t> things(42, kBoots);
    things.insert(things.end(), {kCrown, kSolvent, kNightcap});
    for (const int32_t id : things) {
      auto& item = account.Player().Items.Add({});
      item.ClassId = id, item.Idspace = "Item", item.Guid = play.Service->NextGuid();
    }
  });
  play.Enter();
  play->Run(0.5);
  const auto boots = [&] { return client.ItemInventory->GetStackCountByClassId(kBoots); };
  // Ends switched on. Setting it to false first makes the second call a change, whatever the
  // setting was before.
  for (const bool isOn : {false, true}) client.QuestAutoPlay->SetContentEnabled("ItemSelling", isOn, 1);
  client.QuestAutoPlay->IsQuestAutoPlay = true;
  // Of 42 boots fewer than 41 are left once two are sold. One sale alone could have ended before
  // the others were looked at.
  play->WaitUntil(
      "two sales", [&] { return boots() < 41; }, 60);
  // Stopped before counting, so that no further sale is started meanwhile.
  client.QuestAutoPlay->IsQuestAutoPlay = false;
  for (const int32_t id : {kCrown, kSolvent, kNightcap}) EXPECT_EQ(client.ItemInventory->GetStackCountByClassId(id), 1) << id;
}

TEST_F(InventoryWalkTest, ABetterSwordIsRecommended) {
  play->Run(0.3);
  bag.Click("OpenRecommendItem");
  const Tests::Seen recommended(UIGlobal::FindElement("RecommendItem")->Object());
  // The sword lies in the bag unworn, and so it is what the window recommends.
  EXPECT_EQ(recommended.Look(), "(icon_sword Lv.1 10) [AutoEquip] [CloseRecommend]");
  recommended.Click("AutoEquip");
  play->Run(0.3);
  EXPECT_EQ(popups.Take(), "You now wear your best gear.\n");
  // With the sword worn there is nothing left to recommend, and the same button gives a message
  // instead of a list.
  bag.Click("OpenRecommendItem");
  EXPECT_EQ(popups.Take(), "You already wear your best weapon and clothes. Jewels are your own choice.\n");
}

TEST_F(InventoryWalkTest, EachTabHasItsOwn) {
  // Kept so that it can be put back at the end. The table manager is reached through static calls
  // and isn't owned by this fixture.
  const Ref<IES::IESTable> tutorials = IES::IESTableManager::GetTable("UITutorial").get();
  // An empty table takes the place of the loaded one first, so the row parsed next is the only one
  // in it.
  IES::IESTableManager::AddTable(Ref<IES::IESTable>::New("UITutorial"), kReplace);
  IES::IESTableManager::ParseFromString(R"(<idspace id="UITutorial"><category name="Inventory"><class ClassId="1"/></category></idspace>)",
                                        kReplace);
  play->Run(0.1);
  for (const auto& [tab, items] :
       {std::pair("Costume", "(icon_cloak)"), {"InventoryCard", "(Wolf Lv.1)"}, {"Equip", "(icon_sword Lv.1 10)"}}) {
    bag.Click(tab);
    EXPECT_EQ(Items(), items) << tab;
    // One tutorial is known, that of the category Inventory, and its replay is offered on the
    // Equip tab but not on the two others.
    EXPECT_EQ(IsExplained(), tab == std::string_view("Equip")) << tab;
  }
  IES::IESTableManager::AddTable(tutorials, kReplace);
}

TEST_F(InventoryWalkTest, WhyASoupDoesntHelpIsToldOnce) {
  constexpr int32_t kOnionSoup = 27041, kHotMilk = 27042;
  play->Restart();
  play.Service->With("me", [&](LocalServices::Account& account) {
    for (const int32_t id : {kHotMilk, kOnionSoup}) {
      WebGameService::Contracts::Models::Persistency::DbItemObject food;
      // Each piece of food is a record of its own with a fresh Guid, even though both are made in
      // the same loop.
      food.ClassId = id;
      food.Idspace = "Item";
      food.Guid = play.Service->NextGuid();
      account.Player().Items.Add(food);
    }
  });
  play.Enter();
  play->Run(0.5);
  const Tests::Seen things = Show("Inventory");
  // Each round first lets the given seconds pass. The milk is drunk, the soup is refused one
  // second later as too early, and after 30 more seconds it is refused for another reason.
  for (const auto& [food, seconds, told] : {std::tuple("icon_cup", 1, "You used the item.\n"),
                                            {"icon_food", 1, "This isn't available yet.\n"},
                                            {"icon_food", 30, "You can't do that right now.\n"}}) {
    play->Run(seconds);
    // After a refusal the information may still show the soup, and then UseItem can be pressed
    // without choosing it again.
    if (!Equipment().OpenItemInfo()) things.Row(food).Click("Select");
    // Empties the list of popups, so that the comparison below sees just what this use told. It is
    // exact, so a reason given twice would fail.
    popups.Take();
    Panel().Click("UseItem");
    play->Run(1);
    EXPECT_EQ(popups.Take(), told);
  }
}

TEST_F(InventoryWalkTest, WhatIsPutTogetherIsSold) {
  play->Run(0.3);
  bag.Click("OpenItemSellPopup");
  play->Run(0.1);
  // While the sale is open, a click in the bag puts the item into the sale, as the look below
  // shows.
  bag.Row("icon_sword").Click("Select");
  const Tests::Seen sale(UIGlobal::FindElement("ItemBundleSell")->Object());
  EXPECT_EQ(sale.Look(), "10 (icon_sword Lv.1 10) [CleanUp] [SellRequest]");
  popups.Take();
  sale.Click("SellRequest");
  // SellRequest only asks. The sale goes ahead with the button of this popup.
  EXPECT_EQ(popups.Take(), "Sell all of this? 10 GameMoney [Cancel] [Sell]\n");
  // Read before the sale is confirmed, so that the wait below can ask for exactly 10 more.
  const int64_t money = Price{PriceType::GameMoney}.Held();
  popups.Press("Sell");
  play->WaitUntil("the money", [&] { return Price{PriceType::GameMoney}.Held() == money + 10; });
  EXPECT_FALSE(Item("ShortSword"));
  EXPECT_TRUE(Panel().Look().size()) << "the equipment is back";
}

TEST_F(InventoryWalkTest, MaterialsAreChosenForTheSaleByTheirName) {
  constexpr int32_t kOre = 40, kMaterials = 5;  // the sixth kind
  // Given to the client's inventory directly and not through the service, under a handle the test
  // can find again. It is taken out by hand at the end.
  client.ItemInventory->Add(ClientLib::ItemFactory::CreateInstance(kOre, 900));
  play->Run(0.3);
  bag.Click("OpenItemSellPopup");
  play->Run(0.1);
  bag.Click("OpenSellFilter");
  GameObject& filter = UIGlobal::FindElement("ItemBundleSellFilter")->Object();
  filter.GetComponentsBelow<engine::Toggle>().at(kMaterials)->Value = true;
  Tests::Seen(filter).Click("ApplyFilter");
  const std::string sale = Tests::Seen(UIGlobal::FindElement("ItemBundleSell")->Object()).Look();
  // The filter has to bring the ore in and leave the sword out, so both are looked for.
  EXPECT_TRUE(sale.find("(icon_ore") != sale.npos && sale.find("(icon_sword") == sale.npos) << sale;
  client.ItemInventory->Remove(client.ItemInventory->FindByHandle(900));
}

TEST_F(InventoryWalkTest, ASecondMealWaitsWhileTheFirstOneHelps) {
  constexpr int32_t kPorridge = 31101;
  play->Restart();
  // The family's things are kept as class and count, here two porridges, and not as single items
  // with a Guid.
  play.Service->With("me", [](LocalServices::Account& account) { account.Family.FamilyItems = {{kPorridge, 2}}; });
  play.Enter();
  play->Run(0.5);
  const Tests::Seen things = Show("Inventory");
  play->Run(0.3);
  things.Click("Family");
  // The first meal's own message isn't compared, hence the empty text. The second one must name
  // the reason.
  for (const char* told : {"", "Your family still has the bonus of its last meal.\n"}) {
    play->Run(0.3);
    things.Row("icon_food").Click("Select");
    popups.Take();
    Panel().Click("UseItem");
    if (*told) {
      EXPECT_EQ(popups.Take(), told);
    }
    // Holds in both rounds: the first meal takes one of the two, and the refused one leaves the
    // other where it is.
    play->WaitUntil("the meal", [&] { return client.FamilyData->FamilyItems->GetCount(kPorridge) == 1; });
  }
}

TEST_F(InventoryWalkTest, TheFamilysThingsBringTheirPriceOrTheirParts) {
  constexpr int32_t kHay = 10121, kDrillBook = 10111;
  const auto& family = *client.FamilyData;
  // A copy, because family is a reference and its GameMoney changes with the sale.
  const int32_t money = family.GameMoney;
  play->Run(0.3);
  bag.Click("Family");
  play->Run(0.3);
  bag.Row("icon_grain").Click("Select");
  Panel().Click("SellItem");
  Panel().Click("Plus");
  // Plus raises the amount by a step, and the total of 10 asked here is what the family's money
  // must rise by.
  EXPECT_NE(Panel().Look().find("Sell Hay? 5 10"), std::string::npos) << Panel().Look();
  Panel().Click("Sell");
  play->WaitUntil("the price", [&] { return family.GameMoney == money + 10 && family.FamilyItems->GetCount(kHay) == 3; });

  bag.Row("icon_recipe").Click("Select");
  Panel().Click("DisassembleItem");
  Panel().Click("Disassemble");
  // Two results are waited for together: the part has reached the bag, and the family is left with
  // two of the books.
  play->WaitUntil("a page", [&] { return Item("AbilityLevelUpCost") && family.FamilyItems->GetCount(kDrillBook) == 2; });
}

TEST_F(InventoryWalkTest, MoreRoomInTheStorageCostsWhatItSays) {
  play->Run(0.3);
  Panel().Click("OpenFamilyStorage");
  play->Run(0.1);
  Tests::Seen(UIGlobal::FindElement("FamilyStorage")->Object()).Click("ExtendFamilyStorage");
  const Tests::Seen offer = Find("SlotExtendPopup");
  offer.Click("Plus");
  // One step of Plus turns 40 slots into 50 for a price of 20. Once that is paid, BonusTp stands
  // at 80.
  EXPECT_TRUE(offer.Look().starts_with("Slots in your family's store 40 50 20")) << offer.Look();
  offer.Click("OnClickYesBtn");
  play->WaitUntil("the price", [&] { return client.FamilyData->BonusTp == 80; });
}

TEST_F(InventoryWalkTest, TheStorageTakesTheSwordAndGivesABox) {
  play->Run(0.3);
  Panel().Click("OpenFamilyStorage");
  play->Run(0.1);
  const Tests::Seen storage(UIGlobal::FindElement("FamilyStorage")->Object());
  bag.Row("icon_sword").Click("Select");
  // The same button serves both ways: it puts away what was chosen in the bag, and below it
  // fetches what was chosen in the storage.
  storage.Click("Ok");
  play->WaitUntil("the sword there", [&] { return !Item("ShortSword"); });
  EXPECT_TRUE(storage.Look().starts_with("3 / 40 (icon_box) (SpiderQueen Lv.1) (icon_sword Lv.1")) << storage.Look();
  storage.Row("icon_box").Click("Select");
  storage.Click("Ok");
  play->WaitUntil("the box", [&] { return !!Item("TravellersBox"); });
  // The count falls from 3 to 2 as the box leaves, and the sword stays.
  EXPECT_TRUE(storage.Look().starts_with("2 / 40 (SpiderQueen Lv.1) (icon_sword Lv.1")) << storage.Look();
  EXPECT_EQ(popups.Take(), "");

  // It holds a potion, or something else.
  UIGlobal::FindElement("FamilyStorage")->Close();
  play->Run(0.3);
  bag.Row("icon_box").Click("Select");
  Panel().Click("UseItem");
  const Tests::Seen box(*engine::Scene::Find("ItemBox"));
  EXPECT_TRUE(
      box.Look().starts_with("Traveller's box Choices left [0] Healing potion\nHeals 80 at once, and tastes of it. "
                             "*(icon_potion 3) (icon_ore 5) (icon_wing)"))
      << box.Look();
  box.Click("OnClick");
  play->WaitUntil("the potions", [&] { return !!Item("Potion"); });
  EXPECT_EQ(popups.Take(), "What you get Potion:3\n");
  // The box that was being chosen from must be forgotten, or the next one would start from its
  // state.
  EXPECT_FALSE(Equipment().TargetChoiceItem());
}

// After a wolf's bite; before, it would be a waste.
TEST(InventoryPotionTest, IsDrunkWhenItHelps) {
  Tests::Play play;
  play.Enter();
  play->Restart();
  play.Service->With("me", [&](LocalServices::Account& account) {
    WebGameService::Contracts::Models::Persistency::DbItemObject potion;
    potion.ClassId = 50;
    potion.Idspace = "Item";
    potion.Guid = play.Service->NextGuid();
    // Two, so that after one is drunk the stack still exists and its count can be read.
    potion.StackCount(2);
    account.Player().Items.Add(potion);
  });
  play.Enter();
  ClientLib::Client& client = play->Client;
  // Named, so that it lives until the test ends. A temporary would be gone before the first
  // answer.
  const ZelkorNetworkHandler reactions{client};
  Tests::PopupList popups;
  const auto bag = Ref<ViewModel::InventoryViewModel>::New();
  ViewModel::ItemInfoViewModel& info = *bag->CharacterEquipVM->ItemInfoVM;
  // Looks the potion up at each call, so that the last check reads the inventory as it is after
  // the use.
  const auto potion = [&] { return client.ItemInventory->FindByClassName("Potion"); };
  info.SetItemInfo(potion());
  info.Actions.Use();
  EXPECT_EQ(popups.Take(), "Your health is full. [OK]\n");

  play->Fight(play->FindMonster("Wolf"));
  // Drops what the fight told, so that the next popup is the potion's.
  popups.Take();
  // Without a wound the second use would be refused like the first, so the test stops here if the
  // wolf did no harm.
  ASSERT_LT(client.Player->HP(), client.Player->MaxHP());
  info.Actions.Use();
  play->Run(0.5);
  EXPECT_EQ(popups.Take(), "You used the item.\n");
  EXPECT_EQ(potion()->StackCount(), 1);
}

// With its layout, in which the list can be drawn.
struct BagTest : Tests::Game {
  // The windows opened by a test are still there when it ends, so they are closed here.
  ~BagTest() override { UIGlobal::CloseAllUI(); }
};

// Or a player who has come to its end would see no item in the next panel.
TEST_F(BagTest, AnotherPanelsListBeginsAtItsStart) {
  Show("Inventory");
  play->Run(0.3);
  engine::ScrollView& list = *UIGlobal::FindElement("Inventory")->Object().GetComponentsBelow<engine::ScrollView>().at(0);
  list.Share(1);
  // Shows that the list is long enough to scroll. If it weren't, the 0 expected at the end would
  // hold without any reset.
  EXPECT_GT(list.Share(), 0);
  // Opens the bag beside another panel. The reference to the list is read again afterwards, so the
  // bag has to keep the same list object.
  OpenUI::OpenItemInventoryUI("LevelUp");
  play->Run(0.3);
  EXPECT_EQ(list.Share(), 0);
}

}  // namespace

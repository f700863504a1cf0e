// The panels that make items better, as the player uses them in the field: client, zone, service and screens.
#include "client/Account/FamilyInfo.h"
#include "client/Account/ItemInventory.h"
#include "frontend/items/Sale.h"
#include "frontend/items/SidePanels.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIGlobal.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/PlainGame.h"

namespace {

using WebGameService::Contracts::Models::Persistency::DbItemObject;

struct UpgradeWalkTest : Tests::PlainGame {
  UpgradeWalkTest() : PlainGame(true) {}

  // The hero comes back with these.
  void Bring(std::initializer_list<std::pair<int32_t, DbItemObject>> items) {
    play->Restart();
    play.Service->With("me", [&](LocalServices::Account& account) {
      for (const auto& [classId, values] : items) {
        DbItemObject item = values;
        item.ClassId = classId;
        item.Idspace = "Item";
        item.Guid = play.Service->NextGuid();
        account.Player().Items.Add(item);
      }
    });
    play.Enter();
    play->Run(0.5);
    popups.Take();
  }
  static DbItemObject Stack(int32_t count) {
    DbItemObject item;
    item.StackCount(count);
    return item;
  }

  static DbItemObject AtLevel(int32_t level) {
    DbItemObject item;
    item.Level = level;
    return item;
  }

  Tests::Seen Screen(const char* name) {
    play->Run(0.3);
    return Tests::Seen(UIGlobal::FindElement(name)->Object());
  }
  Tests::Seen Panel(const char* name) {
    OpenUI::OpenItemInventoryUI(name);
    return Screen(name);
  }
  Tests::Seen Bag() { return Screen("Inventory"); }
  // Without the free places.
  std::string Listed() {
    const std::string look = Bag().Look();
    const size_t begin = look.find_first_of("*(");
    return look.substr(begin, look.find(" ()") - begin);
  }
};

constexpr int32_t kSword = 10201, kShield = 5, kOre = 40, kHalfWord = 25861;

TEST_F(UpgradeWalkTest, TheSwordGoesFromPanelToPanel) {
  Bring({{kOre, Stack(6)}});
  Show("Inventory");
  Bag().Row("icon_sword").Click("Select");
  Screen("CharacterEquipInfo").Click("OpenReinforce");
  const Tests::Seen panel = Screen("Reinforce");
  const std::string buttons = "\n[Reset] [IsShowWarring] [PlusTargetValue] [MinusTargetValue] [Reinforce]";
  EXPECT_EQ(panel.Look(),
            "(icon_sword Lv.1 10) (icon_ore) Short sword [Durability 10] Level 0 Level 1 Ore 6/2 100 - 10 Attack 10 13" + buttons);
  panel.Click("Reinforce");
  EXPECT_EQ(client.ItemInventory->GetStackCountByClassName("Ore"), 6) << "only once the effect has ended";
  play->Run(3);
  EXPECT_EQ(panel.Look(),
            "(icon_sword +1 Lv.1 13) (icon_ore) Short sword [Durability 10] Level 1 Level 2 Ore 4/2 100 - 20 Attack 13 16" + buttons);
  EXPECT_EQ(Find("RewardItemInfo").Look(),
            "Short sword Refine Lv. 0 Refine Lv. 1 Refined The item is stronger now. (icon_sword +1 Lv.1 13) Attack 10 13\n[Close]");
  Find("RewardItemInfo").Click("Close");

  const auto tabs = Tests::Seen(UIGlobal::FindWindow("UIWindow_ContentView")->Object());
  for (const auto& [tab, screen, facts] : {std::tuple("Enchant", "Enchant", "Short sword Half a word 4/3 0/0 10"),
                                           {"Level up", "LevelUp", "Short sword Lv.1 Lv.1 0 0 Attack 13 13"}}) {
    tabs.Row(tab).Click("Tab");
    EXPECT_EQ(Screen(screen).Look().find("Short sword"), std::string::npos) << "each begins without an item";
    Bag().Row("icon_sword").Click("Select");
    EXPECT_NE(Screen(screen).Look().find(facts), std::string::npos) << Screen(screen).Look();
  }
  UIGlobal::CloseTopUI();
  EXPECT_TRUE(Screen("CharacterEquipInfo").Look().size()) << "behind them is the equipment";
}

TEST_F(UpgradeWalkTest, RefiningGoesOnUpToTheChosenLevel) {
  Bring({{kOre, Stack(20)}});
  const Tests::Seen panel = Panel("Reinforce");
  Bag().Row("icon_sword").Click("Select");
  for (const char* button : {"PlusTargetValue", "PlusTargetValue", "PlusTargetValue", "MinusTargetValue", "Reinforce"}) panel.Click(button);
  play->WaitUntil("the end", [&] { return popups.Take().find("reached the level that you chose") != std::string::npos; });
  EXPECT_EQ(client.ItemInventory->FindByClassName("ShortSword")->GetIntOrDefault("Reinforce"), 2);
  play->Run(5);
  EXPECT_NE(panel.Look().find("Level 2 Level 3 Ore 16/3 100 - 30"), std::string::npos) << panel.Look();
}

TEST_F(UpgradeWalkTest, RefiningStopsWhenThePlayerWantsIt) {
  Bring({{kOre, Stack(20)}});
  const Tests::Seen panel = Panel("Reinforce");
  Bag().Row("icon_sword").Click("Select");
  for (const char* button : {"PlusTargetValue", "PlusTargetValue", "PlusTargetValue", "Reinforce"}) panel.Click(button);
  play->Run(2);
  Find("RewardItemInfo").Click("Callback");
  play->Run(8);
  EXPECT_EQ(client.ItemInventory->FindByClassName("ShortSword")->GetIntOrDefault("Reinforce"), 1);
}

TEST_F(UpgradeWalkTest, FailuresWearItOutUntilItBreaks) {
  using WebGameService::Contracts::CharEquipItemReinforce;
  DbItemObject worn;
  worn.Reinforce = 5;
  worn.Props.Set("Durability", 1);
  Bring({{kOre, Stack(50)}, {kSword, worn}});
  play.Service->On<CharEquipItemReinforce>([](LocalServices::Account& account, const CharEquipItemReinforce& request) {
    using enum CharEquipItemReinforce::Response::ErrorCode;
    CharEquipItemReinforce::Response answer;
    answer.CurrentGameMoney = account.Family.CurrentGameMoney;
    for (DbItemObject& item : account.Player().Items.Edit()) {
      if (item.Guid != request.ItemGuid) continue;
      answer.Error = item.GetOrDefault("Durability", 0) > 0 ? FailedRate : Disassemble;
      item.Props.Set("Durability", 0);
      if (answer.Error == FailedRate) answer.MainItem = Ref<CharEquipItemReinforce::Response::MainItemResult>::New(item.Reinforce, 0);
    }
    return answer;
  });
  const Tests::Seen panel = Panel("Reinforce");
  Bag().Row("+5").Click("Select");
  panel.Click("PlusTargetValue");
  panel.Click("Reinforce");  // to a higher level: he isn't asked
  play->Run(5);
  EXPECT_NE(popups.Take().find("Refining has stopped: the durability is used up."), std::string::npos);
  EXPECT_NE(panel.Look().find("[Durability 0] Level 5 Level 6 Ore 50/4 70 - [FF0000]If this fails, the item breaks.[-] 120"),
            std::string::npos)
      << panel.Look();

  panel.Click("PlusTargetValue");
  panel.Click("Reinforce");
  EXPECT_EQ(popups.Take(),
            "With no durability left, you can refine only one level at a time.\n"
            "The durability is used up. If this fails, the item breaks. Refine anyway? [Cancel] [Refine]\n");
  popups.Press("Refine");
  play->Run(3);
  EXPECT_EQ(panel.Look().substr(0, 5), "() ()");
  EXPECT_NE(Find("RewardItemInfo").Look().find("The item couldn't be refined.\nThe item broke."), std::string::npos);
}

TEST_F(UpgradeWalkTest, OtherItemsRaiseItsLevel) {
  Bring({{kShield, {}}, {kSword, AtLevel(3)}});
  const Tests::Seen panel = Panel("LevelUp");
  const std::string buttons = " [Reset] [ClearMaterialItem] [IsShowWarring] [LevelUpRequest]";
  Bag().Row("icon_shield").Click("Select");
  EXPECT_EQ(Listed(), "(icon_sword Lv.1 10) (icon_sword Lv.3 18)");
  Bag().Row("Lv.1").Click("Select");
  Bag().Row("Lv.3").Click("Select");
  EXPECT_EQ(popups.Take(), "This item has been levelled up. Give it away anyway? [Cancel] [Yes]\n");
  popups.Press("Yes");
  EXPECT_EQ(panel.Look(), "(icon_shield Lv.1 5) Shield Lv.1 Lv.3 2 40 Defence 5 9\n(icon_sword Lv.1 10) (icon_sword Lv.3 18)" + buttons);
  EXPECT_EQ(Listed(), "*(icon_sword Lv.1 10) *(icon_sword Lv.3 18)");

  // From either side.
  panel.Row("18").Click("Select");
  Bag().Row("Lv.1").Click("Select");
  EXPECT_EQ(Listed(), "(icon_sword Lv.1 10) (icon_sword Lv.3 18)");
  panel.Click("LevelUpRequest");
  EXPECT_EQ(popups.Take(), "Choose the materials first.\n");

  Bag().Row("Lv.1").Click("Select");
  panel.Click("LevelUpRequest");
  play->Run(2);
  EXPECT_EQ(panel.Look(), "(icon_shield Lv.2 7) Shield Lv.2 Lv.2 0 0 Defence 7 7\n" + buttons.substr(1));
  EXPECT_EQ(Listed(), "(icon_sword Lv.3 18)");
}

TEST_F(UpgradeWalkTest, LockedOptionsOutlastAnEnchantment) {
  Bring({{kOre, Stack(10)}});
  const Tests::Seen panel = Panel("Enchant");
  Bag().Row("icon_sword").Click("Select");
  // The materials, the price, and the options.
  const auto look = [&] {
    const std::string all = panel.Look();
    return all.substr(all.find("Half a word"), all.rfind('\n') - all.find("Half a word"));
  };
  const auto enchant = [&] {
    panel.Click("Enchant");
    play->Run(2.5);
    return look();
  };
  EXPECT_EQ(enchant(), "Half a word 7/3 0/0 15 Strength +5.0 [FixButton] [Fix]\n[Fix]") << "The next time costs more";
  panel.Row("Strength +5.0").Click("Fix");
  EXPECT_EQ(popups.Take(), "One line must stay unlocked.\n");
  // Legends come first.
  EXPECT_EQ(enchant(), "Half a word 4/3 0/0 20 [FF8600]Attack +1.0[-] [FixButton] [Fix]\nStrength +5.0 [FixButton] [Fix]");
  panel.Row("Strength +5.0").Click("Fix");
  EXPECT_EQ(enchant(), "Half a word [FF4545]0[-]/3 Ore [FF4545]0[-]/1 50 Strength +2.0 [FixButton] [Fix]\nStrength +5.0 [FixButton] [Fix]");
  panel.Click("Enchant");
  EXPECT_EQ(popups.Take(), "Half a word Not enough materials\n");
  panel.Click("ShowAttachAbleInfo");
  EXPECT_NE(look().find("[FF8600]Attack +1.0 ~ 5.0[-]\nStrength +1.0 ~ 5.0\n"), std::string::npos) << look();

  // It isn't plain any more, and stays when all plain weapons are put together for sale.
  Panel("ItemBundleSell");
  auto& sale = *static_cast<PanelView<&ViewModel::InventoryViewModel::ItemBundleSellVM>&>(*UIGlobal::FindElement("ItemBundleSell")).vm;
  sale.ApplyByFiltering({.Groups = {"Weapon"}});
  EXPECT_TRUE(sale.Items().empty());
  sale.ApplyByFiltering({.Groups = {"Weapon"}, .TakesImproved = true});
  EXPECT_EQ(sale.Items().size(), 1u);
}

TEST_F(UpgradeWalkTest, EnchantingLeavesWhatItNeedNotTake) {
  Bring({{kOre, Stack(3)}, {kHalfWord, Stack(1)}});
  const Tests::Seen panel = Panel("Enchant");
  Bag().Row("icon_sword").Click("Select");
  panel.Click("Enchant");
  play->Run(2.5);
  EXPECT_NE(panel.Look().find("Strength +5.0"), std::string::npos) << panel.Look();
}

TEST_F(UpgradeWalkTest, ALockTakesAnOreOfItsOwn) {
  Bring({{kOre, Stack(9)}});
  const Tests::Seen panel = Panel("Enchant");
  Bag().Row("icon_sword").Click("Select");
  for (int i = 0; i < 2; ++i) {
    panel.Click("Enchant");
    play->Run(2.5);
  }
  panel.Row("Strength +5.0").Click("Fix");
  EXPECT_NE(panel.Look().find("Half a word 3/3 Ore [FF4545]0[-]/1"), std::string::npos) << panel.Look();
  popups.Take();
  panel.Click("Enchant");
  EXPECT_EQ(popups.Take(), "Ore Not enough materials\n");
}

TEST_F(UpgradeWalkTest, WhatIsWornOutStaysSo) {
  DbItemObject worn = AtLevel(2);
  worn.Props.Set("Durability", 0);
  Bring({{kSword, worn}});
  const Tests::Seen panel = Panel("Reinforce");
  Bag().Row("Lv.2").Click("Select");
  EXPECT_NE(panel.Look().find("[Durability 0]"), std::string::npos) << panel.Look();
}

TEST_F(UpgradeWalkTest, AWeaponIsAwakenedTwice) {
  DbItemObject awakened = AtLevel(12);
  awakened.Transcendence = 1;
  Bring({{kOre, Stack(4)}, {kSword, awakened}});
  const Tests::Seen panel = Panel("Transcendence");
  Bag().Row("Lv.12").Click("Select");
  Bag().Row("Lv.1").Click("Select");
  EXPECT_NE(panel.Look().find("Solder 4/4 Level 1 Level 2 20 Max. level 12 14"), std::string::npos) << panel.Look();
  const int32_t money = client.FamilyData->GameMoney;
  panel.Click("RequestTranscendence");
  play->Run(2.5);
  EXPECT_EQ(client.ItemInventory->FindByClassName("ShortSword")->GetIntOrDefault("TranscendenceValue"), 2);
  EXPECT_EQ(client.FamilyData->GameMoney, money - 20);
}

TEST_F(UpgradeWalkTest, TwoItemsMakeOne) {
  Bring({{kOre, Stack(2)}, {kSword, AtLevel(10)}, {kSword, AtLevel(10)}, {kSword, AtLevel(10)}});
  Tests::Seen panel = Panel("Transcendence");
  Bag().Row("icon_sword").Click("Select");
  EXPECT_EQ(Listed(), "(icon_sword Lv.1 10) (icon_sword Lv.10 46) (icon_sword Lv.10 46)");
  panel.Click("RequestTranscendence");
  EXPECT_EQ(popups.Take(), "Choose a second item first.\n");
  Bag().Row("Lv.1").Click("Select");
  EXPECT_EQ(panel.Look(),
            "(icon_sword Lv.10 46) (icon_sword Lv.1 10) (icon_silver) Short sword Short sword Solder 2/2 Level 0 Level 1 10 "
            "Max. level 10 12\n[Reset] [RequestTranscendence]");
  panel.Click("RequestTranscendence");
  play->Run(2.5);

  // An item that has just been awakened can reach higher levels first.
  panel = Panel("Fusion");
  EXPECT_EQ(Listed(), "(icon_sword Lv.10 46) (icon_sword Lv.10 46)");
  Bag().Row("icon_sword").Click("Select");
  Bag().Row("icon_sword").Click("Select");
  EXPECT_EQ(panel.Look(), "(icon_sword Lv.10 46) (icon_sword Lv.10 46) Short sword Short sword 10 [Reset] [Fusion]");
  panel.Click("Fusion");
  play->Run(4);
  EXPECT_NE(Find("RewardItemInfo").Look().find("Fusion You got a new item! (icon_sword Lv.1 50)"), std::string::npos)
      << "An alder sword: " << Find("RewardItemInfo").Look();
}

}  // namespace

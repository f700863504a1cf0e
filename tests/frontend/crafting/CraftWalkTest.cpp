// What the player makes from ore, and how he looks for it.
#include <algorithm>

#include "client/Account/FamilyInfo.h"
#include "client/Account/ItemInventory.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/QuestLog.h"
#include "client/ViewModels/CraftWindow.h"
#include "client/World/FieldObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "frontend/crafting/CraftFilter.h"
#include "frontend/crafting/CraftQuests.h"
#include "frontend/session/SessionState.h"
#include "frontend/shell/GameManager.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIGlobal.h"
#include "rules/PureFormula/CraftUtil.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/PlainGame.h"

namespace {

struct CraftWalkTest : Tests::PlainGame {
  CraftWalkTest() : PlainGame(true) {
    play->Restart();
    play.Service->With("me", [&](LocalServices::Account& account) {
      WebGameService::Contracts::Models::Persistency::DbItemObject ore;
      ore.ClassId = 40;
      ore.Idspace = "Item";
      ore.Guid = play.Service->NextGuid();
      ore.StackCount(4);
      account.Player().Items.Add(ore);
    });
    play.Enter();
    play->WaitUntil("zone", [] { return !GameManager::IsZoneChanging(); });
    ClientLib::Globals::InitDropInfo(false);
  }
  ~CraftWalkTest() override {
    UIGlobal::CloseAllUI();
    ClientLib::Globals::Stowlet().DeleteAll();  // what was seen of recipes
  }
  int32_t Held(std::string_view item) const { return client.ItemInventory->GetStackCountByClassName(item); }
  // Without the buttons that are always there.
  std::string Look(const Tests::Seen& craft) {
    play->Run(0.3);
    const std::string look = craft.Look();
    return look.substr(0, look.find(" [CraftCountPlus]"));
  }
  // Without the list beside it.
  std::string LookAtPotion(const Tests::Seen& craft) {
    const std::string look = Look(craft);
    return look.substr(std::min(look.find("Healing potion"), look.size()));
  }
  // The list that says where a material is found.
  static std::string PlacesOf(const Tests::Seen& craft, std::string_view material) {
    const std::string look = craft.Look();
    const size_t start = std::min(look.rfind(material), look.size());
    return look.substr(start, look.find("\n\n", start) - start);
  }
  static void ChooseTab(std::string_view name) {
    Tests::Seen(UIGlobal::FindWindow("UIWindow_ContentView")->Object()).Row(name).Click("Tab");
  }
};

// What says where recipes come from is hidden with its part of the layout, which tests have not.
constexpr char kPotion[] =
    "Healing potion You get this. Found in: Ashford Meadow Best from level: 1 You get it from: "
    "[FF9300]Exploration[-] (icon_potion) ";

TEST_F(CraftWalkTest, TwoPotionsAreBrewed) {
  const auto craft = Show("Craft");
  play->Run(0.1);
  ChooseTab("Potions");
  EXPECT_EQ(LookAtPotion(craft), Format("{0}(icon_ore) 4/2 Ore [Material]\n[Show] 5 Job experience\n[Show] 1 Ore\n1 5", kPotion));
  craft.Click("CraftCountPlus");
  EXPECT_EQ(LookAtPotion(craft), Format("{0}(icon_ore) 4/4 Ore [Material]\n[Show] 5 Job experience\n[Show] 1 Ore\n2 10", kPotion));
  craft.Click("CraftCountPlus");
  EXPECT_NE(Look(craft).find("4/4"), std::string::npos) << "There is no ore for a third one";

  popups.Take();
  const int64_t money = Price{PriceType::GameMoney}.Held();
  craft.Click("RequestCraft");
  EXPECT_EQ(popups.Take(), "[ECB223]Healing potion[-]\nMake this? [Cancel] [Craft]\n");
  popups.Press("Craft");
  play->WaitUntil("potions", [&] { return Held("Potion") == 2 && Price{PriceType::GameMoney}.Held() == money - 10; });
  // An ore is the reward for the first time.
  EXPECT_EQ(LookAtPotion(craft), Format("{0}(icon_ore) [FF4545]1[-]/2 Ore [Material]\n[FF4545]0[-]", kPotion));
  EXPECT_EQ(Find("CraftRewardPopup").Look(), "(icon_potion) (icon_ore) (icp_jexp 5) Healing potion [Close]");
}

// As a quest does that asks for it.
TEST_F(CraftWalkTest, OpensAtTheRecipeOfAThing) {
  OpenUI::Craft("OnionSoup");
  EXPECT_NE(Look(Find("Craft")).find("Onion soup You get this."), std::string::npos) << Look(Find("Craft"));

  // The filter is the player's: what it hides isn't chosen.
  UIGlobal::CloseAllUI();
  ViewModel::CraftFilter filter;
  filter.LoadFilter(*client.Player->JobClass);
  filter.RemoveFilterValue("Weapon", "Bow");
  filter.AddFilterValue(filter.AbleCraft, filter.AbleCraft);
  filter.SaveFilter();
  OpenUI::Craft("AlderBow");
  EXPECT_EQ(Look(Find("Craft")).find("Alder bow"), std::string::npos) << Look(Find("Craft"));
}

TEST_F(CraftWalkTest, OfAGroupTheFirstRecipeIsChosen) {
  const auto recipe = IES::IESTableManager::GetClass("Craft", "Craft_Antidote");
  recipe->Group("Bitter things");
  OpenUI::ShowCraftItem("Bitter things");
  EXPECT_NE(Look(Find("Craft")).find("Antidote You get this."), std::string::npos) << Look(Find("Craft"));
  recipe->Group("");
}

TEST_F(CraftWalkTest, EachRecipeHasATab) {
  const ViewModel::CraftFilter filter;
  for (const auto& recipe : IES::IESTableManager::GetTable("Craft")->Rows()) {
    const auto item = IES::IESTableManager::GetClass("Item", PureFormula::CraftUtil::GetCraftFirstResultItem(*recipe));
    ASSERT_TRUE(item) << recipe->ClassName().view();
    const Str kind = item->GetStringOrDefault("SubCategory");
    EXPECT_TRUE(std::ranges::any_of(filter.Filter, [&](const auto& tab) { return std::ranges::count(tab.second, kind) > 0; }))
        << recipe->ClassName().view() << " makes \"" << kind.view() << '"';
  }
}

// Its information tells of it.
TEST_F(CraftWalkTest, EachThingSaysWhetherItIsMadeOrNeeded) {
  const auto says = [](const Str& thing, const char* column, const Str& recipe) {
    const auto item = IES::IESTableManager::GetClass("Item", thing);
    if (item->GetStringOrDefault("ItemType") == "Equip") return;  // only what it can do is told of it
    EXPECT_TRUE(IES::GetStringArray(*item, column).Contains("Craft")) << thing.view() << ": " << recipe.view();
  };
  for (const auto& recipe : IES::IESTableManager::GetTable("Craft")->Rows()) {
    says(PureFormula::CraftUtil::GetCraftFirstResultItem(*recipe), "ObtainPlace", recipe->ClassName());
    for (const char* material : {"Material1", "Material2", "Material3", "Material4"})
      if (recipe->ContainsKey(material)) says(recipe->GetStringOrDefault(material), "UsePlace", recipe->ClassName());
  }
}

TEST_F(CraftWalkTest, MaterialsAreLookedFor) {
  const auto craft = Show("Craft");
  play->Run(0.1);
  popups.Take();
  craft.Click("Material");
  EXPECT_EQ(popups.Take(), "You don't know this recipe yet.\n");

  ChooseTab("Potions");
  for (const int32_t ores : {3, 1}) {
    craft.Click("RequestCraft");
    popups.Press("Craft");
    play->WaitUntil("potion", [&] { return Held("Ore") == ores; });
    play->Run(0.3);
  }
  popups.Take();
  craft.Click("Material");
  EXPECT_EQ(popups.Take(), "Start to look for the materials? [Cancel] [OK]\n");
  popups.Press("OK");
  EXPECT_EQ(popups.Take(), "[ECB223]Healing potion[-]\nLook for the materials? [Cancel] [Search: Start]\n");
  popups.Press("Search: Start");
  EXPECT_EQ(popups.Take(), "The quest for Healing potion has begun.\n");
  EXPECT_FALSE(UIGlobal::IsOpen("UIWindow_ContentView")) << "He is on his way";
  play->WaitUntil("quest", [&] { return !client.Quests->SelectedCraft().ClassName.empty(); });

  // It opens at what he looks for, and tells where that is.
  Show("Craft");
  play->Run(0.3);
  craft.Click("Material");
  EXPECT_EQ(PlacesOf(craft, "(icon_ore) Ore"), "(icon_ore) Ore [FF4545]1[-]/2 Lv.1 Slime Ashford Meadow (Slime) [OnClick]");
}

// Beasts, plants and dungeons have it, or it says who else does.
TEST_F(CraftWalkTest, EachMaterialIsToBeFound) {
  for (const auto& recipe : IES::IESTableManager::GetTable("Craft")->Rows())
    for (const char* column : {"Material1", "Material2", "Material3", "Material4"}) {
      const Str name = recipe->GetStringOrDefault(column);
      if (name.empty()) continue;
      const auto info = IES::IESTableManager::GetClass("ItemInfo", name);
      ASSERT_TRUE(info) << name.view();
      const auto isFound = [&](const char* where) { return !IES::GetStringArray(*info, where).empty(); };
      EXPECT_TRUE(isFound("DropMonsters") || isFound("DropCollecting") || isFound("DropDungeon") || info->GetBoolOrDefault("DropShop") ||
                  info->GetBoolOrDefault("DropCraft"))
          << name.view();
    }
}

TEST_F(CraftWalkTest, ListsFollowWhatHeHas) {
  ClientLib::ViewModels::CraftWindowViewModel window(client);
  using enum ClientLib::ViewModels::CraftWindowViewModel::ECategory;
  const auto lists = [&](const ClientLib::ViewModels::CraftWindowViewModel::Shown& shown) {
    window.Shows(shown);
    return window.CraftList.size();
  };
  EXPECT_EQ(lists({.Category = Weapon}), 0u);
  EXPECT_EQ(lists({.Category = Consume}), 8u) << "Nobody wears a potion or a soup, yet they are there";
  EXPECT_EQ(window.FilterList, (std::vector<Str>{"HealingPotion", "Buff"}));
  EXPECT_EQ(lists({.Category = Consume, .OnlyCraftable = true}), 1u);
  const int32_t money = std::exchange(client.FamilyData->GameMoney, 4);
  window.UpdateCraftList();
  EXPECT_TRUE(window.CraftList.empty()) << "It costs 5";
  client.FamilyData->GameMoney = money;
}

// And not each time he comes into the world with it.
TEST_F(CraftWalkTest, ABannerTellsOfASearchThatBegins) {
  const auto isTold = [] {
    return std::ranges::any_of(engine::Scene::FindAll<engine::Label>(), [](const engine::Label* label) {
      return label->IsActive() && label->Text == "[[fffb8b]Onion soup[-]] [f2eae5]Quest: Start[-]";
    });
  };
  const auto craft = IES::IESTableManager::GetClass("Craft", "Craft_OnionSoup"), leaf = IES::IESTableManager::GetClass("Item", "Leaf");
  ViewModel::CraftQuestChoice().StartQuest(*craft, "Onion soup", {{.Item = leaf, .Count = 9}});
  play->WaitUntil("banner", isTold);
  play->WaitUntil("its end", [&] { return !isTold(); });
  play->Restart();
  ResetSession();
  play.Enter();
  play->WaitUntil("quest", [] { return ViewModel::RunningCraftQuest() != 0; });
  for (int32_t i = 0; i < 10; ++i, play->Run(0.5)) EXPECT_FALSE(isTold());
}

// Whatever else he looks at before he leaves.
TEST_F(CraftWalkTest, AnotherPlaceIsForTheRecipeThatRuns) {
  OpenUI::Craft("CharcoalCoffee");
  play->Run(0.3);
  const auto craft = Find("Craft");
  craft.Click("Material");
  popups.Press("OK");
  popups.Press("Search: Start");
  play->WaitUntil("quest", [] { return ViewModel::RunningCraftQuest() != 0; });
  const int32_t recipe = ViewModel::RunningCraftQuest(), seed = IES::IESTableManager::GetClass("Item", "SnapSeed")->ClassId();
  const auto place = [&] {
    for (const auto& quest : client.Quests->Attached())
      if (quest->IdSpace() == "CraftQuest" && quest->GetIntOrDefault("trigger_id") == seed)
        return std::pair(quest->GetIntOrDefault("dungeonId"), quest->GetIntOrDefault("TargetId"));
    return std::pair(0, 0);
  };
  EXPECT_NE(place().first, 0) << "first a dungeon";

  Show("Craft");
  play->Run(0.3);
  craft.Click("Material");
  EXPECT_EQ(PlacesOf(craft, "(icon_fruit) Snap seed"),
            "(icon_fruit) Snap seed [FF4545]0[-]/2 Lv.8 Snap Hollow Outings (icon_skull) [OnClick]\n"
            "Lv.11 Snap Hollow, by night Outings (icon_skull) [OnClick]\nLv.4 Snapflower Alder Wood (Snapflower) [OnClick]");
  craft.Row("Snapflower").Click("OnClick");
  ChooseTab("Armour");
  play->Run(0.1);
  popups.Take();
  UIGlobal::CloseAllUI();
  EXPECT_EQ(popups.Take(), "The quest for Charcoal coffee has begun.\n");
  play->WaitUntil("the snapflowers", [&] { return place().first == 0 && place().second != 0; });
  EXPECT_EQ(ViewModel::RunningCraftQuest(), recipe);

  // Who wants to look for something else ends it.
  OpenUI::Craft("OnionSoup");
  play->Run(0.3);
  craft.Click("Material");
  popups.Press("OK");
  play->WaitUntil("the end of the search", [] { return ViewModel::RunningCraftQuest() == 0; });
}

TEST(CraftFilterTest, BeginsWithWhatTheJobWearsAndKeepsWhatIsSwitched) {
  Tests::Tables tables{R"(<idspace id="Job"><class ClassId="1" ClassName="Warrior" EquipWeaponCategory="{Sword,Hammer}"/></idspace>)"};
  const IES::IESClass& warrior = *IES::IESTableManager::GetClass("Job", "Warrior");
  ClientLib::Globals::Stowlet().DeleteAll();
  const auto weapons = [](const ViewModel::CraftFilter& filter) {
    std::string on;
    for (const Str& kind : filter.Filter.at("Weapon"))
      if (filter.ItemSubCategoryFiltering("Weapon", kind)) on += Format("{0} ", kind);
    return on + (filter.AbleCraftFiltering() ? "able" : "all");
  };
  ViewModel::CraftFilter filter;
  filter.LoadFilter(warrior);
  EXPECT_EQ(weapons(filter), "Sword Hammer all");
  EXPECT_TRUE(filter.ItemSubCategoryFiltering("Armor", "Boots"));

  filter.RemoveFilterValue("Weapon", "Sword");
  filter.AddFilterValue("Weapon", "Bow");
  filter.AddFilterValue("AbleCraft", "AbleCraft");
  filter.SaveFilter();
  ViewModel::CraftFilter later;
  later.LoadFilter(warrior);
  EXPECT_EQ(weapons(later), "Bow Hammer able");
  ClientLib::Globals::Stowlet().DeleteAll();
}

}  // namespace

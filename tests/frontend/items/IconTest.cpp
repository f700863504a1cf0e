#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/ItemInventory.h"
#include "client/World/FieldObject.h"
#include "frontend/items/ItemView.h"
#include "frontend/kit/Tables.h"
#include "tests/support/Screens.h"

namespace {

using ViewModel::IconViewModel;

struct IconTest : Tests::Screens {
  IconTest() {
    for (const char* table :
         {R"(<idspace id="Item"><class ClassId="2" ClassName="Ore" Name="Ore" Icon="icon_ore" TexturePath="ui/"/></idspace>)",
          R"(<idspace id="FamilyItem"><class ClassId="1" ClassName="Ration" Icon="icon_food" TexturePath="ui/"/></idspace>)",
          R"(<idspace id="LabelColorTable"><class ClassId="1" ClassName="LightRed" Name="[FF4545]"/></idspace>)",
          R"(<idspace id="Job"><category name="Fighter"><class ClassId="1" ClassName="Swordsman"/></category></idspace>)"})
      tables.Add(table);
  }
  UISlot_ItemView& icon = engine::Make<UISlot_ItemView>(engine::Root::Window());
  const Tests::Seen seen{icon.Object().Parent() ? *icon.Object().Parent() : icon.Object()};

  Ref<IconViewModel> Show(Ref<IconViewModel> model) {
    icon.Bind(model);
    return model;
  }
};

TEST_F(IconTest, ThePictureFollowsFromTheKey) {
  const struct {
    const char *key, *look;
  } kCases[] = {{"GameMoney@whatever", "(ic_mo_silver)"},
                {"MonsterIcon@ui/icon/mon/wolf", "(wolf)"},
                {"BossCard@queen", "(queen)"},
                {"ItemIcon@Swordsman^2^hat_{job}{x}_{gender}^ui/icon/", "(hat_fighter_f)"},
                {"ItemIcon@Swordsman^1^hat_{gender}^ui/icon/", "(hat_m)"},
                {"ItemIcon@Swordsman^one^hat^ui/icon/", "()"},
                {"ItemIcon@Swordsman^1^hat", "()"},
                {"Exp@a@b", "()"},
                {"Other@a", "()"},
                {"Exp", "()"}};
  const auto model = Show(Ref<IconViewModel>::New());
  for (const auto& [key, look] : kCases) {
    model->IconName(key);
    EXPECT_EQ(seen.Look(), look) << key;
  }
}

TEST_F(IconTest, OfTheCountItShowsWhatWasSetLast) {
  const auto model = Show(IconOf(FindRow("Item", "Ore"), 1));
  EXPECT_EQ(seen.Look(), "(icon_ore)");
  model->StackCount(12345);
  EXPECT_EQ(seen.Look(), "(icon_ore 12,345)");
  model->StackCount(3);
  model->MaxStackCount(5);
  EXPECT_EQ(seen.Look(), "(icon_ore [FF4545]3[-]/5)");
  model->Value(7);
  EXPECT_EQ(seen.Look(), "(icon_ore 7)");
  model->MaxStackCount(5);
  EXPECT_EQ(seen.Look(), "(icon_ore 7/5)");
  // Out of sight and back, it is the same.
  icon.Object().Active(false);
  icon.Object().Active(true);
  EXPECT_EQ(seen.Look(), "(icon_ore 7/5)");
}

TEST_F(IconTest, AnEmptyOneIsFilledAnew) {
  const auto model = Show(IconOf(FindRow("Item", "Ore"), 5));
  model->Reinforce(2);
  model->SetEmpty();
  EXPECT_EQ(seen.Look(), "()");
  model->IconIES = FindRow("FamilyItem", "Ration");
  model->SetFamilyItemIconByIES(3);
  EXPECT_EQ(seen.Look(), "(icon_food +2 3)");
}

TEST_F(IconTest, TheCommandDecidesOnClicks) {
  int32_t asked = 0;
  const auto model = Show(IconOf(FindRow("Item", "Ore")));
  icon.Has.HasTooltip = false;
  model->ClickCommand = ViewModel::ClickCommand{[&](IconViewModel&) { return ++asked == 1; }, [](IconViewModel&) { return true; }};
  for (const char* look : {"*(icon_ore)", "(icon_ore)", "(icon_ore)"}) {
    seen.Row("icon_ore").Click("Select");
    EXPECT_EQ(seen.Look(), look);
  }
  EXPECT_EQ(asked, 2);
  model->OnlySelected(true);
  EXPECT_EQ(seen.Look(), "*(icon_ore)");
  icon.Has.StaysSelected = true;
  seen.Row("icon_ore").Click("Select");
  EXPECT_EQ(seen.Look(), "*(icon_ore)");
}

TEST_F(IconTest, APressThatLastsIsTold) {
  struct Told final : ViewModel::IHoldingCommand {
    std::string text;
    void WhenHoldingStart(float, float, float) override { text += "held "; }
    void WhenHoldingFinshed() override { text += "released "; }
  };
  const auto told = Ref<Told>::New();
  Show(IconOf(FindRow("Item", "Ore")))->HoldingCommand = told;
  for (const int32_t frames : {2, 8}) {
    icon.Btn_Select->Pressed(true);
    for (int32_t i = 0; i < frames; ++i) engine::Scene::RunFrame(0.1f);
    icon.Btn_Select->Pressed(false);
  }
  EXPECT_EQ(told->text, "released held released ");
}

TEST_F(IconTest, EachTableHasItsPicture) {
  tables.Add(R"(<idspace id="TextDictionary"><class ClassId="1280" Text="Title"/></idspace>)");
  const struct {
    const char *table, *look;
  } kCases[] = {{"Furniture", "(icon_x 3)"},
                {"CharacterTitle", "(icon_item_scroll_characterunlock)"},
                {"CraftCategory", "(icon_item_scroll_familyunlock)"},
                {"Npc", "(icon_x)"},
                {"Fellow", "(icon_x 3)"}};
  for (const auto& [table, look] : kCases) {
    tables.Add(Format(R"(<idspace id="{0}"><class ClassId="1" ClassName="X" Name="X" Icon="icon_x" TexturePath="ui/"/></idspace>)", table));
    Show(IconOf(FindRow(table, "X"), 3));
    EXPECT_EQ(seen.Look(), look) << table;
  }
}

TEST_F(IconTest, WhatOthersHaveShowsItsOwnValues) {
  const auto ore = FindRow("Item", "Ore");
  ClientLib::ItemInstance sold(ore, 0, ClientLib::ItemInstance::ItemTypes::NONE);
  sold.Set("Reinforce", 4);
  sold.Set("StackCount", 2);
  Show(IconOf(ore, sold));
  EXPECT_EQ(seen.Look(), "(icon_ore +4 2)");
}

TEST_F(IconTest, PointsCompareWithWhatIsWornThere) {
  for (const char* table : {R"(<idspace id="Item">
             <class ClassId="11" ClassName="Greatsword" Group="Weapon" SubCategory="Sword" EquipSlot="[0]" OverAllPoint="50"/>
             <class ClassId="12" ClassName="Knife" Group="Weapon" SubCategory="Sword" EquipSlot="[0]" BaseAttackPower="20"/>
             <class ClassId="13" ClassName="Claymore" Group="Weapon" SubCategory="Sword" EquipSlot="[0]" BaseAttackPower="70"/>
             <class ClassId="14" ClassName="Bow" Group="Weapon" SubCategory="Bow" EquipSlot="[0]" BaseAttackPower="90"/>
             <class ClassId="15" ClassName="Shield" Group="SubWeapon" SubCategory="Shield" EquipSlot="[1]" BaseDefense="30"/></idspace>)",
                            R"(<idspace id="ItemSubExtend"><category name="Weapon">
             <class ClassId="11" ClassName="Sword" THWeapon="true"/></category></idspace>)",
                            R"(<idspace id="Job"><class ClassId="11" ClassName="Guard" EquipWeaponCategory="{Sword}"/></idspace>)",
                            R"(<idspace id="PC"><class ClassId="1" ClassName="PC"/></idspace>)"})
    tables.Add(table);
  client.Character->AddJob(ClientLib::JobFactory::CreateInstance(11, 11));
  client.Player = Ref<ClientLib::FieldObject>::New(FindRow("PC", 1), 1, client);
  client.Player->JobClass = FindRow("Job", 11);
  client.ItemInventory->Add(ClientLib::ItemFactory::CreateInstance(11, 900));
  const struct {
    const char* item;
    int32_t worn;
    bool hidesMinus;
    int32_t points;
  } kCases[] = {{"Knife", 0, true, 20},     {"Claymore", 900, true, 20}, {"Knife", 900, true, 0},
                {"Knife", 900, false, -30}, {"Bow", 900, false, 0},      {"Shield", 900, true, 30}};
  for (const auto& each : kCases) {
    client.Character->Equip(0, each.worn);
    const auto row = FindRow("Item", each.item);
    const auto model = IconOf(row);
    model->SetOverAllPoint(*row, each.hidesMinus);
    EXPECT_EQ(model->OverAllPoint(), each.points) << each.item << " beside " << each.worn;
  }
  client.Player = nullptr;
  client.ItemInventory->Clear();
  client.Character->Forget(ClientLib::Ended::Stay);
}

TEST_F(IconTest, RewardsAreIcons) {
  Rewards rewards;
  rewards.Add(RewardType::GameMoney, 50);
  rewards.Add(RewardType::ItemForJob, {{"Ore", 2}});
  rewards.Add(RewardType::FamilyItem, "Ration", 3);
  std::string looks;
  for (const auto& model : IconsOf(rewards)) {
    Show(model);
    looks += seen.Look();
  }
  EXPECT_EQ(looks, "(ic_mo_silver 50)(icon_ore 2)(icon_food 3)");
}

}  // namespace

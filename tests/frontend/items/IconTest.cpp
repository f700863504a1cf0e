#include "client/Account/ItemInventory.h"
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

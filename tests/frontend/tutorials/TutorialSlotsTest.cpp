#include "frontend/kit/Tables.h"
#include "frontend/tutorials/TutorialGuide.h"
#include "frontend/tutorials/TutorialSlots.h"
#include "tests/support/Screens.h"

namespace {

struct TutorialSlotsTest : Tests::Screens {
  GameObject& object = GameObject::Create("tip", &engine::Root::Window());
};

TEST_F(TutorialSlotsTest, ATipFindsWhatItPointsAt) {
  tables.Add(R"(<idspace id="UITutorialTip">
      <class ClassId="1" ClassName="Bag" Text="Your things" TargetRoot="Window_Main/Right/Btn_Bag" FocusDir="TopRight"/>
      <class ClassId="2" ClassName="Lost" Text="Nothing" TargetRoot="Window_Main/Left"/></idspace>)");
  auto& tip = engine::Attach<UISlot_TutorialTip>(object);
  int32_t clicks = 0;
  tip.SetSlot(*FindRow("UITutorialTip", "Bag"), false, [&] { ++clicks; });
  EXPECT_FALSE(tip.Obj_SlotRoot->Active());

  GameObject& window = GameObject::Create("Window_Main", &engine::Root::Window());
  GameObject& button = GameObject::Create("Btn_Bag", &GameObject::Create("Right", &window));
  button.Position({100, 50, 0});
  engine::Scene::RunFrame(0.02f);
  EXPECT_TRUE(tip.Obj_SlotRoot->Active());
  EXPECT_EQ(tip.Obj_SlotRoot->Position().x, 100);
  tip.OnClick_FocusClick();
  tip.OnClick_FocusClick();
  EXPECT_EQ(clicks, 1);

  tip.SetSlot(*FindRow("UITutorialTip", "Lost"), false, {});
  engine::Scene::RunFrame(0.02f);
  EXPECT_FALSE(tip.Obj_SlotRoot->Active());
}

TEST_F(TutorialSlotsTest, AGuideGoesThroughItsSteps) {
  tables.Add(R"(<idspace id="UITutorial"><class ClassId="1" ClassName="Hello" Text="Welcome!"/></idspace>)");
  GameObject& pointer = GameObject::Create("pointer", &engine::Root::Window());
  auto& guide = engine::Attach<UITutorial>(object);
  const auto shown = [&] { return Format("{0} {1} {2}", guide.label_text->Text, pointer.Active(), guide.block->Active()); };
  guide.Start({{.textList = {"Hello", "Look around."}}, {.textList = {"Press it."}, .go = &pointer, .endType = UITutorial::EndType::HOLD}});
  EXPECT_EQ(shown(), "Welcome! False True");
  guide.OnClick_Next();
  EXPECT_EQ(shown(), "Look around. False True");
  guide.OnClick_Next();
  EXPECT_EQ(shown(), "Press it. True False");
  guide.OnClick_Next();  // the pointer alone stays
  EXPECT_TRUE(pointer.Active() && !guide.dialog->Active());
  guide.OnClick_SetStep(2);
  EXPECT_FALSE(pointer.Active() || object.Active());
}

}  // namespace

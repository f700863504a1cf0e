// What layouts put on their buttons, bars and lists.
#include "client/Session/Client.h"
#include "client/Session/WorldClock.h"
#include "engine/Wait.h"
#include "frontend/hud/HudState.h"
#include "frontend/kit/Easing.h"
#include "frontend/widgets/Bar.h"
#include "frontend/widgets/Buttons.h"
#include "frontend/widgets/FilterToggle.h"
#include "frontend/widgets/Lists.h"
#include "frontend/widgets/Texts.h"
#include "frontend/widgets/Toggles.h"
#include "frontend/widgets/Tweens.h"
#include "tests/support/Screens.h"

namespace {

constexpr float kFrame = 1 / 64.f;  // sums are exact

struct ControlsOfLayouts : Tests::Screens {
  GameObject& window = engine::Root::Window();
  std::string heard;

  std::string Take() { return std::exchange(heard, ""); }
  static void Frames(float seconds) {
    for (; seconds > 0; seconds -= kFrame) engine::Scene::RunFrame(kFrame);
  }
  template <class T>
  T& Make(const char* name = "part") {
    return engine::Attach<T>(GameObject::Create(name, &window));
  }
};

TEST_F(ControlsOfLayouts, AButtonThatWaitsRefusesClicks) {
  tables.Add(R"(<idspace id="TextDictionary"><class ClassId="427" ClassName="427" Text="Not yet"/></idspace>)");
  auto& button = Make<UI_Button>();
  button.cooldownTime = 1;
  button.Object().AddComponent<engine::Widget>();
  button.Pressable().OnClick.SubscribeForever([&] { heard += "click "; });
  const auto click = [&] { EXPECT_EQ(engine::Touches::Click(button.Object()), ""); };
  click();
  Frames(0.5f);
  click();
  EXPECT_EQ(popups.Take(), "Not yet\n");
  Frames(0.6f);
  click();
  EXPECT_EQ(Take(), "click click ");
  button.DeActive();
  EXPECT_EQ(engine::Touches::Click(button.Object()), "Nothing notices a touch on it.");
}

TEST_F(ControlsOfLayouts, AnActionButtonTellsLongPressesFromShortOnes) {
  auto& button = Make<UI_ActionButton>();
  button.onPress.SubscribeForever([&] { heard += "long "; });
  button.onRelease.SubscribeForever([&] { heard += "released "; });
  hudState().UseActionButton = true;
  const auto hold = [&](double seconds) {
    button.Pressed(true);
    client.Clock->Advance(seconds);
    Frames(kFrame);
    button.Pressed(false);
  };
  hold(0.34);  // the clock began somewhere: at the border it would be left to rounding
  EXPECT_EQ(Take(), "");
  hold(0.36);
  EXPECT_EQ(Take(), "long released ");
  hudState().UseActionButton = false;
  hold(1);
  EXPECT_EQ(Take(), "");
}

TEST_F(ControlsOfLayouts, OneToggleOfAGroupIsOn) {
  GameObject& object = GameObject::Create("group", &window);
  UI_Toggle* toggles[3];
  for (UI_Toggle*& toggle : toggles) toggle = &engine::Attach<UI_Toggle>(GameObject::Create("toggle", &object));
  const auto on = [&] {
    return Format("{0}{1}{2}", toggles[0]->ToggleActive() + 0, toggles[1]->ToggleActive() + 0, toggles[2]->ToggleActive() + 0);
  };
  toggles[1]->ToggleActive(true);
  auto& group = engine::Attach<UI_ToggleGroup>(object);
  EXPECT_EQ(on(), "010");  // it is the current one from now on
  toggles[2]->ClickToggle();
  EXPECT_EQ(on(), "001");
  group.Pick(7);
  group.Pick(0);
  EXPECT_EQ(on(), "100");
  group.Pick(-1);
  EXPECT_EQ(on(), "000");
  toggles[1]->ToggleActive(true), toggles[2]->ToggleActive(true);
  object.Active(false), object.Active(true);
  EXPECT_EQ(on(), "100");
}

TEST_F(ControlsOfLayouts, ABarFollowsItsValueAfterAWhile) {
  auto& sprite = GameObject::Create("bar", &window).AddComponent<engine::Bar>();
  auto& bar = engine::Attach<UIBar>(sprite.Object());
  bar.SetValue(1, true);
  Frames(kFrame);
  EXPECT_EQ(sprite.Fill, 1);
  bar.SetValue(0.5f, false);
  Frames(0.5f);
  EXPECT_EQ(sprite.Fill, 1);
  Frames(0.25f);
  EXPECT_LT(sprite.Fill, 1);
  bar.SetValue(0.25f, false);
  Frames(0.5f);
  EXPECT_GT(sprite.Fill, 0.25f);
  Frames(0.5f);
  EXPECT_EQ(sprite.Fill, 0.25f);
}

TEST_F(ControlsOfLayouts, AChoiceShowsWhatIsChosen) {
  auto& list = Make<UIListView>();
  list.Init(
      {"All", "Mine"}, [&](int32_t index) { heard += Format("{0} ", index); }, 1);
  const Tests::Seen seen(list.Object());
  list.OnClick_SelectedObj();
  EXPECT_TRUE(list.obj_ItemList->Active());
  list.OnClick_Item(0);
  EXPECT_FALSE(list.obj_ItemList->Active());
  EXPECT_EQ(list.label_SelectedItem->Text, "All");
  list.OnClick_Item(2);
  EXPECT_EQ(Take(), "1 0 ");

  auto& box = Make<UIToggle_CraftFilter>();
  const auto element = Ref<ViewModel::FilterElementViewModel>::New();
  element->Key = "Grade", element->Value = "3";
  element->ClickAction = [&](const Str& key, const Str& value, bool isTicked) { heard += Format("{0} {1} {2}", key, value, isTicked); };
  box.Init(false, "Rare", element);
  box.OnClick_Check();
  EXPECT_EQ(Take(), "Grade 3 True");
}

TEST_F(ControlsOfLayouts, RowsAreLaidOutFromAnEdge) {
  auto& widget = GameObject::Create("row", &window).AddComponent<engine::Widget>();
  widget.Size({301, 40});
  for (const float width : {100.f, 60.f}) GameObject::Create("part", &widget.Object()).AddComponent<engine::Widget>().Size({width, 20});
  auto& row = engine::Attach<UILayoutFixer>(widget.Object());
  row.TypeHorizontal = UILayoutFixer::LayoutFixerTypeHorizontal::Left;
  row.PivotX = 10;
  row.UseTableX = true;
  row.ResetUI();
  const auto x = [&](size_t i) { return widget.Object().Children()[i]->LocalPosition.x; };
  EXPECT_FLOAT_EQ(x(0), -140);
  EXPECT_FLOAT_EQ(x(1), -60);
}

TEST_F(ControlsOfLayouts, SlotsSlideInOneAfterTheOther) {
  auto& slide = Make<UIAutoSlideGrid>();
  slide.MoveRateY = 50;
  GameObject& grid = slide.UIGrid_Target->Object();
  for (int i = 0; i < 4; ++i) GameObject::Create("slot", &grid).AddComponent<engine::Widget>().Size({50, 20});
  const auto seen = [&] {
    size_t count = 0;
    for (const auto& slot : grid.Children()) count += slot->IsActiveInTree();
    return count;
  };
  slide.Object().Active(false), slide.Object().Active(true);
  EXPECT_EQ(seen(), 0);
  Frames(0.28f);
  EXPECT_EQ(seen(), 1);
  slide.Object().Active(false), slide.Object().Active(true);  // none is lost
  Frames(0.6f);
  EXPECT_EQ(seen(), 4);
}

TEST_F(ControlsOfLayouts, TextsStayWithinTheirLimits) {
  GameObject& object = GameObject::Create("input", &window);
  object.AddComponent<Label>();
  auto& input = object.AddComponent<Input>();
  input.Limit = 12;
  engine::Attach<UIInputLengthChecker>(object);
  const std::pair<const char*, const char*> cases[]{{"abcdefghijklm", "abcdefghijkl"},  {"one\ntwo", "onetwo"},
                                                    {"치유물약", "치유물약"},           {"치유물약치유물약", "치유물약치유"},
                                                    {"abcdef치유물약", "abcdef치유물"}, {"ééééééé", "éééééé"}};
  for (const auto& [written, kept] : cases) {
    input.Change(written);
    EXPECT_EQ(input.Value, kept);
  }

  // Fixed texts wait for their table.
  auto& label = Make<Label>("label");
  auto& fixed = label.Object().AddComponent<UILabelString>();
  fixed.stringType = "Welcome";
  Frames(kFrame);
  EXPECT_EQ(label.Text, "");
  tables.Add(R"(<idspace id="PrefabText"><class ClassId="3" ClassName="Welcome" Text="Hello&lt;nl&gt;there"/></idspace>)");
  Frames(kFrame);
  EXPECT_EQ(label.Text, "Hello\nthere");
}

TEST_F(ControlsOfLayouts, AGroupOfTweensTellsItsEnd) {
  GameObject& object = GameObject::Create("group", &window);
  auto& sprite = GameObject::Create("sprite", &object).AddComponent<Sprite>();
  auto& tween = sprite.Object().AddComponent<engine::Tween>();
  tween.Changes = engine::Tween::What::Alpha;
  tween.To = {1};
  tween.Seconds = 0.5f;
  auto& control = object.AddComponent<UITweenControl>();
  control.Set([&] { heard += "end"; });
  control.PlayAnimation();
  EXPECT_EQ(sprite.Alpha, 0);
  Frames(0.25f);
  EXPECT_FLOAT_EQ(sprite.Alpha, 0.5f);
  EXPECT_EQ(Take(), "");
  Frames(0.5f);
  EXPECT_EQ(Take(), "end");
}

TEST(EasingTest, EveryCurveBeginsAndEndsWhereItShould) {
  using namespace Easing;
  for (int32_t i = 0; i < 33; ++i) {
    const auto type = static_cast<EasingType>(i);
    EXPECT_EQ(Ease(type, 0, 3, 4, 0.7f), 3) << i;
    EXPECT_EQ(Ease(type, 0.7f, 3, 4, 0.7f), 7) << i;
  }
  const std::pair<EasingType, float> halves[]{{EasingType::easeLinear, 0.5f},         {EasingType::easeSwing, 0.75f},
                                              {EasingType::easeInCubic, 0.125f},      {EasingType::easeOutQuint, 0.96875f},
                                              {EasingType::easeOutBounce, 0.765625f}, {EasingType::easeInOutSine, 0.5f}};
  for (const auto& [type, half] : halves) EXPECT_NEAR(Ease(type, 0.5f, 0, 1, 1), half, 1e-6) << EnumName(type).view();
  EXPECT_LT(Ease(EasingType::easeInBack, 0.2f, 0, 1, 1), 0);
  EXPECT_GT(Ease(EasingType::easeOutBack, 0.8f, 0, 1, 1), 1);
}

}  // namespace

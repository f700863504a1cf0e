#include <gtest/gtest.h>

#include "engine/Tween.h"
#include "engine/Ui/Controls.h"
#include "engine/Ui/Lists.h"
#include "engine/Ui/Pictures.h"
#include "engine/Ui/Text.h"

namespace engine {
namespace {

constexpr float kFrame = 1 / 60.f;

struct ControlsTest : testing::Test {
  GameObject& window = Root::Window();
  std::string heard;

  ~ControlsTest() override {
    Touches::End();
    Touches::Block(0);
    Scene::Clear();
    Scene::RunFrame(0);
  }
  static void Frames(float seconds) {
    for (; seconds > 0; seconds -= kFrame) Scene::RunFrame(kFrame);
  }

  struct Noisy : Component, Touchable {
    Noisy(std::string& to) : heard(to) {}
    std::string& heard;
    void Pressed(bool isDown) override { heard += isDown ? "down " : "up "; }
    void Clicked() override { heard += "click "; }
    void Hovered(bool isOver) override { heard += isOver ? "over " : "away "; }
  };
  GameObject& Add(const char* name, Vector2 at, Vector2 size, Ptr<GameObject> parent = nullptr) {
    GameObject& object = GameObject::Create(name, parent ? parent : Ptr<GameObject>(&window));
    object.LocalPosition = {at.x, at.y, 0};
    object.AddComponent<Sprite>().Size(size);
    object.AddComponent<Collider>();
    return object;
  }
  GameObject& AddButton(const char* name, float x, int32_t depth, Func<void()> act = {}) {
    GameObject& object = Add(name, {x, 0}, {60, 60});
    object.GetComponent<Sprite>()->Depth = depth;
    object.AddComponent<Button>().OnClick.SubscribeForever([this, name, act] {
      heard += name;
      if (act) act();
    });
    return object;
  }
  static void Tap(float x) {
    Touches::Begin({x, 0});
    Frames(0.05f);
    Touches::End();
    Frames(0.1f);
  }
  // What was heard, once a second has gone by.
  std::string Take() { return Frames(1), std::exchange(heard, {}); }
  // 10 rows of 50, of which 4 are seen.
  ScrollView& AddList() {
    GameObject& list = GameObject::Create("list", &window);
    Panel& panel = list.AddComponent<Panel>();
    panel.Size({100, 200});
    panel.Clips = Panel::Clip::Cuts;
    for (int i = 0; i < 10; ++i) Add("row", {0, 75 - 50.f * static_cast<float>(i)}, {100, 50}, &list);
    return list.AddComponent<ScrollView>();
  }
};

TEST_F(ControlsTest, TextsAreWrittenLetterByLetter) {
  GameObject& object = Add("Input", {}, {200, 30});
  Label& label = object.AddComponent<Label>();
  label.Text = "Your name";
  Input& input = object.AddComponent<Input>();
  input.Limit = 8;
  input.OnChange.SubscribeForever([&] { heard += input.Value.view(), heard += ';'; });
  input.OnFocusLost.SubscribeForever([&] { heard += "left;"; });
  Input::Write("unheard");
  Frames(kFrame);
  EXPECT_EQ(label.Text, "Your name");

  EXPECT_EQ(Touches::Click(object), "");
  Input::Write("Wof");
  Input::Step(-1);
  Input::Write("l");
  Input::Compose("ㅊ");  // not finished: shown, but no value yet
  Frames(kFrame);
  EXPECT_EQ(label.Text, "Wolㅊf");
  Input::Write("치[b]유");  // what goes over the limit is left out at the cursor, not at the end
  EXPECT_EQ(heard, "Wof;Wolf;Wol치[b]f;");
  Frames(kFrame);
  EXPECT_EQ(label.Text, "Wol치[b]f");
  EXPECT_TRUE(label.IsPlain);
  for (int i = 0; i < 4; ++i) Input::Erase();
  Input::Erase(true);
  EXPECT_EQ(input.Value, "Wol");

  heard.clear();
  input.OnSubmit = [&] { heard += "done;"; };
  Input::Submit();
  EXPECT_EQ(heard, "left;done;");
  EXPECT_FALSE(Input::Focused());

  Touches::Click(object);
  Touches::Begin({500, 300});
  EXPECT_FALSE(Input::Focused());

  input.Limit = 0;
  label.Size({200, 60});
  input.Change("a name that has no room in its field");
  Frames(kFrame);
  float size = 0;
  EXPECT_EQ(label.Lay(size).size(), 1u);
  EXPECT_LT(size, label.FontSize);
  EXPECT_GE(size, 0.8f * label.FontSize);
  EXPECT_TRUE(label.Text.view().starts_with("a name")) << label.Text.view();
  Touches::Click(object);
  Frames(kFrame);
  EXPECT_TRUE(label.Text.view().ends_with("in its field")) << "where the cursor is";

  input.Limit = 6;
  input.LengthOf = [](std::string_view text) { return static_cast<int32_t>(2 * text.size()); };
  input.Change("abcd");
  EXPECT_EQ(input.Value, "abc");
}

TEST_F(ControlsTest, DropDownsOfferTheirItems) {
  GameObject& object = Add("Sort", {0, -300}, {200, 40});  // near the lower edge, so that it opens upwards
  GameObject::Create("Label", &object).AddComponent<Label>();
  DropDown& sort = object.AddComponent<DropDown>();
  sort.Items = {"Level", "Name", "Price"};
  sort.OnChange.SubscribeForever([&] { heard += sort.Value.view(); });
  const auto item = [&](const char* name) { return window.Find("DropDownList") ? window.Find("DropDownList")->Find(name) : nullptr; };

  EXPECT_EQ(Touches::Click(object), "");
  ASSERT_TRUE(item("Name"));
  const Box row = BoundsIn(*item("Level"), &window);
  EXPECT_EQ(row, (Box{-100, -200, 100, -160}));
  EXPECT_EQ(Touches::Click(*item("Name")), "");
  Frames(kFrame);
  EXPECT_EQ(heard, "Name");
  EXPECT_FALSE(item("Name"));
  EXPECT_EQ(object.GetComponentsBelow<Label>()[0]->Text, "Name");

  Touches::Click(object);
  Touches::Begin({400, 200});
  Touches::End();
  Frames(kFrame);
  EXPECT_FALSE(item("Name"));
  EXPECT_EQ(heard, "Name");

  Touches::Click(object);
  Touches::Click(*item("Name"));  // once more
  EXPECT_EQ(heard, "NameName");
}

TEST_F(ControlsTest, ListsComeBackFromBeyondTheirEdges) {
  ScrollView& view = AddList();
  GameObject &list = view.Object(), &bar = Add("bar", {60, 0}, {10, 200});
  ScrollBar& scroll = bar.AddComponent<ScrollBar>();
  Frames(kFrame);
  EXPECT_FLOAT_EQ(scroll.Size, 0.4f);

  view.OnDropped.SubscribeForever([&] { heard += view.PastEdge().y > 0 ? "before " : view.PastEdge().y < 0 ? "after " : "within "; });
  Touches::Drag(*list.Children()[1], {0, -40});
  EXPECT_LT(list.LocalPosition.y, 0);
  Frames(1);
  EXPECT_NEAR(list.LocalPosition.y, 0, 0.01);

  // A quick one goes on after the finger is lifted.
  Touches::Begin({0, 0});
  for (float y = 10; y <= 60; y += 10) Touches::Move({0, y}), Scene::RunFrame(kFrame);
  Touches::End();
  EXPECT_NEAR(list.LocalPosition.y, 60, 1);
  Frames(2);
  EXPECT_GT(list.LocalPosition.y, 100);
  EXPECT_FLOAT_EQ(scroll.Value, view.Share());

  Touches::Click(bar);  // its middle
  EXPECT_FLOAT_EQ(view.Share(), 0.5f);
  view.SpringTo({0, 300});
  Frames(1);
  EXPECT_EQ(list.LocalPosition.y, 300);
  Touches::Drag(*list.Children()[8], {0, 30});
  EXPECT_EQ(heard, "before within after ");
}

TEST_F(ControlsTest, TouchesTellWhatHappensToThem) {
  GameObject& button = Add("button", {}, {100, 100});
  button.AddComponent<Noisy>(heard);
  const auto take = [&] { return std::exchange(heard, {}); };
  Touches::Hover({10, 10});
  Touches::Hover({20, 10});
  Touches::Hover({200, 10});
  EXPECT_EQ(take(), "over away ");
  Touches::Begin({10, 10}, 1);
  button.Active(false);
  EXPECT_EQ(take(), "down up ");
  EXPECT_TRUE(Touches::All()[0].Began) << "it is none on the field";
  button.Active(true);
  Touches::End(1);
  EXPECT_EQ(take(), "");

  // Two fingers, one of which moves twice within the frame.
  Scene::RunFrame(kFrame);
  Touches::Begin({200, 0}, 1);
  Touches::Begin({300, 0}, 2);
  Touches::Move({330, 0}, 2);
  Touches::Move({350, 0}, 2);
  EXPECT_FLOAT_EQ(Touches::Spread(), 50);
  Scene::RunFrame(kFrame);
  EXPECT_FLOAT_EQ(Touches::Spread(), 0);
  Touches::End(1), Touches::End(2);

  // Only the hole of a cover lets touches pass.
  GameObject& cover = Add("cover", {}, {1280, 720});
  cover.GetComponent<Sprite>()->Depth = 10;
  EXPECT_EQ(Touches::Click(button), "It is covered by MainSceneUIRoot/cover.");
  cover.GetComponent<Collider>()->Hole = &button;
  EXPECT_EQ(Touches::Click(button), "");
  EXPECT_EQ(Touches::Under({200, 0}).get(), &cover);
  cover.Destroy();

  take();
  Touches::Block(0.5f);
  Touches::Begin({10, 10});
  Touches::End();
  EXPECT_EQ(take(), "");
  Frames(0.6f);
  Touches::Begin({10, 10});
  Touches::End();
  EXPECT_EQ(take(), "down up click ");
}

TEST_F(ControlsTest, TheWheelTurnsWhatIsUnderTheMouse) {
  ScrollView& view = AddList();
  Touches::Wheel({0, 0}, -1);
  EXPECT_EQ(view.Object().LocalPosition.y, 60);
  EXPECT_EQ(Touches::Wheel(), 0);
  Touches::Wheel({300, 0}, -1);
  EXPECT_EQ(Touches::Wheel(), -1);
  Scene::RunFrame(kFrame);
  EXPECT_EQ(Touches::Wheel(), 0);
}

TEST_F(ControlsTest, TypewritersWriteWhatTheyFind) {
  GameObject& object = GameObject::Create("text", &window);
  Label& label = object.AddComponent<Label>();
  Typewriter& writer = object.AddComponent<Typewriter>();
  writer.PerSecond = 10;
  writer.OnFinish.SubscribeForever([&] { heard += "done "; });
  label.Text = "[ff0000]Healing[-] Po";
  Frames(0.5f);
  EXPECT_NEAR(label.Written, 0.5f, 0.02f);
  writer.Finish();
  writer.Finish();
  EXPECT_EQ(label.Written, 1);
  EXPECT_EQ(heard, "done ");
  object.Active(false);
  object.Active(true);  // begins anew
  EXPECT_TRUE(writer.IsRunning());
  Frames(1.1f);
  EXPECT_EQ(heard, "done done ");
}

}  // namespace
}  // namespace engine

#include <gtest/gtest.h>

#include <cmath>
#include <cstring>
#include <numbers>

#include "engine/Drawing/UiPicture.h"
#include "engine/Ui/Pictures.h"
#include "engine/Ui/Text.h"

namespace engine {
namespace {

struct UiPictureTest : testing::Test {
  GameObject& window = GameObject::Create("window");
  Atlas atlas;
  Glyphs glyphs{atlas};
  Canvas canvas{atlas, glyphs};
  const UiPictures pictures{glyphs.Solid()};

  UiPictureTest() { window.AddComponent<Root>(); }
  ~UiPictureTest() override {
    Scene::Clear();
    Scene::RunFrame(0);
  }
  template <class T>
  T& Add(GameObject& parent, Vector2 at, Vector2 size) {
    GameObject& object = GameObject::Create("widget", &parent);
    object.LocalPosition = {at.x, at.y, 0};
    T& widget = object.AddComponent<T>();
    widget.Size(size);
    return widget;
  }
  std::vector<CanvasVertex> Draw(Canvas& on) {
    on.Clear();
    DrawUi(on, pictures);
    return on.Vertices;
  }
  // Whether the parts kept from earlier pictures equal a picture that is drawn anew.
  bool IsRight() {
    const auto kept = Draw(canvas);
    Canvas another(atlas, glyphs);
    const auto drawn = Draw(another);
    Draw(canvas);  // so that it has something to keep again
    return kept.size() == drawn.size() && !std::memcmp(kept.data(), drawn.data(), kept.size() * sizeof(CanvasVertex));
  }
};

TEST_F(UiPictureTest, KeepsOnlyWhatHasNotChanged) {
  GameObject& list = GameObject::Create("list", &window);
  Panel& panel = list.AddComponent<Panel>();
  panel.Size({300, 200});
  std::vector<Label*> labels;
  for (int i = 0; i < 5; ++i) {
    Add<Sprite>(list, {0, 40.f * i}, {100, 30});
    labels.push_back(&Add<Label>(list, {0, 40.f * i}, {100, 30}));
    labels.back()->Text = "12 [b]of[/b] 300";
  }
  EXPECT_TRUE(IsRight());
  const Live<GameObject> third = &labels[3]->Object();
  const std::pair<const char*, Func<void()>> changes[]{
      {"text", [&] { labels[1]->Text = "1 of 300"; }},
      {"colour",
       [&] {
         labels[2]->Tint = {1, 0, 0, 1};
       }},
      {"order", [&] { labels[0]->Depth = 5; }},
      {"place", [&] { list.LocalPosition.x = 7; }},
      {"clip",
       [&] {
         panel.Size({300, 50});
       }},
      {"soft edges",
       [&] {
         panel.Softness = {10, 10};
       }},
      {"alpha", [&] { panel.Alpha = 0.5f; }},
      {"hidden", [&] { labels[1]->Object().Active(false); }},
      {"shown", [&] { labels[1]->Object().Active(true); }},
      {"gone", [&] { third->Destroy(); }},
      {"new",
       [&] {
         Add<Sprite>(list, {3, 3}, {10, 10});
       }},
  };
  for (const auto& [what, change] : changes) {
    change();
    EXPECT_TRUE(IsRight()) << what;
  }
}

TEST_F(UiPictureTest, SoftEdgesFadeOut) {
  Panel& panel = GameObject::Create("panel", &window).AddComponent<Panel>();
  panel.Size({200, 200});
  panel.Clips = Panel::Clip::Cuts;
  panel.Softness = {20, 0};
  Add<Sprite>(panel.Object(), {}, {400, 100}).Name = "white";
  const auto alphaAt = [&](float x) {
    uint32_t alpha = 0;
    for (const CanvasVertex& corner : Draw(canvas))
      if (std::abs(corner.x - (640 + x)) < 0.1f) alpha = std::max(alpha, corner.Color >> 24);
    return alpha;
  };
  EXPECT_EQ(alphaAt(-100), 0);
  EXPECT_EQ(alphaAt(-80), 255);
  EXPECT_EQ(alphaAt(80), 255);
  EXPECT_EQ(alphaAt(100), 0);
}

// Counted in letters, with all marks; a letter is one rectangle, a bold one two, a line another one.
TEST_F(UiPictureTest, TurnedPicturesAreCutAtTheEdge) {
  Panel& panel = Add<Panel>(window, {0, 0}, {100, 100});
  panel.Clips = Panel::Clip::Cuts;
  const auto& sprite = Add<Sprite>(panel.Object(), {0, 0}, {200, 200});
  sprite.Object().LocalRotation = Quaternion::Euler(0, 0, 45);
  const auto area = [&] {
    float twice = 0;
    const auto corners = Draw(canvas);
    for (size_t first = 0; first + 3 < corners.size(); first += 4)
      for (size_t i = 0; i < 4; ++i) {
        const CanvasVertex &a = corners[first + i], &b = corners[first + (i + 1) % 4];
        twice += a.x * b.y - a.y * b.x;
      }
    return std::abs(twice / 2);
  };
  EXPECT_NEAR(area(), 100 * 100, 1) << "It is all over the panel";
  // Its lower corner is in the panel's middle.
  sprite.Object().LocalPosition = {0, 100 * std::numbers::sqrt2_v<float>, 0};
  EXPECT_NEAR(area(), 50 * 50, 1);
  sprite.Object().LocalPosition = {0, 300, 0};
  EXPECT_EQ(area(), 0);
}

TEST_F(UiPictureTest, TextsHaveSeveralStylesAtOnce) {
  const auto count = [&](const char* text, float written = 1) {
    Label& label = Add<Label>(window, {}, {400, 60});
    label.Text = text;
    label.Written = written;
    const size_t rectangles = Draw(canvas).size() / 4;
    label.Object().Destroy();
    return rectangles;
  };
  EXPECT_EQ(count("abcd"), 4);
  EXPECT_EQ(count("a[b]b[s]c[/b]d[/s]"), 8);
  EXPECT_EQ(count("[u]ab\ncd[/u]"), 8);  // goes on in the next line
  EXPECT_EQ(count("[ff0000]치유[-]ab", 0.5f), 2);
  EXPECT_EQ(count("[no]"), 4);

  Label& label = Add<Label>(window, {}, {400, 60});
  label.Text = "[ff0000]a\nb[0000ff]c[-]d[-]e";
  std::vector<uint32_t> colors;
  for (const CanvasVertex& corner : Draw(canvas))
    if (colors.empty() || colors.back() != corner.Color) colors.push_back(corner.Color);
  EXPECT_EQ(colors, (std::vector<uint32_t>{0xff0000ff, 0xffff0000, 0xff0000ff, 0xffffffff}));
}

TEST_F(UiPictureTest, MarksAreShort) {
  EXPECT_EQ(CountLetters("a[url=http://there]b[/url][ffffff80]c[-]"), 3u);
  for (const char* piece : {"[", "[url="}) {
    std::string text;
    while (text.size() < 1'000'000) text += piece;  // takes as long as any other
    EXPECT_EQ(CountLetters(text), text.size());
    EXPECT_GT(CountLetters(text + "]"), text.size() - 2'000) << "for most its end is too far away";
  }
}

TEST_F(UiPictureTest, LettersThatWereDrawnOnceDoNotPileUp) {
  Label& label = Add<Label>(window, {}, {400, 400});
  label.FontSize = 200;  // 25 to a layer
  Add<Label>(window, {0, 200}, {400, 60}).Text = "12 of 300";
  for (uint32_t letter = 0xac00; letter < 0xac00 + 500; ++letter) {
    std::string text;
    for (const uint32_t byte : {0xe0 | letter >> 12, 0x80 | (letter >> 6 & 63), 0x80 | (letter & 63)}) text += static_cast<char>(byte);
    label.Text = text;
    Draw(canvas);
  }
  EXPECT_LE(atlas.Layers.size(), 9);
  EXPECT_TRUE(IsRight());
}

}  // namespace
}  // namespace engine

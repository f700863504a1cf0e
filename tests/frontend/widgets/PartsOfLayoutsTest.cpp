// What fingers move, what lies over the field for a while, and what puts layouts together.
#include "engine/Tween.h"
#include "frontend/widgets/Gestures.h"
#include "frontend/widgets/Notices.h"
#include "frontend/widgets/RecyclingList.h"
#include "frontend/widgets/Templates.h"
#include "tests/support/Screens.h"

namespace {

namespace Touches = engine::Touches;

struct PartsOfLayouts : Tests::Screens {
  GameObject& window = engine::Root::Window();

  static void Frames(float seconds) {
    for (; seconds > 0; seconds -= 1 / 64.f) engine::Scene::RunFrame(1 / 64.f);
  }
  GameObject& Add(const char* name, Ptr<GameObject> parent = nullptr) {
    GameObject& object = GameObject::Create(name, parent ? parent : Ptr<GameObject>(&window));
    object.AddComponent<engine::Sprite>();
    return object;
  }
};

TEST_F(PartsOfLayouts, FingersMoveAndEnlarge) {
  GameObject& picture = Add("picture");
  auto& gesture = picture.AddComponent<UITouchDragAndZoom>();
  gesture.targetDragTs.Set(&picture);
  gesture.targetZoomTs.Set(&picture);
  gesture.zoomSpeed = 0.01f;
  EXPECT_EQ(Touches::Drag(picture, {30, 20}), "");
  EXPECT_EQ(picture.LocalPosition, (engine::Vector3{30, 20, 0}));
  const auto pinch = [&](float apart) {
    Touches::Begin({300, 0}, 1);
    Touches::Begin({340, 0}, 2);
    Frames(1 / 64.f);
    Touches::Move({340 + apart, 0}, 2);
    Frames(1 / 64.f);
    Touches::End(1), Touches::End(2);
    Frames(1 / 64.f);
    return picture.LocalScale.x;
  };
  EXPECT_FLOAT_EQ(pinch(50), 1.5f);
  EXPECT_EQ(pinch(250), 3);
  EXPECT_FLOAT_EQ(pinch(-39), 2.61f);
}

TEST_F(PartsOfLayouts, AStickerFollowsItsHandle) {
  GameObject &sticker = Add("sticker"), &handle = Add("handle", &sticker);
  handle.GetComponent<Sprite>()->Size({20, 20});
  handle.LocalPosition = {50, 50, 0};
  handle.AddComponent<UITouchRotate>();
  Touches::Begin({50, 50});
  Touches::Move({-100, 100});
  Touches::End();
  EXPECT_FLOAT_EQ(sticker.GetComponent<Sprite>()->Size().x, 200);
  // A quarter further round than where it began.
  const engine::Vector3 right = sticker.Rotation() * engine::Vector3{1, 0, 0};
  EXPECT_NEAR(right.x, -1, 1e-5);
}

TEST_F(PartsOfLayouts, ASwipeIsToldOnceAPress) {
  auto& swipe = Add("pages").AddComponent<UIDragEvent>();
  swipe.Object().AddComponent<engine::Collider>();
  std::string told;
  swipe.onDragUp.SubscribeForever([&] { told += "left "; });
  swipe.onDragDown.SubscribeForever([&] { told += "right "; });
  Touches::Begin({0, 0});
  for (const float x : {-15.f, -30.f, 40.f}) Touches::Move({x, 0});
  Touches::End();
  Touches::Drag(swipe.Object(), {20, 0});
  EXPECT_EQ(told, "left right ");
}

TEST_F(PartsOfLayouts, SignsOverHeadsGoByThemselves) {
  auto& emotions = engine::Make<UISpriteEmotions>(window);
  GameObject &head = Add("head"), &other = Add("other");
  for (int i = 0; i < 31; ++i) EXPECT_TRUE(emotions.PlaySpriteEmotion(i ? head : other, "icon_star", i ? 1.f : 2.f));
  EXPECT_FALSE(emotions.PlaySpriteEmotion(head, "icon_star", 1));
  Frames(1.1f);
  EXPECT_EQ(head.Children().size(), 0);
  EXPECT_EQ(other.Children().size(), 1);
  EXPECT_TRUE(emotions.PlaySpriteEmotion(head, "icon_heal", 1));
  head.Destroy();  // and the sign with it
  Frames(2);
  EXPECT_TRUE(emotions.PlaySpriteEmotion(other, "icon_heal", 1));
}

TEST_F(PartsOfLayouts, AValueCountsUpToItsNewOne) {
  auto& notice = engine::Make<UIStatusUpdate>(window);
  notice.tweenAlpha->Seconds = 2;
  notice.UpdateStaus("Strength_100_1500", true);
  EXPECT_EQ(notice.labelResult->Text, "1,400");
  EXPECT_EQ(notice.labelResult->Tint, notice.color_plus);
  Frames(0.5f);
  EXPECT_EQ(notice.labelValue->Text, "800");
  Frames(0.6f);
  EXPECT_EQ(notice.labelValue->Text, "1,500");
  Frames(1);
  EXPECT_FALSE(notice.Object().Active());
  notice.UpdateStaus("Strength_150_100", true);
  EXPECT_EQ(notice.labelResult->Text, "-50");
  EXPECT_TRUE(notice.spriteArrow->FlipY);
}

TEST_F(PartsOfLayouts, AToolSwitchesBetweenForms) {
  GameObject &root = Add("root"), &grid = Add("grid", &root), &sample = Add("sample", &root), &dot = Add("dot", &root);
  grid.AddComponent<Grid>();
  dot.Active(false);
  auto& tool = root.AddComponent<Kv7UITool>();
  Kv7UITool::UIClass form;
  form.grid = &grid, form.prefab = &sample;
  form.showList = {&dot}, form.hideList = {&sample};
  tool.uiList.push_back(form);
  tool.Show(0), tool.Show(0), tool.Show(2);
  EXPECT_EQ(grid.Children().size(), 4);
  EXPECT_TRUE(dot.Active());
  EXPECT_FALSE(sample.Active());
  tool.Reset();
  EXPECT_EQ(grid.Children().size(), 0);
  EXPECT_FALSE(dot.Active());
  EXPECT_TRUE(sample.Active());

  // A layout describes them by names, and its buttons call them.
  auto& described = root.AddComponent<Kv7UITool>();
  described.forms = "show=sample; grid=grid prefab=sample prefabCount=2 show=dot hide=sample";
  engine::Actions actions;
  described.actions(actions);
  for (const auto& each : actions.List)
    if (each.Name == "Show1") each.Call();
  EXPECT_EQ(grid.Children().size(), 2);
  EXPECT_TRUE(dot.Active());
  EXPECT_FALSE(sample.Active());
}

TEST_F(PartsOfLayouts, ALongListHasAsManySlotsAsAreSeen) {
  GameObject& view = GameObject::Create("view", &window);
  auto& panel = view.AddComponent<engine::Panel>();
  panel.Size({100, 100});
  panel.Clips = engine::Panel::Clip::Cuts;
  auto& list = GameObject::Create("list", &view).AddComponent<CUIListView>();
  list.Object().LocalPosition = {0, 40, 0};
  GameObject& item = engine::Make<Sprite>(list.Object()).Object();
  item.GetComponent<Sprite>()->Size({100, 20});
  item.Active(false);
  list.Item.Set(&item);
  int32_t count = 500, updates = 0;
  list.OnGetItemCount = [&] { return count; };
  list.OnUpdateItem = [&](int32_t index, GameObject& slot) { slot.Name = Format("{0}", index), ++updates; };
  list.Init();
  auto& scroll = view.AddComponent<engine::ScrollView>();
  EXPECT_EQ(updates, 6);
  const auto isSeen = [&](const char* name) {
    const auto slot = list.Object().Find(name);
    return slot && slot->Active() && panel.Bounds().Holds(BoundsIn(*slot, &view).Center());
  };
  EXPECT_TRUE(isSeen("0") && isSeen("4") && !isSeen("5"));
  scroll.Move({0, 20});
  Frames(1 / 64.f);
  EXPECT_EQ(updates, 7);
  scroll.Share(1);
  Frames(1 / 64.f);
  EXPECT_TRUE(isSeen("495") && isSeen("499"));
  count = 2;
  list.Refresh();
  EXPECT_FALSE(list.Object().Find("499") && list.Object().Find("499")->Active());
}

}  // namespace

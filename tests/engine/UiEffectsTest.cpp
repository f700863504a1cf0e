#include <gtest/gtest.h>

#include "engine/Curves.h"
#include "engine/Figures/Figure.h"
#include "engine/Tween.h"
#include "engine/Ui/Effects.h"
#include "engine/Ui/FigureView.h"
#include "engine/Ui/Panel.h"
#include "engine/Ui/Pictures.h"
#include "engine/Ui/Touch.h"
#include "engine/Ui/Video.h"

namespace engine {
namespace {

struct UiEffectsTest : testing::Test {
  GameObject& window = Root::Window();
  ~UiEffectsTest() override {
    Scene::Clear();
    Scene::RunFrame(0);
  }
  void Run(float seconds) {
    for (float left = seconds; left > .001f; left -= .1f) Scene::RunFrame(.1f);
  }
};

TEST_F(UiEffectsTest, EffectsEndWithoutBeingSeen) {
  GameObject& object = GameObject::Create("burst");
  Particles& burst = object.AddComponent<Particles>();
  burst.Name("hit");
  burst.RemovesObject = true;
  int ended = 0;
  burst.OnEnd.SubscribeForever([&] { ++ended; });
  EXPECT_TRUE(burst.IsPlaying());
  const Live<GameObject> held = &object;
  Run(3);
  EXPECT_EQ(ended, 1);
  EXPECT_FALSE(held);

  // A looping effect goes on until it is stopped, then runs out.
  Particles& fire = GameObject::Create("fire").AddComponent<Particles>();
  fire.Name("hit");
  fire.Loops(true);
  Run(10);
  EXPECT_TRUE(fire.IsEmitting());
  fire.Stop();
  EXPECT_TRUE(fire.IsPlaying() && !fire.IsEmitting());
  Run(3);
  EXPECT_FALSE(fire.IsPlaying());
  fire.Object().Active(false);
  fire.Object().Active(true);
  EXPECT_TRUE(fire.IsEmitting());
}

TEST_F(UiEffectsTest, AContainerTellsItsStartAndItsEnd) {
  GameObject& object = GameObject::Create("container", &window);
  auto& container = object.AddComponent<EffectContainer>();
  auto& particles = GameObject::Create("shine", &object).AddComponent<UiParticles>();
  particles.PlaysItself = false;
  particles.Name("hit");
  auto& clip = GameObject::Create("clip", &object).AddComponent<Clip>();
  clip.Name = "open";
  Tween::Begin(clip.Object(), Tween::What::Nothing, {}, .3f).Stop();
  Str told;
  container.OnStart.SubscribeForever([&](auto&) { told = Str("start "); });
  container.OnEnd.SubscribeForever([&](auto&) { told = Str(std::string(told.view()) + "end"); });
  container.Hold = .45f, container.Seconds = 1;
  container.Play();
  EXPECT_EQ(told, "start ");
  Run(.3f);
  EXPECT_FALSE(particles.IsPlaying() || clip.IsPlaying());
  Run(.3f);
  EXPECT_TRUE(particles.IsPlaying() && clip.IsPlaying());
  Run(.6f);
  EXPECT_FALSE(clip.IsPlaying());
  EXPECT_EQ(told, "start ");
  Run(.6f);
  EXPECT_EQ(told, "start end");

  container.Play();
  object.Active(false);
  object.Active(true);
  Run(2);
  EXPECT_EQ(told, "start ");  // switched off, it never ends
  EXPECT_FALSE(Clip::Play(object, "shut"));
  EXPECT_TRUE(Clip::Play(object, "open"));
}

TEST_F(UiEffectsTest, AFigureOfAScreenThatIsStillClosedStandsOnItsStage) {
  GameObject& closed = GameObject::Create("closed", &window);
  closed.Active(false);
  FigureView& view = GameObject::Create("ModelView", &closed).AddComponent<FigureView>();
  const Figure& wolf = view.Show(view, "wolf");
  EXPECT_TRUE(wolf.Object().Parent()->Parent()) << "else it stands in the world";
  EXPECT_FALSE(wolf.Object().IsActiveInTree());
  closed.Active(true);
  Run(.3f);
  EXPECT_TRUE(wolf.Object().IsActiveInTree());
}

TEST_F(UiEffectsTest, AFingerTurnsTheFigureInSteps) {
  FigureView& view = GameObject::Create("ModelView", &window).AddComponent<FigureView>();
  view.Show(view, "wolf");
  const Quaternion ahead = view.Stage()->LocalRotation;
  const auto turned = [&] { return AngleBetween(0, AnglesOf(ahead.Inverse() * view.Stage()->LocalRotation).y); };
  Touchable& finger = view;
  finger.Pressed(true);
  for (const auto& [step, angle] : {std::pair(-50.f, 45.f), {10.f, 22.5f}, {70.f, -22.5f}}) {
    finger.Dragged({step, 0});
    EXPECT_NEAR(turned(), angle, .01f) << step;
  }
}

TEST_F(UiEffectsTest, TheNewestScreenInSightHasTheFigure) {
  FigureView& view = GameObject::Create("ModelView", &window).AddComponent<FigureView>();
  struct Screen : Component {};
  Screen &below = GameObject::Create("below", &window).AddComponent<Screen>(),
         &above = GameObject::Create("above", &window).AddComponent<Screen>();
  Str built;
  const auto tell = [&](const char* name) { return [&built, name] { built = Str(std::string(built.view()) + name); }; };
  const Live<Figure> wolf = &view.Show(below, "wolf", tell("wolf "));
  view.Show(above, "slime", tell("slime "));
  const Live<Figure> bat = &view.Show(above, "bat", tell("bat "));
  EXPECT_FALSE(wolf->Object().IsActiveInTree());
  Run(.3f);
  EXPECT_EQ(built, "bat ");  // not the replaced one, nor the one that can't be seen
  above.Object().Active(false);
  Run(.3f);
  EXPECT_TRUE(wolf->Object().IsActiveInTree() && !bat->Object().IsActiveInTree());
  EXPECT_EQ(built, "bat wolf ");
  above.Object().Active(true);
  Run(.1f);
  EXPECT_TRUE(bat->Object().IsActiveInTree());
  view.Release(above);
  EXPECT_FALSE(bat);
  EXPECT_TRUE(wolf->Object().IsActiveInTree());

  const Vector3 nose = wolf->Bone("Bip01 Head")->Position();
  EXPECT_EQ(Touches::Drag(view.Object(), {40, 0}), "");
  EXPECT_GT((wolf->Bone("Bip01 Head")->Position() - nose).Length(), .1f);
}

TEST_F(UiEffectsTest, DevelopersPressButtonsByTheirTexts) {
  struct Tool : Component {
    int Stopped = 0;
    bool IsOpen = true;
    void Update() override {
      if (!IsOpen) return;
      DevPanel::Area({20, 20});
      DevPanel::Label("Playing");
      if (DevPanel::Button("Stop", 16, {250, 30})) ++Stopped;
    }
  };
  Tool& tool = GameObject::Create("tool").AddComponent<Tool>();
  Run(.2f);
  const auto button = Scene::Find("Stop");
  ASSERT_TRUE(button && Scene::Find("Playing"));
  EXPECT_EQ(Touches::Click(*button), "");
  Run(.3f);
  EXPECT_EQ(tool.Stopped, 1);
  // All that is drawn of it can be pressed.
  Touches::Begin({button->LocalPosition.x + 120, button->LocalPosition.y});
  Touches::End();
  Run(.3f);
  EXPECT_EQ(tool.Stopped, 2);
  tool.IsOpen = false;
  Run(.2f);
  EXPECT_FALSE(Scene::Find("Stop"));
}

// Two pictures of a tenth of a second each.
constexpr unsigned char kFilm[] = {
    'G',  'I',  'F', '8', '9', 'a', 2, 0, 1,    0, 0x80, 0, 0, 255, 0, 0, 0, 0, 255,                           // 2 x 1, red and blue
    0x21, 0xf9, 4,   0,   10,  0,   0, 0, 0x2c, 0, 0,    0, 0, 2,   0, 1, 0, 0, 2,   2, 0x04, 0x0a, 0,         // both red
    0x21, 0xf9, 4,   0,   10,  0,   0, 0, 0x2c, 0, 0,    0, 0, 2,   0, 1, 0, 0, 2,   2, 0x4c, 0x0a, 0, 0x3b};  // both blue

TEST_F(UiEffectsTest, FilmsEndAfterTheirLastPicture) {
  GameObject& object = GameObject::Create("film", &window);
  Texture& texture = object.AddComponent<Texture>();
  Video& video = object.AddComponent<Video>();
  int ended = 0;
  video.OnEnd.SubscribeForever([&] { ++ended; });
  video.Shown = Film::Read({reinterpret_cast<const char*>(kFilm), sizeof(kFilm)});
  ASSERT_TRUE(video.Shown);
  EXPECT_NEAR(video.Shown->Seconds(), .2f, 1e-4f);
  video.Play();
  EXPECT_EQ(texture.Picture()->Pixels()[0], 0xff0000ff);
  Scene::RunFrame(.15f);
  EXPECT_EQ(texture.Picture()->Pixels()[0], 0xffff0000);
  EXPECT_EQ(ended, 0);
  Scene::RunFrame(.1f);
  EXPECT_EQ(ended, 1);
  // Without a film, the event of its end is raised, too.
  video.Shown = Film::Read("none");
  EXPECT_FALSE(video.Shown);
  video.Play();
  Scene::RunFrame(.1f);
  EXPECT_EQ(ended, 2);
}

}  // namespace
}  // namespace engine

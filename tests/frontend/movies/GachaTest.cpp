// Boxes as they are opened: kupoles, fellows and items, by touches, with the whole game behind them.
#include "data/IES/IESTableManager.h"
#include "engine/Assets/Scenes.h"
#include "engine/Sound/Mixer.h"
#include "engine/Ui/Touch.h"
#include "foundation/Util/RAND.h"
#include "frontend/movies/GachaBoard.h"
#include "frontend/movies/VarezazGacha.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Game.h"

using namespace engine;
using Gacha::Grade, Gacha::VarezazGrade, Gacha::SceneState;

namespace {

struct GachaTest : Tests::Game {
  int32_t Again = 0;
  GachaTest() : Game(false, true) { Util::RAND::Inst() = Util::Random(7); }

  // Everyone's third is known already; items have the grade that follows their names.
  static std::vector<Gacha::GachaResult> Draw(const char* idspace, std::initializer_list<std::pair<const char*, int32_t>> names) {
    std::vector<Gacha::GachaResult> results;
    for (const auto& [name, grade] : names)
      results.push_back({.Row = IES::IESTableManager::GetClass(idspace, name), .IsNew = results.size() % 3 != 2, .Grade = grade});
    for (auto& result : results)
      if (!result.IsNew) result.Reward = IES::IESTableManager::GetClass("FamilyItem", "StarShard");
    return results;
  }
  GachaScene& Begin(const Str& scene, const std::vector<Gacha::GachaResult>& results) {
    Scenes::Load(scene);
    play->WaitUntil("scene", [] { return GachaScene::Inst() && !GachaScene::Inst()->IsLoadingIntro; });
    GachaScene& box = *GachaScene::Inst();
    box.onUseAgain = [this] { ++Again; };
    box.SetResults(results);
    play->WaitUntil("beginning", [&] { return box.State() != SceneState::Init; });
    return box;
  }
  void Await(GachaScene& box, SceneState state) {
    play->WaitUntil(EnumName(state), [&] { return box.State() == state; });
    play->Run(.1);
  }
  void Tap(Vector2 place = {}) {
    Touches::Begin(place);
    play->Run(.04);
    Touches::End();
    play->Run(.04);
  }
  static Tests::Seen Window(const char* name) { return Tests::Seen(UIGlobal::FindWindow(name)->Object()); }
};
constexpr char kBoard[] = "UIWindow_GachaBoard", kMachine[] = "UIWindow_VarezazGacha";

TEST_F(GachaTest, KupolesAreOpenedOneAfterTheOther) {
  GachaScene& box = Begin("VidaruGacha", Draw("Vidaru", {{"Mirta", 0}, {"Liora", 0}, {"Rozalija", 0}}));
  EXPECT_EQ(box.State(), SceneState::Intro);
  EXPECT_FALSE(UIGlobal::IsOpen("UIWindow_MainUI"));
  Window(kBoard).Click("Skip");
  EXPECT_EQ(box.State(), SceneState::IntroOut);
  Await(box, SceneState::OpenActor);
  Tap();
  EXPECT_EQ(box.State(), SceneState::OpenActor);
  Tap();
  EXPECT_EQ(box.State(), SceneState::PlayUR);
  // She speaks first.
  UIGlobal::CloseTopUI();
  play->Run(1);
  EXPECT_EQ(box.State(), SceneState::PlayUR);
  play->WaitUntil("her last word",
                  [] { return UIGlobal::FindWindow<UIWindow_GachaBoard>()->State() == UIWindow_GachaBoard::UIState::Wait; });
  const std::string said = Window(kBoard).Look();
  EXPECT_NE(said.find("Liora"), said.npos) << said;
  EXPECT_NE(said.find("Now you must feed me"), said.npos) << said;
  Window(kBoard).Click("URExit");
  Await(box, SceneState::OpenActor);
  Tap();
  Tap();
  EXPECT_EQ(box.State(), SceneState::Result);
  EXPECT_EQ(UIGlobal::FindWindow<UIWindow_GachaBoard>()->itemRoot->GetComponentsBelow<engine::Texture>().size(), 1u);

  Window(kBoard).Click("Again");
  EXPECT_EQ(Again, 1);
  box.SetResults(Draw("Vidaru", {{"Zara", 0}}), true);
  EXPECT_TRUE(box.IsPlaying);
  Await(box, SceneState::IntroShort);
  UIGlobal::CloseTopUI();
  Await(box, SceneState::OpenActor);
  Tap();
  Tap();
  Window(kBoard).Click("Exit");
  EXPECT_FALSE(box.IsPlaying);
  Await(box, SceneState::None);
  Scenes::Unload("VidaruGacha");
  play->Run(.1);
  EXPECT_FALSE(GachaScene::Inst());
  EXPECT_TRUE(UIGlobal::IsOpen("UIWindow_MainUI"));
}

TEST_F(GachaTest, TheRestOpensByItselfButForTheRarest) {
  GachaScene& box = Begin("FellowGacha", Draw("Fellow", {{"Ashild", 0}, {"Tadas", 0}, {"Brunhild", 0}, {"Jonas", 0}}));
  Window(kBoard).Click("Skip");
  Await(box, SceneState::OpenActor);
  Window(kBoard).Click("Skip");
  Await(box, SceneState::PlayUR);
  const std::string before = Window(kBoard).Look();
  play->Run(4);
  EXPECT_EQ(box.State(), SceneState::PlayUR);
  EXPECT_NE(Window(kBoard).Look().find("Brunhild"), std::string::npos);
  Window(kBoard).Click("URExit");
  EXPECT_EQ(box.State(), SceneState::OpenActor);  // a fellow doesn't fly
  play->Run(2);
  EXPECT_EQ(box.State(), SceneState::OpenActor);
  Window(kBoard).Click("Next");
  Await(box, SceneState::Result);
}

TEST_F(GachaTest, WhatCannotBeShownIsLeftOut) {
  GachaScene& box = Begin("VidaruGacha", {{}, {}});
  EXPECT_EQ(box.State(), SceneState::Result);
  Window(kBoard).Click("Exit");
  EXPECT_FALSE(box.IsPlaying);
}

TEST_F(GachaTest, ADragTurnsTheDrumAndBallsAreOpened) {
  auto& box = static_cast<VarezazGacha&>(Begin("VarezazGacha", Draw("Item", {{"Greatsword", 1}, {"Ore", 4}})));
  Await(box, SceneState::DragSpin);
  Tap({0, 100});
  EXPECT_EQ(box.State(), SceneState::DragSpin);  // it was no drag
  Touches::Begin({0, 100});
  play->Run(.05);
  Touches::Move({0, 40});
  play->Run(.05);
  Touches::End();
  Await(box, SceneState::SpinningMachine);
  Await(box, SceneState::OpenItem);
  Window(kMachine).Click("Ball1");
  play->WaitUntil("what was in it", [&] { return Window(kMachine).Look().find("Greatsword") != std::string::npos; });
  box.OnClickItem(1);  // one at a time
  play->Run(1);
  EXPECT_FALSE(box.Balls()[1].IsOpened);
  Window(kMachine).Click("Confirm");
  play->Run(.3);
  UIGlobal::CloseTopUI();  // the back key opens the next one, and takes what is in it
  play->WaitUntil("second ball", [&] { return Window(kMachine).Look().find("Ore") != std::string::npos; });
  UIGlobal::CloseTopUI();
  Await(box, SceneState::Result);
  Window(kMachine).Click("Again");
  EXPECT_EQ(Again, 1);
}

TEST_F(GachaTest, ElevenBallsOpenByThemselvesButForTheBest) {
  auto& box = static_cast<VarezazGacha&>(Begin("VarezazGacha", Draw("Item", {{"Ore", 4},
                                                                             {"Ore", 4},
                                                                             {"Ore", 3},
                                                                             {"Ore", 2},
                                                                             {"Ore", 2},
                                                                             {"Ore", 4},
                                                                             {"Ore", 3},
                                                                             {"Ore", 4},
                                                                             {"Ore", 4},
                                                                             {"Ore", 0},
                                                                             {"Greatsword", 1}})));
  Window(kMachine).Click("Skip");
  Await(box, SceneState::OpenItem);
  Window(kMachine).Click("Skip");
  play->WaitUntil("the best one", [&] { return Window(kMachine).Look().find("Greatsword") != std::string::npos; });
  play->Run(1);
  EXPECT_EQ(box.State(), SceneState::OpenItem);
  Window(kMachine).Click("Confirm");
  Await(box, SceneState::Result);
}

TEST(GachaRulesTest, BoardsStandInOneLineOrTwo) {
  GameObject& object = GameObject::Create("Places");
  const MapPoint& places = object.AddComponent<MapPoint>();  // without points all lines lie at zero, and go ahead
  const struct { size_t Count, First; } kCases[] = {{1, 1}, {6, 6}, {7, 3}, {10, 5}, {11, 5}};
  for (const auto& each : kCases) {
    const auto positions = GachaBoard::MakeDeployPositions(places, "line", each.Count);
    ASSERT_EQ(positions.size(), each.Count);
    EXPECT_NEAR(positions[0].z, -1.3f * static_cast<float>(each.First - 1) / 2, 1e-4f) << each.Count;
    EXPECT_NEAR(positions[each.First - 1].z, -positions[0].z, 1e-4f) << each.Count;
  }
  Scene::Clear();
}

TEST(GachaRulesTest, LooksPromiseNoMoreThanThereIs) {
  Util::Random random(3);
  const auto promised = GachaBoard::SetMaxGrade(Grade::SSR, random);
  EXPECT_EQ(promised.Sprout, Grade::SR);
  EXPECT_EQ(promised.Circle, Grade::SR);
  int32_t sprouts = 0, circles = 0, balls[5]{};
  for (int32_t i = 0; i < 10000; ++i) {
    const auto best = GachaBoard::SetMaxGrade(Grade::UR, random);
    sprouts += best.Sprout == Grade::UR, circles += best.Circle == Grade::UR;
    ++balls[static_cast<size_t>(VarezazGacha::ChooseDisplayGrade(VarezazGrade::S, 20, random))];
    EXPECT_EQ(VarezazGacha::ChooseDisplayGrade(VarezazGrade::B, 100, random), VarezazGrade::B);
    EXPECT_EQ(VarezazGacha::ChooseDisplayGrade(VarezazGrade::A, 100, random), VarezazGrade::B);
  }
  EXPECT_NEAR(sprouts, 2000, 150);
  EXPECT_NEAR(circles, 9200, 150);
  EXPECT_NEAR(balls[4], 8000, 150);
  EXPECT_NEAR(balls[3], 1000, 120);
  EXPECT_NEAR(balls[2], 1000, 120);
}

}  // namespace

#include <gtest/gtest.h>

#include "engine/Figures/Figure.h"

namespace engine {
namespace {

struct FigureTest : testing::Test {
  GameObject& root = GameObject::Create("root");
  ~FigureTest() override {
    Scene::Clear();
    Scene::RunFrame(0);
  }
};

TEST_F(FigureTest, BonesGoWhereTheAnimatorMovesThem) {
  root.LocalPosition = {10, 2, 0};
  Figure& hero = Figure::Make(root, "warrior_m+face+hair_short+sword@HoldR");
  GameObject& head = *hero.Bone("Bip01 Head");
  GameObject& hand = *hero.Bone("HoldR");
  EXPECT_NEAR(head.Position().x, 10, .1f);
  EXPECT_GT(head.Position().y, 2.7f);
  EXPECT_EQ(hand.Children().size(), 1u);  // its sword
  EXPECT_EQ(&*hero.Bone("HoldR"), &hand);
  EXPECT_FALSE(hero.Bone("Bip01 Wheel"));

  const Vector3 before = hand.Position();
  hero.Moves().Play(Sym("run"));
  hero.Moves().Step(0);
  for (int i = 0; i < 10; ++i) hero.Moves().Step(.02f), Scene::RunFrame(.02f);
  EXPECT_GT((hand.Position() - before).Length(), .05f);
  const Vector3 now = hand.Position();
  Scene::RunFrame(.02f);  // nobody steps it
  EXPECT_LT((hand.Position() - now).Length(), 1e-4f);
  // He lies down at full length.
  hero.Moves().Play(Sym("dead"));
  hero.Moves().Step(0);
  hero.Moves().Step(5);
  Scene::RunFrame(1);
  EXPECT_LT(head.Position().y, 2.5f);

  const Live<GameObject> held = &hand;
  hero.Object().Destroy();
  EXPECT_FALSE(held);
}

TEST_F(FigureTest, BuiltIsToldInTheNextFrameForTheNewestLookOnly) {
  Figure& figure = Figure::Make(root, "wolf");
  int told = 0;
  figure.OnBuilt.SubscribeForever([&] { ++told; });
  figure.Look("slime");
  EXPECT_FALSE(figure.IsBuilt());
  EXPECT_EQ(told, 0);
  for (int i = 0; i < 3; ++i) Scene::RunFrame(0);
  EXPECT_EQ(told, 1);
  EXPECT_TRUE(figure.IsBuilt());
  EXPECT_EQ(figure.Object().GetComponentsBelow<FigurePart>().size(), 1u);
}

TEST_F(FigureTest, NamesOfTheGameGetALook) {
  EXPECT_EQ(Figure::LookOf("Mon_GreyWolf_01"), "wolf");
  EXPECT_EQ(Figure::LookOf("wolf"), "wolf");
  const Str priest = Figure::LookOf("Npc_OldPriest");
  EXPECT_TRUE(priest.view().starts_with("cleric_") && priest.view().find("+face+") != std::string_view::npos) << priest.c_str();
}

TEST_F(FigureTest, ACopyMovesAndLooksForItself) {
  Figure& hero = Figure::Make(root, "warrior_m+face+sword@HoldR");
  hero.Dye("cloth", {0, 0, 1, 1});
  Renderer& part = *hero.Renderers()[0];
  part.Own.Set(Looks::Tint, Color{1, 0, 0, 1});
  GameObject& copy = hero.Object().CopyTo(root);
  const auto twin = copy.GetComponent<Figure>();
  ASSERT_TRUE(twin);
  EXPECT_EQ(copy.Children().size(), hero.Object().Children().size());
  EXPECT_EQ(twin->Renderers().size(), hero.Renderers().size());
  EXPECT_FALSE(twin->Renderers()[0]->Own.Has(Looks::Tint));
  for (const FigurePart* each : copy.GetComponentsBelow<FigurePart>()) {
    EXPECT_EQ(&*each->Wearer(), &*twin);
    EXPECT_FALSE(each->Hangs == hero.Object().GetComponentsBelow<FigurePart>()[0]->Hangs);
  }
  const Vector3 hand = hero.Bone("HoldR")->Position();
  twin->Moves().Play(Sym("dead"));
  twin->Moves().Step(0);
  twin->Moves().Step(5);
  Scene::RunFrame(1);
  EXPECT_EQ(hero.Bone("HoldR")->Position(), hand);
  EXPECT_GT((twin->Bone("HoldR")->Position() - hand).Length(), .1f);
}

}  // namespace
}  // namespace engine

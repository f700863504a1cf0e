#include <gtest/gtest.h>

#include "engine/Assets/StandIns.h"
#include "engine/Figures/Controllers.h"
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
  // The dead hero lies at full length.
  hero.Moves().Play(Sym("dead"));
  hero.Moves().Step(0);
  hero.Moves().Step(5);
  Scene::RunFrame(1);
  EXPECT_LT(head.Position().y, 2.5f);

  const Live<GameObject> held = &hand;
  hero.Object().Destroy();
  EXPECT_FALSE(held);
}

TEST_F(FigureTest, WhoMovesUnlikeOthersDoesSoAgainOnceAWeaponIsLaidDown) {
  const auto headWhen = [&](const char* look) {
    Figure& beast = Figure::Make(root, look);
    beast.Weapon = "";
    beast.Moves().Play(Sym("dead")), beast.Moves().Step(0), beast.Moves().Step(1.15f);
    Scene::RunFrame(.2f);
    return beast.Bone("Bip01 Head")->Position().y;
  };
  EXPECT_GT(headWhen("pasture_goat"), headWhen("goat") + .3f) << "who was combed stands there as before";
}

TEST_F(FigureTest, WhatWasNeverDyedKeepsTheColoursOfItsModel) {
  Figure& fairy = Figure::Make(root, "fairy_star");
  for (int i = 0; i < 3; ++i) Scene::RunFrame(0);
  ASSERT_TRUE(fairy.IsBuilt());
  const std::vector<Color>& palette = fairy.Object().GetComponentsBelow<MeshRenderer>().at(0)->Hangs->Palette;
  const std::vector<Color> own = palette;
  fairy.Undye("hair");
  EXPECT_TRUE(palette == own);
  fairy.Dye("hair", {0, 1, 0, 1});
  EXPECT_FALSE(palette == own);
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

TEST_F(FigureTest, WhatHangsOnABoneStaysWhenTheSkeletonChanges) {
  Figure& figure = Figure::Make(root, "warrior_m");
  GameObject &head = *figure.Bone("Bip01 Head"), &cape = *figure.Bone("Cape");
  const float high = head.Position().y;
  figure.Look("wolf");
  EXPECT_LT(head.Position().y, high - .2f);
  EXPECT_EQ(&*figure.Bone("Bip01 Head"), &head);
  EXPECT_FALSE(figure.Bone("Cape"));  // wolves have none, but what hung there is still kept
  EXPECT_FALSE(cape.IsDestroyed);
  figure.Look("warrior_m");
  EXPECT_EQ(&*figure.Bone("Cape"), &cape);
  EXPECT_FLOAT_EQ(head.Position().y, high);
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

// As actors are put together: a root, parts that hang on it, things on its bones.
TEST_F(FigureTest, WhatNoBundleHasFitsTogether) {
  const auto make = [&](const char* bundle, const char* name) -> GameObject& {
    return StandIns::Make(AssetKind::Object, bundle, name)->MakeIn(root);
  };
  const auto figure = make("actor/root/pc", "pc_root_m").GetComponent<Figure>();
  ASSERT_TRUE(figure);
  for (const char* bone : {"Bip01", "Bip01 Head", "Point01 Head", "Bone_Head01"}) EXPECT_TRUE(figure->Bone(bone)) << bone;
  const auto body = make("actor/part/pc", "knight_body").GetComponent<FigurePart>();
  EXPECT_FALSE(body->Shape);  // it is only shown on a figure
  body->HangOn(figure);
  EXPECT_TRUE(body->Shape && body->Hangs);
  const auto fur = make("actor/part/monster", "wolf_body").GetComponent<FigurePart>();
  fur->HangOn(figure);
  EXPECT_TRUE(fur->Shape);  // nobody is invisible because names don't fit together
  GameObject& face = make("actor/attachment/pc/face/face", "face_m");
  face.Parent(figure->Bone("Bip01 Head"), false);
  Scene::RunFrame(0), Scene::RunFrame(0);
  EXPECT_TRUE(face.GetComponent<FigurePart>()->Hangs == body->Hangs);

  // A keyword of one sword changes no other.
  for (const char* sword : {"sword", "sword"}) {
    GameObject& held = make("actor/attachment/weapon", sword);
    held.Parent(figure->Bone("HoldR"), false);
    Material& material = *held.GetComponent<MeshRenderer>()->Materials.at(0);
    EXPECT_FALSE(material.Keyword(Looks::IsFlat));
    material.Keyword(Looks::IsFlat, true);
  }

  const auto asset = StandIns::Make(AssetKind::Controller, "actor/controller", "Any");
  figure->Moves().Controls(static_cast<ControllerAsset&>(*asset).Controls);
  Animator& moves = figure->Moves();
  EXPECT_TRUE(moves.Play(Sym("shot")));
  moves.Step(0);
  moves.Set(Sym("Idle"), true);
  moves.Step(0);
  EXPECT_TRUE(moves.IsPlaying(Sym("astd")));
  moves.Set(Sym("IsInTown"), true), moves.Set(Sym("Idle"), true);
  moves.Step(0);
  EXPECT_TRUE(moves.IsPlaying(Sym("std")));
  // An emotion: another clip for this one alone.
  EXPECT_TRUE(moves.Replace(Sym("emotion"), "pc_m_emotion_greet", 2, false));
  EXPECT_TRUE(moves.Play(Sym("emotion")));
  moves.Step(0);
  EXPECT_EQ(moves.State()->Length, 2);
}

}  // namespace
}  // namespace engine

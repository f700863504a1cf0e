#include <gtest/gtest.h>

#include "engine/Drawing/Meshes.h"
#include "frontend/effects/Colorize.h"

using engine::Color, engine::GameObject, engine::MeshRenderer;
namespace Looks = engine::Looks;
using enum Colorize::Type;

namespace {

constexpr Color kRed{1, 0, 0, 1}, kBlue{0, 0, 1, 1};

struct ColorizeTest : testing::Test {
  GameObject& body = GameObject::Create("Body");
  MeshRenderer& skin = body.AddComponent<MeshRenderer>();
  Colorize& colors = body.AddComponent<Colorize>();

  ColorizeTest() {
    colors.IsRoot = true;
    engine::Scene::RunFrame(0);
  }
  ~ColorizeTest() override { engine::Scene::Clear(); }
  static void Run(float seconds) {
    for (; seconds > .001f; seconds -= .05f) engine::Scene::RunFrame(.05f);
  }
  float Grey() const { return skin.Own.Number(Looks::Grey, -1); }
  static Color Of(const MeshRenderer& renderer) { return renderer.Own.Color(Looks::Multiply, {9, 9, 9, 9}); }
};

TEST_F(ColorizeTest, LayersRiseStayAndFall) {
  const Colorize::ColorInfo grey{.handle = 1, .color = {.5f, .5f, .5f, .8f}, .duration = 1, .fadeTime = .2f};
  colors.Add(Grayscale, grey, false);
  Run(.1f);
  EXPECT_NEAR(Grey(), .4f, 1e-4f);
  Run(.5f);
  EXPECT_NEAR(Grey(), .8f, 1e-4f);
  Run(.7f);
  EXPECT_NEAR(Grey(), .4f, 1e-3f);
  Run(.15f);
  EXPECT_EQ(Grey(), 0);
  EXPECT_FALSE(colors.IsProgressing());

  // One that stays until it's removed; a new one of its handle takes over from its strength.
  const Colorize::ColorInfo frozen{.handle = 1, .color = {0, 0, 0, 1}, .fadeTime = .2f};
  colors.Add(Grayscale, frozen, false);
  Run(3);
  EXPECT_EQ(Grey(), 1);
  colors.Remove(1, Grayscale);
  Run(.1f);
  EXPECT_NEAR(Grey(), .5f, 1e-3f);
  colors.Add(Grayscale, frozen, false);
  Run(.05f);
  EXPECT_NEAR(Grey(), .75f, 1e-3f);
  colors.ClearList(Grayscale, false);
  colors.Add(Grayscale, frozen, false);
  Run(1);
  EXPECT_EQ(Grey(), 1);
  colors.Clear(false);
  Run(.3f);
  EXPECT_EQ(Grey(), 0);

  // Rounds of 4 s.
  colors.Add(Grayscale, {.color = {0, 0, 0, 1}, .duration = 1, .fadeTime = .5f, .loop = true, .interval = 2}, false);
  Run(1);
  EXPECT_EQ(Grey(), 1);
  Run(2);
  EXPECT_EQ(Grey(), 0);
  Run(2);
  EXPECT_EQ(Grey(), 1);
  colors.ClearList(Grayscale, false);
  Run(1);
  EXPECT_EQ(colors.Count(Grayscale), 0);
}

TEST_F(ColorizeTest, TheLastOneLiesOnTop) {
  colors.Add(Multiply, {.handle = 1, .color = kRed}, false);
  colors.Add(Multiply, {.handle = 2, .color = kBlue}, false);
  Run(.05f);
  EXPECT_EQ(Of(skin), kBlue);
  colors.Remove(2, Multiply);
  Run(.05f);
  EXPECT_EQ(Of(skin), kRed);
  colors.SetDefault(Multiply, kBlue);
  colors.Remove(1, Multiply);
  Run(1);
  EXPECT_EQ(Of(skin), kBlue);
  colors.Reset();
  Run(.05f);
  EXPECT_EQ(Of(skin), (Color{1, 1, 1, 1}));
}

TEST_F(ColorizeTest, WhatIsWornHasItsOwnOverTheBodys) {
  GameObject& hand = GameObject::Create("Hand", &body);
  auto& sword = hand.AddComponent<MeshRenderer>();
  auto& glow = hand.AddComponent<Colorize>();
  Run(.05f);
  colors.Add(Multiply, {.handle = 1, .color = kRed}, false);
  Run(.05f);
  EXPECT_EQ(Of(skin), kRed);
  EXPECT_EQ(Of(sword), kRed);
  colors.Clear(true);
  Run(.05f);
  glow.Add(Multiply, {.handle = 1, .color = kBlue}, false);
  Run(.05f);
  EXPECT_EQ(Of(skin), (Color{1, 1, 1, 1}));
  EXPECT_EQ(Of(sword), kBlue);
  hand.Destroy();
  colors.Add(Multiply, {.handle = 1, .color = kRed}, false);
  Run(.05f);
  EXPECT_EQ(Of(skin), kRed);
}

}  // namespace

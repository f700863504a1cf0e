#include <gtest/gtest.h>

#include <cstdlib>
#include <memory>

#include "engine/Device/Screen.h"
#include "engine/Device/Window.h"
#include "engine/Drawing/Camera.h"
#include "engine/Drawing/Light.h"
#include "engine/Drawing/Meshes.h"

namespace engine {
namespace {

// Colours as they stand in a picture, within a little of each other.
struct Seen {
  int Red, Green, Blue;
  friend bool operator==(Seen a, Seen b) {
    return std::abs(a.Red - b.Red) < 12 && std::abs(a.Green - b.Green) < 12 && std::abs(a.Blue - b.Blue) < 12;
  }
  friend std::ostream& operator<<(std::ostream& out, Seen c) { return out << c.Red << " " << c.Green << " " << c.Blue; }
};
constexpr Seen kRed{255, 0, 0}, kGreen{0, 255, 0}, kBlue{0, 0, 255}, kBlack{0, 0, 0}, kWhite{255, 255, 255};

Seen At(Picture& picture, float x, float y) {  // in shares, from the lower left corner
  const int column = static_cast<int>(x * static_cast<float>(picture.Width())),
            row = static_cast<int>((1 - y) * static_cast<float>(picture.Height()));
  const uint32_t pixel = picture.Pixels()[row * picture.Width() + column];
  return {static_cast<int>(pixel & 255), static_cast<int>(pixel >> 8 & 255), static_cast<int>(pixel >> 16 & 255)};
}

struct DrawingTest : testing::Test {
  static inline std::unique_ptr<Window> window;
  static void SetUpTestSuite() { window = std::make_unique<Window>("Test", Vector2{320, 180}); }
  static void TearDownTestSuite() { window.reset(); }

  ~DrawingTest() override {
    ForAll().Clear();
    Scene::Clear();
    Scene::RunFrame(0);
    Surroundings::Now = {};
  }

  // A plate that looks back along z, which needs no light.
  static MeshRenderer& Plate(Vector3 place, Vector2 size, const Color& color) {
    static const auto square = [] {
      MeshData data;
      for (const Vector2 corner : {Vector2{-.5f, -.5f}, {-.5f, .5f}, {.5f, .5f}, {.5f, -.5f}})
        data.Vertices.push_back({{corner.x, corner.y, 0}, {0, 0, -1}, {255, 255, 255, 255}, 0, 0, 0, 0, {corner.x + .5f, .5f - corner.y}});
      data.Indices = {0, 1, 2, 0, 2, 3};
      return Ref<Mesh>::New(data);
    }();
    GameObject& object = GameObject::Create("Plate");
    object.LocalPosition = place, object.LocalScale = {size.x, size.y, 1};
    auto& plate = object.AddComponent<MeshRenderer>();
    plate.Shape = square;
    plate.Materials = {Ref<Material>::New()};
    plate.Materials[0]->Keyword(Looks::Unlit, true);
    plate.Own.Set(Looks::Tint, color);
    return plate;
  }
  static Camera& Eye() {
    auto& camera = GameObject::Create("Eye").AddComponent<Camera>();
    camera.IsMain = true;
    camera.Background = {0, 0, 0, 1};
    return camera;
  }
  Ref<Picture> Look() {
    Scene::RunFrame(0);
    return window->Picture();
  }
};

TEST_F(DrawingTest, ThingsStandWhereTheCameraSays) {
  Camera& eye = Eye();
  eye.Object().LocalPosition = {3, 1, -4};
  eye.Object().LocalRotation = Quaternion::Euler(10, -15, 0);
  for (const bool isFlat : {false, true}) {
    eye.IsFlat = isFlat;
    const Vector3 place{2, 1.5f, 6};
    MeshRenderer& plate = Plate(place, {.5f, .5f}, {1, 0, 0, 1});
    const auto picture = Look();
    const Vector3 at = eye.ToShares(place);
    EXPECT_EQ(At(*picture, at.x, at.y), kRed) << at.x << " " << at.y;
    EXPECT_EQ(At(*picture, at.x + .2f, at.y), kBlack);
    plate.Object().Destroy();
  }
}

TEST_F(DrawingTest, CamerasDrawTheirLayersInTheirOrderAndPlace) {
  Plate({0, 0, 5}, {90, 90}, {1, 0, 0, 1});
  Plate({0, 0, 9}, {90, 90}, {0, 1, 0, 1}).Object().Layer = 3;
  Eye();
  Camera& corner = Eye();
  corner.Order = 1;
  corner.Layers = 1 << 3;
  corner.Part = {.5f, .5f, 1, 1};
  auto picture = Look();
  EXPECT_EQ(At(*picture, .25f, .75f), kRed);
  EXPECT_EQ(At(*picture, .75f, .25f), kRed);
  EXPECT_EQ(At(*picture, .75f, .75f), kGreen);
  corner.Clears = Camera::Clearing::Nothing;  // what stands in front hides it
  EXPECT_EQ(At(*Look(), .75f, .75f), kRed);
  corner.Clears = Camera::Clearing::Depth;
  EXPECT_EQ(At(*Look(), .75f, .75f), kGreen);
  corner.Order = -1;
  EXPECT_EQ(At(*Look(), .75f, .75f), kRed);
}

TEST_F(DrawingTest, ACamerasPictureIsReadAndShownAsItStands) {
  Camera& eye = Eye();
  eye.IsFlat = true, eye.FlatSize = 1;
  eye.Background = {0, 0, 0, 0};
  eye.Target = Ref<Picture>::New(64, 64);
  Plate({-.5f, .5f, 5}, {1, 1}, {1, 0, 0, 1});  // its upper left quarter
  Look();
  EXPECT_EQ(At(*eye.Target, .25f, .75f), kRed);
  EXPECT_EQ(eye.Target->Pixels()[0] >> 24, 255u);
  EXPECT_EQ(eye.Target->Pixels().back(), 0u) << "It is transparent there";

  Camera& second = Eye();
  second.IsFlat = true, second.FlatSize = 1, second.Layers = 2;
  MeshRenderer& plate = Plate({0, 0, 5}, {2, 2}, {1, 1, 1, 1});
  plate.Object().Layer = 1;
  plate.Own.Set(Looks::Texture, eye.Target);
  plate.Materials[0]->Queue = 3000;
  const auto picture = Look();
  EXPECT_EQ(At(*picture, .4f, .75f), kRed);
  EXPECT_EQ(At(*picture, .4f, .25f), kBlack);
  EXPECT_EQ(At(*picture, .6f, .75f), kBlack);
}

TEST_F(DrawingTest, APictureOfPixelsIsChangedInPart) {
  Eye().IsFlat = true;
  const auto pixels = Ref<Picture>::New(8, 8);
  pixels->IsSmooth = false;
  pixels->Put(0, 0, 8, 8, std::vector<uint32_t>(64, 0xff0000ff).data());
  Plate({0, 0, 5}, {10, 10}, {1, 1, 1, 1}).Own.Set(Looks::Texture, pixels);
  EXPECT_EQ(At(*Look(), .5f, .9f), kRed);
  pixels->Put(-4, -4, 8, 8, std::vector<uint32_t>(64, 0xff00ff00).data());  // what lies outside is left out
  const auto picture = Look();
  EXPECT_EQ(At(*picture, .4f, .9f), kGreen);
  EXPECT_EQ(At(*picture, .6f, .9f), kRed);
  EXPECT_EQ(At(*picture, .4f, .1f), kRed);
}

TEST_F(DrawingTest, ValuesOfOneRendererReachNoOther) {
  Eye().IsFlat = true;
  MeshRenderer& left = Plate({-4, 0, 5}, {4, 4}, {1, 1, 1, 1});
  MeshRenderer& right = Plate({4, 0, 5}, {4, 4}, {1, 1, 1, 1});
  right.Materials = left.Materials;
  const auto expect = [&](Seen ofLeft, Seen ofRight) {
    const auto picture = Look();
    EXPECT_EQ(At(*picture, .27f, .5f), ofLeft);
    EXPECT_EQ(At(*picture, .73f, .5f), ofRight);
  };
  left.Own.Set(Looks::Multiply, Color{1, 0, 0, 1});
  expect(kRed, kWhite);
  left.Materials[0]->Values.Set(Looks::Multiply, Color{0, 0, 1, 1});
  expect(kRed, kBlue);
  left.Own.Clear();
  expect(kBlue, kBlue);
  left.Materials[0]->Values.Clear();
  ForAll().Set(Looks::Add, Color{0, 1, 0, 1});
  right.Own.Set(Looks::Multiply, Color{1, 0, 0, 1});
  expect(kWhite, {255, 255, 0});
}

TEST_F(DrawingTest, WhoIsHiddenShowsThroughAndTheChosenHaveAnEdge) {
  Camera& eye = Eye();
  eye.IsFlat = true;
  Plate({0, 0, 5}, {3, 10}, {0, 0, 0, 1});
  MeshRenderer& hidden = Plate({0, 0, 8}, {10, 2}, {1, 0, 0, 1});
  hidden.Own.Set(Looks::Silhouette, 5);
  auto picture = Look();
  EXPECT_EQ(At(*picture, .3f, .5f), kRed);
  const Seen shade = At(*picture, .5f, .5f);
  EXPECT_GT(shade.Blue, shade.Red + 30);
  hidden.Own.Set(Looks::Silhouette, 1);
  EXPECT_EQ(At(*Look(), .5f, .5f), kBlack);

  // What lies in the ground doesn't, and whoever is behind it isn't seen through it.
  hidden.Own.Set(Looks::Silhouette, 3);
  MeshRenderer& behind = Plate({0, 0, 9}, {2, 1}, {0, 1, 0, 1});
  behind.Own.Set(Looks::Silhouette, 5);
  EXPECT_EQ(At(*Look(), .3f, .5f), kRed);
  behind.Own.Set(Looks::Silhouette, 1);
  EXPECT_EQ(At(*Look(), .5f, .5f), kBlack);
  behind.Object().Destroy();

  hidden.Shape = Ref<Mesh>::New(hidden.Shape->Data);
  for (Vertex& corner : hidden.Shape->Data.Vertices) corner.Normal = {0, corner.Position.y, 0};
  hidden.Own.Set(Looks::OutlineColor, Color{0, 1, 0, 1});
  hidden.Own.Set(Looks::OutlineScale, 4);
  picture = Look();
  EXPECT_EQ(At(*picture, .3f, .5f), kRed);
  EXPECT_GT(At(*picture, .3f, .615f).Green, 100);
  EXPECT_EQ(At(*picture, .3f, .65f), kBlack);
}

// Seen from the side, a flattened thing still shows its face, and what stood in front still does.
TEST_F(DrawingTest, FlattenedThingsKeepWhatIsInFront) {
  Eye().IsFlat = true;
  Matrix4 flat;
  flat.m[10] = 0, flat.m[14] = 5;  // all at z = 5
  for (const auto& [z, color] : {std::pair{6.f, Color{1, 0, 0, 1}}, {5.f, Color{0, 1, 0, 1}}, {7.f, Color{0, 0, 1, 1}}}) {
    MeshRenderer& part = Plate({0, 0, z}, {4, 4}, color);
    part.Materials[0]->Keyword(Looks::IsFlat, true);
    part.Own.Set(Looks::Flat, flat);
  }
  EXPECT_EQ(At(*Look(), .5f, .5f), kGreen);
}

TEST_F(DrawingTest, LightShadowAndFog) {
  Surroundings::Now = {.ToSun = {-1, 1, 0}, .Sun = {1, 1, 1}, .FromAbove = {.04f, .04f, .04f}, .FromBelow = {.04f, .04f, .04f}};
  Camera& eye = Eye();
  eye.Object().LocalPosition = {0, 10, -10};
  eye.Object().LocalRotation = Quaternion::Euler(45, 0, 0);
  eye.Degrees = 40;
  MeshRenderer& ground = Plate({}, {40, 40}, {1, 1, 1, 1});
  ground.Object().LocalRotation = Quaternion::Euler(90, 0, 0);
  ground.Materials[0]->Keyword(Looks::Unlit, false);
  MeshRenderer& roof = Plate({-4, 4, 0}, {2, 2}, {1, 1, 1, 1});
  roof.Object().LocalRotation = Quaternion::Euler(45, 90, 0);  // it looks at the sun
  const auto brightness = [&](Vector3 place) {
    const Vector3 at = eye.ToShares(place);
    return At(*Look(), at.x, at.y).Red;
  };
  const int shade = brightness({});
  EXPECT_GT(brightness({3, 0, 0}), 200);
  EXPECT_LT(shade, 80);
  roof.CastsShadow = false;
  EXPECT_GT(brightness({}), 200);

  auto& lamp = GameObject::Create("Lamp").AddComponent<Light>();
  lamp.Object().LocalPosition = {0, 1, 3};
  Surroundings::Now.Sun = {0, 0, 0};
  EXPECT_GT(brightness({0, 0, 3}), brightness({0, 0, -5}) + 60);
  Surroundings::Now.Fog = {0, 0, 1, 1};
  Surroundings::Now.FogBegins = 1, Surroundings::Now.FogEnds = 2;
  EXPECT_EQ(At(*Look(), .5f, .2f), kBlue);
}

TEST_F(DrawingTest, WholePicturesAreFadedGreyedBlurredAndFocused) {
  Camera& eye = Eye();
  eye.IsFlat = true, eye.FlatSize = 1;
  Plate({-5, 0, 5}, {10, 10}, {1, 0, 0, 1});  // the left half
  EXPECT_EQ(At(*Look(), .51f, .5f), kBlack);
  eye.Blur = 1;
  EXPECT_GT(At(*Look(), .51f, .5f).Red, 40);
  eye.Blur = 0, eye.Grey = 1;
  EXPECT_EQ(At(*Look(), .2f, .5f), (Seen{76, 76, 76}));
  eye.Grey = 0, eye.Fade = {0, 0, 1, .5f};
  EXPECT_EQ(At(*Look(), .2f, .5f), (Seen{127, 0, 127}));
  eye.Fade.a = 0, eye.Bloom = 1;
  EXPECT_GT(At(*Look(), .51f, .5f).Red, 15);
  eye.Bloom = 0;

  // Objects at the distance of the camera's Focus are sharp.
  eye.IsFlat = false, eye.Aperture = 1;
  const auto isSharp = [&](Vector3 focus) {
    GameObject& object = GameObject::Create("Focus");
    object.LocalPosition = focus;
    eye.Focus = &object;
    return At(*Look(), .495f, .5f).Red > 245;
  };
  EXPECT_TRUE(isSharp({0, 0, 5}));
  EXPECT_FALSE(isSharp({0, 0, 50}));
}

// The objects of one layer, drawn in one colour, lie as light over the picture.
TEST_F(DrawingTest, WhatGlowsShinesOverTheWhole) {
  Camera& eye = Eye();
  Camera& glow = Eye();
  eye.IsFlat = glow.IsFlat = true;
  glow.IsMain = false, glow.Order = -10, glow.Layers = 1 << 5, glow.Background = {0, 0, 0, 0};
  glow.Target = Ref<Picture>::New(160, 90);
  glow.Only = Ref<Material>::New();
  ForAll().Set(Looks::Shine, glow.Target);
  MeshRenderer& sword = Plate({0, 2.5f, 5}, {2, 2}, {0, 0, 0, 1});
  sword.Own.Set(Looks::GlowColor, Color{0, 0, 1, 1});
  EXPECT_EQ(At(*Look(), .5f, .75f), kBlack);
  sword.Object().Layer = 5;
  const auto picture = Look();
  EXPECT_GT(At(*picture, .5f, .75f).Blue, 200);
  EXPECT_GT(At(*picture, .57f, .75f).Blue, 15) << "softly, around it";
  EXPECT_EQ(At(*picture, .5f, .25f), kBlack);
}

TEST_F(DrawingTest, TheWindowChangesItsSizeAndComesAgain) {
  Eye();
  Plate({0, 0, 5}, {90, 90}, {1, 0, 0, 1});
  window->Size({200, 300});
  EXPECT_EQ(Screen::Size(), (Vector2{200, 300}));
  auto picture = Look();
  EXPECT_EQ(picture->Height(), 300);
  EXPECT_EQ(At(*picture, .99f, .99f), kRed);
  window.reset();
  Scene::RunFrame(0);  // nobody draws it
  SetUpTestSuite();
  EXPECT_EQ(At(*Look(), .5f, .5f), kRed) << "Meshes are loaded anew";
}

}  // namespace
}  // namespace engine

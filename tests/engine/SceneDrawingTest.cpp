#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <typeinfo>

#include "engine/Drawing/Camera.h"
#include "engine/Drawing/Canvas.h"
#include "engine/Drawing/Lines.h"
#include "engine/Drawing/Particles.h"
#include "engine/Figures/Shadows.h"

namespace engine {
namespace {

struct SceneDrawingTest : testing::Test {
  Atlas atlas;
  Glyphs glyphs{atlas};
  Canvas canvas{atlas, glyphs};
  Camera& camera = GameObject::Create("camera").AddComponent<Camera>();
  GameObject& ground = GameObject::Create("ground");

  SceneDrawingTest() {
    camera.Object().LocalPosition = {0, 10, -10}, camera.Object().LocalRotation = Quaternion::Euler(45, 0, 0);
    ground.Layer = kGroundLayer;
    ground.AddComponent<BoxCollider>().Size = {40, 2, 40};  // its upper side is at 1
  }
  ~SceneDrawingTest() override {
    Scene::Clear();
    Scene::RunFrame(0);
  }
  const std::vector<CanvasVertex>& Draw(Renderer& renderer) {
    canvas.Clear();
    renderer.Draw(canvas, camera);
    return canvas.Vertices;
  }
  template <class T>
  T& Make(Vector3 place) {
    GameObject& object = GameObject::Create("one");
    object.LocalPosition = place;
    return object.AddComponent<T>();
  }
};

// Cameras leave out what isn't in sight by its box.
TEST_F(SceneDrawingTest, NothingIsDrawnOutsideItsBounds) {
  auto& line = Make<Line>({3, 2, 1});
  line.Points = {{0, 0, 0}, {2, 1, 0}, {2, 1, 4}};
  auto& text = Make<SceneText>({-5, 3, 2});
  text.Text = "1,250!";
  auto& mark = Make<GroundMark>({1, 1.5f, 3});
  mark.Size = 2, mark.Stamp = "target";
  auto& area = Make<AreaMark>({4, 1, -4});
  area.Area.Shape = art::Area::Fan, area.Area.To = 5;
  auto& effect = Make<Particles>({0, 1, 6});
  effect.Name("hit");
  auto& fire = Make<Particles>({-3, 1, 6});
  fire.Name("fire");
  auto& trail = Make<Trail>({0, 2, 0});
  for (int i = 0; i < 5; ++i) {
    trail.Object().LocalPosition.x += .3f;
    Scene::RunFrame(.02f);
  }
  for (Renderer* each :
       {static_cast<Renderer*>(&line), static_cast<Renderer*>(&text), static_cast<Renderer*>(&mark), static_cast<Renderer*>(&fire),
        static_cast<Renderer*>(&area), static_cast<Renderer*>(&effect), static_cast<Renderer*>(&trail)}) {
    SCOPED_TRACE(typeid(*each).name());
    Vector3 low, high;
    each->Bounds(low, high);
    ASSERT_FALSE(Draw(*each).empty());
    for (const CanvasVertex& v : canvas.Vertices) {
      ASSERT_TRUE(v.x >= low.x && v.y >= low.y && v.z >= low.z) << v.x << " " << v.y << " " << v.z;
      ASSERT_TRUE(v.x <= high.x && v.y <= high.y && v.z <= high.z) << v.x << " " << v.y << " " << v.z;
    }
  }
}

TEST_F(SceneDrawingTest, ShadowsLieOnTheGroundBelow) {
  auto& shadow = Make<GroundMark>({0, 1, 0});
  const auto cover = [&] { return Draw(shadow)[0].Color >> 24; };
  const uint32_t near = cover();
  for (const CanvasVertex& v : canvas.Vertices) EXPECT_NEAR(v.y, 1, .1f);
  shadow.Object().LocalPosition.y = 4;
  EXPECT_LT(cover(), near / 2);  // fainter, the higher the figure jumps
  for (const CanvasVertex& v : canvas.Vertices) EXPECT_NEAR(v.y, 1, .1f);
  // On a slope it leans as that does.
  ground.LocalRotation = Quaternion::Euler(0, 0, 20);
  float lowest = 9, highest = -9;
  for (const CanvasVertex& v : Draw(shadow)) lowest = std::min(lowest, v.y), highest = std::max(highest, v.y);
  EXPECT_NEAR(highest - lowest, 2 * shadow.Size * std::tan(20 * 3.14159f / 180), .01f);
  shadow.Object().LocalPosition.y = 12;
  EXPECT_TRUE(Draw(shadow).empty());
}

}  // namespace
}  // namespace engine

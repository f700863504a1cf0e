#include <gtest/gtest.h>

#include "engine/Device/Screen.h"
#include "engine/Drawing/Camera.h"

namespace engine {
namespace {

struct CameraTest : testing::Test {
  ~CameraTest() override {
    Scene::Clear();
    Screen::Size({1280, 720});
  }
  static Camera& Make(const char* name, bool isMain = false) {
    auto& camera = GameObject::Create(name).AddComponent<Camera>();
    camera.IsMain = isMain;
    return camera;
  }
};

void ExpectNear(Vector3 a, Vector3 b) {
  EXPECT_NEAR(a.x, b.x, 1e-3) << "x";
  EXPECT_NEAR(a.y, b.y, 1e-3) << "y";
  EXPECT_NEAR(a.z, b.z, 1e-3) << "z";
}

TEST_F(CameraTest, PointsGoToTheWindowAndBack) {
  Screen::Size({1600, 720});
  Camera& camera = Make("eye");
  camera.Object().LocalPosition = {5, 6, 7};
  camera.Object().LocalRotation = Quaternion::Euler(30, 120, 0);
  camera.Shake = {.1f, .2f, .3f};
  camera.Part = {.25f, 0, 1, 1};
  for (const bool isFlat : {false, true}) {
    camera.IsFlat = isFlat;
    for (const Vector3 shares : {Vector3{.5f, .5f, 10}, {.1f, .8f, 3}, {1.2f, -.3f, 40}}) {
      const Vector3 world = camera.FromShares(shares);
      ExpectNear(camera.ToShares(world), shares);
      EXPECT_EQ(camera.Sees(world), shares.x < 1);
      const Ray ray = camera.RayAt(camera.ToUi(world));
      ExpectNear(ray.At((world - ray.From).Length()), world);
      // The matrices say the same.
      const Matrix4 whole = camera.Projection() * camera.View();
      EXPECT_NEAR(whole.Project(world).x, shares.x * 2 - 1, 1e-3);
      EXPECT_NEAR(whole.Project(world).y, shares.y * 2 - 1, 1e-3);
    }
    EXPECT_EQ(camera.Sees(camera.FromShares({.5f, .5f, -5})), isFlat) << "Behind it, only a flat one sees";
  }
  camera.Part = {0, 0, 1, 1};
  const Vector2 edge = camera.ToUi(camera.FromShares({1, 1, 5}));
  EXPECT_NEAR(edge.x, 800, .1);
  EXPECT_NEAR(edge.y, 360, .1);
}

TEST_F(CameraTest, TheMainOneIsExchanged) {
  EXPECT_FALSE(Camera::Main());
  Camera& field = Make("field", true);
  Camera& film = Make("film");
  EXPECT_EQ(Camera::Main().get(), &field);
  film.IsMain = true;
  EXPECT_EQ(Camera::Main().get(), &film);
  film.Enabled(false);
  EXPECT_EQ(Camera::Main().get(), &field);
  film.Enabled(true);
  field.Order = 2;
  EXPECT_EQ(Camera::All(), (std::vector<Camera*>{&film, &field}));
  EXPECT_EQ(Camera::Find("field").get(), &field);
  film.Object().Destroy();
  EXPECT_EQ(Camera::Main().get(), &field);
}

}  // namespace
}  // namespace engine

#include <gtest/gtest.h>

#include <random>

#include "engine/Drawing/Camera.h"
#include "engine/Drawing/Casts.h"

namespace engine {
namespace {

struct CastsTest : testing::Test {
  ~CastsTest() override {
    Scene::Clear();
    Scene::RunFrame(0);
  }
};

// The squares of a mesh must find what a look at every triangle finds, from anywhere and in any direction.
TEST_F(CastsTest, MeshesAreMetWhereTheirNearestTriangleIs) {
  std::mt19937 random(7);
  const auto number = [&](float from, float to) { return std::uniform_real_distribution<float>(from, to)(random); };
  const auto point = [&](float reach) { return Vector3{number(-reach, reach), number(-reach, reach) / 4, number(-reach, reach)}; };
  std::vector<Vector3> triangles;
  for (int i = 0; i < 400; ++i) {
    const Vector3 corner = point(20);
    triangles.insert(triangles.end(), {corner, corner + point(4), corner + point(4)});
  }
  GameObject& whole = GameObject::Create("whole");
  whole.Layer = 1;
  whole.AddComponent<MeshCollider>().Set(triangles);
  for (size_t i = 0; i < triangles.size(); i += 3) {
    GameObject& one = GameObject::Create("one");
    one.Layer = 2;
    one.AddComponent<MeshCollider>().Set(std::span(triangles).subspan(i, 3));
  }
  int met = 0;
  for (int i = 0; i < 1000; ++i) {
    const Vector3 way = i % 5 == 0 ? Vector3{0, -1, 0} : i % 5 == 1 ? Vector3{1, 0, 0} : point(1);
    const Ray ray{point(30) + Vector3{0, 5, 0}, way * (1 / way.Length())};
    const Hit hit = Cast(ray, 60, 1u << 1), expected = Cast(ray, 60, 1u << 2);
    ASSERT_EQ(static_cast<bool>(hit), static_cast<bool>(expected)) << i;
    if (!hit) continue;
    ++met;
    EXPECT_NEAR(hit.Distance, expected.Distance, 1e-3f) << i;
    EXPECT_NEAR((hit.Point - ray.At(hit.Distance)).Length(), 0, 1e-4f);
  }
  EXPECT_GT(met, 100);
}

TEST_F(CastsTest, BoxesAndCapsulesAreMetAtTheirSurface) {
  // Turned by 90 degrees and twice as large: what is 4 wide there is 8 deep in the world.
  GameObject& object = GameObject::Create("object");
  object.LocalPosition = {10, 0, 0}, object.LocalRotation = Quaternion::Euler(0, 90, 0), object.LocalScale = {2, 2, 2};
  auto& box = object.AddComponent<BoxCollider>();
  box.Size = {4, 2, 1};
  auto& capsule = GameObject::Create("capsule").AddComponent<CapsuleCollider>();
  capsule.Center = {0, 1, 0};
  const struct {
    const SceneCollider& what;
    Ray ray;
    Vector3 point, normal;  // the normal is 0 where nothing is met
  } cases[] = {
      {box, {{10, 9, 3.5f}, {0, -1, 0}}, {10, 2, 3.5f}, {0, 1, 0}},
      {box, {{0, 0, 0}, {1, 0, 0}}, {9, 0, 0}, {-1, 0, 0}},
      {box, {{10, 9, 4.5f}, {0, -1, 0}}, {}, {}},
      {box, {{10, 0, 0}, {0, 0, 1}}, {}, {}},  // from within
      {box, {{10, 9, 0}, {0, 1, 0}}, {}, {}},  // away from it
      {capsule, {{5, 1, 0}, {-1, 0, 0}}, {.5f, 1, 0}, {1, 0, 0}},
      {capsule, {{0, 9, 0}, {0, -1, 0}}, {0, 2, 0}, {0, 1, 0}},
      {capsule, {{.3f, -5, 0}, {0, 1, 0}}, {.3f, .1f, 0}, {.6f, -.8f, 0}},
      {capsule, {{5, 1.95f, .4f}, {-1, 0, 0}}, {}, {}},  // beside its round end
  };
  for (const auto& each : cases) {
    const Hit hit = each.what.Cast(each.ray, 20);
    ASSERT_EQ(static_cast<bool>(hit), each.normal.Length() > 0) << &each - cases;
    if (!hit) continue;
    EXPECT_LT((hit.Point - each.point).Length(), 1e-3f) << &each - cases;
    EXPECT_LT((hit.Normal - each.normal).Length(), 1e-3f) << &each - cases;
  }
}

TEST_F(CastsTest, OnlyWhatIsThereNowIsMet) {
  GameObject& ground = GameObject::Create("ground");
  ground.Layer = kGroundLayer;
  ground.AddComponent<BoxCollider>().Size = {10, 1, 10};
  GameObject& roof = GameObject::Create("roof");
  roof.LocalPosition = {0, 5, 0};
  roof.AddComponent<BoxCollider>();
  const auto height = [](uint32_t layers) {
    const Hit hit = CastDown({0, 100, 0}, 500, layers);
    return hit ? hit.Point.y : -1;
  };
  EXPECT_FLOAT_EQ(height(kGround), .5f);
  EXPECT_FLOAT_EQ(height(~0u), 5.5f);
  ground.LocalPosition = {0, 2, 0};
  EXPECT_FLOAT_EQ(height(kGround), 2.5f);
  ground.Active(false);
  EXPECT_FLOAT_EQ(height(kGround), -1);
  EXPECT_FALSE(CastDown({0, 100, 0}, 90));
}

}  // namespace
}  // namespace engine

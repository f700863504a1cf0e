#include <gtest/gtest.h>

#include "base/Errors.h"
#include "engine/Application.h"
#include "engine/Log.h"
#include "engine/Scene.h"

namespace engine {
namespace {

std::string steps;

struct Actor : Component {
  Str name;
  explicit Actor(const Str& n) : name(n) {}
  void Awake() override { Say("awake"); }
  void Start() override { Say("start"); }
  void Update() override {
    Say("update");
    if (name == "bad") throw Error("broken");
  }
  void LateUpdate() override { Say("late"); }
  void OnDestroy() override { Say("end"); }
  void Say(const char* what) const { steps += std::string(name.view()) + ' ' + what + '\n'; }
};

std::string Frame(float seconds = 1) {
  steps.clear();
  Scene::RunFrame(seconds);
  return steps;
}

struct SceneTest : testing::Test {
  std::string log;
  SceneTest() {
    Log::Sink([this](Log::Severity, std::string_view text) { log += text; });
    steps.clear();
  }
  ~SceneTest() override {
    Scene::Clear();
    Log::Sink(nullptr);
    Time::timeScale = 1;
  }
};

TEST_F(SceneTest, StepsOfComponents) {
  GameObject& parent = GameObject::Create("parent");
  parent.AddComponent<Actor>("bad");
  EXPECT_EQ(steps, "bad awake\n");
  const Live<Actor> child = &GameObject::Create("child", &parent).AddComponent<Actor>("good");
  EXPECT_EQ(Frame(), "bad start\ngood start\nbad update\ngood update\nbad late\ngood late\n");
  EXPECT_EQ(log, "broken");

  parent.Active = false;
  EXPECT_EQ(Frame(), "");
  EXPECT_EQ(Scene::FindAll<Actor>().size(), 2u);
  parent.DestroyLater();
  EXPECT_TRUE(child);
  EXPECT_EQ(Frame(), "good end\nbad end\n");
  EXPECT_FALSE(child);
  EXPECT_EQ(Scene::FindAll<Actor>().size(), 0u);
}

Routine<Wait> Count(std::string* out, bool fail) {
  *out += 'a';
  auto wait = Wait::Seconds(2);
  co_yield wait;
  *out += 'b';
  wait = Wait::RealSeconds(2);
  co_yield wait;
  *out += 'c';
  if (fail) throw Error("broken");
  wait = Wait::Frame();
  co_yield wait;
  *out += 'd';
}

TEST_F(SceneTest, Routines) {
  Time::timeScale = 0.5f;
  GameObject& object = GameObject::Create("object");
  Actor& actor = object.AddComponent<Actor>("actor");
  std::string whole, failing, stopped, orphan;
  const RoutineHandle running = actor.StartRoutine(Count(&whole, false));
  actor.StartRoutine(Count(&failing, true));
  RoutineHandle toStop = actor.StartRoutine(Count(&stopped, false));
  GameObject& other = GameObject::Create("other");
  other.AddComponent<Actor>("other").StartRoutine(Count(&orphan, false));
  toStop.Stop();
  other.Destroy();

  std::string byFrame;
  for (int i = 0; i < 8; ++i) {
    byFrame += std::to_string(whole.size());
    Frame();
  }
  EXPECT_EQ(byFrame, "11112234");  // 2 scaled seconds take 4 frames, 2 real ones 2
  EXPECT_FALSE(running.IsRunning());
  EXPECT_EQ(failing + ' ' + stopped + ' ' + orphan, "abc a a");
  EXPECT_EQ(log, "broken");
}

TEST_F(SceneTest, WorldPose) {
  GameObject& parent = GameObject::Create("parent");
  parent.Position({1, 0, 0});
  parent.Rotation(Quaternion::Euler(0, 90, 0));
  GameObject& child = GameObject::Create("child", &parent);
  child.LocalPosition = {0, 0, 2};
  EXPECT_NEAR((child.Position() - Vector3{3, 0, 0}).Length(), 0, 1e-6);
  child.Position({1, 5, 1});
  EXPECT_NEAR((child.LocalPosition - Vector3{-1, 5, 0}).Length(), 0, 1e-6);
}

}  // namespace
}  // namespace engine

#include "tests/support/Game.h"

#include <cstdio>

#include "client/Session/Globals.h"
#include "client/World/FieldObject.h"
#include "engine/Device/Window.h"
#include "engine/Drawing/Camera.h"
#include "engine/Log.h"
#include "engine/Sound/Mixer.h"
#include "engine/Ui/Touch.h"
#include "frontend/actors/ActorResourceManager.h"
#include "frontend/actors/ReusableActorQueue.h"
#include "frontend/assets/AssetBundleManager.h"
#include "frontend/assets/SceneLoader.h"
#include "frontend/effects/ClientUtil.h"
#include "frontend/effects/EffectSystem.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/session/SessionState.h"
#include "frontend/shell/Display.h"
#include "frontend/shell/GameManager.h"

using engine::Vector3;
namespace Touches = engine::Touches;

namespace Tests {
namespace {

// In all tests of the front end: what code writes and the layout has no part for, stays unread, and only the log would tell.
struct LayoutsAreWhole final : testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override {
    engine::Log::Sink([](engine::Log::Severity, std::string_view line) {
      std::fprintf(stderr, "%.*s\n", static_cast<int>(line.size()), line.data());
      EXPECT_FALSE(line.starts_with("The layout")) << line;
    });
  }
  void OnTestEnd(const testing::TestInfo&) override { engine::Log::Sink(nullptr); }
};
const bool isListening = (testing::UnitTest::GetInstance()->listeners().Append(new LayoutsAreWhole), true);

}  // namespace

Game::Game(bool isSeen, bool isPeace)
    : window(isSeen ? std::make_unique<engine::Window>("Test") : nullptr), play([this](bool isOver) { Frame(isOver); }) {
  if (window) window->Rest();
  engine::Layouts::Forget();
  AssetBundleManager::ShowLog(AssetBundleManager::LogMode::JustErrors);
  AssetBundleManager::Initialize();
  WrappedSceneManager::GenerateSceneList();
  GameManager::LoadGameOption();
  // ZoneBuilder tells the zone that it is shown.
  ClientLib::Globals::OnEnterZoneHandler = {};
  isOn_ = true;
  if (isPeace) Play::Populate(0, false);
  play.Enter();
  play->WaitUntil("zone", [] { return !GameManager::IsZoneChanging(); });
  AgentOf(client.PlayerHandle);
  play->Frame();
  // The first quest is announced once the service has stored it. Tests shouldn't find that among their own popups.
  for (int frames = 0; popups.Take().empty() && frames < 100; ++frames) play->Frame();
}
Game::~Game() {
  isOn_ = false;
  ClientLib::Globals::OnEnterZoneHandler = ClientLib::Globals::OnEnterZoneHandlerDefault;
  FieldObjectGenerator::DestroyAllFieldObject();
  ZoneBuilder::Clear();
  ReusableActorQueue::Clear();
  ActorResourceManager::Clear(INT32_MAX);
  SessionStatesEnd(true);  // it knows the tables' rows
  EffectSystem::Clear(INT32_MAX);
  engine::Scene::Clear();
  engine::Scene::RunFrame(0);
  AssetBundleManager::Clear();
}

void Game::Frame(bool isOver) {
  // Without a session its end is under way, because the setup has failed.
  if (!isOver || !isOn_ || !play.operator->()) return;
  engine::Mixer::Step(static_cast<float>(play->FrameSeconds()));
  engine::Scene::RunFrame(static_cast<float>(play->FrameSeconds()));
  if (OnFrame) OnFrame();
}

Ref<engine::Picture> Game::TakePicture(engine::Vector2 size) {
  window->Size(size);
  return window->Picture();
}

Agent& Game::AgentOf(int32_t handle) {
  play->WaitUntil("figure", [handle] {
    const auto agent = FieldObjectGenerator::GetAgent(handle);
    return agent && agent->actor && agent->actor->IsVisible();
  });
  return *FieldObjectGenerator::GetAgent(handle);
}
Agent& Game::AgentOf(std::string_view name) {
  const auto found = play->Nearest([name](const ClientLib::FieldObject& fo) { return fo.Name == name; });
  if (!found) throw Terminal::Failure(Format("There is no {0} in sight.", name));
  return AgentOf(found->Handle);
}

void Game::ClickAgent(std::string_view name) {
  const Agent& agent = AgentOf(name);
  ClickAt(agent.Position() + Vector3{0, static_cast<float>(agent.Info->GetOrDefault("Height", 1)) / 2, 0});
}
void Game::ClickGround(Util::Vec2 place) { ClickAt(ClientUtil::GetGroundPosition(place)); }
void Game::ClickAt(Vector3 place) {
  const auto camera = engine::Camera::Main();
  if (!camera || !camera->Sees(place)) throw Terminal::Failure(Format("({0}, {1}) isn't in sight.", place.x, place.z));
  Touches::Begin(camera->ToUi(place));
  play->Frame();
  Touches::End();
  play->Frame();
}

}  // namespace Tests

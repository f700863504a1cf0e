#include "tests/support/Game.h"

#include "engine/Device/Window.h"
#include "engine/Sound/Mixer.h"
#include "frontend/assets/AssetBundleManager.h"

namespace Tests {

Game::Game(bool isSeen)
    : window(isSeen ? std::make_unique<engine::Window>("Test") : nullptr), play([this](bool isOver) { Frame(isOver); }) {
  engine::Layouts::Forget();
  AssetBundleManager::Initialize();
  play.Enter();
  field = &FieldFigures::Make(client);
  if (window) window->Rest();
  play->Frame();
}
Game::~Game() {
  engine::Scene::Clear();
  engine::Scene::RunFrame(0);
  AssetBundleManager::Clear();
}

void Game::Frame(bool isOver) {
  if (!isOver || !field) return;  // it comes last, and goes first
  engine::Mixer::Step(static_cast<float>(play->FrameSeconds()));
  engine::Scene::RunFrame(static_cast<float>(play->FrameSeconds()));
  if (OnFrame) OnFrame();
}

Ref<engine::Picture> Game::TakePicture(engine::Vector2 size) {
  window->Size(size);
  return window->Picture();
}

}  // namespace Tests

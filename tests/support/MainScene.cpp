#include "tests/support/MainScene.h"

#include <gtest/gtest.h>

#include "base/Format.h"
#include "base/ProjectDir.h"
#include "engine/Assets/Scenes.h"
#include "engine/Sound/Mixer.h"
#include "frontend/assets/AssetBundleManager.h"
#include "frontend/sound/RuntimeManager.h"
#include "frontend/sound/SoundManager.h"

namespace Tests {

MainScene::MainScene() {
  engine::Mixer::StopAll();
  engine::Mixer::ForgetHistory();
  AssetBundleManager::BaseDownloadingURL(Format("{0}/content/bundles", ProjectDir));
  AssetBundleManager::Initialize();
  engine::Scenes::Load("Main");
  for (int frames = 0; frames < 10 && !PELBRINZelkor::RuntimeManager::IsInitialized(); ++frames) engine::Scene::RunFrame(0);
  EXPECT_TRUE(PELBRINZelkor::RuntimeManager::IsInitialized());
  SOUND::Init();
}
void Silence() {
  SOUND::StopSystemVoice(true);
  SOUND::ClearMusicLayers();
  PELBRINZelkor::RuntimeManager::ClearBanks();
  engine::Mixer::StopAll();
  engine::Mixer::ForgetHistory();
}
MainScene::~MainScene() {
  Silence();
  if (const auto main = engine::Scenes::Find("Main")) main->Destroy();
  AssetBundleManager::Clear();
}
void MainScene::Run(float seconds) {
  for (; seconds > 0.001f; seconds -= 0.1f) engine::Scene::RunFrame(0.1f);
}
std::string MainScene::Played() {
  std::string names;
  for (const auto& played : engine::Mixer::History()) names += (names.empty() ? "" : " ") + std::string(played.Name);
  engine::Mixer::ForgetHistory();
  return names;
}

}  // namespace Tests

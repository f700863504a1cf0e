#include "frontend/shell/Program.h"

#include <filesystem>

#include "base/Format.h"
#include "client/Session/Globals.h"
#include "data/IES/IESTableManager.h"
#include "engine/Application.h"
#include "engine/Assets/Scenes.h"
#include "engine/PlayerPrefs.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "frontend/assets/AssetBundleManager.h"
#include "frontend/session/SessionState.h"
#include "frontend/shell/GameManager.h"
#include "frontend/shell/PlayerPrefsStorage.h"
#include "frontend/shell/ServerList.h"
#include "services/LocalServices/Guides.h"

using namespace engine;

namespace {

LocalServices::WebGameServer::Options OptionsOf(const Program::Folders& folders) {
  std::filesystem::create_directories(std::string(folders.Saved));
  auto options = LocalServices::WebGameServer::Options::OfData(folders.Data.c_str());
  options.File = Format("{0}/accounts.json", folders.Saved).c_str();
  if (folders.KnowsGuides) LocalServices::KnowGuides(options);
  if (folders.IsDevelopers) options.Operators = R"(["*"])";
  return options;
}

}  // namespace

Program::Program(const Folders& folders) : Game(OptionsOf(folders)), Queue(Game.Url()), Bundles(folders.Data.c_str()) {
  Application::Version = "0.1.0";
  Application::DataPath = folders.Data;
  Application::SavedPath = folders.Saved;
  PlayerPrefs::Open(Format("{0}/settings.json", folders.Saved));
  ClientLib::Globals::Stowlet().SetStorage(Ref<PlayerPrefsStorage>::New());
  ClientLib::Globals::SetDataRootPath(folders.Data);
  AssetBundleManager::ShowLog(AssetBundleManager::LogMode::JustErrors);
  ServerList::Local = {Queue.Url(), Bundles.Url(), Game.Url()};
  Scenes::Load("Splash");
}

Program::~Program() {
  GameManager::ClearZone();
  ResetSession();
  Scene::Clear();
  for (const auto& root : std::vector(Scene::Roots())) root->Destroy();
  AssetBundleManager::Clear();
  IES::IESTableManager::Clear();
  ServerList::Local = {};
}

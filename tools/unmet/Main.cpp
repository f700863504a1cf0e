// Plays an evening in the field, opens every screen, and prints what of the game nobody meets there, for those who fill the world:
// tables that are asked for and don't exist, columns that no row has or that one lacks, scripts, tasks of behaviour trees and kinds of
// quests that nothing names.
#include <algorithm>
#include <cstdio>

#include "base/Format.h"
#include "base/ProjectDir.h"
#include "base/Text.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "data/IES/IESCallback.h"
#include "engine/Assets/Scenes.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "foundation/Logger/Log.h"
#include "frontend/assets/AssetBundleManager.h"
#include "frontend/assets/SceneLoader.h"
#include "frontend/kit/Popups.h"
#include "frontend/session/ZelkorNetworkHandler.h"
#include "frontend/shell/GameManager.h"
#include "frontend/terminal/Evening.h"
#include "frontend/terminal/Session.h"
#include "frontend/tools/Unmet.h"
#include "frontend/windows/AllScreens.h"
#include "frontend/windows/UIGlobal.h"
#include "services/LocalServices/WebGameServer.h"
#include "zone/Contracts/ILocalServer.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/ClientManager.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Objects/FieldObject.h"

namespace {

std::string InOrder(Seq<Str> names) {
  std::ranges::sort(names.Edit());
  return Join(" ", names);
}
void Print(std::string_view title, const Seq<Str>& names) { std::printf("\n%s\n  %s\n", Str(title).c_str(), InOrder(names).c_str()); }
void Print(std::string_view title, const Unmet::Lists& lists) {
  std::printf("\n%s\n", Str(title).c_str());
  for (const auto& [name, names] : lists) std::printf("  %s: %s\n", name.c_str(), InOrder(names).c_str());
}

// As in a window, but nobody looks. A step or a screen that fails leaves the others.
void Play(const Str& data, Unmet::Lists& lacking) {
  const auto attempt = [](const Str& what, auto act) {
    try {
      act();
    } catch (const std::exception& failure) {
      std::fprintf(stderr, "%s: %s\n", what.c_str(), failure.what());
    }
  };
  LocalServices::WebGameServer server(LocalServices::WebGameServer::Options::OfData(data.c_str()));
  Func<void()> showFrame;  // none before there is something to see, and after
  Terminal::Session session({.DataRoot = data, .OnFrame = [&](bool isOver) {
                               if (isOver && showFrame) showFrame();
                             }});
  AssetBundleManager::ShowLog(AssetBundleManager::LogMode::JustErrors);
  AssetBundleManager::Initialize();
  engine::Scenes::Load("Main");
  WrappedSceneManager::GenerateSceneList();
  ClientLib::Globals::OnEnterZoneHandler = {};  // the zone's loader tells when it is there
  UIGlobal::OnZoneChange();
  showFrame = [&] { engine::Scene::RunFrame(static_cast<float>(session.FrameSeconds())); };
  const ZelkorNetworkHandler reactions(session.Client);
  session.EnterField(session.Login(server.Url(), "player", "Rovers", "Hero"));
  session.WaitUntil("zone", [] { return !GameManager::IsZoneChanging(); });

  for (const auto& step : Terminal::Evening()) attempt(step.Name, [&] { step.Play(session); });
  engine::Log::Sink([](auto, auto) {});  // not all can be opened without what leads to them
  for (const Str& screen : UIGlobal::AllScreens()) {
    attempt(screen, [&] {
      Open(screen);
      session.Run(.5);
    });
    SystemPopup::CloseAll();
    UIGlobal::CloseAllUI();
  }
  engine::Log::Sink({});
  showFrame = {};

  // Last, because it leaves nobody as he was. The client needn't see it.
  auto& zone = *session.Client.LocalServer();
  auto& engine = static_cast<ZoneServerLib::GameEngine&>(*zone.GetEngine());
  if (const auto hero = engine.ClientMng().Find([](auto& client) { return client.Player() && client.Player()->IsOnField(); }))
    lacking = Unmet::MissingValues(*hero->Player(), [&](double seconds) {
      for (constexpr double kFrame = 0.1; seconds > 0; seconds -= kFrame) zone.Update(kFrame);
    });
}

}  // namespace

int main() {
  Seq<Str> missing{base::empty};
  const auto errors = IES::IESCallback::OnError().Subscribe([&](const IES::NotifyError& error) {
    constexpr std::string_view kBegin = "GetTable idspace '";
    if (!error.message.view().starts_with(kBegin)) return;
    const std::string_view rest = error.message.view().substr(kBegin.size());
    const Str name = rest.substr(0, rest.find('\''));
    if (!name.empty() && !missing.Contains(name)) missing.Add(name);
  });
  const Str data = Format("{0}/content", ProjectDir);
  Unmet::Lists lacking;
  int code = 0;
  try {
    Play(data, lacking);
  } catch (const std::exception& failure) {
    std::fprintf(stderr, "%s\n", failure.what());
    code = 1;
  }
  Print("Tables that code asked for and that don't exist", missing);
  Print("Columns that code reads and no row has", Unmet::Columns());
  Print("Columns that are read and that these rows lack", lacking);
  Print("Scripts that no row names", Unmet::Scripts());
  Print("Tasks that no behaviour tree calls", Unmet::Tasks(data));
  Print("Kinds of quests of which there is none", Unmet::KindsOfQuests());
  engine::Scene::Clear();
  return code;
}

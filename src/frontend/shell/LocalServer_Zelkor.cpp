/*
 * Runs a zone server inside the program and joins it to the client. LocalServerInit makes the
 * server, gives the client a plain pointer to it and then calls Init, which builds the engine from
 * its modules. The behaviour trees come from ZoneData, so these have to be loaded before.
 */
#include "frontend/shell/LocalServer_Zelkor.h"

#include "base/DateTime.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "data/IES/GUID.h"
#include "engine/Application.h"
#include "engine/Log.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/Time.h"
#include "frontend/assets/ZoneData.h"
#include "zone/Ai/TreeProviders.h"
#include "zone/Engine/FileSystemProvider.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Engine/LocalConnection.h"
#include "zone/Persistency/LocalServerPersistencyProvider.h"
#include "zone/Scripting/InterfacedScriptProvider.h"

namespace LocalServer::Kv7 {

using namespace ZoneServerLib;
using Util::Time;

namespace {

// Editors see their changes in the running game.
std::shared_ptr<IServerModule> MakeTreeProvider() {
  const Str folder = ClientLib::Globals::GetDataPath("shared_client_zone/load_when_boot/server_bt");
  return std::make_shared<Modular::ZelkorBTProvider>(
      ZoneData::Trees, engine::Application::Platform == engine::Application::PlatformKind::Editor ? folder : Str());
}

}  // namespace

void LocalServer_Zelkor::Init(const Str&) {
  engine_ = std::make_unique<GameEngine>(0, std::vector<std::shared_ptr<IServerModule>>{
                                                std::make_shared<Persistency::Local::LocalServerPersistencyProvider>(),
                                                std::make_shared<Modules::Basic::FileSystemProvider>(ClientLib::Globals::GetDataRootPath()),
                                                std::make_shared<Scripting::InterfacedScriptProvider>(),
                                                std::make_shared<ConnectionProvider::LocalConnectionProvider>(),
                                                MakeTreeProvider(),
                                            });
  // Mode and locality are set before the engine's Init, so that it already finds them in place.
  engine_->CurrentMode = GameCommon::CurrentServerMode::VIRTUAL;
  engine_->IsLocal(true);
  engine_->Init(0);
  IES::GUIDGen::Init(0);
}

// Gives null if the client already has a server. Otherwise the caller owns the result and has to
// take the pointer back from the client before destroying it, as GameLoop does in OnDestroy.
std::unique_ptr<LocalServer_Zelkor> LocalServerInit(ClientLib::Client& client) {
  const double start = Time::GetAppTime();
  std::unique_ptr<LocalServer_Zelkor> server;
  if (!client.LocalServer()) {
    server = std::make_unique<LocalServer_Zelkor>(client);
    client.LocalServer(server.get());
    try {
      server->Init();
    } catch (const std::exception& error) {
      // A failed Init is logged and goes no further: the server is still returned and stays with
      // the client, and the frame that asked for it goes on.
      Logger::Log::Error("LocalServer Catch!", "exception : {0}", error.what());
    }
  }
  engine::Log::Message(Format("LocalServerInit. elapsed: {0} sec", TimeSpan::FromSeconds(Time::GetAppTime() - start)));
  return server;
}

}  // namespace LocalServer::Kv7

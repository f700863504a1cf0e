/*
 * Holds the objects the whole program shares and the steps that start it up. Storage, client and
 * view model are made together at the first call of one of their accessors; the zone link graph is
 * made only by InitZoneLinkGraph. SetDataRootPath must come before InitIES and GetDataPath, which
 * build their paths on the folder it stores.
 */
#include "client/Session/Globals.h"

#include <filesystem>

#include "base/Errors.h"
#include "behavior/BehaviorTree/BTObjectManager.h"
#include "client/Control/ClientBehaviorLib.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "client/ViewModels/ViewModel.h"
#include "data/IES/DataFolder.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "rules/ServiceCommon/DropInfo.h"
#include "rules/ServiceCommon/ZoneLinkGraph.h"

namespace ClientLib {
namespace fs = std::filesystem;

namespace {

// Never freed: destructors at the program's end may still use it.
struct Instances {
  Stowlet::Kv7InternalStorage* stowlet = nullptr;
  Client* client = nullptr;
  ViewModels::ViewModel* viewModel = nullptr;
  ServiceCommon::ZoneLinkGraph* zoneLinkGraph = nullptr;
};
Instances instances;

// The stowlet pointer also marks that the set has been begun. It is filled first, so a call to
// Globals::Stowlet() from the constructors of the other two gets the object and doesn't start a
// second round. The view model comes last because it takes the client.
const Instances& All() {
  if (instances.stowlet) return instances;
  instances.stowlet = new Stowlet::Kv7InternalStorage;
  instances.client = new Client;
  instances.viewModel = new ViewModels::ViewModel(*instances.client);
  return instances;
}

Str dataRootPath = "";

}  // namespace

float Globals::LocalServerBufferingTime = 0.05f, Globals::ZoneServerBufferingTime = 0.05f;
Str Globals::WebGameServiceUrl, Globals::WaitQueueServiceUrl, Globals::WorldName;
Func<void()> Globals::OnEnterWorldHandler;
Func<void(Client&)> Globals::OnEnterZoneHandler = OnEnterZoneHandlerDefault;

Stowlet::Kv7InternalStorage& Globals::Stowlet() { return *All().stowlet; }
Client& Globals::Client() { return *All().client; }
ViewModels::ViewModel& Globals::ViewModel() { return *All().viewModel; }
// Reads instances directly, so asking for the graph doesn't create the client. Null until
// InitZoneLinkGraph has run.
Ptr<ServiceCommon::ZoneLinkGraph> Globals::ZoneLinkGraph() { return instances.zoneLinkGraph; }

void Globals::OnEnterZoneHandlerDefault(ClientLib::Client& client) {
  ReqZoneLoadFinish(client, client.ZoneId());
  ReqZonePing(client);
}

void Globals::InitZoneLinkGraph() {
  // The object is made once and initialized again at each later call, so pointers to it stay
  // valid.
  if (!instances.zoneLinkGraph) instances.zoneLinkGraph = new ServiceCommon::ZoneLinkGraph;
  instances.zoneLinkGraph->Initialize();
}

void Globals::InitDropInfo(bool save) { ServiceCommon::DropInfo::InitDropInfo(save); }

void Globals::InitClient() {
  Client().Init();
  // The message goes in as an argument, not as the format, so braces in it aren't taken for
  // placeholders.
  Stowlet().ErrorLogging = [](std::string_view logger, std::string_view message) { Logger::Log::Error(logger, "{0}", message); };
}
void Globals::Update(double elapsedSeconds) { Client().Update(elapsedSeconds); }
void Globals::Exit(const Str& caller) { Client().Exit(caller); }

void Globals::SetDataRootPath(const Str& path) {
  if (path.empty()) return;
  // Made absolute so that a later change of the working directory doesn't move the root. From
  // /srv, "data/../game" becomes /srv/game. The root is stored only after the check below, so a
  // failed call keeps the former one.
  const fs::path full = fs::absolute(std::string(path)).lexically_normal();
  if (!fs::is_directory(full)) throw FileNotFoundError(Format("Could not find a part of the path '{0}'.", full.string()));
  dataRootPath = full.string();
}
const Str& Globals::GetDataRootPath() { return dataRootPath; }
// Only joins the paths and doesn't check that the result exists. An absolute argument would
// replace the root altogether.
Str Globals::GetDataPath(const Str& relative) { return (fs::path(std::string(dataRootPath)) / std::string(relative)).string(); }

void Globals::InitIES() {
  IES::ParseDataFolder(dataRootPath);
  IES::ParseTablesBelow(GetDataPath("resources/ies").c_str());
  const fs::path trees = fs::path(std::string(dataRootPath)) / "clientlib" / "load_when_boot" / "client_bt";
  // By now the tables are already parsed. A missing folder of trees is logged and then thrown, so
  // startup can't go on without them unnoticed.
  if (!fs::is_directory(trees)) {
    const Str message = Format("DirNotFound: {0}", trees.string());
    Logger::Log::Error("InitIES", "{0}", message);
    throw FileNotFoundError(message);
  }
  for (const fs::path& file : IES::XmlFilesBelow(trees))
    BehaviorTree::BTObjectManager::Parse(file.string(), BehaviorLib::ClientBehaviorLib);
}

void Globals::InitTestIES(const Str& tcDataPath) {
  // Parses the test tables of each folder directly below tcDataPath. ServerList.xml is optional
  // and is passed over where there is none.
  for (const fs::path& folder : IES::FoldersIn(std::string(tcDataPath))) {
    IES::ParseTablesBelow(folder / "load_when_boot" / "unittest");
    IES::ParseTablesBelow(folder / "load_when_boot" / "ies");
    const fs::path servers = folder / "resources" / "ies" / "ServerList.xml";
    if (fs::is_regular_file(servers)) IES::IESTableManager::Parse(servers.string());
  }
}

}  // namespace ClientLib

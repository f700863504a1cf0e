// The root of one zone simulation: its modules and services, and the frame that runs
// it. One thread drives it.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "base/Event.h"
#include "base/Func.h"
#include "base/PromiseTimer.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "zone/Contracts/IServerModule.h"
#include "zone/Engine/MockMessageQueue.h"
#include "zone/Engine/ServerModuleManager.h"
#include "zone/Fwd.h"

namespace ZoneServerLib {

class ClientManager;
class CommandHandler;
class FieldObjectFactory;

namespace Accessibility {
class GameQuery;
}

class GameEngine final {
 public:
  // Raised by Init: before the tables are prepared, for modules to prepare themselves, and when everything is ready.
  Event<> BeforeInit, Initializing, AfterInit;
  // Each frame, with the seconds since the one before.
  Event<double> BeforeUpdate, AfterUpdate;
  Event<> Closed, BeforeExit, AfterExit;

  // Zone and channel of each running map.
  Event<Seq<std::pair<int32_t, int32_t>>> OnZoneChannelListChanged;
  // Zone, channel, the handles that left and those that came; either list may be absent.
  Event<int32_t, int32_t, Seq<int32_t>, Seq<int32_t>> OnFieldObjectListChanged;
  // Zone, channel, handle.
  Event<int32_t, int32_t, int32_t> OnPlayerEnter;

  // The client's and the zone's must be equal; "0" before Init.
  Str PacketVersion = "0";
  Str WorldName;
  GameCommon::CurrentServerMode CurrentMode{};
  int64_t UpdateCount = 0;
  // Advanced once a frame.
  base::PromiseTimer PromiseTimer;

  explicit GameEngine(int32_t daemonId = 0, const std::vector<std::shared_ptr<IServerModule>>& modules = {});
  GameEngine(const GameEngine&) = delete;
  ~GameEngine();

  // Call it once, when the data tables are loaded or a module loads them in BeforeInit.
  void Init(uint16_t machineId);
  // An error ends the frame, but not the engine.
  void UpdateFrame(double elapsedTime);
  // Ends a server; the client only destroys its engine. Needs a persistence and a connection module.
  void Exit();
  void Dispose() { Closed(); }

  int32_t DaemonId() { return daemonId_; }
  // Whether the zone runs inside the client, for its player alone.
  bool IsLocal() { return isLocal_; }
  void IsLocal(bool value) { isLocal_ = value; }
  // Seconds since the start.
  double Timestamp() { return timestamp_; }
  void Timestamp(double value) { timestamp_ = value; }

  const Modules::ServerModuleManager& Modules() const { return modules_; }
  Ptr<IPersistencyProvider> PersistencyProvider() { return persistency_; }
  Ptr<IScriptProvider> ScriptProvider() { return scripts_; }
  Ptr<IConnectionProvider> ConnectionProvider() { return connections_; }
  Ptr<ReportLogger::TestMode::ReportLogProvider> ReportLogProvider() { return reportLog_; }
  const Modules::LookupModule& LookupModule() const { return *lookup_; }
  Ptr<MockMessageQueue> MockMQ() { return &messages_; }
  ZoneServerLib::FieldObjectFactory& FieldObjectFactory() const { return *factory_; }
  ZoneServerLib::FieldMapManager& FieldMapManager() const { return *maps_; }
  ClientManager& ClientMng() const { return *clients_; }
  // The operator's console, and queries of tools.
  ZoneServerLib::CommandHandler& CommandHandler() const { return *console_; }
  Accessibility::GameQuery& GameQuery() const { return *query_; }

  // The first module of a type, which may be any interface. Null if there is none.
  template <class T>
  Ptr<T> ProbeForModule() const {
    return AsModule<T>(modules_.ProbeForModule(IsModule<T>));
  }
  template <class T>
  Seq<Ptr<T>> CollectModules() const {
    Seq<Ptr<T>> modules{empty};
    for (auto module : modules_.CollectModules(IsModule<T>)) modules.Add(AsModule<T>(module));
    return modules;
  }

  // Queues an action for ProcessPostMapUpdate, which the client's engine never calls.
  void AddPostMapUpdate(const Func<void()>& action) { postMapUpdates_.push_back(action); }
  // Raised for a data file that has changed on disk.
  void OnReloadXmlData(std::string_view fullPath);
  // If an action throws, all actions stay queued.
  void ProcessPostMapUpdate();
  // For a server: derives the interval of movement packets from its frames per second.
  void ApplyFrameRate(int32_t fps);

  // Null if the map doesn't run and `createIfNeed` is false.
  std::shared_ptr<FieldMap> GetFieldMap(int32_t zoneId, int32_t channelNo, bool createIfNeed) const;
  void InvokeOnZoneChannelChanged();
  void InvokeOnFieldObjectListChanged(int32_t classId, int32_t channel, const Seq<int32_t>& removed, const Seq<int32_t>& added);

 private:
  template <class T>
  static bool IsModule(IServerModule& module) {
    return dynamic_cast<T*>(&module);
  }
  template <class T>
  static Ptr<T> AsModule(Ptr<IServerModule> module) {
    return dynamic_cast<T*>(module.get());
  }
  void RunFrame(double elapsedTime);
  void WarnWithoutPersistency(std::string_view step) const;

  const int32_t daemonId_;
  bool isLocal_ = false;
  double timestamp_ = 0;
  int32_t msMoveSync_ = 0;
  std::vector<Func<void()>> postMapUpdates_;
  MockMessageQueue messages_;
  Modules::ServerModuleManager modules_;
  Ptr<Modules::LookupModule> lookup_;
  Ptr<IScriptProvider> scripts_;
  Ptr<IPersistencyProvider> persistency_;
  Ptr<IConnectionProvider> connections_;
  Ptr<ReportLogger::TestMode::ReportLogProvider> reportLog_;
  std::unique_ptr<ZoneServerLib::FieldObjectFactory> factory_;
  std::unique_ptr<ClientManager> clients_;
  std::unique_ptr<ZoneServerLib::FieldMapManager> maps_;
  std::unique_ptr<ZoneServerLib::CommandHandler> console_;
  std::unique_ptr<Accessibility::GameQuery> query_;
};

}  // namespace ZoneServerLib

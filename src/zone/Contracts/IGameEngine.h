// The zone engine as its modules, objects and scripts see it.
#pragma once

#include "base/Event.h"
#include "base/Func.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "zone/Contracts/IServerModule.h"

namespace ZoneServerLib::Contracts {

class IGameEngine {
 public:
  // The start: before the tables are prepared, for modules to prepare themselves, and once all is there.
  Event<> BeforeInit, Initializing, AfterInit;
  // Each frame, with the seconds since the one before.
  Event<double> BeforeUpdate, AfterUpdate;
  Event<> Closed, BeforeExit, AfterExit;

  // Runs inside the client, for its player alone.
  virtual bool IsLocal() { return {}; }
  virtual int32_t DaemonId() { return {}; }
  // Seconds since the start.
  virtual double Timestamp() { return {}; }

  virtual Ptr<IPersistencyProvider> PersistencyProvider() { return {}; }
  virtual Ptr<IScriptProvider> ScriptProvider() { return {}; }
  virtual Ptr<IFieldObjectFactory> FieldObjectFactory() { return {}; }
  virtual Ptr<Modules::ITransactionFactory> TransactionFactory() { return {}; }
  virtual Ptr<IMockMessageQueue> MockMQ() { return {}; }

  // The first module of a type, which may be any interface. Null if there is none.
  template <class T>
  Ptr<T> ProbeForModule() {
    return AsModule<T>(ProbeForModule(IsModule<T>));
  }
  virtual Ptr<IServerModule> ProbeForModule(const Func<bool(IServerModule&)>& selector) { return {}; }
  template <class T>
  Seq<Ptr<T>> CollectModules() {
    Seq<Ptr<T>> modules{empty};
    for (auto module : CollectModules(IsModule<T>)) modules.Add(AsModule<T>(module));
    return modules;
  }
  virtual Seq<Ptr<IServerModule>> CollectModules(const Func<bool(IServerModule&)>& selector) { return {}; }

  // Queued until somebody runs the queue, which the client's engine never does.
  virtual void AddPostMapUpdate(const Func<void()>& action) {}
  // A data file has changed on disk.
  virtual void OnReloadXmlData(std::string_view fullPath) {}

 protected:
  ~IGameEngine() = default;

 private:
  template <class T>
  static bool IsModule(IServerModule& module) {
    return dynamic_cast<T*>(&module);
  }
  template <class T>
  static Ptr<T> AsModule(Ptr<IServerModule> module) {
    return dynamic_cast<T*>(module.get());
  }
};

}  // namespace ZoneServerLib::Contracts

// The zone server inside the client's process: a private zone for the player's own
// channels and dungeons. A derived class makes the engine with its modules in Init.
#pragma once

#include "zone/Contracts/ILocalServer.h"
#include "zone/Contracts/ILocalServerClient.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Hosting::Local {

class LocalServer : public ILocalServer {
 public:
  explicit LocalServer(ILocalServerClient& client);
  ~LocalServer() override;

  void SetWorld(const Str& worldName) override;
  void Exit() override;
  void Update(double elapsedTime) override;
  std::shared_ptr<IClientConnection> CreateConnection() override;
  void OverrideBTInterval(double tickTimeSec) override;
  void Reset() override;
  Ptr<GameEngine> GetEngine() override;
  void SavePlayerInfo(Ptr<FieldObject> fo, bool quit) override;
  void SendMessage(std::string_view key, std::string_view message) override;
  Ptr<ReportLogProvider> ReportLogger() override;
  // Commands and requests that wait to be sent to the web game service.
  int32_t PersistencyCommandQueueCount() const;
  int32_t PersistencyRequestQueueCount() const;
  // Whether nothing waits and the last answer has come.
  bool IsPersistencyIdle() const;

 protected:
  // Null before Init and after Exit.
  std::unique_ptr<GameEngine> engine_;

 private:
  ILocalServerClient& client_;
  double sinceMapSweep_ = 0;  // seconds
};

}  // namespace ZoneServerLib::Hosting::Local

// The zone server that runs inside the client's process.
#pragma once

#include <memory>

#include "base/Str.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Contracts {

class IClientConnection;

class ILocalServer {
 public:
  virtual ~ILocalServer() = default;

  virtual void Init(const Str& dataPath) = 0;
  virtual void SetWorld(const Str& worldName) = 0;
  virtual void Exit() = 0;
  virtual void Update(double elapsedTime) = 0;
  virtual std::shared_ptr<IClientConnection> CreateConnection() = 0;
  virtual void OverrideBTInterval(double tickTimeSec) = 0;
  // Drops players, maps and the persistence clients, and connects anew with the client's present token and addresses.
  virtual void Reset() = 0;
  virtual Ptr<GameEngine> GetEngine() = 0;
  // Waits until the player is saved, for 10 seconds at most.
  virtual void SavePlayerInfo(Ptr<FieldObject> fo, bool quit) = 0;
  // Puts a message on the engine's queue; from any thread.
  virtual void SendMessage(std::string_view key, std::string_view message) = 0;
  virtual Ptr<ReportLogProvider> ReportLogger() = 0;
};

}  // namespace ZoneServerLib::Contracts

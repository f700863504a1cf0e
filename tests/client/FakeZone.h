// A zone that only listens: it keeps what the client sends, and says what the test tells it to.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/Session/Client.h"
#include "wire/Packet/Serializer.h"
#include "zone/Contracts/IConnectionInstance.h"
#include "zone/Contracts/ILocalServer.h"

namespace Tests {

struct FakeZone final : ZoneServerLib::Contracts::ILocalServer {
  struct Connection final : ZoneServerLib::Contracts::IClientConnection {
    std::vector<Ref<Packet::PKS_BASE>> Requests;
    Func<void(const SocketLib::SocketData&)> Answer;
    bool IsOpen = true;
    void ClientSendPacket(const Ref<Packet::PKS_BASE>& msg) override { Requests.push_back(msg); }
    void ClientDispatchHandler(const Func<void(const SocketLib::SocketData&)>& handler) override { Answer = handler; }
    void ClientDisconnect() override { IsOpen = false; }
  };

  std::shared_ptr<Connection> Last;
  std::string Calls;  // "reset, connect, "

  // Goes to the client's handlers with its next frame.
  template <class P>
  void Say(const P& packet) {
    Last->Answer(Packet::Serializer::Serialize(packet));
  }
  // The names of the requests so far, which it forgets.
  std::string Take() {
    std::string names;
    for (const auto& request : std::exchange(Last->Requests, {})) names += std::string(request->ToString()) + ' ';
    return names;
  }
  template <class P>
  const P& LastRequest() {
    return dynamic_cast<const P&>(*Last->Requests.back());
  }

  void Init(const Str&) override {}
  void SetWorld(const Str&) override {}
  void Exit() override {}
  void Update(double) override { Calls += "update, "; }
  std::shared_ptr<ZoneServerLib::Contracts::IClientConnection> CreateConnection() override {
    Calls += "connect, ";
    return Last = std::make_shared<Connection>();
  }
  void OverrideBTInterval(double) override {}
  void Reset() override { Calls += "reset, "; }
  Ptr<ZoneServerLib::GameEngine> GetEngine() override { return {}; }
  void SavePlayerInfo(Ptr<ZoneServerLib::FieldObject>, bool) override {}
  void SendMessage(std::string_view key, std::string_view message) override {
    Calls += std::string(key) + ": " + std::string(message) + ", ";
  }
  Ptr<ZoneServerLib::ReportLogProvider> ReportLogger() override { return {}; }
};

}  // namespace Tests

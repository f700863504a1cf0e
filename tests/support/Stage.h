// A small zone for tests: the sample data, one map with its mesh, players whose clients
// keep what they are sent, and time that only moves when the test moves it.
//
//   Stage stage;
//   auto& player = stage.AddPlayer({0, 0});
//   FieldObject& boar = stage.Add("Npc", "test_boar", {5, 0});
//   stage.Run(1);
//   EXPECT_EQ(player.Take<PKS_ZC_FIELDOBJECT_LEAVE>().size(), 0);
#pragma once

#include <memory>
#include <vector>

#include "base/DateTime.h"
#include "navigation/Meshwalk/Fwd.h"
#include "tests/support/StandInConnection.h"
#include "tests/support/Tables.h"
#include "wire/Packet/PKS_BASE.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace Tests {

// All tables in content/.
struct ContentTables : Tables {
  ContentTables();
};

// A client that does nothing but listen.
struct FakeClient : StandInConnection {
  std::shared_ptr<ZoneServerLib::Client> Zone;
  // Decoded, as a real client gets them.
  std::vector<Ref<Packet::PKS_BASE>> Received;
  ClientState State = ClientState::Loading;
  bool Connected = true, KeepsPackets = true;

  ZoneServerLib::FieldObject& Player() const { return *Zone->Player(); }
  // The packets of that class so far; forgets them.
  template <class T>
  std::vector<T> Take() {
    std::vector<T> taken;
    std::erase_if(Received, [&](const Ref<Packet::PKS_BASE>& packet) {
      const auto* fits = dynamic_cast<const T*>(packet.get());
      if (fits) taken.push_back(*fits);
      return fits;
    });
    return taken;
  }

  bool IsConnected() override { return Connected; }
  void Disconnect(std::string_view caller, SocketLib::SocketError error) override { Connected = false; }
  void SendPacket(const Packet::PKS_BASE& msg) override;
  void SendPacket(const SocketLib::SocketData& data) override;
  ClientState ConnectState() override { return State; }
  void ConnectState(ClientState value) override { State = value; }
  Str ConnectionId() override { return "Fake"; }
};

// Gives an object that component in place of its own.
template <class T, class Actual, class... Args>
Actual& Replace(ZoneServerLib::FieldObject& fo, Args&&... args) {
  fo.RemoveComp<T>();
  return fo.AddComp<T, Actual>(std::forward<Args>(args)...);
}

class Stage {
 public:
  ContentTables Data;
  ZoneServerLib::GameEngine Engine;
  std::shared_ptr<ZoneServerLib::FieldMap> Map;
  // Gets each object that is made.
  Func<void(ZoneServerLib::FieldObject&)> OnMade;

  // An open map of the zone, empty even if the zone has monsters.
  explicit Stage(std::string_view zone = "test_field", std::vector<std::shared_ptr<ZoneServerLib::IServerModule>> modules = {});
  ~Stage();

  // Another map of the zone, on its ground or on that one, with room for so many agents.
  std::shared_ptr<ZoneServerLib::FieldMap> MakeMap(std::string_view zone, int32_t channel = 0,
                                                   std::shared_ptr<const Meshwalk::TiledNavMesh> ground = {}, int32_t agents = 512);
  // As the zone makes them; on no map.
  std::shared_ptr<ZoneServerLib::FieldObject> Make(std::string_view type, std::string_view className, Util::Vec2 position = {});
  // The same, on the map at once.
  ZoneServerLib::FieldObject& Add(std::string_view type, std::string_view className, Util::Vec2 position = {});
  FakeClient& AddPlayer(Util::Vec2 position = {}, std::string_view className = "Warrior");

  // Whether clients decode and keep what they get; benchmarks turn it off.
  void KeepPackets(bool value);

  // Frames of the whole engine and the map, until that many seconds have passed.
  void Run(double seconds, double frame = 0.1);
  void Frame(double seconds = 0.1);

 private:
  HeldClock clock_;
  std::vector<std::shared_ptr<FakeClient>> clients_;
};

}  // namespace Tests

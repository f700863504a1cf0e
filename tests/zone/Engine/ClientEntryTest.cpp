#include <gtest/gtest.h>

#include "services/WebGameService/StoredCharacter.h"
#include "services/WebGameService/StoredFamily.h"
#include "tests/support/LogLines.h"
#include "tests/support/Stage.h"
#include "tests/zone/FakeService.h"
#include "zone/Engine/ClientManager.h"

using namespace ZoneServerLib;
using Tests::FakeClient;

namespace {

struct ClientEntryTest : testing::Test {
  std::shared_ptr<FakeService> service = std::make_shared<FakeService>();
  Tests::Stage stage{"test_field", {service}};
  GameEngine& engine = stage.Engine;

  std::shared_ptr<FakeClient> Connect() {
    const auto client = std::make_shared<FakeClient>();
    client->Zone = std::make_shared<Client>(engine);
    client->Zone->Init(client);
    client->Zone->PersistencyClient(service.get());
    engine.ClientMng().AddClient(client->Zone);
    return client;
  }
  static Ref<FamilyLoadInfo> Family(const Str& name, const Str& character) {
    const auto family = Ref<FamilyLoadInfo>::New();
    family->Uid = 77;
    family->FamilyName = name;
    family->Player = Ref<PcLoadInfo>::New();
    family->Player->Guid = 5;
    family->Player->Name = character;
    return family;
  }
};

}  // namespace

TEST_F(ClientEntryTest, EndsTheConnectionOfWhoMayNotEnter) {
  LogLines log;
  for (const auto& [family, state, error] : std::initializer_list<std::tuple<Ref<FamilyLoadInfo>, ClientState, const char*>>{
           {nullptr, ClientState::Loading, "familyInfo is null"},
           {Family("", "Ann"), ClientState::Loading, "Invalid Login Attempt. - playerName is null"},
           {Family("Smith", ""), ClientState::Loading, "Invalid Login Attempt. - Character Name is null"},
           {Family("Smith", "Ann"), ClientState::NotifyLeave, "ClientState has changed. InitUserAndEnterField - NotifyLeave"}}) {
    const auto client = Connect();
    service->State = PersistencyStatus::Ready;
    service->Family = {};
    client->Zone->InitUserAndEnterField(0, {}, {}, EnterZoneType::Barrack);
    client->State = state;
    service->Family.Resolve({family});
    EXPECT_EQ(log.Take(), Format("F InitUserAndEnterField: {0}\nE Client: Disconnect: InitUserAndEnterField\n", error));
    EXPECT_FALSE(client->Connected);
    EXPECT_EQ(service->State, PersistencyStatus::Closed);
    client->Zone->Dispose();
  }
  service->Family = nullptr;
  const auto client = Connect();
  client->Zone->InitUserAndEnterInstanceZone(2001, {}, 0);
  EXPECT_FALSE(client->Connected) << "the service can't even be asked";
  client->Zone->Dispose();
}

TEST_F(ClientEntryTest, WaitsForTheFamilysEarlierConnectionToEnd) {
  LogLines log;
  service->Family.Resolve({Family("Smith", "Ann")});
  const auto earlier = Connect();
  earlier->Zone->FamilyGuid = 77;
  engine.UpdateFrame(0.1);

  // The earlier connection is closed, and the new one is refused: the player has to connect again.
  const auto refused = Connect();
  refused->Zone->InitUserAndEnterField(0, {}, {}, EnterZoneType::Barrack);
  EXPECT_FALSE(earlier->Connected);
  EXPECT_FALSE(refused->Connected);

  earlier->State = ClientState::NotifyLeave;
  const auto tooEarly = Connect(), waiting = Connect();
  tooEarly->Zone->InitUserAndEnterField(0, {}, {}, EnterZoneType::Barrack);
  engine.UpdateFrame(2);
  waiting->Zone->InitUserAndEnterField(0, {}, {}, EnterZoneType::Barrack);
  engine.UpdateFrame(1.5);
  EXPECT_FALSE(tooEarly->Connected);
  EXPECT_EQ(service->Take(), "");
  engine.ClientMng().RemoveClient(earlier->Zone);
  engine.UpdateFrame(0.1);
  engine.UpdateFrame(0.1);
  EXPECT_EQ(service->Take(), "entering ");
  EXPECT_EQ(waiting->Zone->FamilyName(), "Smith");
  for (const auto& client : {earlier, refused, tooEarly, waiting}) client->Zone->Dispose();
}

#include <gtest/gtest.h>

#include "base/ProjectDir.h"
#include "base/Text.h"
#include "services/WebGameService/StoredCharacter.h"
#include "services/WebGameService/StoredFamily.h"
#include "tests/support/Stage.h"
#include "tests/zone/FakeService.h"
#include "wire/Packet/Message/Dungeon.h"
#include "wire/Packet/Message/World.h"
#include "wire/Packet/PacketList.h"
#include "wire/Packet/Serializer.h"
#include "zone/Contracts/FOCreationSettings.h"
#include "zone/Engine/FileSystemProvider.h"
#include "zone/Engine/LocalConnection.h"
#include "zone/Maps/FieldMapManager.h"
#include "zone/Objects/FieldObjectFactory.h"

using namespace ZoneServerLib;
using namespace Packet::Message;

namespace {

// The player's program: it loads each zone that it is sent to.
struct Program {
  std::shared_ptr<IConnectionInstance> connection;
  std::string received;

  explicit Program(GameEngine& engine) : connection(engine.ConnectionProvider()->Accept({})) {
    connection->ClientDispatchHandler([this](const SocketLib::SocketData& data) {
      const auto packet = Packet::Serializer::Parse(data.view(), *Packet::PacketList::Get(data.Msg()));
      (received += packet->ToString()) += ' ';
      const auto* enter = dynamic_cast<const PKS_ZC_ENTER_ZONE*>(packet.get());
      if (!enter) return;
      const auto loaded = Ref<PKS_CZ_ONLOAD_ZONE>::New();
      loaded->zone_id = enter->zoneID;
      connection->ClientSendPacket(loaded);
    });
  }
  ~Program() { connection->ClientDispatchHandler(nullptr); }  // the zone ends later
};

struct Creator : IFOCreator {
  std::shared_ptr<FieldObject> Create(GameEngine& engine, const FOCreationSettings& settings) override {
    auto fo = FieldObject::NewInstance(engine);
    fo->AddTag(EFOTag::PC);
    fo->Client(static_cast<Client*>(settings.AssociatedClient.get()));
    return fo;
  }
};

// Ann left the sample field at (5, 0).
struct ZoneEntry : testing::Test {
  std::shared_ptr<FakeService> service = std::make_shared<FakeService>();
  Tests::Stage stage{"test_field",
                     {service, std::make_shared<Modules::Basic::FileSystemProvider>(Format("{0}/content", ProjectDir)),
                      std::make_shared<ConnectionProvider::LocalConnectionProvider>()}};
  GameEngine& engine = stage.Engine;
  const Ref<FamilyLoadInfo> family = Ref<FamilyLoadInfo>::New();

  ZoneEntry() {
    engine.IsLocal(true);
    engine.FieldObjectFactory().Register("PC", "PC", std::make_unique<Creator>());
    family->Uid = 77;
    family->FamilyName = "Smith";
    family->Player = Ref<PcLoadInfo>::New();
    family->Player->Guid = 5;
    family->Player->Name = "Ann";
    family->Player->ClassId = 1;
    family->Player->ZoneId = 1001;
    family->Player->PosX = 5;
    service->Family.Resolve({family});
  }
  void Enter(Program& program) {
    const auto enter = Ref<PKS_CZ_ENTER_WORLD>::New();
    enter->AccessToken = "token";
    enter->lookX = 0;
    enter->lookY = 1;
    program.connection->ClientSendPacket(enter);
    for (int i = 0; i < 5; ++i) engine.UpdateFrame(0.1);
  }
};

}  // namespace

TEST_F(ZoneEntry, LeadsFromTheFirstRequestIntoTheZoneAndOut) {
  Program program(engine);
  Enter(program);
  EXPECT_TRUE(program.received.starts_with("PKS_ZC_ENTER_WORLD PKS_ZC_ENTER_ZONE = (1001, SUCCESS, 0.2) PKS_ZC_ZONE_READY "));
  EXPECT_EQ(service->Take(), "entering entered 0-1001-0 ReEnter False 0 ");
  const auto map = engine.FieldMapManager().TryGetByChannel(1001, 0);
  ASSERT_EQ(map->Clients().Count(), 1);
  const auto player = map->Clients().FirstOrDefault()->shared_from_this();
  EXPECT_EQ(player->Position(), Vec2(5, 0));
  EXPECT_EQ(player->LookDirection(), Vec2(0, 1));
  EXPECT_EQ(program.connection->ConnectState(), ClientState::Completed);

  program.connection->ClientDisconnect();
  for (int i = 0; i < 3; ++i) engine.UpdateFrame(0.1);
  EXPECT_EQ(service->Take(), "left ");
  EXPECT_EQ(map->Clients().Count(), 0);
  EXPECT_EQ(player->Handle(), 0);

  // The next player enters a dungeon that is still being created.
  Program visitor(engine);
  engine.MockMQ()->SendMessage("FieldMapManager", "AddDungeon.test_cave.0-2001-7.1");
  const auto visit = Ref<PKS_CZ_ENTER_DUNGEON>::New();
  visit->AccessToken = "token";
  visit->ChannelCode = "0-2001-7";
  visitor.connection->ClientSendPacket(visit);
  for (int i = 0; i < 8; ++i) engine.UpdateFrame(0.1);
  EXPECT_EQ(service->Take(), "entering 1 entered Local Instance False 0 ");
  EXPECT_EQ(engine.FieldMapManager().TryGetByChannel(2001, 7)->Clients().Count(), 1);
}

TEST_F(ZoneEntry, TellsWhoComesFromALandThatHasGone) {
  family->Player->ZoneId = 999;
  Program program(engine);
  Enter(program);
  EXPECT_TRUE(Contains(program.received, "PKS_ZC_ENTER_ZONE = (999, FAIL_NO_ZONE")) << program.received;
}

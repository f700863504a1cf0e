/*
 * Checks what a player is told, and what gets saved, when it leaves a channel, goes to the
 * barrack, loses its connection, or asks for another zone or a dungeon. The player carries a
 * component whose save the test settles by hand, and the fake service's answers are promises too.
 * A test can therefore stop between a request and its result and look at replies and states at
 * that point. Reading the replies or the service's calls empties them, so an expectation covers
 * what came since the last reading.
 */
#include <gtest/gtest.h>

#include "base/ProjectDir.h"
#include "tests/support/LogLines.h"
#include "tests/support/Stage.h"
#include "tests/zone/FakeService.h"
#include "wire/Packet/Message/Dungeon.h"
#include "zone/Combat/FocFind.h"
#include "zone/Contracts/ILeaveWorldProcess.h"
#include "zone/Engine/ClientManager.h"
#include "zone/Engine/FileSystemProvider.h"
#include "zone/Maps/FieldMapManager.h"
#include "zone/Objects/FieldObjectTravel.h"

using namespace ZoneServerLib;
using namespace Packet::Message;
using namespace WebGameService::Contracts;
using Tests::FakeClient;
using Tests::Stage;
using EMoveType = PKS_CZ_LEAVE_CHANNEL::EMoveType;

namespace {

// A component whose save ends when the test settles it.
struct Saver : FocFind, ILeaveWorldProcess {
  // Copies of a promise share their state: settling this member also settles the one that SaveData
  // has already handed out.
  Promise<> save;
  int started = 0;
  Promise<> SaveData() override {
    ++started;
    return save;
  }
};

struct TravelTest : testing::Test {
  // Declared before the stage, which takes it on construction, and destroyed after it; the
  // client's zone gets a bare pointer to it.
  std::shared_ptr<FakeService> service = std::make_shared<FakeService>();
  Stage stage{"test_field", {service, std::make_shared<Modules::Basic::FileSystemProvider>(Format("{0}/content", ProjectDir))}};
  FakeClient& client = stage.AddPlayer();
  FieldObject& player = client.Player();
  Saver& saver = player.AddComp<FocFind, Saver>();

  TravelTest() { client.Zone->PersistencyClient(service.get()); }

  // "ToZone true": the replies that the client was sent.
  std::string Replies() {
    std::string text;
    for (const auto& reply : client.Take<PKS_ZC_LEAVE_CHANNEL>())
      text += Format("{0} {1} {2}{3}/", reply.MoveType, reply.ReadyToMove, reply.Ip, reply.DungeonName);
    return text;
  }
  std::string Leave() {
    PKS_ZC_LEAVE_CHANNEL reply;
    // The move type is left at its default, which Replies prints as ToZone.
    reply.ReadyToMove = true;
    FieldObjectTravel::OnLeaveChannel(player, reply, true);
    return Replies();
  }
};

}  // namespace

TEST_F(TravelTest, IsSavedBeforeItMayGo) {
  LogLines log;
  EXPECT_EQ(Leave(), "");
  EXPECT_EQ(service->State, PersistencyStatus::Closing);
  EXPECT_EQ(client.State, ClientState::NotifyLeave);
  // A request during the save is dropped with a warning: it gets no reply of its own later and
  // starts no second save.
  EXPECT_EQ(Leave(), "");
  EXPECT_EQ(log.Take(), "W FieldObject: ReEnterChannel - dup req. is skipped\n");
  saver.save.Resolve();
  EXPECT_EQ(Replies(), "ToZone True /");
  EXPECT_EQ(service->State, PersistencyStatus::Closed);
  EXPECT_EQ(Leave(), "ToZone True /");
  EXPECT_EQ(saver.started, 1);
}

TEST_F(TravelTest, AFailedSaveHoldsNobodyBackAndIsTriedAgain) {
  LogLines log;
  saver.save.Reject(Error("no service"));
  EXPECT_EQ(Leave(), "ToZone True /");
  EXPECT_EQ(log.Take(), "E Client_Dispatcher: Leave channel process failed no service\n");
  // After a failure the state falls back to Ready instead of Closed, so the next request saves
  // again and started reaches 2.
  EXPECT_EQ(service->State, PersistencyStatus::Ready);
  saver.save = Promise<>::Resolved();
  EXPECT_EQ(Leave(), "ToZone True /");
  EXPECT_EQ(saver.started, 2);
  EXPECT_EQ(service->State, PersistencyStatus::Closed);
}

TEST_F(TravelTest, GoesHomeOnceTheHouseCanShowWhatItWon) {
  PKS_CZ_LEAVE_WORLD request;
  request.reason = PKS_CZ_LEAVE_WORLD::REASON::BARRACK_MOVE;
  client.Zone->OnLeaveWorld(request);
  // The reply waits for the save to settle, whichever way: none while it is pending, one after the
  // rejection below.
  EXPECT_EQ(client.Take<PKS_ZC_LEAVE_WORLD>().size(), 0u);
  saver.save.Reject(Error("no service"));  // which holds nobody back
  EXPECT_EQ(client.Take<PKS_ZC_LEAVE_WORLD>().size(), 1u);
}

TEST_F(TravelTest, StaysWholeUntilItIsSavedAfterTheConnectionHasEnded) {
  // On a map of the engine's, like every player.
  const auto map = stage.Engine.FieldMapManager().GetOrInitFieldMapForTest(1001);
  stage.Map->Remove(player, false);
  client.State = ClientState::Loading;
  map->Add(player, nullptr);
  stage.Engine.ClientMng().AddClient(client.Zone);

  // Keeps the object alive after the map and the client manager have let it go, so that it can
  // still be examined.
  const auto held = player.shared_from_this();
  client.Zone->OnDisconnect({});
  for (int i = 0; i < 3; ++i) stage.Frame();
  EXPECT_EQ(stage.Engine.ClientMng().ClientCount(), 0);
  EXPECT_FALSE(map->GetFieldObject(player.Handle()));
  EXPECT_EQ(client.Zone->EnterState(), ClientState::Closed);
  // Off the map and with its client closed, the player still has its handle and its way to the
  // service, because the save is pending. The service hears "left" after the save, not before.
  EXPECT_NE(player.Handle(), 0);
  EXPECT_EQ(player.Client()->PersistencyClient(), service.get()) << "the saves go this way";
  EXPECT_EQ(service->Take(), "");

  saver.save.Resolve();
  EXPECT_EQ(service->Take(), "left ");
  EXPECT_EQ(service->State, PersistencyStatus::Closed);
  stage.Frame();
  EXPECT_EQ(player.Handle(), 0);
}

TEST_F(TravelTest, AsksTheServiceForThePublicZone) {
  saver.save.Resolve();
  const auto answer = [](auto answer, auto error) {
    answer.Error = error;
    answer.Ip = "1.2.3.4";
    return answer;
  };
  using ByLastId = EnterZoneByLastId::Response;
  using ByChannel = EnterZoneByChannelCode::Response;
  const auto last = answer(ByLastId(), ByLastId::ErrorCode::Ok), lost = answer(ByLastId(), ByLastId::ErrorCode::PlayerIsNullOrDelete);
  const auto channel = answer(ByChannel(), ByChannel::ErrorCode::Ok);
  stage.Engine.IsLocal(true);

  FieldObjectTravel::MoveToZone(player, EMoveType::ToPublic, "", true);
  EXPECT_EQ(service->Take(), "last zone ");
  EXPECT_EQ(Replies(), "");
  service->LastZone.Resolve(lost);
  EXPECT_EQ(Replies(), "ToZone False /");
  EXPECT_EQ(saver.started, 0);
  service->LastZone = Promise<ByLastId>::Rejected(Error("no service"));
  FieldObjectTravel::MoveToZone(player, EMoveType::ToPublic, "", true);
  EXPECT_EQ(Replies(), "ToZone False /");
  service->LastZone = nullptr;
  FieldObjectTravel::MoveToZone(player, EMoveType::ToPublic, "", true);
  EXPECT_EQ(Replies(), "ToZone False /") << "the request can't even be made";

  service->Take();
  service->LastZone = Promise<ByLastId>::Resolved(last);
  service->Channel.Resolve(channel);
  // An empty code asks for the last zone, "0-1001-3" for that channel, and both take their Ip from
  // the answer. The other rows don't call the service. A single dungeon with the code "no code"
  // stays on the same daemon, "3-2001-1" leads to another one, and the move type 9 is refused.
  for (auto [type, code, calls, reply] : std::initializer_list<std::tuple<EMoveType, const char*, const char*, const char*>>{
           {EMoveType::ToPublic, "", "last zone ", "ToZone True 1.2.3.4/"},
           {EMoveType::ToPublic, "0-1001-3", "channel 0-1001-3 ", "ToZone True 1.2.3.4/"},
           {EMoveType::ToLocal, "", "", "ToLocal True /"},
           {EMoveType::ToMultiDungeon, "", "", "ToMultiDungeon True /"},
           {EMoveType::ToSingleDungeon, "no code", "", "ToDungeon_SameDaemon True /"},
           {EMoveType::ToSingleDungeon, "3-2001-1", "", "ToDungeon_OtherDaemon True /"},
           {static_cast<EMoveType>(9), "", "", "ToZone False /"}}) {
    FieldObjectTravel::MoveToZone(player, type, code, true);
    EXPECT_EQ(service->Take(), calls);
    EXPECT_EQ(Replies(), reply);
  }
}

TEST_F(TravelTest, AsksTheServiceForADungeon) {
  LogLines log;
  using Response = DungeonCreateStart::Response;
  const auto ask = [&](int32_t dungeon) {
    FieldObjectTravel::MoveToDungeon(player, dungeon, true, false, {});
    std::string text;
    for (const auto& failed : client.Take<PKS_ZC_FAILED_MOVE_TO_DUNGEON>()) text += Format("{0}/", failed.Error);
    return text + Replies();
  };
  // An unknown dungeon is turned down before the service is asked, so Take below lists dungeon 1
  // alone.
  EXPECT_EQ(ask(99), "FAIL/ToZone False /");
  EXPECT_EQ(ask(1), "");
  EXPECT_EQ(ask(1), "");
  EXPECT_EQ(service->Take(), "dungeon 1 ");
  EXPECT_EQ(log.Take(), "E MoveToDungeon: MoveToDungeon error - not found dungeon : 99\nE MoveToDungeon: dup request - 1\n");
  // Without an answer there is no error to name, so the negative reply comes without a failure
  // packet. It also ends the waiting, or the next request would count as a duplicate.
  service->Dungeon.Reject(Error("no service"));
  EXPECT_EQ(Replies(), "ToZone False /");
  service->Dungeon = nullptr;
  EXPECT_EQ(ask(1), "ToZone False /");

  // The error in the answer is translated for the client; a value without a text, such as 77,
  // becomes FAIL.
  for (auto [error, expected] : {std::pair{Response::ErrorCode::Fail, "FAIL"},
                                 {Response::ErrorCode::NotEnoughFee, "NOT_ENOUGH_FEE"},
                                 {Response::ErrorCode::NotAvailDayOfWeek, "NOT_AVAIL_DAYOFWEEK"},
                                 {Response::ErrorCode{77}, "FAIL"}}) {
    Response answer;
    answer.Error = error;
    service->Dungeon = Promise<Response>::Resolved(answer);
    EXPECT_EQ(ask(1), std::string(expected) + "/ToZone False /");
  }
  Response answer;
  answer.Error = Response::ErrorCode::Ok;
  answer.MoveType = Models::Dungeon::DungeonServerType::SameDaemon;
  service->Dungeon = Promise<Response>::Resolved(answer);
  // On the same daemon the player may go without being saved; the Local kind below has to wait for
  // the save.
  EXPECT_EQ(ask(1), "ToDungeon_SameDaemon True test_cave/");
  EXPECT_EQ(saver.started, 0);
  answer.MoveType = Models::Dungeon::DungeonServerType::Local;
  service->Dungeon = Promise<Response>::Resolved(answer);
  EXPECT_EQ(ask(1), "");
  saver.save.Resolve();
  EXPECT_EQ(Replies(), "ToDungeon_Local True test_cave/");
}

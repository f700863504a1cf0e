/*
 * Sends movement and warp packets to a zone's dispatcher and checks the player's place, the
 * client's replies and the log. The fixture joins a fight stage to a fake web service whose warp
 * and money queries stay open until a test settles them. A paid warp therefore runs in steps:
 * start it, read the recorded calls, resolve or reject the promise, then read the results. Taking
 * calls, replies or log lines also removes them, so a later check sees only what came after.
 */
#include <gtest/gtest.h>

#include "services/WebGameService/Commands.h"
#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "tests/zone/FakeService.h"
#include "wire/Packet/Message/Movement.h"
#include "wire/Packet/Message/World.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Items/FocFamilyCash.h"
#include "zone/Requests/ClientPacketDispatcher.h"
#include "zone/Scripting/ScriptUtil.h"

using namespace ZoneServerLib;
using namespace Packet::Message;
using Answer = Web::QueryStatueWarp::Response;

namespace {

// Both handlers store a new promise and return it, so a field stands for the latest query only.
// Settling the field settles what the zone waits for.
struct Service : FakeService {
  Promise<Answer> Warp;
  Promise<Web::QueryUpdateFamilyGameMoney::Response> Earned;
  Service() {
    On([this](const Web::QueryUpdateFamilyGameMoney& asked) {
      Calls += Format("earned {0} ", asked.AddMoney);
      return Earned = {};
    });
    On([this](const Web::QueryStatueWarp& asked) {
      Calls += Format("warp {0} ", asked.DestZone);
      return Warp = {};
    });
  }
};

struct MovementRequestsTest : testing::Test {
  // Declared before the stage and so destroyed after it: the zone is given a pointer to this
  // object.
  Service service;
  Tests::Fight fight;
  FieldObject& player = fight.Player;
  Client& zone = *fight.Client.Zone;
  LogLines log;

  MovementRequestsTest() {
    zone.PersistencyClient(&service);
    // Walk requests are cancelled while this is false. The Take below drops calls recorded during
    // setup, so tests start with an empty list.
    zone.ZoneLoadFinish = true;
    service.Take();
  }
  void Ask(const auto& request) { zone.PacketDispatchInst().OnPacketReceive(request); }
  // The results of the player's warps.
  std::string Warps() {
    std::string text;
    for (const auto& warp : fight.Client.Take<PKS_ZC_FIELDOBJECT_WARP>()) text += Format("{0} {1} ", warp.result, warp.destZone);
    return text;
  }
};

}  // namespace

TEST_F(MovementRequestsTest, NobodyWalksBeforeTheZoneIsLoaded) {
  PKS_CZ_FIELDOBJECT_MOVEDEST request;
  PathFinder::NavigationPoint dest;
  fight.Map->CalcNearNavPoint({Vec2(0, 5), 0}, dest);
  request.destZ = 5;
  request.destPolyId = dest.PolyId;
  request.reqHandle = 7;
  // The same valid request is sent twice, so the flag alone decides between the cancel, which
  // repeats handle 7, and the walk.
  zone.ZoneLoadFinish = false;
  Ask(request);
  const auto cancelled = fight.Client.Take<PKS_ZC_FIELDOBJECT_MOVEDEST_CANCEL>();
  ASSERT_EQ(cancelled.size(), 1u);
  EXPECT_EQ(cancelled[0].reqHandle, 7);
  zone.ZoneLoadFinish = true;
  Ask(request);
  fight.Run(0.5);
  EXPECT_GT(player.Position().Y, 1);
  Ask(PKS_CZ_FIELDOBJECT_STOP_MOVEDEST());
  const Vec2 place = player.Position();
  fight.Run(0.5);
  // A small drift is allowed after the stop; half a second of walking covers more than one unit,
  // as the check above shows.
  EXPECT_LT(player.Position().DistanceTo(place), 0.2);
}

TEST_F(MovementRequestsTest, AWalkBeginsNearWhereThePlayerIs) {
  PKS_CZ_FIELDOBJECT_MOVEDIR_START request;
  request.dx = 1;
  // The player stands at (0, 0). A start 2.01 away is refused, while exactly 2 is accepted and
  // moves the player there.
  request.y = 2.01f;
  Ask(request);
  EXPECT_EQ(player.Position(), Vec2(0, 0));
  EXPECT_TRUE(log.Take().starts_with("W MOVEDIR_START: pos diff is 2.0"));
  EXPECT_EQ(fight.Client.Take<PKS_ZC_FIELDOBJECT_MOVEFSM_RESET>().size(), 1u) << "the client learns of the true place";
  request.y = 2;
  Ask(request);
  EXPECT_EQ(player.Position(), Vec2(0, 2));
  fight.Run(0.5);
  EXPECT_GT(player.Position().X, 1);

  PKS_CZ_FIELDOBJECT_LOOKDIR look;
  look.ly = -1;
  // On an auto field the request to look down is ignored.
  fight.Map->IsAutoField = true;
  Ask(look);
  EXPECT_NE(player.LookDirection(), Vec2(0, -1));
}

TEST_F(MovementRequestsTest, ThePlayerWarpsWithinItsZoneAndToPoints) {
  PKS_CZ_FIELDOBJECT_WARPDEST dest;
  dest.x = 4;
  dest.lookX = 1;
  Ask(dest);
  EXPECT_EQ(player.Position(), Vec2(4, 0));

  PKS_CZ_WARP warp;
  warp.ZoneTableClassId = 1001;
  warp.PosY = 6;
  warp.DirY = 1;
  Ask(warp);
  EXPECT_EQ(Warps(), "SUCCESS_STOP_AUTO 1001 ");
  EXPECT_EQ(player.Position(), Vec2(0, 6));
  // No zone has this id, so the warp ends in a log line.
  warp.ZoneTableClassId = 5;
  Ask(warp);
  EXPECT_EQ(log.Take(), "E ClientPacketDispatcher: not found zone data : 5\n");

  fight.Data.Add(R"xml(<idspace id="Warp"><class ClassId="3" ClassName="well" DestZone="test_field" DestPos="(7,8)"/></idspace>)xml");
  PKS_CZ_POINT_WARP point;
  point.WarpTableClassId = 3;
  Ask(point);
  EXPECT_EQ(player.Position(), Vec2(7, 8));
  EXPECT_EQ(player.LookDirection(), Vec2(1, 0));

  // Drops the result of the point warp, so that the empty text below speaks for the skill alone.
  Warps();

  // With the animation a skill does the warp at its end.
  const auto skill = SkillFactory::CreateInstance(fight.Engine, "Warp_Start");
  player.SkillInventory()->AddSkill(skill, false);
  warp.ZoneTableClassId = 1001;
  // The dispatcher now only fills in the skill: id 1001 becomes test_field and PosY 6 becomes (0,
  // 6). The player stays at (7, 8) and no result is sent yet.
  warp.UseAni = true;
  Ask(warp);
  EXPECT_EQ(skill->GetString("DestPos"), "(0, 6)");
  EXPECT_EQ(skill->GetString("DestZone"), "test_field");
  EXPECT_FALSE(skill->GetBool("CostGameMoney"));
  EXPECT_EQ(player.Position(), Vec2(7, 8));
  EXPECT_EQ(Warps(), "");
  player.HP(0);
  Ask(warp);
  EXPECT_EQ(Warps(), "FAIL_INTERRUPTED 1001 ") << "the skill is refused";
}

TEST_F(MovementRequestsTest, StatuesAreDiscoveredAndPaid) {
  fight.Data.Add(R"xml(<idspace id="StaticNpc" partial="true"><class ClassId="70" ClassName="statue" Zone="test_field"/></idspace>)xml");
  PKS_CZ_STATUE_WARP request;
  // Without a class id the name lookup fails first. Id 70 gets past that and fails at the wiki
  // instead.
  Ask(request);
  request.StatueClassId = 70;
  Ask(request);
  EXPECT_EQ(log.Take(),
            "E OnPacketReceive(PKS_CZ_STATUE_WARP): statusClassName is null\n"
            "E ClientPacketDispatcher: PKS_CZ_STATUE_WARP error - not found statue in wiki '70' ever\n");

  const auto warp = [&] { ScriptLib::Util::WarpDestPlayAni(player, {3, 4}, {1, 0}, false, true, true, "test_field"); };
  player.FamilyCash()->LoadGameMoney(100);
  warp();
  // Dropped while the first query is open, so one call is recorded.
  warp();
  EXPECT_EQ(service.Take(), "warp 1001 ") << "the second one would be paid, too";
  Answer answer;
  answer.Result = Answer::ResultCode::NotEnoughGameMoney;
  service.Warp.Resolve(answer);
  EXPECT_EQ(Warps(), "FAIL_NOT_ENOUGH_BONUS_TP 1001 ");
  // A refusal ends the wait, or this warp would never reach the service.
  warp();
  service.Warp.Reject(Error("no service"));
  EXPECT_EQ(Warps(), "FAIL_INTERRUPTED 1001 ");
  EXPECT_EQ(player.Position(), Vec2(0, 0));

  warp();
  answer.Result = Answer::ResultCode::Success;
  // The service's sum replaces the player's 100; the zone does not work out the price itself.
  answer.CurrentGameMoney = 80;
  service.Warp.Resolve(answer);
  EXPECT_EQ(Warps(), "SUCCESS_STOP_AUTO 1001 ");
  EXPECT_EQ(player.Position(), Vec2(3, 4));
  EXPECT_EQ(player.GameMoney(), 80);

  // Money that was earned just now counts, too: it is stored first.
  service.Take();
  player.FamilyCash()->AddGameMoneyByZone(5);
  warp();
  // Only the earned 5 has gone out. The warp query follows once the money is stored, when 80 + 5
  // gives 85.
  EXPECT_EQ(service.Take(), "earned 5 ");
  Web::QueryUpdateFamilyGameMoney::Response stored;
  stored.Success = true;
  stored.AddedMoney = 5;
  stored.CurMoney = 85;
  service.Earned.Resolve(stored);
  EXPECT_EQ(service.Take(), "warp 1001 ");
}

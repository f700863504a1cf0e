/*
 * Checks items that lie on a map and gates that lead to another zone. A script probe writes what
 * it hears into a diary shared by the tests, which the fixture empties before each one. Pickups,
 * expiry and warps are then judged by the diary, the map and the zone's cached destination.
 */
#include <gtest/gtest.h>

#include "data/IES/IESTableManager.h"
#include "tests/support/LogLines.h"
#include "tests/support/Stage.h"
#include "tests/zone/FakeService.h"
#include "zone/Contracts/Scripting/IItemScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/ItemInstance.h"
#include "zone/Objects/FieldObjectFactory.h"
#include "zone/Objects/FocFieldItem.h"
#include "zone/Objects/FocWarper.h"
#include "zone/Scripting/FieldMapExtensions.h"
#include "zone/Scripting/InterfacedScriptProvider.h"

using namespace ZoneServerLib;

namespace {

std::string diary;
struct DropProbe : Scripting::IItemScript {
  bool OnTake(Ptr<FieldObject> receiver) override {
    diary += Format("taken by {0} ", receiver->ClassName());
    return true;
  }
  void OnTimeExpired() override { diary += "expired "; }
};
SCRIPT(DropProbe);

struct FieldItemTest : testing::Test {
  std::shared_ptr<FakeService> service = std::make_shared<FakeService>();
  Tests::Stage stage{"test_field", {service, std::make_shared<Scripting::InterfacedScriptProvider>()}};
  Tests::FakeClient& client = stage.AddPlayer();

  FieldItemTest() {
    diary.clear();
    stage.Data.Add(R"(<idspace id="Item" partial="true"><class ClassId="9001" ClassName="drop" Script="DropProbe"/></idspace>)");
  }
  FieldObject& Drop() {
    const auto fo = FieldMapExtensions::AddFieldItem(*stage.Map, 9001, {3, 0});
    stage.Frame();
    return *fo;
  }
};

}  // namespace

TEST_F(FieldItemTest, GoesToTheFirstWhoTakesIt) {
  FieldObject& drop = Drop();
  EXPECT_EQ(drop.Position(), Vec2(3, 0));
  const int32_t handle = drop.Handle();
  auto& item = *drop.FieldItem();
  item.Click(client.Player());
  // Both players are of the class Warrior, so a second pickup would show as a second entry rather
  // than as another name.
  item.Click(stage.AddPlayer().Player());
  EXPECT_EQ(diary, "taken by Warrior ");
  stage.Frame();
  EXPECT_FALSE(stage.Map->GetFieldObject(handle));
}

TEST_F(FieldItemTest, ScriptsHearOnceThatItsTimeIsOver) {
  auto& item = *Drop().FieldItem();
  stage.Run(1);
  EXPECT_EQ(diary, "");
  // Still ahead after one more second and passed during the next four; the single entry shows that
  // later frames don't report it again.
  item.ItemInst()->SetExpireDateTime(DateTime::UtcNow() + TimeSpan::FromSeconds(2));
  stage.Run(1);
  EXPECT_EQ(diary, "");
  stage.Run(4);
  EXPECT_EQ(diary, "expired ");
}

TEST_F(FieldItemTest, GatesLeadPlayersToTheirZone) {
  stage.Data.Add(R"xml(<idspace id="Gate"><class ClassId="1001" ClassName="gate" DestPos="(4,0,6)" DestDir="90"/></idspace>)xml");
  const auto gate = std::static_pointer_cast<FieldObject>(
      stage.Engine.FieldObjectFactory().Create("Warp", 12345, IES::IESTableManager::GetClass("Gate", "gate")));
  auto& warper = *gate->Warper();
  // A click by an NPC must leave no destination behind, which the check before the player's click
  // confirms.
  warper.Click(stage.Add("Npc", "test_boar"));
  client.Zone->InitializePersistency("token");
  EXPECT_FALSE(client.Zone->LocationCached);
  warper.Click(client.Player());
  EXPECT_EQ(client.Zone->CachedMap, 1001);
  // Height is dropped: x and z of (4,0,6) become (4, 6). A direction of 90 gives a look with Y =
  // -1, up to rounding.
  EXPECT_EQ(client.Zone->CachedPos, Vec2(4, 6));
  EXPECT_NEAR(client.Zone->CachedLook.Y, -1, 1e-9);
}

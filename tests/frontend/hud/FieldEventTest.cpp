// What the players know of the lord of their field.
#include "client/Session/Client.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldMap.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Screens.h"

namespace {

struct FieldEventTest : Tests::Screens {
  ~FieldEventTest() override { client.CurrentFieldMap = nullptr; }
  std::string Look(float seconds = 1.1f) {
    engine::Scene::RunFrame(seconds);
    return Tests::Seen(UIGlobal::FindWindow("UIWindow_FieldEvent")->Object()).Look();
  }
};

TEST_F(FieldEventTest, HeIsCalledStepByStep) {
  tables.Add(R"(<idspace id="Zone"><class ClassId="1" ClassName="meadow"/></idspace>)");
  tables.Add(R"(<idspace id="Npc"><class ClassId="1" ClassName="Ogre" Name="Ogre King"/></idspace>)");
  tables.Add(R"(<idspace id="FieldBossSPK"><class ClassId="1" ClassName="MaxPhase" Value="6"/>
      <class ClassId="2" ClassName="meadow" SPKWaitTime="300" TimeLimit="60" FieldBossName="Ogre"/>
      <class ClassId="3" ClassName="Phase3" AddExpRateDescription="Twice the experience"/></idspace>)");
  tables.Add(R"(<idspace id="TextDictionary"><class ClassId="1194" Text="Step {0}"/><class ClassId="1199" Text="He is here!"/></idspace>)");
  client.CurrentFieldMap = Ref<ClientLib::FieldMap>::New(IES::IESTableManager::GetClass("Zone", 1), client);
  auto& map = *client.CurrentFieldMap;
  client.Clock->Set(1000);
  map.Set("LastFieldBossKillTime", 990.0);
  UIGlobal::OpenWindow("UIWindow_FieldEvent");
  const auto sees = [&](const char* what) { EXPECT_NE(Look().find(what), std::string::npos) << what << " in " << Look(0); };
  sees("Ogre King");
  sees("00:04:50");
  client.Clock->Set(2000);
  map.Set("SPKPhase", 3.0);
  sees("Step 3");
  sees("Twice the experience");
  map.Set("SPKPhase", 5.0);
  map.Set("LastFieldBossGenTime", 1990.0);
  sees("00:00:50");
  map.Set("SPKPhase", 6.0);
  sees("He is here!");
}

}  // namespace

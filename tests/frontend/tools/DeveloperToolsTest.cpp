// What developers see over the field, and what they make appear there.
#include <unistd.h>

#include <atomic>
#include <filesystem>

#include "base/Files.h"
#include "client/Account/FamilyInfo.h"
#include "client/World/FieldObject.h"
#include "engine/Application.h"
#include "engine/Device/Input.h"
#include "engine/Drawing/Lines.h"
#include "engine/Figures/Shadows.h"
#include "engine/Ui/Controls.h"
#include "engine/Ui/Pictures.h"
#include "frontend/actors/Actor.h"
#include "frontend/shell/ProjectEnvironments.h"
#include "frontend/tools/DebugOverlays.h"
#include "frontend/tools/DeveloperKeys.h"
#include "frontend/tools/RecordPlayData.h"
#include "frontend/windows/UIGlobal.h"
#include "navigation/Meshwalk/NavMeshQuery.h"
#include "navigation/Meshwalk/TiledNavMesh.h"
#include "navigation/PathFinder/NavInfo.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/Game.h"

namespace {

using engine::Key, engine::Keys::Press, engine::Keys::Release;
using Kind = engine::Application::PlatformKind;

struct DeveloperToolsTest : Tests::Game {
  DeveloperToolsTest() : Game(false, true) {
    Kv7Command::Listen();
    ProjectEnvironments::EnableCheatUI = true;
    engine::Application::Platform = Kind::Editor;
  }
  ~DeveloperToolsTest() override {
    ProjectEnvironments::EnableCheatUI = false;
    engine::Application::Platform = Kind::Desktop;
    CheatOn(false);
    engine::Scene::Find("Kv7Command")->Destroy();
  }
  void Type(Key key) {
    Press(key);
    play->Run(.1);
    Release(key);
    play->Run(.1);
  }
  static std::string TextOf(std::string_view object) {
    const auto found = engine::Scene::Find(object);
    const auto label = found ? found->GetComponent<engine::Label>() : nullptr;
    return label ? std::string(label->Text) : "none";
  }
};

TEST_F(DeveloperToolsTest, ItemsComeFromAWindow) {
  ProjectEnvironments::EnableCheatUI = false;
  Type(Key::F4);
  EXPECT_FALSE(CheatOn());
  ProjectEnvironments::EnableCheatUI = true;
  Type(Key::F4);
  ASSERT_TRUE(CheatOn());
  const Tests::Seen window(UIGlobal::FindWindow("UIWindow_Cheat")->Object());
  const auto search = engine::Scene::Find("input_Search")->GetComponent<engine::Input>();
  search->Change("Old sword");
  window.Click("Search");
  engine::Scene::Find("input_Value1")->GetComponent<engine::Input>()->Change("2");
  // The zone asks whether the player may, and has the service make them.
  using namespace WebGameService::Contracts;
  std::atomic<int32_t> wanted = 0;
  play.Service->On<CheatAuthCheck>([](LocalServices::Account&, const CheatAuthCheck&) { return CheatAuthCheck::Response{true}; });
  play.Service->On<CheatCommand>([&wanted](LocalServices::Account&, const CheatCommand& request) {
    if (request.Command == "createitem" && request.Args.size() > 2 && request.Args[2] == "2") ++wanted;
    return CheatCommand::Response{};
  });
  window.Row("Old sword").Click("Row");
  play->WaitUntil("request for two swords", [&] { return wanted == 1; });
  Type(Key::F4);
  EXPECT_FALSE(CheatOn());
}

TEST_F(DeveloperToolsTest, TheWindowListsAllThatTheGameHas) {
  Type(Key::F4);
  const Tests::Seen window(UIGlobal::FindWindow("UIWindow_Cheat")->Object());
  const auto lists = [&](std::string_view name) { return window.Look().find(Format("[Row] {0}", name)) != std::string::npos; };
  const auto choose = [&](std::string_view category) {
    window.Click("Category");
    window.Row(category).Click("Row");
  };
  EXPECT_TRUE(lists("Box") && lists("Ore") && lists("Old sword"));
  EXPECT_FALSE(lists("Weapon")) << "others extend it";
  choose("Npc");
  EXPECT_TRUE(lists("Wolf"));
  EXPECT_FALSE(lists("base"));
  choose("Craft");
  EXPECT_TRUE(lists("How to brew"));
  choose("LumoBanner");
  EXPECT_TRUE(lists("m13_2"));

  choose("CHEAT.View");
  const auto& shadow = AgentOf("Villager").actor->shadow->GetComponent<engine::GroundMark>();
  window.Row("Round shadows on and off").Click("Row");
  EXPECT_FALSE(shadow->Enabled());
  window.Row("Round shadows on and off").Click("Row");
  window.Row("Who and what stands there, on and off").Click("Row");
  EXPECT_FALSE(AgentOf("Villager").Object().Active());
  window.Row("Who and what stands there, on and off").Click("Row");
  EXPECT_TRUE(AgentOf("Villager").Object().Active());
}

TEST_F(DeveloperToolsTest, GuidesAreReadAnew) {
  using WebGameService::Contracts::CheatAuthCheck;
  play.Service->On<CheatAuthCheck>([](LocalServices::Account&, const CheatAuthCheck&) { return CheatAuthCheck::Response{true}; });
  const auto isRead = [&] { return client.FamilyData->GetOrDefault("Tuto_Potion", 0) == 1; };
  EXPECT_TRUE(isRead());
  Type(Key::F4);
  const Tests::Seen window(UIGlobal::FindWindow("UIWindow_Cheat")->Object());
  window.Click("Category");
  window.Row("Tutorial").Click("Row");
  window.Row("Tuto_Potion").Click("Row");
  play->WaitUntil("an unread guide", [&] { return !isRead(); });
  play->LeaveField();
  play->Logout();
  play->EnterField(play->LoginAgain());
  EXPECT_FALSE(isRead());
}

TEST_F(DeveloperToolsTest, OverlaysFollowAgents) {
  using namespace GameManager;
  const int32_t hero = client.PlayerHandle;
  const Str stat = Format("{0}_stat", hero), marks = Format("{0}_debug", AgentOf("Villager").Handle());
  OnDebugStatOn(true);
  OnDebugStatOn(true);
  OnDebugPositionOn(true);
  OnDebugDistanceOn(true);
  play->Run(.5);
  EXPECT_EQ(TextOf(stat).substr(0, 6), "MaxHP:");
  EXPECT_EQ(TextOf(Format("{0}_distance", hero)), "Distance: 0");
  // The zone says where he stands, too.
  play->WaitUntil("word of the hero's place", [&] { return client.Player->ServerPosForDebug.DistanceTo(client.Player->Position()) < .5; });
  ASSERT_TRUE(engine::Scene::Find(marks));
  EXPECT_GT(engine::Scene::Find(marks)->Find("Radius")->GetComponent<engine::Line>()->Points.size(), 20u);

  OnDebugNavMeshOn(true);
  OnDebugNavMeshOn(true);
  EXPECT_EQ(engine::Scene::FindAll<engine::SceneText>().size(), client.NavInfo->navMeshQuery->NavMesh->Faces().size());
  for (const auto off : {OnDebugStatOn, OnDebugPositionOn, OnDebugDistanceOn, OnDebugNavMeshOn}) off(false);
  EXPECT_EQ(TextOf(stat), "none");
  EXPECT_FALSE(engine::Scene::Find(marks));
  EXPECT_FALSE(engine::Scene::Find("debugNavMesh"));
}

TEST_F(DeveloperToolsTest, HowAHeroGetsOnIsRecorded) {
  const std::string folder = testing::TempDir() + "record" + std::to_string(getpid());
  std::filesystem::create_directories(folder + "/content");
  const Str data = std::exchange(engine::Application::DataPath, Str(folder + "/content"));
  const Str name = client.Player->Name;
  RecordPlayData::SaveCharInfo("The first, a quest", "5", "6", "7");
  engine::Application::Platform = Kind::Desktop;
  RecordPlayData::SaveCharInfo("Nobody's business");
  engine::Application::Platform = Kind::Editor;
  RecordPlayData::SaveCharInfo("The second");
  client.Player->Name = "../../thief";
  RecordPlayData::SaveCharInfo("The third");
  client.Player->Name = name;
  const auto recorded = RecordPlayData::LoadCharInfo();
  engine::Application::DataPath = data;

  size_t files = 0;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) files += entry.is_regular_file();
  EXPECT_EQ(files, 1u);
  const std::string text = ReadFile(Format("{0}/playdata_{1}.xml", folder, name).c_str());
  const size_t first = text.find("Quest=\"The first, a quest\" QuestExp=\"5\""), second = text.find("Quest=\"The second\"");
  EXPECT_LT(first, second);
  EXPECT_NE(second, std::string::npos);
  EXPECT_EQ(text.find("business"), std::string::npos);
  ASSERT_EQ(recorded.size(), 2u);
  EXPECT_EQ(recorded[0].QuestName, "The first, a quest");
  EXPECT_EQ(recorded[0].QuestBonusTp, "7");
  EXPECT_EQ(recorded[1].Name, name);
  EXPECT_EQ(recorded[1].itemList.size(), 9u);
  EXPECT_TRUE(recorded[1].invenItemList.contains("Short sword"));
  std::filesystem::remove_all(folder);
}

}  // namespace

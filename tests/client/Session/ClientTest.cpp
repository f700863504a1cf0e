#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "base/Errors.h"
#include "base/Promise.h"
#include "client/Account/Character.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/Session/NoticeMsgUtil.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldObject.h"
#include "tests/client/FakeZone.h"
#include "tests/support/LogLines.h"
#include "tests/support/Tables.h"

namespace ClientLib {
namespace {

TEST(ClientTest, AFailingStepSparesTheNextFrame) {
  LogLines log;
  Tests::FakeZone zone;
  Client client;
  client.LocalServer(&zone);
  std::string order;
  client.AddPostUpdateAction([] { throw Error("broken"); });
  client.AddPostUpdateAction([&] { order += "own "; });
  std::thread([&] { client.AddPostUpdateAction([&] { order += "other "; }); }).join();
  const auto waited = client.WaitFor(0.5f);
  EXPECT_THROW(client.Update(0.6), Error);
  EXPECT_TRUE(waited.IsResolved());
  EXPECT_EQ(zone.Calls, "");
  client.Update(0.6);
  EXPECT_EQ(order, "own other ");
  EXPECT_EQ(zone.Calls, "update, ");
}

TEST(ClientTest, Settings) {
  Client client;
  std::string modes;
  client.OnMode.SubscribeForever([&](ServerMode mode) { modes += EnumName(mode).view(); });
  client.Mode(ServerMode::NONE);
  client.Mode(ServerMode::ZONE);
  EXPECT_EQ(modes, "ZONE");
  client.SetBufferingTime(0.1f, 0.5f);
  EXPECT_EQ(client.Clock->Delay(), 0.1f);
  EXPECT_TRUE(client.WebServiceUrl().IsNull());
  EXPECT_TRUE(client.IsConnectLocalServer());
}

TEST(ClientTest, RestartForgetsEverything) {
  const Tests::Tables tables{R"(<idspace id="PC"><class ClassId="1" ClassName="Warrior"/></idspace>)"};
  LogLines log;
  Tests::FakeZone zone;
  Client client;
  client.Init();
  client.LocalServer(&zone);
  client.ConnectToPrivate(zone);
  client.Mode(ServerMode::ZONE);
  client.PlayerHandle = 1;
  const auto player = Ref<FieldObject>::New(IES::IESTableManager::GetClass("PC", 1), 1, client);
  client.AddFieldObject(player);
  client.SetPlayer(player);
  client.Character->Equip(1, 2);
  client.Clock->Set(50);
  std::string reason;
  client.OnClientExit.SubscribeForever([&](const Str& text) { reason = text.view(); });
  client.Restart();
  EXPECT_EQ(reason, "Restart");
  EXPECT_FALSE(client.Player);
  EXPECT_TRUE(client.GetFieldObjectList().empty());
  EXPECT_TRUE(client.Character->EquipSlots().empty());
  EXPECT_EQ(client.Clock->Now(), 0);
  EXPECT_EQ(client.Mode(), ServerMode::NONE);
  EXPECT_EQ(zone.Calls, "connect, reset, ");
  EXPECT_FALSE(zone.Last->IsOpen);
}

TEST(GlobalsTest, ReadsTheDataFolder) {
  namespace fs = std::filesystem;
  const fs::path root = testing::TempDir() + "data" + std::to_string(getpid());
  fs::create_directories(root / "x/load_when_boot/ies/more");
  std::ofstream(root / "x/load_when_boot/ies/more/a.xml") << R"(<idspace id="GlobalsTest"><class ClassId="1" ClassName="A"/></idspace>)";
  const Tests::Tables tables;
  LogLines log;
  Globals::SetDataRootPath(root.string());
  Globals::SetDataRootPath("");
  EXPECT_THROW(Globals::SetDataRootPath((root / "missing").string()), FileNotFoundError);
  EXPECT_EQ(Globals::GetDataPath("a/b"), (root / "a/b").string());
  EXPECT_THROW(Globals::InitIES(), FileNotFoundError);  // no trees
  EXPECT_EQ(log.Take(), "E InitIES: DirNotFound: " + (root / "clientlib/load_when_boot/client_bt").string() + "\n");
  EXPECT_TRUE(IES::IESTableManager::GetClass("GlobalsTest", 1));
  fs::create_directories(root / "clientlib/load_when_boot/client_bt");
  Globals::InitIES();
  fs::remove_all(root);
  IES::IESTableManager::Drop("GlobalsTest");
}

TEST(NoticeMsgUtilTest, FillsInArguments) {
  LogLines log;
  const Tests::Tables tables{
      R"(<idspace id="Item"><class ClassId="5" ClassName="Ore" Name="Ore of {Place}" Place="Hill" Grade="3"/></idspace>)",
      R"(<idspace id="NoticeMsg"><class ClassId="1" ClassName="Two" Message="{0} got {1}" ArgsCount="2"/>
         <class ClassId="2" ClassName="Wrong" Message="{0} {1}" ArgsCount="1"/></idspace>)"};
  const auto parse = [](int32_t id, const Seq<Str>& args) {
    return Models::NoticeMsgUtil::Parse(IES::IESTableManager::GetClass("NoticeMsg", id), args);
  };
  EXPECT_EQ(parse(1, {"Hero", "[Item:5]"}), "Hero got Ore of Hill");
  EXPECT_EQ(parse(1, {"[Hero]", "[Item:Ore:Grade]"}), "[Hero] got 3");
  EXPECT_EQ(parse(1, {"Hero", "[Item:9]"}), "Hero got ");
  EXPECT_EQ(log.Take(), "W NoticeMsgUtil: not found refClass - Item:9\n");
  EXPECT_EQ(parse(1, {}), "{0} got {1}");
  EXPECT_TRUE(parse(1, {"Hero"}).IsNull());
  EXPECT_TRUE(parse(2, {"Hero"}).IsNull());
  EXPECT_TRUE(parse(3, {"Hero"}).IsNull());
}

}  // namespace
}  // namespace ClientLib

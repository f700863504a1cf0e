#include <gtest/gtest.h>

#include "base/ProjectDir.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/Session/ZoneRequests.h"
#include "engine/Log.h"
#include "frontend/shell/LocalServer_Zelkor.h"
#include "tests/support/LogLines.h"
#include "tests/support/Stage.h"

TEST(LocalServerInit, TheClientHasOneZoneServer) {
  LogLines log;
  std::string lines;
  engine::Log::Sink([&](engine::Log::Severity, std::string_view text) { lines += std::string(text.substr(0, 26)) + '\n'; });
  const Tests::ContentTables tables;
  ClientLib::Globals::SetDataRootPath(Format("{0}/content", ProjectDir));
  ClientLib::Client client;
  client.Init();
  const auto server = LocalServer::Kv7::LocalServerInit(client);
  ASSERT_TRUE(server);
  EXPECT_EQ(client.LocalServer(), server.get());
  EXPECT_FALSE(LocalServer::Kv7::LocalServerInit(client));
  EXPECT_EQ(lines, "LocalServerInit. elapsed: \nLocalServerInit. elapsed: \n");
  engine::Log::Sink(nullptr);

  auto& engine = static_cast<ZoneServerLib::GameEngine&>(*server->GetEngine());
  EXPECT_TRUE(engine.IsLocal());
  EXPECT_EQ(engine.CurrentMode, GameCommon::CurrentServerMode::VIRTUAL);
  EXPECT_TRUE(engine.PersistencyProvider());
  EXPECT_TRUE(engine.ScriptProvider());
  client.ConnectToPrivate(*client.LocalServer());
  for (int i = 0; i < 10; ++i) client.Update(0.1);
  EXPECT_EQ(engine.UpdateCount, 10);
  EXPECT_EQ(log.Take().find("\nE "), std::string::npos);
  client.LocalServer(nullptr);
}

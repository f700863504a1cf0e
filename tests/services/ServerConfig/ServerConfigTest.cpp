/*
 * Checks that settings survive being saved as XML and loaded again, how an address is split, and
 * how rank keys are built. The tests share no state, and only the first uses the disk.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "base/Errors.h"
#include "base/Format.h"
#include "services/ServerConfig/ConfigUtil.h"
#include "services/ServerConfig/Redis.h"
#include "services/ServerConfig/Settings.h"

namespace {

using namespace ServerConfig;

TEST(ServerConfig, SettingsAreKeptInFiles) {
  // The process id keeps test runs at the same time from sharing a file.
  const std::string file = testing::TempDir() + Format("daemon{0}.xml", getpid());
  std::filesystem::remove(file);
  EXPECT_TRUE(ConfigUtil::Load<DaemonConfig>(file).IsNull());
  const auto config = ConfigUtil::LoadOrDefault<DaemonConfig>(file);
  EXPECT_EQ(config->Port, 8002);
  config->Map = "1 & 2";
  config->WebGameGrpcUrl = {"a", "b"};
  ConfigUtil::Save(*config, file);
  const auto again = ConfigUtil::Load<DaemonConfig>(file);
  EXPECT_EQ(again->Map, "1 & 2");
  EXPECT_EQ(again->WebGameGrpcUrl, config->WebGameGrpcUrl);
  EXPECT_EQ(again->WorldName, "developer00");

  // A damaged file is null for Load, like a missing one, but LoadOrDefault throws instead of
  // passing off defaults as the saved settings.
  std::ofstream(file) << "<DaemonConfig><Port>";
  EXPECT_TRUE(ConfigUtil::Load<DaemonConfig>(file).IsNull());
  EXPECT_THROW(ConfigUtil::LoadOrDefault<DaemonConfig>(file), std::exception);
  std::filesystem::remove(file);

  FieldMapConfig maps;
  maps.FieldMaps.Add({"Town", 2});
  EXPECT_NE(Xml::Encode(maps).find("<FieldMap>"), std::string::npos);
}

TEST(ServerConfig, AddressesComeApart) {
  // Parts are proto|host|port|others. Without a port the path stays with the host and the port is
  // 0, as it is for 99999999999, which exceeds 32 bits.
  const struct {
    const char* url;
    const char* parts;
  } cases[] = {
      {"http://host:51750/api", "http|host|51750|/api"},
      {"TCP://host:1", "tcp|host|1|"},
      {"https://host/path", "https|host/path|0|"},
      {"host:99999999999x", "|host|0|x"},
      {"httpx:", "|httpx|0|"},
      {"", "||0|"},
  };
  for (auto& [url, parts] : cases) {
    const auto split = ConfigUtil::UrlSplit(url);
    EXPECT_EQ(Format("{0}|{1}|{2}|{3}", split.proto, split.host, split.port, split.others), parts) << url;
  }
  // A null address is an error, unlike the empty one above.
  EXPECT_THROW(ConfigUtil::UrlSplit({}), ArgumentNullError);
}

TEST(ServerConfig, RankKeysNameTheirSubKey) {
  // An empty last part becomes "Default".
  EXPECT_EQ(Redis::RedisKey::GetRankKey(3, "", 7, "Week"), "3:7:Week:Default");
  EXPECT_EQ(Redis::RedisKey::GetDailyRankKey(3, "A", 7, 20), "3:7:Daily:20:A");
}

}  // namespace

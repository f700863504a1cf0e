// Settings of the game's server processes, and the files that hold them. A client
// carries them for the zone simulation that both run, and reads none.
//
// Hosts, passwords and identifiers differ from one deployment to the next. They have
// no built-in value but come from the environment; Settings.cpp names the variables.
#pragma once

#include <string_view>

#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Seq.h"
#include "base/Str.h"

namespace ServerConfig {

namespace ServerPorts {
inline constexpr std::string_view DefaultPortOfSessionServer = "51754", DefaultPortOfZoneServer = "8002", DefaultPortOfLogServer = "9200",
                                  DefaultPortOfConfigServer = "51750";
}

namespace ServerUrls {
Str LogServer();
Str ConfigServer();
Str OwnHost();
}  // namespace ServerUrls

// Connection texts. The first call makes the default; they can be set.
namespace ConnectingConfig {
namespace DB {
Str& Global();
Str& World1();
Str& Log();
}  // namespace DB
namespace Redis {
Str& Global_Local();
Str& Global_201();
}  // namespace Redis
// The publisher's log console for each stage of the service.
namespace ZQXLogConsole {
Str Develop();
Str DevelopTest();
Str FGT();
Str PublicTest();
Str Live();
}  // namespace ZQXLogConsole
int32_t LumoServiceId();
}  // namespace ConnectingConfig

// The zone server process.
struct DaemonConfig {
  Str DataRootPath = "../ManagementNode_Data", ConfigServerUri = ServerUrls::ConfigServer();
  Seq<Str> WebGameGrpcUrl;
  Str WorldName = "developer00";
  int32_t Port = 8002;
  Str Host = ServerUrls::OwnHost(), Map = "1";
  bool IsEC2Instance{}, EnableLatencyLog{}, ScaleOutFlag{};
  int32_t FixedFps = 30;
  FIELDS(DataRootPath, ConfigServerUri, WebGameGrpcUrl, WorldName, Port, Host, Map, IsEC2Instance, EnableLatencyLog, ScaleOutFlag, FixedFps)
};

// The web game service.
struct WebServerConfig {
  Str DataRootPath = "../WebGameService.Kv7_Data", Port{ServerPorts::DefaultPortOfSessionServer};
  bool DevelopeFlag{}, ReportFlag{};
  Str GrpcUrl = "http://localhost:5001", GrpcWorld = "dev", ConfigServerUri = ServerUrls::ConfigServer(), RegionId,
      ZQXLogConsole = ConnectingConfig::ZQXLogConsole::Develop();
  int32_t LumoServiceId = ConnectingConfig::LumoServiceId();
  bool EnableLatencyLog{};
  double WorldReloadDelayMin = 10;
  Str AllowWorlds;
  FIELDS(DataRootPath, Port, DevelopeFlag, ReportFlag, GrpcUrl, GrpcWorld, ConfigServerUri, RegionId, ZQXLogConsole, LumoServiceId,
         EnableLatencyLog, WorldReloadDelayMin, AllowWorlds)
};

struct FieldMapConfig {
  struct FieldMap {
    Str name;
    int32_t count{};
    FIELDS(name, count)
  };
  int32_t Id{};
  Seq<FieldMap> FieldMaps{empty};
  FIELDS(Id, FieldMaps)
};

struct LoginTest {
  bool Activate{};
  FIELDS(Activate)
};

ENUM(LogType, int32_t, Debug, Error, Fatal, Info, Warn);
struct LogData {
  LogType type{};
  Str logger, msg, prefix;
  FIELDS(type, logger, msg, prefix)
};

}  // namespace ServerConfig

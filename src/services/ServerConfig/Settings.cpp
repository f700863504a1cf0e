/*
 * Builds addresses, connection texts and identifiers from fixed parts and environment variables.
 * The database and Redis texts are made once, at the first call, and handed out by reference, so a
 * change made by one caller is seen by later ones. The other functions read the environment again
 * at each call.
 */
#include "services/ServerConfig/Settings.h"

#include <cstdlib>

#include "base/Format.h"
#include "base/Numbers.h"

namespace ServerConfig {
namespace {

Str Deployed(const char* variable) {
  // getenv gives null for a variable that isn't set; that becomes an empty text, so callers never
  // test for null.
  const char* value = std::getenv(variable);
  return value ? value : "";
}

Str Address(const char* host, std::string_view port) { return Format("http://{0}:{1}", Deployed(host), port); }

Str Database(std::string_view name) {
  return Format("data source={0}; database={1}; user id=kv7web; password={2}; port=3306; sslmode=none", Deployed("GAME_DB_HOST"), name,
                Deployed("GAME_DB_PASSWORD"));
}

}  // namespace

Str ServerUrls::LogServer() { return Address("GAME_LOG_HOST", ServerPorts::DefaultPortOfLogServer); }
Str ServerUrls::ConfigServer() { return Address("GAME_CONFIG_HOST", ServerPorts::DefaultPortOfConfigServer); }
Str ServerUrls::OwnHost() { return Deployed("GAME_HOST"); }

namespace ConnectingConfig {

Str& DB::Global() {
  // Allocated and never freed, so the reference stays valid while other statics are destroyed at
  // exit.
  static Str& text = *new Str(Database("mvor_global"));
  return text;
}
Str& DB::World1() {
  static Str& text = *new Str(Database("mvor_game"));
  return text;
}
Str& DB::Log() {
  static Str& text = *new Str(Database("mvor_log"));
  return text;
}

Str& Redis::Global_Local() {
  static Str& text = *new Str("localhost:6379, allowAdmin= true, abortConnect=false");
  return text;
}
Str& Redis::Global_201() {
  static Str& text = *new Str(
      Format("{0}:9088, allowAdmin=true, password={1}, abortConnect=false", Deployed("GAME_REDIS_HOST"), Deployed("GAME_REDIS_PASSWORD")));
  return text;
}

Str ZQXLogConsole::Develop() { return Deployed("GAME_ZQX_DEVELOP"); }
Str ZQXLogConsole::DevelopTest() { return Deployed("GAME_ZQX_DEVELOP_TEST"); }
Str ZQXLogConsole::FGT() { return Deployed("GAME_ZQX_FGT"); }
Str ZQXLogConsole::PublicTest() { return Deployed("GAME_ZQX_PUBLIC_TEST"); }
Str ZQXLogConsole::Live() { return Deployed("GAME_ZQX_LIVE"); }

int32_t LumoServiceId() {
  int32_t id;
  // Text that doesn't parse gives 0; id has no value before a successful parse.
  return TryParse(Deployed("GAME_LUMO_SERVICE_ID"), id) ? id : 0;
}

}  // namespace ConnectingConfig
}  // namespace ServerConfig

// Runs the stand-in for the web game service, reachable from this machine alone:
//   local_services [PORT [FILE]]
// FILE keeps what players did until the next run. Errors go to stderr. A line that is typed in goes to all players.
#include <unistd.h>

#include <cstdio>
#include <iostream>
#include <string>

#include "base/Format.h"
#include "base/Numbers.h"
#include "base/ProjectDir.h"
#include "data/IES/ReportLog.h"
#include "foundation/Logger/Log.h"
#include "frontend/shell/ZelkorLogger.h"
#include "services/LocalServices/WebGameServer.h"

int main(int argc, char** argv) {
  Logger::ZelkorLogger logger;
  logger.IsDebugEnabled = logger.IsInfoEnabled = false;
  Logger::Log::logger(&logger);
  const IES::ReportLog reports;
  int code = 0;
  try {
    auto options = LocalServices::WebGameServer::Options::OfData(Format("{0}/content", ProjectDir).c_str());
    options.Port = 51754;
    if (argc > 1) options.Port = ParseInt32(argv[1]);
    if (argc > 2) options.File = argv[2];
    LocalServices::WebGameServer server(std::move(options));
    std::printf("The web game service answers at %s. Ctrl+C ends it.\n", server.Url().c_str());
    std::fflush(stdout);
    for (std::string notice; std::getline(std::cin, notice);)
      if (!notice.empty()) server.Announce(notice);
    pause();
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    code = 1;
  }
  Logger::Log::logger(nullptr);
  return code;
}

// Runs the stand-in for the web game service, reachable from this machine alone:
//   local_services [PORT [FILE]]
// FILE keeps what players did until the next run.
#include <unistd.h>

#include <cstdio>

#include "base/Format.h"
#include "base/Numbers.h"
#include "base/ProjectDir.h"
#include "services/LocalServices/WebGameServer.h"

int main(int argc, char** argv) {
  try {
    auto options = LocalServices::WebGameServer::Options::OfData(Format("{0}/content", ProjectDir).c_str());
    options.Port = 51754;
    if (argc > 1) options.Port = ParseInt32(argv[1]);
    if (argc > 2) options.File = argv[2];
    const LocalServices::WebGameServer server(std::move(options));
    std::printf("The web game service answers at %s. Ctrl+C ends it.\n", server.Url().c_str());
    std::fflush(stdout);
    pause();
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}

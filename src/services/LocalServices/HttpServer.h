// A small HTTP server on the loopback interface, for services that run inside this
// program: stand-ins for local play, tests and benchmarks.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "base/Func.h"

namespace LocalServices {

class HttpServer {
 public:
  struct Request {
    std::string Method, Path, Query, Body;
    std::vector<std::pair<std::string, std::string>> Headers;
    // Empty without such a header, in any letter case.
    std::string_view Header(std::string_view name) const;
  };
  struct Answer {
    int32_t Status = 200;
    std::string Body;
    bool IsLost = false;  // the connection breaks off in the middle of it
  };

  // Requests for a range get it if the status is 200. Port 0 takes a free one. The handler runs on the server's one thread. Text
  // and lists of the ground belong to one thread: it must share none with the others.
  explicit HttpServer(Func<Answer(const Request&)> handler, int32_t port = 0);
  // Requests under way are finished.
  ~HttpServer();

  int32_t Port() const { return port_; }
  std::string Url() const;

 private:
  struct Listener;
  std::unique_ptr<Listener> listener_;
  int32_t port_;
};

}  // namespace LocalServices

// The stand-in for the server from which the game gets its data: it packs what the content folder holds.
#pragma once

#include <atomic>
#include <map>
#include <mutex>

#include "base/Func.h"
#include "services/LocalServices/HttpServer.h"

namespace LocalServices {

class BundleServer {
 public:
  // On the client's thread, before its tables are loaded: none are registered afterwards.
  explicit BundleServer(const std::string& dataRoot);
  std::string Url() const { return server_.Url(); }

  // The status of each answer from now on, by the path that is asked for: 200 if all is well. On the server's thread.
  void SetStatus(Func<int32_t(std::string_view path)> rule);
  // The time that each bundle takes, as from a server far away: without it the loading screens can't be seen.
  void SetDelay(double seconds) { delay_ = seconds; }
  // Another version of the bundle, such as "data/language/en_pack".
  void Put(const std::string& bundle, std::string bytes);

 private:
  struct Bundle {
    std::string Bytes;
    uint32_t Sum = 0;  // its CRC-32, which also is its version
  };
  HttpServer::Answer Handle(const HttpServer::Request& request);

  std::mutex mutex_;
  std::map<std::string, Bundle, std::less<>> bundles_;
  Func<int32_t(std::string_view path)> status_;
  std::atomic<double> delay_ = 0;
  HttpServer server_;  // last: its thread uses the rest
};

}  // namespace LocalServices

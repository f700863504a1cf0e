/*
 * Runs an httplib server on a thread of its own, passes each request to one handler function and
 * sends its answer back as JSON. The constructor sets the limits, registers the handler and binds
 * the port before it starts the thread, so the port is known once it returns. The destructor stops
 * the server and waits for the thread.
 */
#define CPPHTTPLIB_OPENSSL_SUPPORT  // as Debian's library was built
#include "services/LocalServices/HttpServer.h"

#include <httplib.h>

#include <thread>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Text.h"

namespace LocalServices {

// The first match wins. The view points into Headers and lives no longer than the request.
std::string_view HttpServer::Request::Header(std::string_view name) const {
  for (auto& [each, value] : Headers)
    if (EqualsIgnoreCase(each, name)) return value;
  return {};
}

constexpr time_t kLongestSilence = 2;      // seconds
constexpr size_t kLongestBody = 16 << 20;  // bytes

struct HttpServer::Listener {
  httplib::Server server;
  std::thread thread;
};

HttpServer::HttpServer(Func<Answer(const Request&)> handler, int32_t port) : listener_(new Listener), port_(port) {
  httplib::Server& server = listener_->server;
  server.new_task_queue = [] { return new httplib::ThreadPool(1); };
  // A connection kept open would occupy the only worker, so each carries one request.
  server.set_keep_alive_max_count(1);
  server.set_tcp_nodelay(true);
  // A client that sends half a request, or far too much, holds up the others, which wait for 5 seconds.
  server.set_keep_alive_timeout(kLongestSilence);
  server.set_read_timeout(kLongestSilence);
  server.set_payload_max_length(kLongestBody);
  // Of the port itself there is only one: by default the library would share it with another program.
  server.set_socket_options([](socket_t socket) {
    const int yes = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
  });
  const auto handle = [handler](const httplib::Request& from, httplib::Response& to) {
    // The target still has path and query together: "/a?b=1" gives "b=1", and without a question
    // mark the query is empty.
    const size_t query = from.target.find('?');
    const Answer answer = handler({from.method,
                                   from.path,
                                   query == from.target.npos ? "" : from.target.substr(query + 1),
                                   from.body,
                                   {from.headers.begin(), from.headers.end()}});
    if (answer.Status != 200 || from.ranges.empty()) to.status = answer.Status;  // else the library says that it's a part
    // To break off, it announces one byte more than the body has, sends the first half and gives
    // up: of 100 bytes, 101 are promised and 50 sent.
    if (answer.IsLost)
      to.set_content_provider(answer.Body.size() + 1, "application/json", [body = answer.Body](size_t at, size_t, httplib::DataSink& sink) {
        if (at < body.size() / 2) sink.write(body.data() + at, body.size() / 2 - at);
        return false;
      });
    else
      to.set_content(answer.Body, "application/json");
  };
  server.Get(".*", handle).Post(".*", handle).Put(".*", handle).Delete(".*", handle).Patch(".*", handle).Options(".*", handle);
  constexpr char kHost[] = "127.0.0.1";
  if (port == 0) {
    port_ = server.bind_to_any_port(kHost);
  } else if (port < 0 || port > 65535 || !server.bind_to_port(kHost, port)) {
    throw Error(Format("Port {0} of {1} can't be had.", port, kHost));
  }
  // The captured server lives in the Listener on the heap, which outlasts the thread.
  listener_->thread = std::thread([&server] { server.listen_after_bind(); });
}

// Waits for the thread to be listening first: a stop before that could go unnoticed, and join
// would never return.
HttpServer::~HttpServer() {
  while (!listener_->server.is_running()) std::this_thread::yield();
  listener_->server.stop();
  listener_->thread.join();
}

std::string HttpServer::Url() const { return Format("http://127.0.0.1:{0}", port_); }

}  // namespace LocalServices

/*
 * Turns a host into an address string and passes the port through unchanged. Only "localhost" is
 * looked up, and only for IPv4; other hosts must already be numeric, IPv4 or IPv6.
 */
#include "wire/SocketLib/HostFinder.h"

#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>

#include "foundation/Logger/Log.h"

namespace SocketLib {

using Logger::Log::Error;

std::optional<HostFinder::Endpoint> HostFinder::GetValidHost(std::string_view host, int32_t port) {
  std::error_code error;
  if (host == "localhost") {
    asio::io_context context;
    // The service stays empty because only the address is used from the result.
    const auto found = asio::ip::tcp::resolver(context).resolve(asio::ip::tcp::v4(), host, "", error);
    if (!found.empty()) return Endpoint{found.begin()->endpoint().address().to_string(), port};
    if (error) {
      Error("Socket", "{0}", error.message());
      Error("Socket", "Could not resolve server address.");
      Error("Socket", "host = {0}", host);
    } else {
      Error("Socket", "Could not resolve name to IPv4 address. Need IP address. Failure!");
    }
    return {};
  }
  const asio::ip::address address = asio::ip::make_address(host, error);
  // The address is written anew in its usual form: "0:0:0:0:0:0:0:1" becomes "::1".
  if (!error) return Endpoint{address.to_string(), port};
  Error("Socket", host.empty() ? "The host is missing." : "The host is no address.");
  Error("Socket", "Source : {0}", host);
  Error("Socket", "Message : {0}", error.message());
  return {};
}

}  // namespace SocketLib

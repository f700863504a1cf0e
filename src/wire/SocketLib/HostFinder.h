// Finds the IPv4 address behind "localhost"; takes other hosts as addresses.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace SocketLib::HostFinder {

struct Endpoint {
  std::string Address;
  int32_t Port;
};

// Nothing, with lines in the log, for a host that is no address.
std::optional<Endpoint> GetValidHost(std::string_view host, int32_t port);

}  // namespace SocketLib::HostFinder

// Looks for the address of a host on a thread of its own, as the network may take its time. An address is its own answer, at once.
#pragma once

#include <memory>
#include <string_view>

#include "base/Func.h"
#include "base/Str.h"
#include "services/Sockets/CustomSocket.h"

namespace ClientLib::Sockets {

class AddressSearch {
 public:
  using Resolver = Func<Str(std::string_view host)>;

  explicit AddressSearch(std::string_view host, Resolver resolve = ResolveAddress);

  bool IsOver() const;
  // Once it is over. Throws Error if the host has no address that can be used.
  Str Address() const;

 private:
  struct Found;

  std::shared_ptr<Found> found_;  // shared with the thread, which nobody waits for
};

}  // namespace ClientLib::Sockets

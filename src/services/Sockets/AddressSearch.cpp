/*
 * Resolves a host on a detached thread and hands the outcome over in a shared record. The thread
 * writes the address or the error first and sets the atomic flag last, so both may be read once
 * the flag is true.
 */
#include "services/Sockets/AddressSearch.h"

#include <asio/ip/address.hpp>
#include <atomic>
#include <string>
#include <thread>

#include "base/Errors.h"
#include "base/Format.h"

namespace ClientLib::Sockets {

struct AddressSearch::Found {
  std::string address, error;
  std::atomic<bool> isOver = false;  // then the thread is done with the others
};

AddressSearch::AddressSearch(std::string_view host, Resolver resolve) : found_(std::make_shared<Found>()) {
  asio::error_code error;
  if (const auto address = asio::ip::make_address(host, error); !error) {
    found_->address = address.to_string();
    found_->isOver = true;
    return;
  }
  // The thread keeps its own share of the record and a copy of the host, as it may outlive this
  // object and the caller's text.
  std::thread([found = found_, host = std::string(host), resolve = std::move(resolve)] {
    try {
      found->address = resolve(host);
      if (found->address.empty()) found->error = Format("wrong ip protocol - {0}", host).c_str();
    } catch (const std::exception& error) {
      found->error = error.what();
    }
    found->isOver = true;
  }).detach();
}

bool AddressSearch::IsOver() const { return found_->isOver; }

Str AddressSearch::Address() const {
  if (!found_->error.empty()) throw base::Error(found_->error);
  return found_->address;
}

}  // namespace ClientLib::Sockets

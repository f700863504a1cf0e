// The service's end of a line connection, worked by the test itself.
#pragma once

#include <gtest/gtest.h>

#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/read_until.hpp>
#include <asio/write.hpp>
#include <chrono>
#include <string>
#include <thread>

#include "base/Errors.h"

class LineServer {
 public:
  static constexpr char Address[] = "127.0.0.1";
  int32_t Port() const { return acceptor_.local_endpoint().port(); }

  void Accept() { peer_ = acceptor_.accept(); }
  void Write(std::string_view text) { asio::write(peer_, asio::buffer(text)); }
  // The next line, without its line feed; "<end>" when the client has gone.
  std::string Read() {
    asio::error_code error;
    const size_t size = asio::read_until(peer_, asio::dynamic_buffer(received_), '\n', error);
    if (error) return "<end>";
    std::string line = received_.substr(0, size - 1);
    received_.erase(0, size);
    return line;
  }
  void Close() { peer_.close(); }

 private:
  asio::io_context context_;
  asio::ip::tcp::acceptor acceptor_{context_, {asio::ip::address_v4::loopback(), 0}};
  asio::ip::tcp::socket peer_{context_};
  std::string received_;
};

// Calls `step` until `done` holds. An error ends the test, before it waits for the server in vain.
template <class Step, class Done>
void Until(Step step, Done done) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
  while (!done()) {
    if (std::chrono::steady_clock::now() > end) throw Error("waited in vain");
    step();
    std::this_thread::sleep_for(std::chrono::microseconds(100));
  }
}

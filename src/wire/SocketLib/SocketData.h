// One message body with its packet's id. The object is a handle: copies hold the
// same body, from any thread, and the last one frees it.
#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <string_view>

namespace SocketLib {

class SocketData {
 public:
  // Holds nothing.
  constexpr SocketData() noexcept = default;
  explicit SocketData(uint16_t msg, size_t length = 0, bool pooling = false);
  SocketData(const SocketData& other) noexcept : body_(other.body_) {
    if (body_) body_->refs.fetch_add(1, std::memory_order_relaxed);
  }
  SocketData(SocketData&& other) noexcept : body_(other.body_) { other.body_ = nullptr; }
  SocketData& operator=(SocketData other) noexcept {
    Body* body = body_;
    body_ = other.body_;
    other.body_ = body;
    return *this;
  }
  ~SocketData() { Dispose(); }

  explicit operator bool() const noexcept { return body_; }
  SocketData Clone() const noexcept { return *this; }
  void Dispose() noexcept;

  // The rest needs a body.
  uint16_t Msg() const noexcept { return body_->msg; }
  void Msg(uint16_t msg) noexcept { body_->msg = msg; }
  uint8_t* data() const noexcept { return body_->bytes; }
  size_t size() const noexcept { return body_->size; }
  std::string_view view() const noexcept { return {reinterpret_cast<const char*>(data()), size()}; }
  // Bytes beyond the old end are 0.
  void Resize(size_t size);
  // Clears the whole storage.
  void Reset() noexcept;

  // Made for a socket's pool, nobody else's any more, and never larger than the pool's buffers.
  bool CanPool() const noexcept {
    return body_->pooling && body_->bytes == body_->small && body_->refs.load(std::memory_order_acquire) == 1;
  }

 private:
  // Most bodies fit in here.
  static constexpr size_t SmallSize = 64;
  struct Body {
    std::atomic<int32_t> refs = 1;
    uint16_t msg = 0;
    bool pooling = false;
    size_t size = 0, capacity = SmallSize;
    uint8_t* bytes = small;
    uint8_t small[SmallSize] = {};
  };

  Body* body_ = nullptr;
};

}  // namespace SocketLib

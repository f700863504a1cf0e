/*
 * Manages the body that SocketData handles share. Short bodies stay in the storage inside Body; a
 * larger size moves them to a heap block, which stays until the last handle frees both.
 */
#include "wire/SocketLib/SocketData.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <new>

namespace SocketLib {

SocketData::SocketData(uint16_t msg, size_t length, bool pooling) : body_(new Body) {
  body_->msg = msg;
  body_->pooling = pooling;
  Resize(length);
}

void SocketData::Dispose() noexcept {
  // Release and acquire make the other handles' writes complete before the last one frees the
  // body.
  if (body_ && body_->refs.fetch_sub(1, std::memory_order_acq_rel) == 1) {
    if (body_->bytes != body_->small) std::free(body_->bytes);
    delete body_;
  }
  body_ = nullptr;
}

void SocketData::Resize(size_t size) {
  Body& body = *body_;
  if (size > body.capacity) {
    // Zeroed by the system where it is large, so that an announced body costs nothing until it comes.
    auto* larger = static_cast<uint8_t*>(std::calloc(size, 1));
    if (!larger) throw std::bad_alloc();
    std::memcpy(larger, body.bytes, body.size);
    if (body.bytes != body.small) std::free(body.bytes);
    body.bytes = larger;
    body.capacity = size;
  } else if (size > body.size) {
    // Shrinking leaves old bytes behind: from 40 to 10 and then 20, bytes 10 to 19 must be
    // cleared.
    std::memset(body.bytes + body.size, 0, size - body.size);
  }
  body.size = size;
}

void SocketData::Reset() noexcept {
  std::memset(body_->bytes, 0, body_->capacity);
  body_->size = 0;
}

}  // namespace SocketLib

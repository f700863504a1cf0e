/*
 * Cuts a stream of bytes into frames, however the pieces fall, and keeps an unfinished header or
 * body for the next call. Each round completes the header first, then fills a buffer from take and
 * passes it to deliver once it is whole.
 */
#include "wire/SocketLib/FrameReader.h"

#include <algorithm>
#include <cstring>

namespace SocketLib {

bool FrameReader::Feed(std::string_view bytes, const Func<SocketData()>& take, const Func<void(SocketData)>& deliver) {
  auto copyTo = [&bytes](uint8_t* place, size_t wanted) {
    const size_t size = std::min(wanted, bytes.size());
    std::memcpy(place, bytes.data(), size);
    bytes.remove_prefix(size);
    return size;
  };
  while (!bytes.empty()) {
    if (headerSize_ < SocketHeader::Size) {
      headerSize_ += copyTo(header_ + headerSize_, SocketHeader::Size - headerSize_);
      if (headerSize_ < SocketHeader::Size) return true;
      uint32_t length;
      uint16_t msg;
      SocketHeader::Parse(header_, length, msg);
      if (length >= SocketHeader::LimitByteSize_1mb) return false;
      frame_ = take();
      frame_.Msg(msg);
      frame_.Resize(length);
      bodySize_ = 0;
    }
    bodySize_ += copyTo(frame_.data() + bodySize_, frame_.size() - bodySize_);
    // A body of length 0 is whole as soon as its header is, so it is delivered even when no bytes
    // are left.
    if (bodySize_ < frame_.size()) return true;
    headerSize_ = 0;
    deliver(static_cast<SocketData&&>(frame_));
  }
  return true;
}

}  // namespace SocketLib

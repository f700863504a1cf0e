// Puts frames together again from the pieces in which they arrive, for both sides
// of a connection.
#pragma once

#include "base/Func.h"
#include "wire/SocketLib/SocketData.h"
#include "wire/SocketLib/SocketHeader.h"

namespace SocketLib {

class FrameReader {
 public:
  // `take` gives the buffer of a new frame, `deliver` gets each whole one. False when a header announces more than any
  // sender may: the stream is then of no more use.
  [[nodiscard]] bool Feed(std::string_view bytes, const Func<SocketData()>& take, const Func<void(SocketData)>& deliver);

 private:
  uint8_t header_[SocketHeader::Size];
  uint32_t headerSize_ = 0;  // bytes of the header that are here
  SocketData frame_;
  size_t bodySize_ = 0;  // bytes of the body that are here
};

}  // namespace SocketLib

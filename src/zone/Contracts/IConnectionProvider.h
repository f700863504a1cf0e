// The module that lets clients in.
#pragma once

#include <memory>

#include "zone/Fwd.h"

namespace ZoneServerLib::Contracts {

class IConnectionProvider {
 public:
  // Makes the connection and its client, which is added in the next frame.
  virtual std::shared_ptr<IConnectionInstance> Accept(std::shared_ptr<SocketLib::StreamSocket::IStreamSocket> stream) = 0;
  virtual void Exit() = 0;
  // Whether the request may be handled at all.
  virtual bool IsValidatePacket(const Packet::PKS_BASE& pks) = 0;

 protected:
  ~IConnectionProvider() = default;
};

}  // namespace ZoneServerLib::Contracts

// The module that lets clients in.
#pragma once

#include <memory>

#include "base/Str.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Contracts {

class IConnectionProvider {
 public:
  // Makes the connection and its client, which is added in the next frame.
  virtual std::shared_ptr<IConnectionInstance> Accept(std::shared_ptr<SocketLib::StreamSocket::IStreamSocket> stream) { return {}; }
  virtual void Exit() {}
  // Whether the request may be handled at all.
  virtual bool IsValidatePacket(const Packet::PKS_BASE& pks) { return {}; }
  virtual void AddBlacklist(std::string_view addr) {}
  virtual bool IsBlacklist(std::string_view addr) { return {}; }

 protected:
  ~IConnectionProvider() = default;
};

}  // namespace ZoneServerLib::Contracts

// An object that only the client has: a companion or kupole that follows its owner.
#pragma once

#include "client/World/IESProxy.h"
#include "foundation/Util/Vec2.h"

namespace ClientLib {

struct FieldObjectEvent {
  GameCommon::EIdspace Idspace{};
  Ptr<IESClass> BaseClass;
  int32_t Handle = 0, OwnerHandle = 0;
  Util::Vec2 StartPos;
  Seq<Packet::Message::PKS_ZC_PROPERTY> Properties;
};

class FieldObject_Client final : public IESProxy {
 public:
  static Ref<FieldObject_Client> CreateInstance(ClientLib::Client& client, const FieldObjectEvent& info) {
    return Ref<FieldObject_Client>::New(client, info);
  }
  FieldObject_Client(ClientLib::Client& client, const FieldObjectEvent& info)
      : IESProxy(info.BaseClass, info.Handle), OwnerHandle(info.OwnerHandle), client_(client) {}

  const int32_t OwnerHandle;

  ClientLib::Client& Client() const { return client_; }
  void Update(double elapsedTime) {}
  void Dispose() {}
  // Asks for an action state.
  void SetStateTrigger(GameCommon::ACTIONFSMSTATE state) {}

 private:
  ClientLib::Client& client_;
};

}  // namespace ClientLib

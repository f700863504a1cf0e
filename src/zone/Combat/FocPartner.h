// Who an object belongs together with.
#pragma once

#include "zone/Contracts/IPartner.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocPartner : public FOComponent, public IPartner {
 public:
  int32_t PartnerID() override { return partnerID_; }
  // Clients are told of a new one.
  void PartnerID(int32_t value);
  bool Compare(int32_t partnerID) override { return partnerID == partnerID_; }
  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;

 private:
  int32_t partnerID_ = 0;
};

}  // namespace ZoneServerLib::Components::Basic

// The id that objects which belong together share.
#pragma once

#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocPartner : public FOComponent {
 public:
  int32_t PartnerID() { return partnerID_; }
  // Clients are told of a new one.
  void PartnerID(int32_t value);
  bool Compare(int32_t partnerID) { return partnerID == partnerID_; }
  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;

 private:
  int32_t partnerID_ = 0;
};

}  // namespace ZoneServerLib::Components::Basic

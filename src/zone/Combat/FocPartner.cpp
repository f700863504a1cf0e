#include "zone/Combat/FocPartner.h"

namespace ZoneServerLib::Components::Basic {

void FocPartner::PartnerID(int32_t value) {}
void FocPartner::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {}

}  // namespace ZoneServerLib::Components::Basic

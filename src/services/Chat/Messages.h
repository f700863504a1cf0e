// The texts that the chat service sends as keys, and the tables that translate them.
#pragma once

#include <string_view>

#include "base/Str.h"

namespace ChatService::Interface {

namespace EMessage {
namespace Sender {
inline constexpr std::string_view System = "System", Notice = "Notice";
}
namespace Message {
inline constexpr std::string_view NotFound = "NotFound", DDoS = "DDoS", NotChannel = "NotChannel", RoomEnter = "RoomEnter",
                                  RoomLeave = "RoomLeave", RoomKick = "RoomKick", RoomMasterChange = "RoomMasterChange",
                                  RoomOnlyMasterChange = "RoomOnlyMasterChange", RoomInvite = "RoomInvite",
                                  RoomInviteFail = "RoomInviteFail", RoomRejected = "RoomRejected",
                                  RoomEnterRequested = "RoomEnterRequested", RoomEnterRequestedWait = "RoomEnterRequestedWait",
                                  RoomEnterNotFoundMaster = "RoomEnterNotFoundMaster", RoomEnterNotFoundRoom = "RoomEnterNotFoundRoom",
                                  RoomEnterNotFoundMember = "RoomEnterNotFoundMember", RoomEnterBlock = "RoomEnterBlock",
                                  RoomEnterError = "RoomEnterError", ChannelChangeFail = "ChannelChangeFail", AlreadyFull = "AlreadyFull",
                                  InvalidRequest = "InvalidRequest";
}  // namespace Message
}  // namespace EMessage

// A key without a text is its own text.
class IMessageTable {
 public:
  virtual ~IMessageTable() = default;
  virtual Str GetSender(std::string_view name) const = 0;
  virtual Str GetMsg(std::string_view msg) const = 0;
};

// The built-in texts.
class DefaultMessageTable final : public IMessageTable {
 public:
  Str GetSender(std::string_view name) const override;
  Str GetMsg(std::string_view msg) const override;
};

}  // namespace ChatService::Interface

namespace ClientLib {

// The texts of the data table "ChattingServerMessage".
class IESChattingServerMsgParser final : public ChatService::Interface::IMessageTable {
 public:
  Str GetSender(std::string_view key) const override { return GetMsg(key); }
  Str GetMsg(std::string_view key) const override;
};

}  // namespace ClientLib

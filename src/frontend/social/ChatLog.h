// All that the player can read of chat: what the chat service, the zone and the game itself have for him. Screens ask for the lines of
// a group, and listens to what is new.
#pragma once

#include <vector>

#include "base/DateTime.h"
#include "base/Enum.h"
#include "base/Event.h"
#include "base/Str.h"
#include "frontend/rules/Names.h"

ENUM(CHATGROUP, int32_t, GLOBAL, ZONE, GUILD, CHATROOM, SYSTEM, CHANNEL, DIRECTCHAT, NONE);

struct ChatMsg {
  EChatType ChatType{};
  int32_t Handle = 0;  // by which its list knows it
  Str SenderName, Msg;
  Str TargetName = "";  // with whom a direct message was exchanged
  bool Failed = false;  // nobody got it
  DateTime ReceiveTime;

  // Numbers begin anew, and two lists may count alike.
  bool IsSameAs(const ChatMsg& other) const {
    return Handle == other.Handle && SenderName == other.SenderName && ReceiveTime == other.ReceiveTime;
  }
};

namespace ChatLog {

// Tells of what is new since the last call.
void Poll();
inline base::Event<CHATGROUP, const ChatMsg&> OnNewLine;
// Oldest first.
std::vector<ChatMsg> LinesOf(CHATGROUP group);

inline CHATGROUP Shown = CHATGROUP::NONE;  // that the player reads now
// Direct messages that came while he didn't read them.
inline int32_t newDirectMsgCount = 0;

}  // namespace ChatLog

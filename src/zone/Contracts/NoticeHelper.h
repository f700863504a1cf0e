// Notices of the table "NoticeMsg" as packets.
#pragma once

#include <optional>

#include "base/Seq.h"
#include "base/Str.h"
#include "wire/Packet/Message/Social.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts::NoticeHelper {

// None, and an error in the log, if there is no such notice or if it takes another number of arguments.
std::optional<Packet::Message::PKS_ZC_NPC_NOTICE> GetNotice(int32_t handle, std::string_view noticeMsgName, const Seq<Str>& args);

}  // namespace ZoneServerLib::Contracts::NoticeHelper

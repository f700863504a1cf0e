// Notices of the table "NoticeMsg" for players' screens.
#pragma once

#include <optional>

#include "base/Seq.h"
#include "base/Str.h"
#include "wire/Packet/Message/Social.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Contracts::NoticeHelper {

// None, and an error in the log, if there is no such notice or if it takes another number of arguments.
std::optional<Packet::Message::PKS_ZC_NPC_NOTICE> GetNotice(int32_t handle, std::string_view noticeMsgName, const Seq<Str>& args);

// From an object to one client, to its own client, to all players on its map, or to those near it. Does nothing if one is missing.
void SendNotice_Target(Ptr<FieldObject> sender, Ptr<FieldObject> receiver, std::string_view noticeMsgName,
                       const Seq<Str>& args = Seq<Str>(empty));
void SendNotice_Me(Ptr<FieldObject> sender, std::string_view noticeMsgName, const Seq<Str>& args = Seq<Str>(empty));
void SendNoticeBroadcast(Ptr<FieldMap> map, std::string_view noticeMsgName, const Seq<Str>& args = Seq<Str>(empty));
void SendNoticeBroadcast(Ptr<FieldObject> sender, std::string_view noticeMsgName, const Seq<Str>& args = Seq<Str>(empty));
void SendNoticeBroadcastRange(Ptr<FieldObject> sender, std::string_view noticeMsgName, const Seq<Str>& args = Seq<Str>(empty));

}  // namespace ZoneServerLib::Contracts::NoticeHelper

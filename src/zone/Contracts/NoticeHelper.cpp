/*
 * Checks a notice against its row in "NoticeMsg" and delivers it to one client or to a map. For a
 * single client the packet is built here by GetNotice and sent at once. For a broadcast only the
 * name and arguments are passed on to the map, so GetNotice is not called here.
 */
#include "zone/Contracts/NoticeHelper.h"

#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "zone/Engine/Client.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Contracts::NoticeHelper {

std::optional<Packet::Message::PKS_ZC_NPC_NOTICE> GetNotice(int32_t handle, std::string_view noticeMsgName, const Seq<Str>& args) {
  const auto row = IES::IESTableManager::GetClass("NoticeMsg", noticeMsgName);
  if (!row) {
    Logger::Log::Error("NoticeHelper", "SendNotice - not found class {0}", noticeMsgName);
    return {};
  }
  const int32_t count = row->GetIntOrDefault("ArgsCount");
  // The count must match exactly: a row with an ArgsCount of 2 and a call with one argument gives
  // an error in the log and no packet.
  if (count != static_cast<int32_t>(args.size())) {
    Logger::Log::Error("NoticeHelper", "SendNotice - argments fail, className:{0}, ArgsCount:{1}, args:{2}", noticeMsgName, count,
                       args.size());
    return {};
  }
  Packet::Message::PKS_ZC_NPC_NOTICE notice;
  notice.npc_handle = handle;
  // The packet carries the row's class id, not the notice's name.
  notice.noticeMsgId = row->ClassId();
  notice.args = args;
  return notice;
}

void SendNotice_Target(Ptr<FieldObject> sender, Ptr<FieldObject> receiver, std::string_view noticeMsgName, const Seq<Str>& args) {
  // Both objects are needed, the receiver for its client and the sender for the handle in the
  // packet. An object without a client ends the call quietly, before the notice is looked up.
  const auto client = sender && receiver ? receiver->Client() : nullptr;
  if (!client) return;
  if (const auto notice = GetNotice(sender->Handle(), noticeMsgName, args)) client->SendPacket(*notice);
}

void SendNotice_Me(Ptr<FieldObject> sender, std::string_view noticeMsgName, const Seq<Str>& args) {
  SendNotice_Target(sender, sender, noticeMsgName, args);
}

// There is no sender here, so the map gets no handle, unlike in the overload below.
void SendNoticeBroadcast(Ptr<FieldMap> map, std::string_view noticeMsgName, const Seq<Str>& args) {
  if (map) map->BroadcastNotice(noticeMsgName, args);
}

void SendNoticeBroadcast(Ptr<FieldObject> sender, std::string_view noticeMsgName, const Seq<Str>& args) {
  if (const auto map = sender ? sender->CurrentMap() : nullptr) map->BroadcastNotice(sender->Handle(), noticeMsgName, args);
}

void SendNoticeBroadcastRange(Ptr<FieldObject> sender, std::string_view noticeMsgName, const Seq<Str>& args) {
  if (const auto map = sender ? sender->CurrentMap() : nullptr) map->BroadcastNotice_InRange(sender, noticeMsgName, args);
}

}  // namespace ZoneServerLib::Contracts::NoticeHelper

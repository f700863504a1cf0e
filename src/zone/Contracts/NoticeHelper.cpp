#include "zone/Contracts/NoticeHelper.h"

#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"

namespace ZoneServerLib::Contracts::NoticeHelper {

std::optional<Packet::Message::PKS_ZC_NPC_NOTICE> GetNotice(int32_t handle, std::string_view noticeMsgName, const Seq<Str>& args) {
  const auto row = IES::IESTableManager::GetClass("NoticeMsg", noticeMsgName);
  if (!row) {
    Logger::Log::Error("NoticeHelper", "SendNotice - not found class {0}", noticeMsgName);
    return {};
  }
  const int32_t count = row->GetIntOrDefault("ArgsCount");
  if (count != static_cast<int32_t>(args.size())) {
    Logger::Log::Error("NoticeHelper", "SendNotice - argments fail, className:{0}, ArgsCount:{1}, args:{2}", noticeMsgName, count,
                       args.size());
    return {};
  }
  Packet::Message::PKS_ZC_NPC_NOTICE notice;
  notice.npc_handle = handle;
  notice.noticeMsgId = row->ClassId();
  notice.args = args;
  return notice;
}

}  // namespace ZoneServerLib::Contracts::NoticeHelper

// What the player sees as quests open, end and fail.
#include "base/Text.h"
#include "client/Control/AutoMode.h"
#include "client/Session/Client.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "frontend/hud/HudState.h"
#include "frontend/kit/Popups.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"
#include "frontend/publisher/Publisher.h"
#include "frontend/quests/HudQuests.h"
#include "frontend/quests/QuestState.h"
#include "frontend/session/Events.h"
#include "frontend/session/ZelkorNetworkHandler.h"
#include "rules/GameCommon/Idspace.h"
#include "wire/Packet/Message/Quest.h"

using namespace Packet::Message;

namespace {

// "Wolf, Sheep"
template <class Entries, class F>
std::string NamesOf(const Entries& entries, F name) {
  std::vector<std::string> names;
  for (const auto& entry : entries) names.push_back(name(entry));
  return Join(",", names);
}
Str NameIn(const char* table, const Str& className) {
  const auto row = FindRow(table, className);
  return row ? IES::GetName(*row) : Str("");
}

}  // namespace

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_PLAYER_QUEST_UNLOCK& packet) {
  for (const int32_t id : packet.quests)
    if (const auto quest = FindRow("Quest", id))
      Toast(Format("[{0}{1}[-]] {2}", GetQuestTextColorCode(*quest), GetQuestFormattedCaption(*quest).Caption, Text(1140)));
}

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_PLAYER_QUEST_END& packet) {
  using enum PKS_ZC_PLAYER_QUEST_END::RESULT;
  if (packet.Result == COMPLETE && packet.ClassId == client_.AutoPlay->FoughtForQuest() && !questState().AutoStartQuest.HasData())
    client_.AutoPlay->Fight();
  RemoveQuest(GameCommon::NameOf(packet.Idspace).Text(), packet.ClassId,
              packet.Result == INCOMPLETE ? QUEST_END_TYPE::INCOMPLETE
              : packet.Result == SKIPPED  ? QUEST_END_TYPE::SKIPPED
                                          : QUEST_END_TYPE::COMPLETE);
  const auto quest = packet.Result == INCOMPLETE || packet.Idspace != GameCommon::EIdspace::Quest
                         ? nullptr
                         : IES::IESTableManager::GetClass("Quest", packet.ClassId);
  if (quest) FunnelLogOfQuest(quest->ClassName());
  if (packet.Result == COMPLETE && packet.Idspace == GameCommon::EIdspace::Quest)
    hudState().NoticeList.push_back({.noticeType = NoticeInfo::NoticeType::QuestStart});
  QuestChangedEventHandler({QuestChangedEventArgs::E_EVT::CLEAR});
}

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_PLAYER_QUEST_FAILED& packet) {
  using enum PKS_ZC_PLAYER_QUEST_FAILED::REASON;
  if (packet.Idspace != GameCommon::EIdspace::Quest)
    return Logger::Log::Warn("PKS_ZC_PLAYER_QUEST_FAILED", "Quest Fail Exception - not quest table class");
  const auto quest = FindRow("Quest", packet.ClassId);
  if (!quest) return;
  const Str caption = GetQuestFormattedCaption(*quest).Caption;
  const std::string failed = Format("'{0}'{1}", caption, Text(1722));
  switch (packet.Result) {
    case UNKNOWN:
      return Toast(failed);
    case TIMEOVER:
      return Toast(Format("{0}\n[Timeout]", failed));
    case ESCORT_FAIL: {
      const auto names = NamesOf(IES::GetStringArray(*quest, "EscortNpc"), [](const Str& npc) { return std::string(NameIn("Npc", npc)); });
      return Toast(
          Format("[{0}{1}[-]]{2}\n[{3}] {4}{5}", GetQuestTextColorCode(*quest), caption, Text(1722), names, Text(1723), Text(1413)));
    }
    case REMOVE_ITEM_FAIL: {
      const auto items = NamesOf(IES::GetStringIntDictionary(*quest, "RemoveItem"), [](const auto& item) {
        return Format("{0} {1}{2}", NameIn("Item", item.first), item.second, Text(1948));
      });
      return Toast(Format("{0}\n[{1}{2}", failed, items, Text(525)));
    }
  }
}

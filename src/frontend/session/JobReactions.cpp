// The zone's answers when the hero learns something or takes another job.
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/StringParserNew.h"
#include "frontend/kit/Popups.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"
#include "frontend/session/Events.h"
#include "frontend/session/ZelkorNetworkHandler.h"
#include "wire/Packet/Message/Character.h"

using namespace Packet::Message;

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_JOB_CHANGE& packet) {
  using enum PKS_ZC_JOB_CHANGE::RESULT;
  PlayerJobChangedEventHandler(packet);
  if (packet.result == FAILED_INCOMBAT) return Warn(Text(1178));
  Toast(TextOf(packet.result, {{SUCCESS, 563}}));
}

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_JOB_ACQUIRE& packet) {
  if (packet.result != PKS_ZC_JOB_ACQUIRE::RESULT::SUCCESS) return Confirm(Text(1304));
  PlayerJobAcquiredEventHandler(packet);
  NewJobPopup(packet.jobClassId);
}

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_LEARN_ABILITY& packet) {
  using enum PKS_ZC_LEARN_ABILITY::RESULT;
  const auto ability = FindRow("Ability", packet.classId);
  if (!ability) return;
  if (packet.result == SUCCESS) {
    using enum AbilityChangedEventArgs::E_EVT;
    return AbilityChangedEventHandler({packet.nextLevel == 1 ? LEARN : LEVELUP, packet.classId, packet.nextLevel, packet.levelUpSuccess});
  }

  // The price and the job's level that learning needs, for the message.
  const auto jobs = IES::GetStringIntDictionary(*ability, "ReqJobLevel");
  const int32_t jobLevel = jobs.empty() ? 0 : jobs.begin()->second;
  int32_t money = 0;
  Str item = "";
  int32_t itemCount = 0;
  for (const auto& level : IES::IESTableManager::GetByCategory("AbilityLevelUp", ability->GetStringOrDefault("LevelUpCategory"))) {
    if (level->GetIntOrDefault("Level") != packet.nextLevel) continue;
    money = level->GetIntOrDefault("CostGameMoney");
    const auto [name, count] = Util::StringParserNew::ToStringInt(level->GetStringOrDefault("CostItem"));
    item = TextIn("Item", name, "Name");
    itemCount = count;
    break;
  }
  switch (packet.result) {
    case FAILED_LOW_CLV:
      return Confirm(Text(1186, ability->GetIntOrDefault("ReqCharLevel")));
    case FAILED_LOW_JLV:
    case FAILED_LVUP_LOW_JOBLV:
      return Confirm(Text(1187, jobLevel));
    case FAILED_LOW_MONEY:
      return Confirm(Text(1189, money));
    case FAILED_LOW_ITEM:
      return Confirm(Text(1190, item, itemCount));
    default:
      return Confirm(TextOf(packet.result, {{FAILED, 1185}, {FAILED_LOW_ALV, 1188}, {FAILED_MAX_ALV, 1191}}));
  }
}

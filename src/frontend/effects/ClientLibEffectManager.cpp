#include "frontend/effects/ClientLibEffectManager.h"

#include "client/Quests/ClientMessages.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/StringParserNew.h"
#include "frontend/effects/ClientUtil.h"
#include "frontend/effects/EffectSystem.h"
#include "frontend/kit/Client.h"

using engine::Vector3;
using namespace ClientLib::Shared;

namespace ClientLibEffectManager {
namespace {

constexpr const char* EnterRegionEffectName = "indicator_circle01_enter_region02";

// Not there before its preset is.
struct Wish {
  Str Name;
  Vector3 Position, Scale{1, 1, 1};
  Ref<EffectSystem::EffectInstance> Effect = {};

  // False if there is nothing more to wait for.
  bool IsWaiting() {
    if (Effect) return false;
    Effect = EffectSystem::Create(Name, {.Position = Position, .Scale = Scale});
    return !Effect && EffectSystem::StateOf(Name) != LoadState::NotFound;
  }
};

std::vector<Wish> once;
OrderedMap<int32_t, Wish> loops;    // by the effect's handle
OrderedMap<int32_t, Wish> regions;  // by the quest's class id

void End(OrderedMap<int32_t, Wish>& wishes, int32_t key) {
  const Wish* wish = wishes.Find(key);
  if (!wish) return;
  EffectSystem::Return(wish->Effect);
  wishes.Remove(key);
}

void Receive(const QuestMessage& message) {
  if (message.msgId == QuestMsgID::AwayFromQuestRegion || message.msgId == QuestMsgID::ClearQuest) return End(regions, message.classId);
  if (message.msgId != QuestMsgID::ApproachQuestRegion) return;
  if (regions.contains(message.classId))
    return Logger::Log::Warn("ClientLibEffectManager", "Already added quest effect :{0}", message.classId);
  // The place on the map, and how large it is.
  const Util::Vec3 region = Util::StringParserNew::ToVec3Safe(message.data, {});
  const auto size = static_cast<float>(region.Z);
  regions[message.classId] = {EnterRegionEffectName, ClientUtil::GetGroundPosition(region.XY()), {size, 1, size}};
}

void Receive(const EffectMessage& message) {
  if (message.msgId == EffectMsgID::LoopEffectRemove) return End(loops, message.effectHandle);
  const Vector3 place{static_cast<float>(message.effectPos.X), 0, static_cast<float>(message.effectPos.Y)};
  const Vector3 above{0, static_cast<float>(message.effectHeight), 0};
  if (message.msgId != EffectMsgID::LoopEffect) {
    once.push_back({message.effectName, ClientUtil::GetGroundPosition(place) + above});
  } else if (!loops.contains(message.effectHandle)) {
    loops[message.effectHandle] = {message.effectName, ClientUtil::GetGroundPosition(place) + above, {message.scaleXZ, 1, message.scaleXZ}};
  }
}

void Clear() {
  once.clear();
  for (auto* wishes : {&loops, &regions}) {
    for (const auto& [key, wish] : *wishes) EffectSystem::Return(wish.Effect);
    wishes->clear();
  }
}

}  // namespace

void Update() {
  const auto messages = std::exchange(client().MsgQueue, {});
  if (!client().Player) return Clear();
  for (const auto& message : messages)
    message->MsgType == ClientLibMsgType::Quest ? Receive(static_cast<const QuestMessage&>(*message))
                                                : Receive(static_cast<const EffectMessage&>(*message));
  for (auto* wishes : {&regions, &loops})
    for (auto& [key, wish] : *wishes) wish.IsWaiting();
  std::erase_if(once, [](Wish& wish) { return !wish.IsWaiting(); });
}

}  // namespace ClientLibEffectManager

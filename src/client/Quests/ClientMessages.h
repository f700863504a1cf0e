// Messages by which the client has the front end show regions of quests and effects.
#pragma once

#include "base/Ref.h"
#include "base/Str.h"
#include "foundation/Util/Vec2.h"

namespace ClientLib::Shared {

namespace ClientLibMsgType {
inline constexpr char Quest[] = "Quest", Effect[] = "Effect";
}
namespace QuestMsgID {
inline constexpr char ApproachQuestRegion[] = "ApproachQuestRegion", AwayFromQuestRegion[] = "AwayFromQuestRegion",
                      ClearQuest[] = "ClearQuest";
}
namespace EffectMsgID {
inline constexpr char StartEffect[] = "StartEffect", EndEffect[] = "EndEffect", TouchEffect[] = "TouchEffect", LoopEffect[] = "LoopEffect",
                      LoopEffectRemove[] = "LoopEffectRemove";
}

struct IClientLibMessage : Counted {
  const char* const MsgType;

 protected:
  explicit IClientLibMessage(const char* type) : MsgType(type) {}
  ~IClientLibMessage() = default;
};

struct QuestMessage final : IClientLibMessage {
  QuestMessage() : IClientLibMessage(ClientLibMsgType::Quest) {}

  Str msgId;
  int32_t classId = 0;  // of the checker
  Str questType;        // the kind of objective that sent it
  Str data;             // of the region
  Str effectHandle, effectName;
  Util::Vec2 effectPos;
};

struct EffectMessage final : IClientLibMessage {
  EffectMessage() : IClientLibMessage(ClientLibMsgType::Effect) {}

  Str msgId;
  int32_t effectHandle = 0;
  Str effectName;
  Util::Vec2 effectPos;
  double effectHeight = 0;  // above the ground
  float scaleXZ = 1;        // of a looping effect
  bool NotDuplicate = false;
};

}  // namespace ClientLib::Shared

// The gimmicks of an NPC whose row names some: they run beside its behaviour tree.
#pragma once

#include <memory>
#include <vector>

#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components {

namespace NpcGimmick::Logic {
class Gimmick;
}

class FocNpcGimmick : public FOComponent {
 public:
  FocNpcGimmick();
  ~FocNpcGimmick();

  // Makes the gimmicks. A gimmick whose row is missing or invalid is left out and logged.
  void FOCreated() { Init(); }
  void Init();
  // Null for an unknown type.
  static std::unique_ptr<NpcGimmick::Logic::Gimmick> CreateGimmick(std::string_view gimmickType);
  // Whether a gimmick must be told of objects that enter and leave the map.
  bool IsTargetEvent() const { return isTargetEvent_; }

  void OnUpdate(double elapsedTime) override;
  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;

 private:
  std::vector<std::unique_ptr<NpcGimmick::Logic::Gimmick>> m_npcGimmickList;
  bool isTargetEvent_ = false;
  Subscription entered_, left_;
};

}  // namespace ZoneServerLib::Components

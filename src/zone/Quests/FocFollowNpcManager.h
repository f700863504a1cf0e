// NPCs that follow a player for a quest.
#pragma once

#include "foundation/Util/Vec2.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocFollowNpcManager : public FOComponent {
 public:
  void StartedQuestAction(std::string_view questName) {}
  void CompletedQuestAction(std::string_view questName) {}
  void CanceledQuestAction(int32_t classId) {}
  void Warp(bool offmesh, Vec2 dest, Vec2 look, const WarpDestMessage& message) {}
};

}  // namespace ZoneServerLib::Components::Basic

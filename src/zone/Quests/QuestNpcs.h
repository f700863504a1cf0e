// Creation and removal of quests' NPCs.
#pragma once

#include <memory>

#include "base/Str.h"
#include "foundation/Util/Vec2.h"
#include "navigation/PathFinder/NavigationPoint.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::NonFieldObjects::Quest {

struct QuestNpcSettings {
  Str quest;
  PathFinder::NavigationPoint place;
  double angle = 0;  // degrees
  // Set before the NPC's script begins, in addition to those that all such NPCs have.
  std::initializer_list<std::pair<std::string_view, IESProperty>> properties = {};
  // The logger's name.
  std::string_view logger;
};

// The NPC enters the player's map at the end of the frame. Null, and errors in the log, if there is no mesh near the place.
std::shared_ptr<FieldObject> CreateQuestNpc(FieldObject& player, IESClass& row, const QuestNpcSettings& settings);
// Removes the NPC at once and without its death, even if it hasn't entered the player's map yet.
void TakeOff(FieldObject& player, const std::weak_ptr<FieldObject>& npc);
// The first object of that class on the player's map. Null if there is none.
Ptr<FieldObject> FindOnMap(FieldObject& player, std::string_view className);

}  // namespace ZoneServerLib::NonFieldObjects::Quest

// How quests bring NPCs onto the map, and take them off it.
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
  // Set before the NPC's script begins, besides what all such NPCs have.
  std::initializer_list<std::pair<std::string_view, IESProperty>> properties = {};
  // Of the lines in the log.
  std::string_view logger;
};

// On the player's map at the end of the frame. Null, and errors in the log, if there is no mesh near the place.
std::shared_ptr<FieldObject> CreateQuestNpc(FieldObject& player, IESClass& row, const QuestNpcSettings& settings);
// At once and without dying, also if it hasn't come onto the player's map yet.
void TakeOff(FieldObject& player, const std::weak_ptr<FieldObject>& npc);
// The first one on the player's map. Null if there is none.
Ptr<FieldObject> FindOnMap(FieldObject& player, std::string_view className);

}  // namespace ZoneServerLib::NonFieldObjects::Quest

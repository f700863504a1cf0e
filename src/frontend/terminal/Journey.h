// Plays the world as its tables describe it: the story, the side quests of each land on the way, then the dungeons. Where it
// gets stuck it says so, has an operator's command end the quest, and goes on. Of each land it tells how long it took and what
// the hero has become: the measure for all that the folder "growth" holds.
#pragma once

#include "base/Seq.h"
#include "base/Str.h"

namespace Terminal {

class Session;

struct Journey {
  Seq<Str> Done;   // quests that were over when the story had ended
  Seq<Str> Stuck;  // what couldn't be played, and why
  Seq<Str> Unmet;  // rows of the world's own, as "Npc: Snapflower", that nobody met
  Str Beasts;      // what fights with them were like: see BeastTable
};

// For an operator's hero who stands in a field. The story ends where it has no next step, or after so many hours of the game.
Journey PlayJourney(Session& session, double hours = 24);

}  // namespace Terminal

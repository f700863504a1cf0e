// Which of the field's objects the player's quests are about, and the sign that they bear over their heads. What a quest asks for is looked
// up once for all of them.
#pragma once

#include <vector>

#include "base/OrderedMap.h"
#include "client/Fwd.h"
#include "engine/Math.h"

// Names are those of sprites.
struct QuestMark {
  const char* Sprite = nullptr;
  engine::Color Tint;
  bool IsCurrent = false;  // of the quest that the player follows

  friend bool operator==(const QuestMark&, const QuestMark&) = default;
};

class QuestMarks {
 public:
  // After quests have changed.
  void Collect();
  // Without a sprite: no quest is about it.
  QuestMark Of(const ClientLib::FieldObject& object) const;

 private:
  void Add(const Str& target, const QuestMark& mark);

  OrderedMap<Str, QuestMark> targets_;  // by class names
  QuestMark enemies_;                   // of all in this zone
};

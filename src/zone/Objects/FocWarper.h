// A warp gate: a player who clicks it goes to the place that its row names.
#pragma once

#include "foundation/Util/Vec2.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib {

class FocWarper : public FOComponent {
 public:
  Vec2 DestPos() const;
  Vec2 DestDir() const;
  void Click(FieldObject& sender);
};

}  // namespace ZoneServerLib

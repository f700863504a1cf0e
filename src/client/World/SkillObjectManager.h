// Projectiles and other objects of skills, and the areas that skills are about to hit.
#pragma once

#include "client/Fwd.h"
#include "foundation/Util/Vec2.h"

namespace ClientLib {

class SkillObjectManager {
 public:
  explicit SkillObjectManager(Client& client) : client_(client) {}

  void Update(double dtSec) {}
  void UpdateRemove(double dtSec) {}
  void Clear() {}

 private:
  Client& client_;
};

}  // namespace ClientLib

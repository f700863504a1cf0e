// What the partners at the player's side say of what happens.
#pragma once

#include "base/Enum.h"
#include "base/Str.h"

namespace ClientLib::DialogSystem {

ENUM(DialogManagerType, int32_t, Fellow, Vidaru);

class DialogMessageManager {
 public:
  const Str& Category() const { return category_; }
  void Initialize(DialogManagerType type, const Str& category);
  void OnUpdate(float frameTime);
  void Shutdown();

 private:
  Str category_ = "";  // of the dialogues; empty: nobody speaks
};

}  // namespace ClientLib::DialogSystem

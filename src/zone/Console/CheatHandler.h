// An operator's commands, given through the chat. The service says who may use them.
#pragma once

#include "base/Func.h"
#include "base/OrderedMap.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class CheatHandler : public FOComponent {
 public:
  // Runs the line if it names a command; all other lines are ignored, and not sent to the service.
  void OnCheatCommand(std::string_view text);

  // Runs the command if the player has the right to the one that the text's first word names. If that isn't known yet,
  // the service is asked first.
  void WhenAllowed(std::string_view text, const Func<void(FieldObject&)>& command);

 private:
  OrderedMap<Str, bool> rights_;
};

}  // namespace ZoneServerLib::Components::Basic

// A stance of a character, with its script.
#pragma once

#include <memory>

#include "data/IES/MessageTarget.h"
#include "zone/Fwd.h"

namespace ZoneServerLib {

class StanceInstance final : public IMessageTarget {
 public:
  const bool IsRide;

  StanceInstance(GameEngine& engine, IESClass& row);
  ~StanceInstance();

  double ScriptUpdateTime() const;
  void Enter(FieldObject& owner);
  void Leave(FieldObject& owner);

 private:
  std::unique_ptr<Scripting::IStanceScript> script_;
};

namespace StanceFactory {
// Null if there is no such row.
std::shared_ptr<StanceInstance> CreateInstance(GameEngine& engine, int32_t stanceId);
std::shared_ptr<StanceInstance> CreateInstance(GameEngine& engine, std::string_view stanceName);
}  // namespace StanceFactory

}  // namespace ZoneServerLib

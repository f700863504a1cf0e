#include "zone/Combat/FocActionAgent.h"

#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components::Basic {

void FocActionAgent::OnAdded() { actionFsm_ = std::make_unique<StateMachine>(*Parent()); }

}  // namespace ZoneServerLib::Components::Basic

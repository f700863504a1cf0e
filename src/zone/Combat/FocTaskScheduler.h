// What an object does over many frames.
#pragma once

#include "zone/Contracts/ITaskScheduler.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocTaskScheduler : public FOComponent, public ITaskScheduler {};

}  // namespace ZoneServerLib::Components::Basic

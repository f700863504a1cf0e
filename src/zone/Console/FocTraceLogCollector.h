// The last lines of an object's trace.
#pragma once

#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocTraceLogCollector : public FOComponent {};

}  // namespace ZoneServerLib::Components::Basic

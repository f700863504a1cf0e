// The dialogs that a player is in.
#pragma once

#include "zone/Contracts/IDialogManager.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocDialogManager : public FOComponent, public IDialogManager {};

}  // namespace ZoneServerLib::Components::Basic

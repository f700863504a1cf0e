// All of the hero's status, in the panel of what he wears.
#pragma once

#include "frontend/kit/View.h"

class UIElement_CharaterDetailInfo final : public View {};

// For what is shown only together with its picture, which may be on its way or have still to be drawn.
#pragma once

#include "engine/Ui/Pictures.h"

bool HasPicture(const engine::Texture& widget);

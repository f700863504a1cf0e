// The world from far above: a coast around its places, hills, and roads from one to the next.
#pragma once

#include <vector>

#include "engine/Drawing/Picture.h"
#include "engine/Math.h"

// The places are in shares of the picture, from its lower left corner, in the order of the roads.
Ref<engine::Picture> PaintWorld(const std::vector<engine::Vector2>& places, int width, int height);

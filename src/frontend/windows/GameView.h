// How the field's picture looks as a whole.
#pragma once

#include "engine/Math.h"

namespace GameView {

float Grayscale();
void SetGrayscale(float value);  // 0 to 1
// The colours that its upper and lower edge are tinted with; white changes nothing.
void SetColor(engine::Color top, engine::Color bottom);
void SetFilter(engine::Color color);  // over all of it, beside these

}  // namespace GameView

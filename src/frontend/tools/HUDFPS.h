// The frame rate and what takes the time, in the window's upper left corner. The option OptionFPS says whether they are there.
#pragma once

namespace HUDFPS {

void Activate();
void Deactivate();
// As the option says; the second one changes that first.
void Sync();
void Toggle();

// What the client's step has taken of this frame, in milliseconds.
void CountClient(double milliseconds);

}  // namespace HUDFPS

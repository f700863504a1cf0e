// The frame rate in the upper left corner of the window; for developers also what takes the time. The option OptionFPS says whether it is
// there.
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

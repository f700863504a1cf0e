// The frame rate, at the window's upper edge. Developers read in its corner what takes the time, too. The option OptionFPS says whether it
// is there.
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

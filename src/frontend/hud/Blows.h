// What one sees and hears of the blows in hudState().damageList: numbers, sparks, sounds, and how the camera shakes.
#pragma once

// Each frame: those that are due by now.
void ShowBlows();
// So that the first ones needn't wait for them.
void ReserveBlowEffects();

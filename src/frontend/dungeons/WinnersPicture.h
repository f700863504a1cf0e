// What is seen once a dungeon is won: the hero before the camera, with whom he has beaten and what he came for.
#pragma once

void ShowWinner();

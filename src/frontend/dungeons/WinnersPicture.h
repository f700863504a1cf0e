// What is seen once a dungeon is won: the hero, near, and nothing that tells of the fight.
#pragma once

void ShowWinner();

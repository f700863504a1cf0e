// A further job for the hero.
#pragma once

#include "frontend/characters/Skills.h"

// Tells what the job is and what it costs.
void JobAcquisitionPopup(const ViewModel::JobInfo& job);

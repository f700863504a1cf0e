// All about an ability, and the lesson.
#pragma once

#include "data/IES/IESClass.h"

void ShowAbility(Ptr<IES::IESClass> ability);

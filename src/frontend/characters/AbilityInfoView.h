// All about an ability, and the lesson.
#pragma once

#include "data/IES/IESClass.h"

void ShowAbility(Ptr<IES::IESClass> ability);
// Shows the result of learning an ability.
void ShowLesson(int32_t ability, bool isNew, bool isSuccess);

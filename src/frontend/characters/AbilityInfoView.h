// All about an ability, and the lesson.
#pragma once

#include "data/IES/IESClass.h"

void ShowAbility(Ptr<IES::IESClass> ability);
// What has come of the lesson.
void ShowLesson(int32_t ability, bool isNew, bool isSuccess);

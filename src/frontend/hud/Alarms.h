// What the player could do next, told by a line each.
#pragma once

#include "frontend/hud/HudState.h"

struct AlarmKind {
  Alarm Kind{};
  const char* Content = "";  // whose row of "ContentManager" gives the sign, and the name in the text; empty: it has no line
  int32_t Text = 0;
  int32_t Name = 0;        // the text's number that stands in for the content's name
  const char* Opens = "";  // a content
};
const AlarmKind& KindOf(Alarm alarm);
// Empty if there is none.
Str AlarmText(const AlarmKind& kind);
void OpenAlarm(Alarm alarm);

// What runs against the clock at an NPC, over its head: a line for each timer that players may see, until it is over.
#pragma once

#include "client/Fwd.h"
#include "frontend/kit/View.h"

struct TimerGimmick final : View {
  Use<Label> label{"Label"};
  FIELDS(label)
};

struct TimerGimmickTable final : View {
  engine::Sample<TimerGimmick> Entry{"TimerGimmick"};
  FIELDS(Entry)

  bool IsUpdate = false;  // its clock is known

  void Init(const ClientLib::FieldObject& npc);
  void Clear();

 private:
  void Update() override;

  struct Line {
    engine::Live<TimerGimmick> entry;
    size_t timer;
  };
  std::vector<Line> lines_;
  Ref<ClientLib::NpcGimmickDirector> director_;
};

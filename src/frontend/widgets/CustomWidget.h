// Effects between the widgets of a screen: they take this one's colour and depth.
#pragma once

#include "engine/Ui/Widget.h"

struct UICustomWidget final : engine::Widget {
  void Init();  // again, after something came below it

 private:
  void OnEnable() override { Init(); }
  void LateUpdate() override;
  engine::Color last_;
};

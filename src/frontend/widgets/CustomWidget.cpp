#include "frontend/widgets/CustomWidget.h"

#include "engine/Ui/Effects.h"
#include "engine/Ui/Layout.h"

void UICustomWidget::Init() {
  for (engine::UiParticles* particles : Object().GetComponentsBelow<engine::UiParticles>()) {
    particles->Tint = Tint;
    particles->Depth = Depth;
  }
  last_ = Tint;
}
void UICustomWidget::LateUpdate() {
  if (Tint != last_) Init();
}
LAYOUT_CLASS(UICustomWidget);

#include "frontend/kit/FixedTabs.h"

#include "frontend/sound/SoundManager.h"

namespace kit {

LAYOUT_CLASS(Slot_Tab);

// Layouts leave out what a tab doesn't need.
void Slot_Tab::Show(const Use<GameObject>& part, bool isShown) {
  if (part) part->Active(isShown);
}

void Slot_Tab::SetActive(bool isChosen) {
  isChosen_ = isChosen;
  Draw();
}
void Slot_Tab::SetLock(bool isLocked) {
  isLocked_ = isLocked;
  Draw();
  Show(sprite_lock, isLocked);
}
void Slot_Tab::Draw() {
  const bool isLit = isChosen_ && !isLocked_;
  Show(sprite_active, isLit);
  Show(ActiveObj, isLit);
  Show(DeActiveObj, !isLit);
  if (label_name) label_name->Tint = isLit ? engine::Color{1, 0.86f, 0.55f, 1} : engine::Color{0.71f, 0.73f, 0.81f, 1};
}
void Slot_Tab::OnClick_Tab() {
  if (isLocked_) return;
  SOUND::PlayPelbrinSound(isChosen_ ? "button_click_close" : "button_m2_2");
  if (const auto click = onClick) click();
}

}  // namespace kit

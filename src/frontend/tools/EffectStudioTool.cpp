/*
 * Plays the named effect and times it, showing the seconds on screen. Play asks for the effect; if
 * it isn't there yet, Update asks again each frame until it is or Stop is called.
 */
#include "frontend/tools/EffectStudioTool.h"

#include "base/Format.h"
#include "engine/Ui/Layout.h"
#include "engine/Ui/Panel.h"
#include "engine/Ui/Widget.h"
#include "frontend/effects/EffectLife.h"
#include "frontend/tools/EffectStudio.h"

using namespace engine;

LAYOUT_CLASS(EffectStudioTool);

void EffectStudioTool::Awake() { EffectStudio::Globals::enabled = true; }

void EffectStudioTool::EffectName(const Str& name) {
  effectName_ = name;
  Reload();
  Stop(true);
}

void EffectStudioTool::Play() {
  // Ends the former effect and puts the clock back to 0, at each retry as well.
  Stop(true);
  effect_ = EffectSystem::Create(effectName_, {});
  tryNextFrame_ = !effect_;
  if (!effect_) return;
  seen_ = effect_->go;
  if (effect_->lifeManager) effect_->lifeManager->duration = PlayTime;
}
void EffectStudioTool::Stop(bool immediate) {
  tryNextFrame_ = false;
  if (effect_) EffectSystem::Return(effect_, immediate);
  // A gentle stop keeps seen_, so the clock runs on while the effect fades.
  if (!immediate) return;
  effect_ = {}, seen_ = {};
  elapsedTime_ = 0;
}
void EffectStudioTool::Delete() {
  ovkEffect::SoundManager::Delete(effectName_);
  SoundList = {};
}

void EffectStudioTool::Update() {
  if (seen_ && seen_->IsActiveInTree()) elapsedTime_ += Time::deltaTime();
  if (tryNextFrame_) Play();
  DevPanel::Area({20, 20});
  DevPanel::Label(Format("{0:F3}", elapsedTime_), Root::kHeight / 20);
}

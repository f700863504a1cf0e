// Somebody of the hero's sex in a job, by the row "pc;barrackcreate;recruit;m" of "ActorPresetList", showing what it teaches.
#pragma once

#include "base/Func.h"
#include "data/IES/IESClass.h"
#include "engine/Ui/FigureView.h"
#include "engine/Ui/Layout.h"
#include "frontend/actors/Actor.h"
#include "frontend/characters/Skills.h"

class HeroPreview {
 public:
  // Nothing changes if he is there already; else `built` is called once all of him is there.
  void Show(const engine::Use<engine::FigureView>& view, engine::Component& user, const IES::IESClass& job, Func<void()> built);
  void Perform(const ViewModel::SkillInfo& skill);
  void Forget() { job_ = nullptr; }  // the view has let go of him

 private:
  engine::Live<Actor> hero_;
  Ptr<const IES::IESClass> job_;
};

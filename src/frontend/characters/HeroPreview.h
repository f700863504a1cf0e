// The hero as he looks in a job, showing what it has taught him.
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
  Ptr<const IES::IESClass> ArmedFor(const IES::IESClass& skill) const;
  void Hold(Ptr<const IES::IESClass> armed);

  engine::Live<Actor> hero_;
  Ptr<const IES::IESClass> job_, armed_;  // whose weapons he holds
};

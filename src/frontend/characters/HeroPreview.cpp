#include "frontend/characters/HeroPreview.h"

#include <utility>

#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Tables.h"
#include "frontend/widgets/ActorView.h"

namespace {

// Null if his own serves; else one with which some job begins.
Ptr<const IES::IESClass> LentFor(const IES::IESClass& skill) {
  const auto kinds = IES::GetStringArray(skill, "UsableEquipmentsCondition");
  const auto fits = [&](const Ptr<const IES::IESClass>& weapon) {
    return weapon && kinds.Contains(weapon->GetStringOrDefault("SubCategory"));
  };
  const auto* held = client().Player->Equipments.Find(0);
  if (kinds.empty() || fits(held ? FindRow("Item", held->ItemId) : nullptr)) return nullptr;
  for (const auto& job : IES::IESTableManager::GetTable("CustomizeJob")->Rows())
    if (const auto weapon = FindRow("Item", job->GetStringOrDefault("Attach1Battle")); fits(weapon)) return weapon;
  return nullptr;
}

}  // namespace

void HeroPreview::Show(const engine::Use<engine::FigureView>& view, engine::Component& user, const IES::IESClass& job, Func<void()> built) {
  const auto& player = client().Player;
  if (!player || job_ == &job) return;
  job_ = &job;
  lent_ = nullptr;
  Actor& hero = NewActor(view, user);
  hero_ = &hero;
  hero.isArmed = true;
  Dress(hero, *player, job.ClassName());
  view->Turn(30);  // else a shield hides his face
  hero.buildCallbacks.onDisposableBuildFinish.push_back([built](const Actor&) { built(); });
}
void HeroPreview::Perform(const ViewModel::SkillInfo& skill) {
  const Str blow = skill.SkillSlotIes->GetStringOrDefault("UI_PreviewName");
  if (!hero_ || !job_ || !client().Player || hero_->IsInLoadingOperation() || blow.empty()) return;
  const auto lent = LentFor(skill.Row());
  if (std::exchange(lent_, lent) != lent) Dress(*hero_, *client().Player, job_->ClassName(), lent);
  hero_->PlayAnimation(blow);
}

#include "frontend/characters/HeroPreview.h"

#include <utility>

#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/actors/AttachmentInfo.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Tables.h"
#include "frontend/widgets/ActorView.h"

void HeroPreview::Show(const engine::Use<engine::FigureView>& view, engine::Component& user, const IES::IESClass& job, Func<void()> built) {
  const auto& player = client().Player;
  if (!player || job_ == &job) return;
  job_ = &job;
  Actor& hero = NewActor(view, user);
  hero_ = &hero;
  hero.BuildActorViaCustomize(player->Customize, job.ClassName(), player->Gender ? player->Gender : 1);
  armed_ = nullptr;
  Hold(IES::IESTableManager::GetClass("CustomizeJob", job.ClassName()));
  view->Turn(30);  // else a shield hides his face
  hero.buildCallbacks.onDisposableBuildFinish.push_back([built](const Actor&) { built(); });
}
void HeroPreview::Perform(const ViewModel::SkillInfo& skill) {
  const Str blow = skill.SkillSlotIes->GetStringOrDefault("UI_PreviewName");
  if (!hero_ || !job_ || hero_->IsInLoadingOperation() || blow.empty()) return;
  Hold(ArmedFor(skill.Row()));
  hero_->PlayAnimation(blow);
}

// The job, or another one if the skill needs a weapon that this one doesn't begin with.
Ptr<const IES::IESClass> HeroPreview::ArmedFor(const IES::IESClass& skill) const {
  const auto kinds = IES::GetStringArray(skill, "UsableEquipmentsCondition");
  const auto fits = [&](const IES::IESClass& job) {
    const auto weapon = FindRow("Item", job.GetStringOrDefault("Attach1Battle"));
    return kinds.empty() || (weapon && kinds.Contains(weapon->GetStringOrDefault("SubCategory")));
  };
  const auto own = FindRow("CustomizeJob", job_->ClassName());
  if (!own || fits(*own)) return own;
  for (const auto& job : IES::IESTableManager::GetTable("CustomizeJob")->Rows())
    if (fits(*job)) return job;
  return own;
}
void HeroPreview::Hold(Ptr<const IES::IESClass> armed) {
  if (!armed || std::exchange(armed_, armed) == armed) return;
  hero_->HoldWeaponsOf(*armed, true);
  const auto* shield = client().Player->Equipments.Find(1);
  if (!shield || !shield->ItemId) hero_->ChangeAttachment(2, {});
}

#include "frontend/characters/HeroPreview.h"

#include "base/Format.h"
#include "base/Text.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "frontend/kit/Client.h"
#include "frontend/widgets/ActorView.h"

void HeroPreview::Show(const engine::Use<engine::FigureView>& view, engine::Component& user, const IES::IESClass& job, Func<void()> built) {
  const auto& player = client().Player;
  if (!player || job_ == &job) return;
  job_ = &job;
  Actor& hero = NewActor(view, user);
  hero_ = &hero;
  hero.BuildActorViaPresetName(Format("pc;barrackcreate;{0};{1}", ToLower(job.ClassName()), player->Gender == 1 ? "m" : "f"));
  view->Turn(30);  // else a shield hides his face
  hero.buildCallbacks.onDisposableBuildFinish.push_back([built](const Actor&) { built(); });
}
void HeroPreview::Perform(const ViewModel::SkillInfo& skill) {
  const Str blow = skill.SkillSlotIes->GetStringOrDefault("UI_PreviewName");
  if (hero_ && !hero_->IsInLoadingOperation() && !blow.empty()) hero_->PlayAnimation(blow);
}

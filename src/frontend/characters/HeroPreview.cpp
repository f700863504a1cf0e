#include "frontend/characters/HeroPreview.h"

#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "frontend/actors/AttachmentInfo.h"
#include "frontend/kit/Client.h"
#include "frontend/widgets/ActorView.h"

void HeroPreview::Show(const engine::Use<engine::FigureView>& view, engine::Component& user, const IES::IESClass& job, Func<void()> built) {
  const auto& player = client().Player;
  if (!player || job_ == &job) return;
  job_ = &job;
  Actor& hero = NewActor(view, user);
  hero_ = &hero;
  hero.BuildActorViaCustomize(player->Customize, job.ClassName(), player->Gender ? player->Gender : 1);
  if (const auto row = IES::IESTableManager::GetClass("CustomizeJob", job.ClassName())) hero.HoldWeaponsOf(*row, true);
  const auto* shield = player->Equipments.Find(1);
  if (!shield || !shield->ItemId) hero.ChangeAttachment(2, {});
  view->Turn(30);  // else a shield hides his face
  hero.buildCallbacks.onDisposableBuildFinish.push_back([built](const Actor&) { built(); });
}
void HeroPreview::Perform(const Str& blow) {
  if (hero_ && !hero_->IsInLoadingOperation() && !blow.empty()) hero_->PlayAnimation(blow);
}

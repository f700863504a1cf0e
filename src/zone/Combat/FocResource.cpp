#include "zone/Combat/FocResource.h"

#include <algorithm>

#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FocSynchronize.h"
#include "zone/Quests/FocPlayWikiChecker.h"

namespace ZoneServerLib::Components::Basic {

void FocResource::ReceiveCollect(int32_t attackerHandle, int32_t damage) {
  FieldObject& self = *Parent();
  const auto map = self.CurrentMap();
  const auto attacker = map ? map->GetFieldObject(attackerHandle) : nullptr;
  if (!attacker || !self.IsAlive()) return;

  const double hp = std::max(self.HP() - damage, 0.0);
  self.HP(hp);
  if (hp <= 0) {
    KillerHandle = attackerHandle;
    if (auto sync = self.Synchronize()) sync->UpdateKillerInfo(attackerHandle);
  }
  CollectorHandle = attackerHandle;
  self.SetStateTrigger(GameCommon::ACTIONFSMSTATE::FLINCH);

  NotifyProgressMessage progress;
  progress.ClassNameOfTarget = self.ClassName();
  attacker->OnReceiveQuestMsg(&self, QuestMsg::NotifyCollecting, &progress);
  if (auto wiki = attacker->PlayWiki()) wiki->OnReceiveWikiMsg(PlayWikiMsg::CollectingResourceWiki, self.ClassName());
}

}  // namespace ZoneServerLib::Components::Basic

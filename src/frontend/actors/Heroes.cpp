/*
 * Dresses an actor from a stored hero: the job's row gives the class name that both builds, of
 * looks and of equipment, need.
 */
#include "frontend/actors/Heroes.h"

#include "data/IES/IESTableManager.h"
#include "frontend/actors/Actor.h"
#include "services/WebGameService/StoredCharacter.h"
#include "services/WebGameService/StoredItem.h"

bool BuildHero(Actor& actor, const WebGameService::Contracts::Models::Persistency::SimplePcLoadInfo& hero) {
  const auto job = IES::IESTableManager::GetClass("Job", hero.JobId);
  // Leaves before the actor is touched.
  if (!job) return false;
  Actor::Equipment worn;
  // Places without an item are left out of worn.
  for (const auto& [place, item] : hero.EquippedItemInventory)
    if (item) worn[place] = {item->ClassId, item->Reinforce};
  actor.BuildActorViaCustomize(hero.Customize, job->ClassName(), hero.Gender, true, false, "", "");
  actor.BuildActorViaEquipItem(worn, job->ClassName(), "", hero.Gender);
  return true;
}

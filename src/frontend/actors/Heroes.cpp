#include "frontend/actors/Heroes.h"

#include "data/IES/IESTableManager.h"
#include "frontend/actors/Actor.h"
#include "services/WebGameService/StoredCharacter.h"
#include "services/WebGameService/StoredItem.h"

using IES::IESTableManager::GetByCategory, IES::IESTableManager::GetClass;

Str FirstStanceName(const IES::IESClass& job) {
  const Str category = job.GetStringOrDefault("StanceCategory");
  const IES::RowList sets = category.empty() ? IES::RowList() : GetByCategory("StanceSet", category);
  return sets.empty() ? Str("") : sets[0]->GetStringOrDefault("Stance1");
}

bool BuildHero(Actor& actor, const WebGameService::Contracts::Models::Persistency::SimplePcLoadInfo& hero) {
  const auto job = GetClass("Job", hero.JobId);
  if (!job) return false;
  const auto pc = GetClass("PC", hero.ClassId);
  Str stance = FirstStanceName(*job);
  if (stance.empty() && pc) stance = pc->GetStringOrDefault("DefaultStance");
  Actor::Equipment worn;
  for (const auto& [place, item] : hero.EquippedItemInventory)
    if (item) worn[place] = {item->ClassId, item->Reinforce};
  actor.BuildActorViaCustomize(hero.Customize, job->ClassName(), hero.Gender, true, false, "", "");
  actor.BuildActorViaEquipItem(worn, job->ClassName(), stance, hero.Gender);
  return true;
}

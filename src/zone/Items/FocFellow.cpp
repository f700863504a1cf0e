/*
 * Turns an NPC into a player's fellow, gives it the abilities of its rank, refills its health on a
 * new level and brings it back to life. The abilities are read from the fellow's table row and
 * handed to the ability inventory of the same object. A resurrection asked for while the owner
 * lies dead is remembered in a flag, and the frame update carries it out once the owner is up
 * again.
 */
#include "zone/Items/FocFellow.h"

#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/Enums.h"
#include "rules/ServiceCommon/PropNames.h"
#include "zone/Items/FocFellowAbilityInventory.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FieldObjectLoader.h"

namespace ZoneServerLib::Components::Basic {

using GameCommon::ACTIONFSMSTATE;

static constexpr std::string_view kLogger = "FocFellow";
static const Sym kRank{"Rank"};

void FocFellow::Recruited(int32_t ownerHandle, int32_t fellowId, int32_t rank) {
  fellowId_ = fellowId;
  ownerHandle_ = ownerHandle;
  // Must follow the assignment of fellowId_, by which InitAbility finds the table row.
  InitAbility(rank);
}

void FocFellow::RankUp(int32_t rank) {
  Parent()->Set(kRank, rank);
  InitAbility(rank);
}

void FocFellow::InitAbility(int32_t rank) {
  auto abilities = Parent()->FellowAbilityInventory();
  if (!abilities) return Logger::Log::Error(kLogger, "InitAbility error - not found FellowAbilityInventoryComponent");
  const auto row = IES::IESTableManager::GetClass("Fellow", fellowId_);
  if (!row) return Logger::Log::Error(kLogger, "InitAbility error - not found fellow : {0}", fellowId_);
  Seq<Str> unlocked{empty};
  // Picks the abilities whose needed rank is reached: with needed ranks 1, 2 and 3, rank 2 yields
  // the first two. The list includes those of lower ranks, which LoadAbility skips if they are
  // held already.
  for (const auto& [name, neededRank] : IES::GetStringIntDictionary(*row, "Abilities"))
    if (neededRank <= rank) unlocked.Add(name);
  abilities->LoadAbility(unlocked);
}

void FocFellow::LevelUp(int32_t level) {
  FieldObject& fellow = *Parent();
  fellow.Set(ServiceCommon::IESNames::PropNames::Level, level);
  Extensions::FieldObjectLoader::DefaultActiveSkillFromData(fellow, false);
  // A dead fellow gets no health here, since coming back to life is left to Revive.
  if (fellow.CurrentAction() != ACTIONFSMSTATE::DEAD) fellow.HP(fellow.MaxHP());
}

// Resurrection.

void FocFellow::Revive() {
  FieldObject& fellow = *Parent();
  fellow.HP(fellow.MaxHP());
  fellow.ResetTriggers();
  fellow.ResetState();
}

static Ptr<FieldObject> FindOwner(const FieldObject& fellow, int32_t handle) {
  return fellow.CurrentMap() ? fellow.CurrentMap()->GetFieldObject(handle) : nullptr;
}

void FocFellow::Resurrect() {
  if (Parent()->CurrentAction() != ACTIONFSMSTATE::DEAD) return;
  const auto owner = FindOwner(*Parent(), ownerHandle_);
  // An owner that isn't on the fellow's map doesn't delay the resurrection.
  waitsForOwner_ = owner && owner->CurrentAction() == ACTIONFSMSTATE::DEAD;
  if (!waitsForOwner_) Revive();
}

void FocFellow::OnUpdate(double elapsedTime) {
  if (!waitsForOwner_) return;
  const auto owner = FindOwner(*Parent(), ownerHandle_);
  // Once the fellow is waiting, a missing owner keeps it waiting; it must be found on the same map
  // and not be dead.
  if (!owner || owner->CurrentAction() == ACTIONFSMSTATE::DEAD) return;
  waitsForOwner_ = false;
  Revive();
}

}  // namespace ZoneServerLib::Components::Basic

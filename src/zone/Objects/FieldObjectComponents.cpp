// Short ways to what a field object's components know; a missing one counts as none.
#include "data/IES/IESObject.h"
#include "zone/Combat/FocJobInventory.h"
#include "zone/Items/FamilyProperty.h"
#include "zone/Items/FocFamilyCash.h"
#include "zone/Items/FocFamilyCompanions.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Persistency/FocPersist.h"
#include "zone/Quests/FocQuestCraft.h"

namespace ZoneServerLib {

// Level 0 covers two cases that callers cannot tell apart: the object has no job inventory, or it
// has one in which Find gives nothing for this job.
int32_t FieldObject::JobLevel(std::string_view job) {
  auto jobs = JobInventory();
  const auto found = jobs ? jobs->Find(job) : nullptr;
  return found ? found->JobLevel() : 0;
}
Ptr<JobInstance> FieldObject::CurrentJob() {
  auto jobs = JobInventory();
  return jobs ? jobs->CurrentJob() : nullptr;
}

Ptr<CompanionInstance> FieldObject::EquippedCompanion() {
  auto companions = FamilyCompanions();
  return companions ? companions->EquipCompanion() : nullptr;
}

int32_t FieldObject::CurrCraftQuestId() {
  auto quests = QuestCraft();
  return quests ? quests->CurrentCraftClassId() : 0;
}

int64_t FieldObject::OrgExp() { return Persist() ? Persist()->OrgExp : 0; }
int32_t FieldObject::GameMoney() { return FamilyCash() ? FamilyCash()->GameMoney() : 0; }
int32_t FieldObject::Cash() { return FamilyCash() ? FamilyCash()->CurrentCash() : 0; }
// Null for an object without family properties, so callers must test the result before they use
// it; the number getters above fall back to 0 instead.
Ptr<IESObject> FieldObject::familyIES() { return FamilyProps() ? FamilyProps()->IES() : nullptr; }

}  // namespace ZoneServerLib

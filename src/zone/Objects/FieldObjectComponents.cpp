// What scripts ask the components for.
#include "data/IES/IESObject.h"
#include "zone/Ai/FocAICombat.h"
#include "zone/Combat/FocAggro.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Combat/FocFieldSkill.h"
#include "zone/Combat/FocJobInventory.h"
#include "zone/Combat/FocNavigator.h"
#include "zone/Combat/FocPartner.h"
#include "zone/Combat/FocReferenceFieldObjects.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/FocTaskScheduler.h"
#include "zone/Items/FamilyProperty.h"
#include "zone/Items/FocCharInventory.h"
#include "zone/Items/FocFamilyBuffInventory.h"
#include "zone/Items/FocFamilyCash.h"
#include "zone/Items/FocFamilyCompanions.h"
#include "zone/Items/FocFamilyFellowInventory.h"
#include "zone/Items/FocFamilyItems.h"
#include "zone/Items/FocFamilyVidarus.h"
#include "zone/Items/FocFellow.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Items/FocLocalRewards.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FocFieldItem.h"
#include "zone/Persistency/FocPersist.h"
#include "zone/Quests/FocAchievement.h"
#include "zone/Quests/FocDialogManager.h"
#include "zone/Quests/FocQuestCraft.h"
#include "zone/Quests/FocQuestMain.h"
#include "zone/Quests/FocQuestSub.h"
#include "zone/Quests/FocRanking.h"

namespace ZoneServerLib {

Ptr<INavigator> FieldObject::Navigator() { return NavigatorComponent(); }
Ptr<IMobility> FieldObject::Mobility() { return FieldCharMoveComponent(); }
Ptr<IFieldSkill> FieldObject::FieldSkill() { return FieldSkillComponent(); }
Ptr<IVidaruInventory> FieldObject::VidaruInventory() { return VidaruInventoryComponent(); }
Ptr<IEquipFellow> FieldObject::FellowInventory() { return FellowInventoryComponent(); }
Ptr<IFellowComponent> FieldObject::FellowComp() { return FellowComponent(); }
Ptr<ILocalRewards> FieldObject::LocaRewards() { return LocalRewardsComponent(); }
Ptr<IFamilyBuffInventory> FieldObject::FamilyBuffInventory() { return FamilyBuffInventoryComponent(); }
Ptr<IFocFamilyCash> FieldObject::FamilyCash() { return FamilyCashComponent(); }
Ptr<IFocQuestMain> FieldObject::QuestMain() { return QuestMainComponent(); }
Ptr<IFocQuestSub> FieldObject::QuestSub() { return QuestSubComponent(); }
Ptr<ICharInventory> FieldObject::CharInven() { return CharInvenComponent(); }
Ptr<IPartner> FieldObject::Parter() { return GetComp<FocPartner>(); }
Ptr<IFamilyItemInventory> FieldObject::FamilyItemInventory() { return GetComp<FocFamilyItems>(); }
Ptr<IJobInventory> FieldObject::JobInventory() { return JobInventoryComponent(); }
Ptr<Contracts::Component::IFieldItem> FieldObject::FieldItem() { return GetComp<FocFieldItem>(); }
Ptr<IFocAICombat> FieldObject::AICombat() { return GetComp<FocAICombat>(); }
Ptr<IReferenceFieldObject> FieldObject::ReferenceFieldObject() { return GetComp<FocReferenceFieldObjects>(); }
Ptr<IPersist> FieldObject::Persist() { return PersistComponent(); }
Ptr<IBuffInventory> FieldObject::Buffs() { return BuffInventoryComponent(); }
Ptr<ITaskScheduler> FieldObject::Tasks() { return TaskSchedulerComponent(); }
Ptr<IDialogManager> FieldObject::DialogManager() { return DialogManagerComponent(); }
Ptr<IRanking> FieldObject::Ranking() { return GetComp<FocRanking>(); }
Ptr<Contracts::Items> FieldObject::Items() { return ItemInventoryComponent(); }
Ptr<ISkillInventory> FieldObject::SkillInventory() { return SkillInventoryComponent(); }
Ptr<IAggroTable> FieldObject::AggroTable() { return AggroTableComponent(); }
Ptr<IFieldCharBattle> FieldObject::BattleInfo() { return FieldCharBattleComponent(); }
Ptr<IAchievement> FieldObject::Achievement() { return AchievementComponent(); }

Ptr<IJobInstance> FieldObject::CurrentJob() {
  auto* jobs = JobInventoryComponent();
  return jobs ? jobs->CurrentJob() : nullptr;
}

Ptr<ICompanionInstance> FieldObject::EquippedCompanion() {
  auto* companions = GetComp<FocFamilyCompanions>();
  return companions ? companions->EquipCompanion() : nullptr;
}

int32_t FieldObject::CurrCraftQuestId() {
  auto* quests = GetComp<FocQuestCraft>();
  return quests ? quests->CurrentCraftClassId() : 0;
}

int64_t FieldObject::OrgExp() { return PersistComponent() ? PersistComponent()->OrgExp : 0; }
int32_t FieldObject::GameMoney() { return FamilyCashComponent() ? FamilyCashComponent()->GameMoney() : 0; }
int32_t FieldObject::Cash() { return FamilyCashComponent() ? FamilyCashComponent()->CurrentCash() : 0; }
Ptr<IESObject> FieldObject::familyIES() { return FamilyPropComponent() ? FamilyPropComponent()->IES() : nullptr; }

}  // namespace ZoneServerLib

// The components of each kind of field object. An object calls its components in this order.
#include "base/DateTime.h"
#include "base/Text.h"
#include "data/IES/IESObject.h"
#include "foundation/ChromeProfileAspect/ChromeProfileManager.h"
#include "rules/ServiceCommon/PropNames.h"
#include "zone/Ai/FocAICombat.h"
#include "zone/Ai/FocBTHost.h"
#include "zone/Ai/FocNpcGimmick.h"
#include "zone/Combat/FocAbilityInventory.h"
#include "zone/Combat/FocActionAgent.h"
#include "zone/Combat/FocAggro.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Combat/FocCollider.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Combat/FocFieldSkill.h"
#include "zone/Combat/FocFind.h"
#include "zone/Combat/FocJobInventory.h"
#include "zone/Combat/FocNavigator.h"
#include "zone/Combat/FocPartner.h"
#include "zone/Combat/FocReferenceFieldObjects.h"
#include "zone/Combat/FocResource.h"
#include "zone/Combat/FocSkillCaster.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/FocStanceManager.h"
#include "zone/Combat/FocTaskScheduler.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Console/CheatHandler.h"
#include "zone/Contracts/FOCreationSettings.h"
#include "zone/Contracts/SkillUseInfo.h"
#include "zone/Engine/Client.h"
#include "zone/Items/FamilyProperty.h"
#include "zone/Items/FocCharInventory.h"
#include "zone/Items/FocCraftInventory.h"
#include "zone/Items/FocFamilyBuffInventory.h"
#include "zone/Items/FocFamilyCash.h"
#include "zone/Items/FocFamilyCompanions.h"
#include "zone/Items/FocFamilyFellowInventory.h"
#include "zone/Items/FocFamilyFurnitures.h"
#include "zone/Items/FocFamilyItems.h"
#include "zone/Items/FocFamilyStorage.h"
#include "zone/Items/FocFamilyVidarus.h"
#include "zone/Items/FocFellow.h"
#include "zone/Items/FocFellowAbilityInventory.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Items/FocLocalRewards.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FieldObjectFactory.h"
#include "zone/Objects/FieldObjectLoader.h"
#include "zone/Objects/FocFieldItem.h"
#include "zone/Objects/FocSynchronize.h"
#include "zone/Objects/FocWarper.h"
#include "zone/Persistency/FocPersist.h"
#include "zone/Quests/FocAchievement.h"
#include "zone/Quests/FocDailyQuest.h"
#include "zone/Quests/FocDialogManager.h"
#include "zone/Quests/FocFieldAchievement.h"
#include "zone/Quests/FocFollowNpcManager.h"
#include "zone/Quests/FocMapFog.h"
#include "zone/Quests/FocMasterAchievement.h"
#include "zone/Quests/FocPlayWikiChecker.h"
#include "zone/Quests/FocQuestCraft.h"
#include "zone/Quests/FocQuestMain.h"
#include "zone/Quests/FocQuestSub.h"
#include "zone/Quests/FocRanking.h"

namespace ZoneServerLib {

namespace Loader = Extensions::FieldObjectLoader;
namespace Prop = ServiceCommon::IESNames::PropNames;

namespace ObjectCreators {
namespace {

const Sym kOwnerHandle{"OwnerHandle"}, kColliderType{"ColliderType"}, kRace{"Race"};

// Client and tags are set before the first component is added, so code that runs while a component
// is being added can already rely on them. The fold adds the components from left to right, so the
// template arguments fix their order.
template <class... Comps>
std::shared_ptr<FieldObject> NewObject(GameEngine& engine, std::initializer_list<EFOTag> tags, Ptr<Client> client = {}) {
  const ChromeProfileAspect::ChromeProfileAttribute profile("ObjectCreators", "Create");
  // The count covers the listed components only, 2 for a warp. One that is added later, such as
  // FocNpcGimmick, comes on top.
  auto fo = FieldObject::NewInstance(engine, sizeof...(Comps));
  if (client) fo->Client(client);
  for (const EFOTag tag : tags) fo->AddTag(tag);
  (fo->AddComp<Comps>(), ...);
  return fo;
}

// The race in the row becomes a tag beside those from EFOTag. Without an owner in the settings,
// OwnerHandle isn't touched.
void AddRaceAndOwner(FieldObject& fo, const FOCreationSettings& settings) {
  fo.AddTag(fo.IES()->GetBaseClass()->GetString(kRace));
  if (settings.Owner) fo.Set(kOwnerHandle, settings.Owner->Handle());
}

// The object pushes its enemies away, and isn't pushed itself.
void MakeObstacle(FocCollider& collider) {
  collider.CollideHostileOnly(true);
  collider.ResponseEnabled(false);
  collider.Passive(false);
}

// Create gives the player's object its components and its client, and AfterInitialize loads the
// character into it, so what LoadPc fills has to be in the component list.
struct PCCreator final : IFOCreator {
  std::shared_ptr<FieldObject> Create(GameEngine& engine, const FOCreationSettings& settings) override {
    auto fo =
        NewObject<FocCharInventory, FocSkillCaster, FocItemInventory, FocBuffInventory, FocSkillInventory, FocLocalRewards, FocNavigator,
                  CheatHandler, FocFieldCharBattle, FocFieldCharMove, FocDialogManager, FocTaskScheduler, FocPersist, FocFollowNpcManager,
                  FocAggro, FocAbilityInventory, FocQuestMain, FocQuestCraft, FocQuestSub, FamilyProperty, FocActionAgent, FocJobInventory,
                  FocCollider, FocMapFog, FocFamilyCash, FocFamilyItems, FocFamilyVidarus, FocPartner, FocFamilyFellowInventory,
                  FocFamilyCompanions, FocFamilyStorage, FocFamilyFurnitures, FocFamilyBuffInventory, FocPlayWikiChecker, FocCraftInventory,
                  FocReferenceFieldObjects, FocStanceManager, FocSynchronize, FocAchievement, FocDailyQuest, FocMasterAchievement,
                  FocRanking, FocFieldAchievement>(engine, {EFOTag::PC, EFOTag::FieldChar}, settings.AssociatedClient);
    // ActionAgent() reaches the component that was just added, so FocActionAgent has to stay in
    // the list.
    fo->ActionAgent()->SetState_PC();
    return fo;
  }
  void AfterInitialize(FieldObject& fo, const FOCreationSettings& settings) override {
    // The caller must set FamilyContext whenever it sets PCContext, as both are dereferenced here.
    // With no PCContext nothing is loaded.
    if (settings.PCContext) Loader::LoadPc(fo, *settings.FamilyContext, *settings.PCContext);
    AddRaceAndOwner(fo, settings);
  }
};

// All Npcs, fellows included, get the same fixed components. What sets them apart comes from the
// row: ConditionalComponent may add one more component, and AfterInitialize sets tags, cooldowns,
// collision and the boss flag.
struct NpcCreator final : IFOCreator {
  std::shared_ptr<FieldObject> Create(GameEngine& engine, const FOCreationSettings&) override {
    auto fo = NewObject<FocSkillCaster, FocBuffInventory, FocStanceManager, FocSkillInventory, FocNavigator, FocBTHost, FocFieldCharBattle,
                        FocFieldCharMove, FocTaskScheduler, FocSynchronize, FocAICombat, FocAggro, FocCollider, FocFind, FocFellow,
                        FocFellowAbilityInventory, FocPartner, FocReferenceFieldObjects, FocActionAgent>(engine,
                                                                                                         {EFOTag::FieldChar, EFOTag::Npc});
    fo->ActionAgent()->SetState_NPC();
    return fo;
  }
  void ConditionalComponent(FieldObject& fo) override {
    if (!fo.IES()->GetBaseClass()->GetStringOrDefault("NpcGimmick").empty()) fo.AddComp<FocNpcGimmick>();
  }
  void AfterInitialize(FieldObject& fo, const FOCreationSettings& settings) override {
    const auto row = fo.IES()->GetBaseClass();
    // The order matters from here on: skills come first, since the loop for fellows walks over
    // them, and HP is filled after the items.
    Loader::DefaultActiveSkillFromData(fo, true);
    Loader::TakeAndEquipDefaultItems(fo);
    // Filled only now, so that MaxHP counts with the default equipment: if that raises it from
    // 1000 to 1200, the object starts with 1200.
    fo.HP(fo.MaxHP());
    if (row->GetStringOrDefault("NpcType") == "Fellow") {
      fo.AddTag(EFOTag::Fellow);
      // A fellow's skills aren't ready at once: each is given half its base cooldown, so a base of
      // 20 becomes 10.
      for (const auto skill : fo.SkillInventory()->GetEnumerator()) skill->SetCooldownStamp(fo.Time_Total(), skill->BaseCooldownTime() / 2);
    }
    // FocCollider is in the fixed list of each Npc, and ColliderType only decides whether it acts
    // as an obstacle. A StaticNpc gets a collider only if it has the property.
    if (fo.ContainsKey(kColliderType)) MakeObstacle(*fo.Collider());
    // Comes after the defaults, so that what is loaded can replace them and isn't overwritten, for
    // example by the full HP.
    if (settings.CharacterContext) Loader::SetCharLoadInfo(fo, *settings.CharacterContext);
    // Part of the grade is enough, so a grade such as FieldBoss counts as well as Boss. The flag
    // is also written, as false, for other grades.
    fo.Set("IsBoss", Contains(row->GetStringOrDefault("MonsterGrade"), "Boss"));
    AddRaceAndOwner(fo, settings);
  }
};

struct ResourceCreator final : IFOCreator {
  std::shared_ptr<FieldObject> Create(GameEngine& engine, const FOCreationSettings&) override {
    auto fo = NewObject<FocSynchronize, FocResource, FocActionAgent>(engine, {EFOTag::Resource});
    fo->ActionAgent()->SetState_Resource();
    return fo;
  }
  // The tag is the category of the row, not a race, and the settings aren't used, so a resource
  // gets no owner here.
  void AfterInitialize(FieldObject& fo, const FOCreationSettings&) override {
    fo.HP(fo.MaxHP());
    fo.AddTag(fo.IES()->Category());
  }
};

struct StaticNpcCreator final : IFOCreator {
  std::shared_ptr<FieldObject> Create(GameEngine& engine, const FOCreationSettings&) override {
    return NewObject<FocSynchronize, FocFind>(engine, {EFOTag::StaticNpc});
  }
  void AfterInitialize(FieldObject& fo, const FOCreationSettings&) override {
    // Added after FocSynchronize and FocFind, so the collider comes last when the object calls its
    // components.
    if (fo.ContainsKey(kColliderType)) MakeObstacle(fo.AddComp<FocCollider>());
  }
};

struct WarpCreator final : IFOCreator {
  std::shared_ptr<FieldObject> Create(GameEngine& engine, const FOCreationSettings&) override {
    return NewObject<FocSynchronize, FocWarper>(engine, {EFOTag::Warp});
  }
  // Gives a new gate a time of last connection before anyone has used it.
  void AfterInitialize(FieldObject& fo, const FOCreationSettings&) override { fo.Set("lastConnectTime", DateTime::Now()); }
};

struct FieldItemCreator final : IFOCreator {
  std::shared_ptr<FieldObject> Create(GameEngine& engine, const FOCreationSettings&) override {
    return NewObject<FocSynchronize, FocFieldItem>(engine, {EFOTag::FieldItem});
  }
};

struct FieldSkillCreator final : IFOCreator {
  std::shared_ptr<FieldObject> Create(GameEngine& engine, const FOCreationSettings& settings) override {
    // The one kind here without FocSynchronize.
    auto fo = NewObject<FocFieldSkill>(engine, {EFOTag::FieldSkill});
    // The skill is set up already in Create, from the settings alone. SkillData is required, as it
    // is dereferenced; the owner and the use info are passed on as they are.
    fo->FieldSkill()->Init(settings.Owner, *settings.SkillData, settings.SkillUseInfo);
    return fo;
  }
};

}  // namespace
}  // namespace ObjectCreators

// The first five use one word for both keys, but FieldItem and FieldSkill have a different second
// one, so neither key can be derived from the other. The creators have no fields, so one instance
// can serve all objects of its kind.
void FieldObjectFactory::RegisterCreators() {
  using namespace ObjectCreators;
  Register("PC", "PC", std::make_unique<PCCreator>());
  Register("CollectingResource", "CollectingResource", std::make_unique<ResourceCreator>());
  Register("Npc", "Npc", std::make_unique<NpcCreator>());
  Register("StaticNpc", "StaticNpc", std::make_unique<StaticNpcCreator>());
  Register("Warp", "Warp", std::make_unique<WarpCreator>());
  Register("FieldItem", "fielditem", std::make_unique<FieldItemCreator>());
  Register("FieldSkill", "skillobject", std::make_unique<FieldSkillCreator>());
}

}  // namespace ZoneServerLib

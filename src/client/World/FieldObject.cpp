/*
 * Keeps the client's state of one zone object and advances it frame by frame. The constructor
 * builds the state machine and the parts that only some kinds have, such as a behavior tree for
 * the client's own player or a gimmick director for NPCs. Update then works through moves, action
 * requests, state changes, buffs and potions, and PostUpdate drops the distance that was kept for
 * the frame. Relations are judged by faction, where fellows and summons count as their owner does.
 * OnRemove undoes the registrations and clears buffs and abilities.
 */
#include "client/World/FieldObject.h"

#include <string>

#include "base/Numbers.h"
#include "behavior/BehaviorTree/BTObject.h"
#include "behavior/BehaviorTree/BTObjectManager.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/ItemInventory.h"
#include "client/Control/SkillManager.h"
#include "client/Session/Client.h"
#include "client/Session/PlaySeqLog.h"
#include "client/Session/WorldClock.h"
#include "client/World/ActionStates.h"
#include "client/World/NpcGimmickDirector.h"
#include "client/World/TaskManager.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/TryGet.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/StringParserNew.h"
#include "navigation/PathFinder/PathAgent.h"
#include "rules/GameCommon/FactionTable.h"
#include "rules/GameCommon/Idspace.h"
#include "wire/Packet/Message/DataObject.h"
#include "wire/Packet/Message/FieldObject.h"

namespace ClientLib {

using GameCommon::EPropId;
using GameCommon::Relation;
using IES::IESTableManager::GetClass;
namespace FactionTable = GameCommon::FactionTable;

// Life.

FieldObject::FieldObject(Ptr<IESClass> row, int32_t handle, ClientLib::Client& client) : IESProxy(row, handle), client_(client) {
  const Str& idspace = IdSpace();
  InitFSM();
  // IsMyPlayer compares handles, so the client must know PlayerHandle before it creates its own
  // player's object, or the player gets no behavior tree.
  if (IsMyPlayer()) InitBehavior();
  if (idspace != "Item") InitAnimControllerInfo();
  if (row->ContainsKey("DialogExtend")) InitDialogExtend();
  // The table holds thousandths: 4500 becomes 4.5.
  BaseMoveSpeed = row->GetOrDefault("BaseMoveSpeed") * 0.001;
  // Stands before the return for other idspaces, so that objects of every kind are registered.
  // OnRemove is the counterpart.
  client.RegisterActiveCollider(*this);
  if (idspace != "Npc") return;

  if (row->GetStringOrDefault("NpcType") == "Fellow") FellowSkillInventory = Ref<ClientLib::FellowSkillInventory>::New(client, *this);
  const Seq<Str> gimmicks = GetStringArray("NpcGimmick");
  if (gimmicks.empty()) return;
  NpcGimmickDirector = Ref<ClientLib::NpcGimmickDirector>::New(gimmicks, client);
  // The handler holds the director itself and not this object. The subscription lasts until
  // OnRemove ends it.
  gimmicks_ = PropertyValueChanged().Subscribe([director = NpcGimmickDirector](Sym key, const IESProperty& old, const IESProperty& now) {
    director->OwnerPropertyValueChanged(key, old, now);
  });
}

FieldObject::~FieldObject() = default;

Ref<BehaviorTree::BTObject> CreateBehavior(const Str& fileName) {
  if (fileName.empty()) return nullptr;
  if (BehaviorTree::BTObjectManager::HasPrototype(fileName)) return BehaviorTree::BTObjectManager::Instantiate(fileName);
  Logger::Log::Warn("FieldObject", "There is no behavior tree {0}.", fileName);
  return nullptr;
}

void FieldObject::InitBehavior() {
  if (!IsPlayer()) return;
  BT = CreateBehavior(BaseClass->GetStringOrDefault("BTFileName"));
  if (!BT) return;
  // The tree works on an object of its own, made from the class row, and not on this object's
  // properties.
  blackboard_ = Ref<IES::IESObject>::New(BaseClass);
  BT->DataTable(blackboard_);
}

void FieldObject::InitAnimControllerInfo() {
  // Reset first, so that a stance without an animator doesn't keep the tables of the one before.
  // The stance's animator for the gender comes first, and the preset's is used only if that gives
  // no name. A name "Wolf" leads to the tables "move_Wolf" and "event_Wolf". Call it again after
  // Stance or Gender has changed.
  AnimList = nullptr;
  AnimMoveTable = AnimEventTable = nullptr;
  Str name = "";
  if (Stance) name = Stance->GetStringOrDefault(Gender > 1 ? "AnimatorControllerFemale" : "AnimatorControllerMale");
  if (name.empty() && BaseClass->ContainsKey("ActorPreset"))
    if (const auto preset = GetClass("ActorPresetList", BaseClass->GetString("ActorPreset"))) name = preset->GetStringOrDefault("Animator");
  if (name.empty()) return;
  AnimList = GetClass("AnimList", name);
  AnimMoveTable = IES::IESTableManager::TryGetTable(Format("move_{0}", name));
  AnimEventTable = IES::IESTableManager::TryGetTable(Format("event_{0}", name));
}

void FieldObject::InitDialogExtend() {
  const auto row = GetClass("DialogExtend", GetString("DialogExtend"));
  if (!row) return;
  for (const auto& [name, value] : row->GetEnumerator())
    if (!ContainsKey(name)) Set(name, value);
}

void FieldObject::Update(double deltaTime) {
  // Also when a step fails.
  struct Count {
    uint64_t& updates;
    ~Count() { ++updates; }
  } count{UpdateCount};

  ProcessMoveQueue(deltaTime);
  ChangeDirection();
  UpdateActionRequest();
  UpdateStateTransition();
  if (ActionFSM) ActionFSM->Update(deltaTime);
  UpdateBuffProperties();
  UsePotion();
  if (FellowSkillInventory) FellowSkillInventory->Update(deltaTime);
}

// The distance is measured at the first question in a frame and holds until here, even if the
// object or the player moves in between.
void FieldObject::PostUpdate(double) { distanceWithPlayer_.reset(); }

void FieldObject::OnRemove() {
  // Done before the buffs go, so whatever reacts to their removal finds no player in the client
  // any more.
  if (IsMyPlayer()) {
    client_.Player = nullptr;
    client_.TaskManager->Clear();
  }
  RemoveAllBuff();
  Abilities.clear();
  client_.UnregisterActiveCollider(*this);
  gimmicks_.End();
}

void FieldObject::Dispose() { ResetPathAgent(); }

void FieldObject::ResetPathAgent() {
  if (!PathAgent) return;
  // The agent must leave the crowd before the reference is dropped. The check above lets Dispose
  // follow an earlier reset.
  PathAgent->RemoveAgent();
  PathAgent = nullptr;
}

void FieldObject::LoadProperties(const Seq<Packet::Message::PKS_ZC_PROPERTY>& list) {
  // The base class stores the values first, for every object. What follows only passes some of the
  // own player's values on to the play log.
  IESProxy::LoadProperties(list);
  if (!IsMyPlayer()) return;
  for (const auto& property : list) {
    const int32_t value = ToInt(property.value);
    if (property.propId == EPropId::Level) {
      PlaySeqLog::SetGlobalContent("Player_Level", std::to_string(value));
      PlaySeqLog::Debug(Format("[PC] 레벨업 {0}", value));
    } else if (property.propId == EPropId::Exp) {
      PlaySeqLog::SetGlobalContent("Player_Exp", std::to_string(value));
    } else if (property.propId == EPropId::OverAllPoint) {
      PlaySeqLog::SetGlobalContent("Player_OverAllPoint", std::to_string(value));
    }
  }
}

Str FieldObject::ToString() const { return Format("{0}({1})", GetStringOrDefault("Name"), Handle); }

Str FieldObject::FullDump() const {
  std::string text = " ** Container Size ** ";
  const auto line = [&](const char* name, bool isThere, size_t size) {
    text += Format("\n{0} : {1}", name, isThere ? Str(std::to_string(size)) : Str(""));
  };
  line("ActionRequest", ActionFSM.get(), ActionRequest.size());
  line("Equipments", IsPlayer(), Equipments.size());
  // The capacity tells a list that was never used from one that has been emptied, since a vector
  // keeps its memory when elements are erased: the first shows nothing after the colon, the second
  // 0.
  line("BuffList", BuffList.capacity(), BuffList.size());
  // Readers of such dumps look for these names, too.
  line("m_actTriggers", ActionFSM.get(), ActionStates::Count);
  line("m_moveDirQueue", false, 0);
  return text;
}

// Properties.

bool FieldObject::IsMyPlayer() const { return client_.PlayerHandle == Handle; }
// An object without a state machine or without an HP property counts as alive. For the others both
// signs must agree: the state isn't DEAD and HP is above 0.
bool FieldObject::IsAlive() const {
  return !ActionFSM || !ContainsKey(PropNames::HP) || (CurrentAction() != ACTIONFSMSTATE::DEAD && HP() > 0);
}

double FieldObject::Radius() const {
  // Read once and then kept, so a later change of the property has no effect on it.
  if (!radius_) radius_ = GetOrDefault(PropNames::Radius);
  return *radius_;
}

// Use this rather than Set alone, which would leave the kept relation and the color as they were.
// The property must be set first because the color is looked up by it. Other objects keep their
// own relations until their OnChangeRelation is called.
void FieldObject::Faction(const Str& value) {
  Set(PropNames::Faction, value);
  OnChangeRelation();
  UpdateFactionColor();
}

void FieldObject::UpdateFactionColor() {
  const auto row = IES::IESTableManager::TryGetClass("Faction", Faction());  // things are in no faction: "None"
  const Str color = row ? row->GetStringOrDefault("Color") : Str("");
  FactionColor = color.empty() ? 0 : Util::StringParserNew::ToColorRGB(color);
}

Str FieldObject::StanceName() const { return Stance ? Stance->ClassName() : Str("None"); }
Str FieldObject::JobName() const { return JobClass ? JobClass->ClassName() : Str("None"); }
Str FieldObject::JobCategory() const { return JobClass ? JobClass->Category() : Str("None"); }

// A cost below 1 counts as free, whatever mana is left.
bool FieldObject::CheckMP(const SkillInstance& skill) const { return MP() >= skill.ConsumeMP() || skill.ConsumeMP() < 1; }
Str FieldObject::HealingPotionSlotName() const { return client_.ItemInventory->GetPotionSlotName(PotionSubCategory::HealingPotion); }
Str FieldObject::ManaPotionSlotName() const { return client_.ItemInventory->GetPotionSlotName(PotionSubCategory::SPPotion); }

// Relations.

Str FieldObject::EffectiveFaction(const char* warning) const {
  const Str own = Faction();
  const bool isFellow = own == "Fellow";
  if (!isFellow && own != "Summon") return own;
  // A fellow finds its owner through PartnerId, a summon through the OwnerHandle property. This
  // goes one step only: the owner's faction is taken as it stands. If the owner isn't on the
  // client, the object's own faction has to do, "Fellow" or "Summon".
  if (const auto owner = client_.GetFieldObject(isFellow ? PartnerId : GetIntOrDefault(PropNames::OwnerHandle))) return owner->Faction();
  Logger::Log::Warn("GetRelation", "{0}[{1}] - {2}", ClassName(), own, warning);
  return own;
}

Relation FieldObject::GetRelation(const FieldObject& target) const {
  if (&target == this) return Relation::Self;
  const Str faction = EffectiveFaction("Cannot Find Owner FieldObject");
  const Str targetFaction = target.EffectiveFaction("Cannot Find Target Owner FieldObject");

  const Str own = Faction(), targetOwn = target.Faction();
  // The handle that this object acts for: its owner's if it is a summon or fellow, else its own.
  const int32_t owner = own == "Summon" ? GetIntOrDefault(PropNames::OwnerHandle) : own == "Fellow" ? PartnerId : Handle;
  if (owner == 0) Logger::Log::Warn("GetRelation", "{0} - Invalid OwnerHandle", ClassName());
  // Ownership is tested before factions, so one's own companions aren't judged by faction. For a
  // player with handle 7, a target whose OwnerHandle is 7 is Summon, while one of faction "Summon"
  // owned by handle 9 becomes FriendSummon if 9's faction is friendly.
  if (owner == target.PartnerId) return Relation::Fellow;
  if (owner == target.GetIntOrDefault(PropNames::OwnerHandle)) return Relation::Summon;
  if (FactionTable::IsHostile(faction, targetFaction)) return Relation::Enemy;
  if (!FactionTable::IsFriendly(faction, targetFaction)) return Relation::Neutral;
  return targetOwn == "Fellow" ? Relation::FriendFellow : targetOwn == "Summon" ? Relation::FriendSummon : Relation::Friend;
}

Relation FieldObject::RelationWithPlayer() const {
  if (!relationWithPlayer_) {
    // Not kept, so that the real relation is worked out as soon as there is a player.
    if (!client_.Player) return Relation::Neutral;
    relationWithPlayer_ = client_.Player->GetRelation(*this);
  }
  return *relationWithPlayer_;
}

double FieldObject::DistanceWithPlayer() const {
  // Call it only while there is a player, as this line reads the player's position without asking.
  if (!distanceWithPlayer_) distanceWithPlayer_ = client_.Player->Position().DistanceTo(Position());
  return *distanceWithPlayer_;
}

bool FieldObject::IsEffectiveByRelation(const FieldObject& target, const Str& relation) const {
  const auto row = GetClass("RelationGroup", relation);
  // The name of the relation is the name of the column: Enemy reads "Enemy". For the own player
  // the relation kept in the target is used, which saves working it out again.
  if (row) return row->GetBoolOrDefault(EnumName(IsMyPlayer() ? target.RelationWithPlayer() : GetRelation(target)));
  Logger::Log::Error("IsEffectiveByRelation", "Invalid Data - Target:{0}, Relation:{1}", target.ClassName(), relation);
  return false;
}

std::vector<Ptr<FieldObject>> FieldObject::GetPartners() const {
  std::vector<Ptr<FieldObject>> partners;
  // The group is the player's and not this object's, so the answer is the same whichever object is
  // asked. It includes the player if the player is in the list.
  const int32_t group = client_.Player ? client_.Player->PartnerId : 0;
  // Without this, a player with PartnerId 0 would be grouped with all objects that have no
  // partner.
  if (group <= 0) return partners;
  for (const auto& [handle, fo] : client_.GetFieldObjectList())
    if (fo->PartnerId == group) partners.push_back(fo);
  return partners;
}

bool FieldObject::IsBeingAttacked(double window, double& damage, int32_t& attackerHandle) const {
  // The edge of the window counts. With a window of 5 and a blow at 100, the answer is true up to
  // 105 and false after that, when both results are set to 0.
  const bool isAttacked = window >= client_.Clock->Now() - Context.TimeOfLastDamageTakenFromHostile;
  damage = isAttacked ? Context.LastDamageTakenFromHostile : 0;
  attackerHandle = isAttacked ? Context.HandleOfLastDamageTakenFromHostile : 0;
  return isAttacked;
}

}  // namespace ClientLib

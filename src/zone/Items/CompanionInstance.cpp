/*
 * Keeps a companion's experience and status as properties, runs its script and tells clients and
 * the service of changes. A change of status stores the new value, ends the old state and begins
 * the new one, with a script hook for each of the two that is a ride or a spawn. ChangeStatus does
 * this and then sends the service a request; OnChangeStatus does it in the zone alone. Other
 * property changes wait in packetSync_ until OnUpdate sends them to the owner's client.
 */
#include "zone/Items/CompanionInstance.h"

#include "data/IES/GUID.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "rules/GameCommon/Idspace.h"
#include "rules/PureFormula/Pure.h"
#include "rules/ServiceCommon/PropNames.h"
#include "services/WebGameService/Partners.h"
#include "services/WebGameService/StoredFamily.h"
#include "wire/Packet/Message/DataObject.h"
#include "zone/Combat/FocStanceManager.h"
#include "zone/Combat/SkillData.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Contracts/Scripting/ICompanionScript.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripting/ScriptProxy.h"

namespace ZoneServerLib::NonFieldObject {

using namespace Packet::Message;
using namespace ServiceCommon::IESNames;
using enum WebGameService::Contracts::Models::ECompanionStatus;

static const Sym kStatus{"Status"};

static int32_t LevelOf(int64_t exp) {
  return PureFormula::Pure::CalcCompanionLevel(IES::IESTableManager::GetTable("Exp"), static_cast<int32_t>(exp));
}

CompanionInstance::CompanionInstance(FieldObject& owner, IESClass& row, const DbCompanionInfo& info)
    : owner_(owner), level_(LevelOf(0)), packetSync_(owner.GetEngine()->LookupModule(), LookUpKey::Companion) {
  IES(Ref<IESObject>::New(&row));
  // A temporary handle, which the destructor gives back. The packets below name the companion by
  // it.
  Handle(IES::GUIDGroup::CreateHandleTemporary());
  if (const Str script = row.GetStringOrDefault(PropNames::Script); !script.empty())
    script_ = Scripting::NewScript<Scripting::ICompanionScript>(*owner.GetEngine(), script);
  if (script_) {
    script_->Self(this);
    script_->OnInitialize();
  }
  // level_ began as the level of 0 experience, so a stored amount that gives another level already
  // calls OnLevelUp here, between OnInitialize and OnLoadCompleted.
  SetExp(info.Exp);
  Set(kStatus, info.Status);
  if (script_) script_->OnLoadCompleted();
  // Last, when the stored values and whatever the script set while loading are in the properties.
  packetSync_.PostInit(*IES());
}
CompanionInstance::~CompanionInstance() { IES::GUIDGroup::RemoveHandleTemporary(Handle()); }

Ptr<FieldObject> CompanionInstance::Owner() { return &owner_; }
int32_t CompanionInstance::Status() { return GetIntOrDefault(kStatus); }
int32_t CompanionInstance::Exp() { return GetIntOrDefault(PropNames::Exp); }
int32_t CompanionInstance::Grade() { return GetIntOrDefault(PropNames::Grade); }

void CompanionInstance::SetExp(int64_t exp) {
  // Set before the script is called, so OnLevelUp reads the new experience. A gain that passes
  // several levels at once, say from 3 to 6, calls it a single time.
  Set(PropNames::Exp, exp);
  const int32_t before = level_;
  level_ = LevelOf(exp);
  if (level_ != before && script_) script_->OnLevelUp();
}

void CompanionInstance::LoadDbInfo(const DbCompanionInfo& info) {
  SetExp(info.Exp);
  // Reading a computed property that is out of date computes it anew, and tells the client.
  for (const Sym name : IES()->CalculatedProperties()) {
    GetOrDefault(name);
    // The owner is read under the same names, so that his own outdated values are renewed as well.
    owner_.GetOrDefault(name);
  }
}

// Packets.

Ref<PKS_ZC_IESOBJECT> CompanionInstance::GetAddPacket(bool clear) { return packetSync_.GetAddPacket(*IES(), Handle(), clear); }

Ref<PKS_ZC_IESOBJECT_REMOVE> CompanionInstance::GetRemovePacket() {
  const auto packet = Ref<PKS_ZC_IESOBJECT_REMOVE>::New();
  packet->ownerHandle = owner_.Handle();
  packet->idspace = GameCommon::EIdspace::Companion;
  packet->objHandle = Handle();
  packet->ObjClassId = ClassId();
  return packet;
}

void CompanionInstance::OnUpdate() {
  // Without a client the changes are not even collected.
  if (!owner_.Client()) return;
  PKS_ZC_IESOBJECT_UPDATE packet;
  packet.obj = packetSync_.GetUpdatePacket(*IES(), Handle());
  if (!packet.obj) return;
  packet.ownerHandle = owner_.Handle();
  owner_.SendPacket(packet);
}

// The status.

void CompanionInstance::ChangeStatus(const Str& actionId, ECompanionStatus nextStatus, bool equipped) {
  const auto previous = static_cast<ECompanionStatus>(Status());
  if (previous == nextStatus) return;
  // Comes before the look at the client: an owner without one still gets the new status, and only
  // the request is left out.
  OnChangeStatus(nextStatus);
  const auto client = owner_.Client();
  if (!client) return;
  // The zone keeps the new status even if the service refuses it.
  client->PersistencyClient()
      ->Send(Web::UpdateCompanionStatus{actionId, ClassId(), level_, previous, nextStatus, equipped})
      .Catch([](const std::exception&) {});
}

void CompanionInstance::OnChangeStatus(ECompanionStatus nextStatus) {
  // Must be read before the next line overwrites it, as it decides which state has to end.
  const auto previous = static_cast<ECompanionStatus>(Status());
  Set(kStatus, static_cast<int32_t>(nextStatus));
  if (previous == nextStatus) return;
  // Riding is settled before spawning. From Ride to Spawn the calls are RideOff, Spawn; from Spawn
  // to Ride they are Ride, Despawn. Between statuses that are neither, only the property changes.
  if (previous == ECompanionStatus::Ride) RideOff();
  if (nextStatus == ECompanionStatus::Ride) Ride();
  if (previous == ECompanionStatus::Spawn) Despawn();
  if (nextStatus == ECompanionStatus::Spawn) Spawn();
}

void CompanionInstance::Spawn() {
  PKS_ZC_IESOBJECT_ADD packet;
  packet.ownerHandle = owner_.Handle();
  // Not cleared: changes made so far still go out in an update packet of their own.
  packet.obj = GetAddPacket(false);
  owner_.BroadcastPacket_InRange(packet);
  if (script_) script_->OnSpawn();
}
void CompanionInstance::Despawn() {
  owner_.BroadcastPacket_InRange(*GetRemovePacket());
  if (script_) script_->OnDespawn();
}
void CompanionInstance::Ride() {
  // The script goes first, so that the stance check sees what the hook has done, such as a buff
  // begun or ended. RideOff keeps the same order.
  if (script_) script_->OnRide();
  CheckStance();
}
void CompanionInstance::RideOff() {
  if (script_) script_->OnRideOff();
  CheckStance();
}
void CompanionInstance::CheckStance() {
  if (auto stances = owner_.StanceManager()) stances->CheckStanceSet();
}

void CompanionInstance::EnterMap() {
  if (script_) script_->OnEnterMap();
  // Who comes riding had his stance before the companion's buff was there to hear of it.
  if (static_cast<ECompanionStatus>(Status()) == ECompanionStatus::Ride) CheckStance();
}
void CompanionInstance::LeftMap() {
  // The script hears of leaving before it hears of despawning. Despawn runs here in any status and
  // leaves the status itself as it was.
  if (script_) script_->OnLeftMap();
  Despawn();
}

}  // namespace ZoneServerLib::NonFieldObject

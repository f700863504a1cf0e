/*
 * Runs one vidaru for its owner: it joins a row and the service's record to a script, and shows
 * the vidaru to clients while it is equipped. The constructor sets up the object, its level and
 * its script, in that order; Update later takes in a new record. Equip and Leave mirror each
 * other, with an add or remove packet and by attaching or detaching the object, while UnEquip and
 * TakeBack are two ways to reach Leave.
 */
#include "zone/Items/VidaruInstance.h"

#include "data/IES/GUID.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/Idspace.h"
#include "rules/PureFormula/Pure.h"
#include "rules/ServiceCommon/PropNames.h"
#include "services/WebGameService/StoredFamily.h"
#include "wire/Packet/Message/DataObject.h"
#include "zone/Combat/SkillData.h"
#include "zone/Contracts/Scripting/IVidaruScript.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripting/ScriptProxy.h"

namespace ZoneServerLib {

using namespace Packet::Message;
using namespace ServiceCommon::IESNames;

VidaruInstance::VidaruInstance(FieldObject& owner, IESClass& row, const DbFamilyVidaru& record)
    : owner_(owner),
      exp_(record.Exp),
      rank_(record.Rank),
      applyPossesss_(PossessionBonus::Counts(row, "VidaruPossession")),
      packetSync_(owner.GetEngine()->LookupModule(), LookUpKey::Vidaru) {
  IES(Ref<IESObject>::New(&row));
  // A temporary handle, which the destructor gives back.
  Handle(IES::GUIDGroup::CreateHandleTemporary());
  // Needs the object set above, since LevelOf reads the grade from it.
  level_ = LevelOf(exp_);
  if (const Str script = row.GetStringOrDefault(PropNames::Script); !script.empty())
    script_ = Scripting::NewScript<Scripting::IVidaruScript>(*owner.GetEngine(), script);
  if (script_) {
    // Self comes first, so that the script knows this object in the calls that follow; level and
    // rank are set by then.
    script_->Self(this);
    script_->OnInitialize();
    script_->OnPossess();
  }
  packetSync_.PostInit(*IES());
}
VidaruInstance::~VidaruInstance() { IES::GUIDGroup::RemoveHandleTemporary(Handle()); }

Ptr<FieldObject> VidaruInstance::Owner() { return &owner_; }
int32_t VidaruInstance::Grade() { return GetIntOrDefault(PropNames::Grade, 1); }
int32_t VidaruInstance::LevelOf(int32_t exp) {
  return PureFormula::Pure::CalcVidaruLevel(IES::IESTableManager::GetTable("VidaruExp"), exp, Grade());
}

void VidaruInstance::Update(const DbFamilyVidaru& record) {
  exp_ = record.Exp;
  const int32_t before = level_;
  level_ = LevelOf(exp_);
  // A changed level runs OnPossess again. Options given through Add overwrite those of the same
  // name, so a second run doesn't double them.
  if (level_ != before && script_) script_->OnPossess();
  if (std::exchange(rank_, record.Rank) != rank_ && script_) script_->OnRankUp();
}

// Equipping.

void VidaruInstance::Equip() {
  owner_.BroadcastPacket_InRange(*GetAddPacket());
  if (script_) script_->OnEquip();
  worn_.Attach(owner_.IES(), IES());
}

bool VidaruInstance::UnEquip() {
  // Refused without a script or while the cooldown is above 0. Otherwise the result is true, even
  // if the script answers false and Leave isn't called.
  if (!script_ || GetOrDefault(VidaruPropNames::CoolDownTime_Equip) > 0) return false;
  if (script_->OnUnEquip()) Leave();
  return true;
}
// Skips the cooldown and ignores the script's answer, so the vidaru leaves in any case.
void VidaruInstance::TakeBack() {
  if (script_) script_->OnUnEquip();
  Leave();
}
void VidaruInstance::Leave() {
  owner_.BroadcastPacket_InRange(*GetRemovePacket());
  worn_.Detach();
}

void VidaruInstance::OnUpdate(double elapsedTime) {
  // Runs before the packet is built, so that the script's changes go out in the same update.
  if (script_) script_->OnUpdate(elapsedTime);
  PKS_ZC_IESOBJECT_UPDATE packet;
  packet.obj = packetSync_.GetUpdatePacket(*IES(), Handle());
  if (!packet.obj) return;
  packet.ownerHandle = owner_.Handle();
  owner_.SendPacket(packet);
}

Ref<PKS_ZC_IESOBJECT_ADD> VidaruInstance::GetAddPacket() {
  const auto packet = Ref<PKS_ZC_IESOBJECT_ADD>::New();
  packet->ownerHandle = owner_.Handle();
  packet->obj = packetSync_.GetAddPacket(*IES(), Handle(), true);
  return packet;
}
Ref<PKS_ZC_IESOBJECT_REMOVE> VidaruInstance::GetRemovePacket() {
  const auto packet = Ref<PKS_ZC_IESOBJECT_REMOVE>::New();
  packet->ownerHandle = owner_.Handle();
  packet->idspace = GameCommon::EIdspace::Vidaru;
  packet->objHandle = Handle();
  packet->ObjClassId = ClassId();
  return packet;
}

}  // namespace ZoneServerLib

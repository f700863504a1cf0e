/*
 * Runs the timed buffs of a player's family, at most one for each class id. Records come in
 * through LoadBuffs, AddBuff and AddBuffs, and Apply either renews the held buff or creates one
 * and initializes it, which tells the client. OnUpdate counts the buffs down and drops those that
 * have ended. When buffs start or end, Recalc queues a new calculation of stats and skills; a mere
 * renewal doesn't.
 */
#include "zone/Items/FocFamilyBuffInventory.h"

#include <algorithm>

#include "data/IES/GUID.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/Clock.h"
#include "rules/GameCommon/Idspace.h"
#include "rules/PureFormula/Availability.h"
#include "rules/ServiceCommon/PropNames.h"
#include "services/WebGameService/StoredFamily.h"
#include "wire/Packet/Message/DataObject.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Scripting/IFamilyBuffScript.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/ChildLink.h"
#include "zone/Items/FamilyBuffInstance.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripting/ScriptProxy.h"

namespace ZoneServerLib::Components::Basic {

using namespace Packet::Message;
using ServiceCommon::IESNames::PropNames::Script;

static constexpr std::string_view kLogger = "FamilyBuffInstance";
static const Sym kExtraValue{"ExtraValue"}, kMulLocalRewardValue{"MulLocalRewardValue"};

FamilyBuffInstance::FamilyBuffInstance(GameEngine& engine, IESClass& row, double remained) : Remained(remained) {
  Handle(IES::GUIDGroup::CreateHandleTemporary());
  IES(Ref<IESObject>::New(&row));
  // A row without a script name leaves script_ null, which is why each use tests it.
  if (const Str script = row.GetStringOrDefault(Script); !script.empty())
    script_ = Scripting::NewScript<Scripting::IFamilyBuffScript>(engine, script);
  if (script_) script_->Self(this);
}
FamilyBuffInstance::~FamilyBuffInstance() = default;

// Has to run before the first OnUpdate, which sends its packets through owner_.
void FamilyBuffInstance::OnInitialize(FieldObject& owner) {
  owner_ = &owner;
  link_.Attach(owner.IES(), IES());
  if (script_) script_->OnInitialize();
  PKS_ZC_IESOBJECT_ADD add;
  add.ownerHandle = owner.Handle();
  add.obj = Packet();
  owner.SendPacket(add);
}

// Must be called for each buff that is dropped, because the destructor doesn't give the handle
// back.
void FamilyBuffInstance::OnRemove() {
  IES::GUIDGroup::RemoveHandleTemporary(Handle());
  link_.Detach();
  if (script_) script_->OnRemove();
}

bool FamilyBuffInstance::OnUpdate(double elapsedTime) {
  sinceTick_ += elapsedTime;
  if (updateClock_.Update(elapsedTime)) {
    // Takes off all the time gathered since the last tick, not just the last step. If the clock
    // fires on the third update of 0.4 seconds, 1.2 seconds go at once.
    Remained -= std::exchange(sinceTick_, 0);
    if (Remained <= 0) {
      PKS_ZC_IESOBJECT_REMOVE remove;
      remove.ownerHandle = owner_->Handle();
      remove.idspace = GameCommon::EIdspace::FamilyBuff;
      remove.ObjClassId = ClassId();
      remove.objHandle = Handle();
      owner_->SendPacket(remove);
      // False asks the inventory to drop the buff. OnRemove comes after that, so the handle in the
      // packet above is still valid.
      return false;
    }
    PKS_ZC_IESOBJECT_UPDATE update;
    update.ownerHandle = owner_->Handle();
    update.obj = Packet();
    owner_->SendPacket(update);
  }
  if (script_) script_->OnUpdate(elapsedTime);
  return true;
}

Ref<PKS_ZC_IESOBJECT> FamilyBuffInstance::Packet() {
  const auto packet = Ref<PKS_ZC_IESOBJECT>::New();
  packet->idspace = GameCommon::EIdspace::FamilyBuff;
  packet->classid = ClassId();
  packet->handle = Handle();
  packet->properties.Add({GameCommon::EPropId::LifeTime, static_cast<float>(Remained)});
  // An extra value of 0 is left out of the packet.
  if (const double extra = GetIntOrDefault(kExtraValue)) packet->properties.Add({GameCommon::EPropId::ExtraValue, extra});
  return packet;
}

FocFamilyBuffInventory::FocFamilyBuffInventory() = default;
FocFamilyBuffInventory::~FocFamilyBuffInventory() = default;

FamilyBuffInstance* FocFamilyBuffInventory::Find(int32_t classId) const {
  const auto found = std::ranges::find(buffs_, classId, [](const auto& buff) { return buff->ClassId(); });
  return found == buffs_.end() ? nullptr : found->get();
}
Ptr<FamilyBuffInstance> FocFamilyBuffInventory::Token() { return Find(PureFormula::PackageUtil::FamilyBuff::Token); }

int32_t FocFamilyBuffInventory::TokenMulLocalRewardValue() {
  const auto token = Token();
  // Without the token the factor is 1, which changes nothing in a product.
  return token ? token->GetIntOrDefault(kMulLocalRewardValue, 1) : 1;
}

Seq<Ptr<FamilyBuffInstance>> FocFamilyBuffInventory::GetEnumerator() {
  Seq<Ptr<FamilyBuffInstance>> buffs{empty};
  for (const auto& buff : buffs_) buffs.Add(buff.get());
  return buffs;
}

Ptr<FamilyBuffInstance> FocFamilyBuffInventory::FreeOpenerOf(const IES::IESClass& box) {
  const auto row = IES::IESTableManager::GetClass("FamilyBuff", box.GetStringOrDefault("CheckFamilyBuffName"));
  auto* buff = row ? Find(row->ClassId()) : nullptr;
  // The extra value of such a buff holds the time of its last free opening, written by MarkOpened.
  // Null means that no held buff opens the box for free now.
  return buff && PureFormula::GachaUtil::IsFreeToday(buff->GetIntOrDefault(kExtraValue), DateTime::Now()) ? buff : nullptr;
}
void FocFamilyBuffInventory::MarkOpened(FamilyBuffInstance& opener) {
  opener.Set(kExtraValue, PureFormula::GachaUtil::OpenedAt(DateTime::Now()));
}

// True if the buff is a new one.
bool FocFamilyBuffInventory::Apply(const FamilyBuffData& record) {
  auto* held = Find(record.ClassId);
  if (!held) {
    const auto row = IES::IESTableManager::GetClass("FamilyBuff", record.ClassId);
    if (!row) {
      const auto client = Parent()->Client();
      Logger::Log::Error(kLogger, "[{0}]{1} - not found buff in FamilyBuffTable - {2}", client ? client->FamilyName() : Str(),
                         client ? client->CharacterName : Str(), record.ClassId);
      return false;
    }
    const auto buff = buffs_.emplace_back(std::make_shared<FamilyBuffInstance>(*GetEngine(), *row, record.RemainTimeSec));
    buff->OnInitialize(*Parent());
    buff->Set(kExtraValue, record.ExtraValue);
    return true;
  }
  // The new time replaces the old one and isn't added: with 100 seconds left, a record of 3600
  // gives 3600. The client hears of it at the buff's next tick.
  held->Remained = record.RemainTimeSec;
  held->Set(kExtraValue, record.ExtraValue);
  return false;
}

void FocFamilyBuffInventory::LoadBuffs(const Seq<FamilyBuffData>& buffs) {
  // An empty list leaves the held buffs as they are.
  if (buffs.empty()) return;
  // buffs_ is emptied first, so Apply finds nothing to renew and creates each buff anew.
  for (const auto& buff : std::exchange(buffs_, {})) buff->OnRemove();
  for (const FamilyBuffData& record : buffs) Apply(record);
  Recalc();
}

void FocFamilyBuffInventory::AddBuff(const FamilyBuffData& buff) {
  if (buff.ClassId != 0 && Apply(buff)) Recalc();
}

void FocFamilyBuffInventory::AddBuffs(const Seq<FamilyBuffData>& buffs) {
  bool isNew = false;
  // With |= Apply runs for each record; a short-circuiting || would skip the rest after the first
  // new buff.
  for (const FamilyBuffData& record : buffs) isNew |= Apply(record);
  if (isNew) Recalc();
}

void FocFamilyBuffInventory::Clear() {
  // Only ends their time. The next tick in OnUpdate then removes them the usual way, with the
  // packet to the client, OnRemove and Recalc.
  for (const auto& buff : buffs_) buff->Remained = 0;
}

void FocFamilyBuffInventory::OnUpdate(double elapsedTime) {
  bool hasEnded = false;
  for (size_t i = 0; i < buffs_.size();) {
    // A copy of the shared pointer, which keeps the buff alive for OnRemove after it is erased.
    // The index doesn't advance then, because the next buff has moved into its place.
    const auto buff = buffs_[i];
    if (buff->OnUpdate(elapsedTime)) {
      ++i;
      continue;
    }
    hasEnded = true;
    std::erase(buffs_, buff);
    buff->OnRemove();
  }
  if (hasEnded) Recalc();
}

void FocFamilyBuffInventory::Recalc() { Parent()->RecalcByQueue({ScriptMsg::recalcStat, ScriptMsg::recalcSkillBase}); }

}  // namespace ZoneServerLib::Components::Basic

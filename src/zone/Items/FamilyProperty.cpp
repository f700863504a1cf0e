/*
 * Holds the family's values in one property object and sends their changes to the player's client.
 * OnAdded creates that object and its packet cache, so it has to run before anything is loaded or
 * updated. LoadProperty with `init` then starts both caches, and OnUpdate sends what they collect.
 * Experience and level are kept beside the properties, and the level picks buffs from a table. An
 * unlock is a property with the class name of its row and the value 1.
 */
#include "zone/Items/FamilyProperty.h"

#include "data/IES/GUID.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "rules/PureFormula/Pure.h"
#include "rules/ServiceCommon/PropNames.h"
#include "services/WebGameService/Family.h"
#include "wire/Packet/Message/DataObject.h"
#include "wire/Packet/Message/Family.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Combat/SkillData.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/LookupModule.h"

namespace ZoneServerLib::Components::Family {

using namespace Packet::Message;
using namespace ServiceCommon::IESNames;

namespace {

constexpr std::string_view kLogger = "FamilyProperty";

Ptr<IESClass> FindUnlock(int32_t id) { return IES::IESTableManager::GetClass("Unlock", id); }

// Calls f(buffName, buffLevel) for the buffs of a family level. False if there is no such row.
template <class F>
bool ForEachEffect(int32_t familyLevel, const F& f) {
  const auto row = IES::IESTableManager::GetClass("FamilyLevelEffect", familyLevel);
  if (!row) return false;
  const auto names = IES::GetStringArray(*row, "BuffName");
  const auto levels = IES::GetIntArrayOrDefault(*row, "BuffLevel");
  // A name and its level share an index, so a row needs at least as many levels as names. A level
  // of 0 leaves that buff out.
  for (size_t i = 0; i < names.size(); ++i)
    if (levels[i] != 0) f(names[i], levels[i]);
  return true;
}

}  // namespace

FamilyProperty::FamilyProperty() : handle_(IES::GUIDGroup::CreateHandleTemporary()) {}
FamilyProperty::~FamilyProperty() = default;

void FamilyProperty::OnAdded() {
  const auto row = Ref<IESClass>::New("Kv7", 1);
  row->CustomTableId = "Account";
  ies_ = Ref<IESObject>::New(row);
  const auto& lookup = GetEngine()->LookupModule();
  // Every synchronised name starts at 0, so one that the service has not stored is still there to
  // be read and compared.
  for (const auto& [name, id] : *lookup.GetSyncProperties(LookUpKey::FamilyProperty)) ies_->Set(name, 0);
  packetSync_ = std::make_unique<PacketSyncCache>(lookup, LookUpKey::FamilyProperty);
}

void FamilyProperty::OnDispose() {
  IES::GUIDGroup::RemoveHandleTemporary(handle_);
  // Null if the component was never added.
  if (packetSync_) packetSync_->Dispose();
  familySync_.Dispose();
}

void FamilyProperty::OnUpdate(double) {
  if (auto changes = packetSync_->GetUpdatePacket(*ies_, handle_)) {
    PKS_ZC_IESOBJECT_UPDATE update;
    update.ownerHandle = Parent()->Handle();
    update.obj = changes;
    Parent()->SendPacket(update);
  }
  if (const auto changes = familySync_.GetUpdatePacket()) Parent()->SendPacket(*changes);
}

// Cleared, because the packet already carries the changes made so far.
Ref<PKS_ZC_IESOBJECT> FamilyProperty::GetAddPacket() { return packetSync_->GetAddPacket(*ies_, handle_, true); }

// Single properties.

void FamilyProperty::LoadProperty(const Dict<Str, int32_t>& props, bool init) {
  for (const auto& [name, value] : props) ies_->Set(name, value);
  // Without `init` the caches keep running, and the new values count as ordinary changes.
  if (!init) return;
  packetSync_->PostInit(*ies_);
  familySync_.PostInit(*ies_);
}

void FamilyProperty::SetFamilyPropertySync(std::string_view key, int32_t value) {
  if (!key.empty() && ies_->GetIntOrDefault(key) != value) ies_->Set(key, value);
}

void FamilyProperty::SetFamilyPropertyAsync(const Str& key, int32_t value) {
  const auto client = Parent() ? Parent()->Client() : nullptr;
  // The comparison is with the value held here, so setting it again to the same one costs no
  // request.
  if (key.empty() || !client || ies_->GetIntOrDefault(key) == value) return;
  // The property keeps its old value until the service reports success; a refusal or an error
  // leaves it so. The callback holds a reference to the property object and not to this component,
  // which may be gone when the answer comes.
  client->PersistencyClient()
      ->Send(Web::FamilyPropertyUpdateRequest{key, value})
      .Then([ies = ies_, key, value](const Web::FamilyPropertyUpdateRequest::Response& answer) {
        if (answer.Success) ies->Set(key, value);
      })
      .Catch([key](const std::exception& error) {
        Logger::Log::Error(kLogger, "SetFamilyPropertyAsync error - {0}, {1}", key, error.what());
      });
}

// Experience and level.

void FamilyProperty::SetLevel(Ptr<FocBuffInventory> buffs, int32_t exp, bool sendMsg) {
  exp_ = exp;
  // Stores the new level and yields the old one for the comparison below.
  const int32_t before = std::exchange(level_, PureFormula::Pure::CalcFamilyLevel(IES::IESTableManager::GetTable("Exp"), exp));
  // Experience and level are already stored here, whatever the arguments; only the buffs are
  // skipped.
  if (!buffs || level_ == before || !sendMsg) return;
  bool isChanged = false;
  const auto apply = [&](const Str& buffName, int32_t buffLevel) {
    // A buff already at the wanted level is left alone, a missing one is begun, and one at another
    // level is changed and announced. If the new row asks for A at 2 and B at 1 while only A is
    // held, at 1, then A goes to 2 with a packet and B begins without one.
    const auto held = buffs->FindBuffClassName(buffName);
    if (held && held->Level() == buffLevel) return;
    isChanged = true;
    if (!held) return Scripting::BuffHelper::Force(*buffs->Parent(), buffs->Parent(), buffName, buffLevel);
    held->LevelUp(buffLevel);
    PKS_ZC_FAMILY_LEVEL_UP told;
    told.Level = buffLevel;
    told.Exp = exp_;
    Parent()->SendPacket(told);
  };
  if (!ForEachEffect(level_, apply)) Logger::Log::Error(kLogger, "not found data in 'FamilyLevelEffect' - classId:{0}", level_);
  // One recalculation covers all buffs that changed.
  if (isChanged) Parent()->RecalcByQueue({ScriptMsg::recalcStat});
}

void FamilyProperty::LoadExp(Ptr<FocBuffInventory> buffs, int32_t exp) {
  // Only stores the numbers. The buffs are loaded below instead, even if the level is the one held
  // before, and no level-up is announced.
  SetLevel(buffs, exp, false);
  if (ForEachEffect(level_, [&](const Str& buffName, int32_t buffLevel) { buffs->LoadBuff(buffName, buffLevel, 0); })) return;
  const auto client = Parent()->Client();
  Logger::Log::Error(kLogger, "[{0}]{1} - not found data in 'FamilyLevelEffect' - classId:{2}", client ? client->FamilyName() : Str(),
                     client ? client->CharacterName : Str(), level_);
}

// The family's unlocks.

void FamilyProperty::LoadUnlock(const Seq<int32_t>& unlockList) {
  m_unlockList.clear();
  for (const int32_t id : unlockList) {
    // The id is kept even if the table has no such row; that case is logged and sets no property.
    m_unlockList.Add(id);
    if (const auto row = FindUnlock(id)) {
      ies_->Set(row->ClassName(), 1);
      continue;
    }
    const auto client = Parent()->Client();
    Logger::Log::Error(kLogger, "[{0}]{1} - Init - not found unlock : {2}", client ? client->FamilyName() : Str(),
                       client ? client->CharacterName : Str(), id);
  }
}

// Sets the properties but does not note the ids, so ProcessUnlock still treats them as new and
// sends the quest message.
void FamilyProperty::SetUnlock(const Seq<int32_t>& unlock) {
  for (const int32_t id : unlock)
    if (const auto row = FindUnlock(id)) ies_->Set(row->ClassName(), 1);
}

void FamilyProperty::ProcessUnlock(const Seq<int32_t>& newUnlocks) {
  for (const int32_t id : newUnlocks) {
    const auto row = FindUnlock(id);
    // The row is checked first, so an unknown id never enters the list from here. An id that is
    // already listed, or comes twice in one call, is passed over, which keeps the quest message to
    // one for each new unlock.
    if (!row || !m_unlockList.Add(id)) continue;
    ies_->Set(row->ClassName(), 1);
    Parent()->OnReceiveQuestMsg(Parent(), QuestMsg::unlock, nullptr);
  }
}

void FamilyProperty::LevelUp(int32_t fromLevel, int32_t toLevel) {
  const auto table = IES::IESTableManager::GetTable("Unlock");
  if (!table) return;
  for (const auto row : table->GetBySubCategory("Family", "Function")) {
    const int32_t level = row->GetIntOrDefault(PropNames::UnlockConditionLevel);
    // Both ends count: going from 5 to 8 opens rows for 5, 6, 7 and 8. A row with level 0 is
    // skipped, and so is one whose property is no longer 0. This sets properties only and asks
    // nothing of the service.
    if (level != 0 && fromLevel <= level && level <= toLevel && ies_->GetIntOrDefault(row->ClassName()) == 0)
      ies_->Set(row->ClassName(), 1);
  }
}

bool FamilyProperty::CheckUnlock(std::string_view name) const {
  // A property of the player hides the family's one of the same name, even when it is 0 and the
  // family's is 1. Only exactly 1 counts as unlocked.
  return (Parent()->ContainsKey(name) ? Parent()->GetIntOrDefault(name) : ies_->GetIntOrDefault(name)) == 1;
}

}  // namespace ZoneServerLib::Components::Family

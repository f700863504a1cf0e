/*
 * Applies packets about game objects to the client: objects are added, updated or removed, and
 * equip and card slot packets are carried out. The three functions IESObjectAdd, IESObjectUpdate
 * and IESObjectRemove choose by idspace, find or create the object, load its properties and hand
 * it to the part of Client that keeps it, such as SkillManager, ItemInventory or Quests. Skills
 * and items are found by handle, while family buffs, quests and recipes are found by class id.
 * Some branches turn `invoke` off when they fail, and what remains of it decides whether
 * IESObjectInvoke is called at the end.
 */
#include "client/World/DataObjects.h"

#include <algorithm>

#include "base/Numbers.h"
#include "base/PromiseTimer.h"
#include "client/Account/Achievements.h"
#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/CraftInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/ItemInventory.h"
#include "client/Control/SkillManager.h"
#include "client/Quests/AutoProgressManager.h"
#include "client/Quests/HaveItems.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/ProgressCheckers.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/Globals.h"
#include "client/Session/PlaySeqLog.h"
#include "client/Session/WorldClock.h"
#include "client/ViewModels/ViewModel.h"
#include "client/World/FieldObject.h"
#include "client/World/Follower.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/Idspace.h"
#include "wire/Packet/Message/DataObject.h"
#include "wire/Packet/Message/Item.h"

namespace ClientLib {

using namespace Packet::Message;
using GameCommon::EIdspace;
using GameCommon::EPropId;
using Logger::Log::Error;
using Properties = Seq<PKS_ZC_PROPERTY>;

namespace {

constexpr int32_t kTokenBuff = 1001;  // it enlarges the inventory
constexpr float kCardSlotTimeout = 10;

// The first element of a list of objects that fits, or null.
template <class T>
Ref<T> FindByHandle(const std::vector<Ref<T>>& list, int32_t handle) {
  const auto found = std::ranges::find(list, handle, [](const auto& each) { return each->Handle; });
  return found == list.end() ? nullptr : *found;
}

// Null takes it away.
void SetAbility(Client& client, int32_t ownerHandle, int32_t handle, const Ref<AbilityInstance>& ability) {
  // The player's own abilities are kept in Character, so they can be set while the player's field
  // object is not there. For another owner without a field object the call does nothing.
  if (ownerHandle == client.PlayerHandle) {
    client.Character->SetAbility(handle, ability);
  } else if (const auto owner = client.GetFieldObject(ownerHandle)) {
    if (ability) {
      owner->Abilities[handle] = ability;
    } else {
      owner->Abilities.Remove(handle);
    }
  }
}

Ref<AbilityInstance> FindAbility(const Client& client, int32_t ownerHandle, int32_t handle) {
  const auto owner = client.GetFieldObject(ownerHandle);
  const bool isOwn = ownerHandle == client.PlayerHandle;
  // Past this line owner may still be null, but only for the player's own handle, and then the
  // next line takes the abilities from Character.
  if (!isOwn && !owner) return nullptr;
  const auto* found = (isOwn ? client.Character->Abilities() : owner->Abilities).Find(handle);
  return found ? *found : nullptr;
}

void SetFamilyProperties(Client& client, const Properties& properties) {
  for (const auto& [id, value] : properties) client.FamilyData->Set(id, ToInt(value));
}

// Applies all properties but those that `skips` handles.
template <class Skips>
void SetProperties(IESProxy& object, const Properties& properties, const char* operation, Skips skips) {
  // A property without a known name is logged and left out, and the rest still apply. `skips` sees
  // only valid properties; true means that it has dealt with this one and nothing is stored.
  for (const auto& property : properties) {
    const Sym name = NameOf(property.propId);
    if (!name || property.propId == EPropId::None) {
      Error("Client", "{0} invalid propId {1}", operation, property.propId);
    } else if (!skips(property)) {
      object.Set(name, property.value);
    }
  }
}

// Skills.

// A cooldown that is under way goes on from here; it needs the player, who may not be there yet.
void ResumeCooldown(Client& client, const Ref<SkillInstance>& skill, const Properties& properties) {
  const double rest = ValueOf(properties, EPropId::Cooldown).value_or(0);
  if (!(rest > 0)) return;
  client.WaitUntil([&client](const TimeData&) { return client.IsValidPlayer(); }).Done([&client, skill, rest] {
    // The stamp is the moment the cooldown would have begun. With 4 left of a CooldownTime of 10
    // at time 100 it is 4 + 100 - 10 = 94, so the cooldown ends at 104. The clock is read once the
    // player is valid, so the rest counts from then, not from the packet's arrival.
    skill->SetCooldownStamp(rest + client.Clock->Now() - skill->GetOrDefault("CooldownTime"));
  });
}

// Cooldown stays out of the properties because it is a remaining time; ResumeCooldown turns it
// into a stamp.
void LoadSkill(SkillInstance& skill, const Properties& properties, const char* operation) {
  SetProperties(skill, properties, operation, [](const auto& property) { return property.propId == EPropId::Cooldown; });
}

void AddSkill(Client& client, const PKS_ZC_IESOBJECT& object) {
  const auto skill = SkillFactory::CreateInstance(object.classid, object.handle);
  if (!skill) return;
  LoadSkill(*skill, object.properties, "IESObjectAdd");
  client.SkillManager->Add(skill);
  ResumeCooldown(client, skill, object.properties);
}

bool UpdateSkill(Client& client, const PKS_ZC_IESOBJECT& object) {
  const Ref<SkillInstance> skill = client.SkillManager->FindSkillByHandle(object.handle);
  if (!skill) return false;
  LoadSkill(*skill, object.properties, "IESObjectUpdate");
  ResumeCooldown(client, skill, object.properties);
  // The -1 stands for a packet without ConsumeMP. A cost of 0 is a change too and passes the test.
  if (ValueOf(object.properties, EPropId::ConsumeMP).value_or(-1) >= 0) client.SkillManager->OnChangedSlotActivate();
  return true;
}

// Companions and kupoles.

bool AddPartner(Client& client, int32_t ownerHandle, const PKS_ZC_IESOBJECT& object) {
  const auto owner = client.GetFieldObject(ownerHandle);
  if (!owner) return false;
  const bool isVidaru = object.idspace == EIdspace::Vidaru;
  const auto row = IES::IESTableManager::GetClass(NameOf(object.idspace), object.classid);
  if (!row) {
    Error("Client_Response", "IESObjectAdd error - not found {0} : {1}", isVidaru ? "kupole" : "companion", object.classid);
    return false;
  }
  client.AddFollower({object.idspace, row, object.handle, ownerHandle, owner->Position(), object.properties});
  if (isVidaru) {
    // A kupole is also noted on its owner, and for the player in FamilyData; IESObjectRemove sets
    // both back to 0.
    owner->EquipVidaruId = object.classid;
    if (owner->IsMyPlayer()) client.FamilyData->EquipVidaruHandle = object.handle;
  }
  return true;
}

bool UpdateCompanion(Client& client, int32_t ownerHandle, const PKS_ZC_IESOBJECT& object) {
  // The same companion may be held in three places: the family's list, the follower in the world
  // and the owner's equipment. Each is updated by itself, but the result speaks only for the last.
  if (const auto companion = FindByHandle(client.FamilyData->FamilyCompanions, object.handle)) companion->LoadProperties(object.properties);
  if (const auto fo = client.GetFollower(object.handle)) fo->LoadProperties(object.properties);
  const auto owner = client.GetFieldObject(ownerHandle);
  if (!owner || !owner->EquipmentCompanion || owner->EquipmentCompanion->Handle != object.handle) return false;
  owner->EquipmentCompanion->LoadProperties(object.properties);
  return true;
}

bool UpdateVidaru(Client& client, const PKS_ZC_IESOBJECT& object) {
  const Ref<Follower> vidaru = client.GetFollower(object.handle);
  if (!vidaru) return false;
  SetProperties(*vidaru, object.properties, "IESObjectUpdate", [&](const auto& property) {
    // An emotion of 0 is dropped, so the last one stays stored. Any other, say 7, first triggers
    // ATTACK and is then stored, as the false lets SetProperties go on.
    if (property.propId != EPropId::VidaruEmotionClassId) return false;
    if (ToInt(property.value) == 0) return true;
    vidaru->SetStateTrigger(GameCommon::ACTIONFSMSTATE::ATTACK);
    return false;
  });
  return true;
}

// Family buffs.

// Family buffs change the limits of local play's rewards.
void RecalcLocalRewards() {
  if (const auto& rewards = Globals::ViewModel().LocalRewards) rewards->RecalcMaxProperty();
}
void FamilyBuffChanged(Client& client, int32_t classId) {
  // The flag is raised on adding and on removal alike, since both change the number of slots.
  if (classId == kTokenBuff) client.ItemInventory->MaxSlotChangeDetection = true;
}

void AddFamilyBuff(Client& client, const PKS_ZC_IESOBJECT& object) {
  if (const auto buff = Family::FamilyBuffInstance::Create(object.classid, object.handle)) {
    buff->LoadProperties(object.properties);
    client.FamilyData->BuffInventory->Add(buff);
    FamilyBuffChanged(client, object.classid);
  }
  RecalcLocalRewards();
}

// Quests.

void AddChecker(Client& client, const PKS_ZC_IESOBJECT& object) {
  const Sym idspace = NameOf(object.idspace);
  // A second add for the same quest is logged and dropped; the checker already attached keeps its
  // properties and progress.
  if (const auto attached = FindProgressChecker(client, idspace.Text(), object.classid)) {
    Error("ClientLib", "already attached - idspace:{0}, classId:{1}, status: {2}", attached->IdSpace(), attached->ClassId(),
          attached->GetIntOrDefault("Status"));
    return;
  }
  const auto checker = ProgressCheckerFactory::CreateInstance(idspace.Text(), object.classid, object.handle, object.properties, client);
  if (!checker) return;
  // Attached before OnAddProgressChecker, which gets only the idspace and class id, not the
  // checker itself.
  client.Quests->Attach(checker);
  OnAddProgressChecker(client, idspace.Text(), object.classid);
  client.AutoProgressManager->SetAutoProgressStatus(checker->GenerateAutoProgressData());
  if (object.idspace == EIdspace::CraftQuest) CheckCraftQuestStart_LocalProgressChecker(client, *checker);
}

void UpdateChecker(Client& client, const PKS_ZC_IESOBJECT& object) {
  const Str idspace = NameOf(object.idspace).Text();
  if (const auto checker = FindProgressChecker(client, idspace, object.classid)) {
    checker->LoadProperties(object.properties);
    // After LoadProperties, so that SyncProgress reads the new values. Quests without an auto
    // progress status skip it.
    if (const auto status = client.AutoProgressManager->GetAutoProgressStatus(idspace, object.classid)) status->SyncProgress(*checker);
  }
  OnUpdateProgressChecker(client, idspace, object.classid);
}

void RemoveChecker(Client& client, EIdspace idspace, int32_t classId) {
  // This Ref keeps the checker alive after Detach, for the calls below still read its IdSpace and
  // hand it on.
  const Ref<ProgressChecker> checker = FindProgressChecker(client, NameOf(idspace).Text(), classId);
  if (!checker) {
    Error("ClientLib", "ProgressChecker already removed({0}:{1})", NameOf(idspace), classId);
    return;
  }
  client.Quests->Detach(checker);
  client.AutoProgressManager->FinishAutoProgress(checker->IdSpace(), classId);
  OnRemoveQuest(client, checker->IdSpace(), classId);
  if (idspace == EIdspace::CraftQuest) CheckRemoveCraftQuest_LocalProgressChecker(client, *checker);
}

// Lets a caller create or find an object, load it and test for null in one expression: null passes
// straight through.
template <class T>
Ref<T> Loaded(Ref<T> object, const Properties& properties) {
  if (object) object->LoadProperties(properties);
  return object;
}

void TraceItem(const Client& client, int32_t slotId, int32_t itemHandle, const char* action, const Str& result) {
  const auto item = client.ItemInventory->FindByHandle(itemHandle);
  // A null result stands for success; on failure it carries the name of the reason. The item may
  // not be in the inventory, and then its name is left blank.
  const bool isSuccess = result.IsNull();
  PlaySeqLog::Debug(
      Format("[ITEM] [{0}] '{1}' {2} {3}. {4}", slotId, item ? item->Name() : Str(), action, isSuccess ? "성공" : "실패", result),
      isSuccess ? Format("아이템 {0}", action) : Str(""));
}

}  // namespace

// The first match wins. Nullopt tells a property that was not sent from one sent as 0, which the
// level and stack tests rely on.
std::optional<double> ValueOf(const Properties& properties, EPropId id) {
  for (const auto& property : properties)
    if (property.propId == id) return property.value;
  return std::nullopt;
}

void Guarded(const Func<void()>& apply) {
  try {
    apply();
  } catch (const std::exception& error) {
    // The exception ends only this apply, and what it had changed before stays changed. What does
    // not derive from std::exception goes on to the caller.
    Error("ClientLib", "{0}", error.what());
  }
}

void IESObjectAdd(Client& client, int32_t ownerHandle, const PKS_ZC_IESOBJECT& object, bool invoke) {
  const Properties& properties = object.properties;
  switch (object.idspace) {
    case EIdspace::Account:
      SetFamilyProperties(client, properties);
      break;
    case EIdspace::Buff:
      if (const auto owner = client.GetFieldObject(ownerHandle)) owner->AddBuff(object);
      break;
    case EIdspace::FamilyBuff:
      AddFamilyBuff(client, object);
      break;
    case EIdspace::Skill:
      AddSkill(client, object);
      break;
    case EIdspace::Item:
      if (const auto item = Loaded(ItemFactory::CreateInstance(object.classid, object.handle), properties)) client.ItemInventory->Add(item);
      break;
    case EIdspace::Companion:
    case EIdspace::Vidaru:
      // AddPartner stands on the left of &&, so it runs even if invoke is already false.
      invoke = AddPartner(client, ownerHandle, object) && invoke;
      break;
    case EIdspace::Job:
      if (const auto job = Loaded(JobFactory::CreateInstance(object.classid, object.handle), properties)) client.Character->AddJob(job);
      break;
    case EIdspace::Quest:
    case EIdspace::CraftQuest:
      AddChecker(client, object);
      break;
    case EIdspace::QuestRecord:
      client.Quests->UpdateRecord(object.classid, properties);
      break;
    case EIdspace::Craft:
      // Recipes are created without a handle: the class id alone tells them apart.
      if (const auto recipe = Loaded(RecipeInfoFactory::CreateInstance(object.classid), properties)) client.CraftInventory->Add(recipe);
      break;
    case EIdspace::Ability:
      if (const auto ability = Loaded(AbilityFactory::CreateInstance(object.classid, object.handle), properties))
        SetAbility(client, ownerHandle, object.handle, ability);
      break;
    default:
      break;
  }
  if (invoke) IESObjectInvoke(client, object.idspace);
}

void IESObjectUpdate(Client& client, int32_t ownerHandle, const PKS_ZC_IESOBJECT& object, bool invoke) {
  const Properties& properties = object.properties;
  switch (object.idspace) {
    case EIdspace::Account:
      SetFamilyProperties(client, properties);
      break;
    case EIdspace::Buff:
      if (const auto owner = client.GetFieldObject(ownerHandle)) owner->UpdateBuff(object);
      break;
    case EIdspace::FamilyBuff:
      Loaded(client.FamilyData->BuffInventory->Find(object.classid), properties);
      break;
    case EIdspace::Skill:
      invoke = UpdateSkill(client, object) && invoke;
      break;
    case EIdspace::Item:
      if (const auto item = client.ItemInventory->FindByHandle(object.handle)) {
        // The old count has to be saved before LoadProperties overwrites it: with 5 in the stack
        // and 8 in the packet, PrevStackCount becomes 5 and StackCount 8. Without StackCount in
        // the packet the earlier PrevStackCount stays.
        if (item->IsStackable() && ValueOf(properties, EPropId::StackCount)) item->PrevStackCount = item->StackCount();
        item->LoadProperties(properties);
        client.ItemInventory->OnUpdate(item);
      }
      break;
    case EIdspace::Companion:
      invoke = UpdateCompanion(client, ownerHandle, object) && invoke;
      break;
    case EIdspace::Vidaru:
      invoke = UpdateVidaru(client, object) && invoke;
      break;
    case EIdspace::Job:
      if (const auto job = Loaded(client.Character->FindJob(object.handle), properties))
        if (const auto level = ValueOf(properties, EPropId::JobLevel))
          PlaySeqLog::Debug(Format("[JOB] 직업 레벨 변경. {0} : {1}", job->Name(), *level));
      break;
    case EIdspace::Quest:
    case EIdspace::CraftQuest:
      UpdateChecker(client, object);
      break;
    case EIdspace::QuestRecord:
      client.Quests->UpdateRecord(object.classid, properties);
      break;
    case EIdspace::Craft:
      if (const Ref<CraftRecipeInfo> recipe = client.CraftInventory->GetCraftByClassId(object.classid)) {
        recipe->LoadProperties(properties);
        // Recipes report their change here, since IESObjectInvoke does nothing for them.
        client.OnCraftUpdate(object.classid);
      }
      break;
    case EIdspace::Ability:
      if (const auto ability = Loaded(FindAbility(client, ownerHandle, object.handle), properties))
        if (const auto level = ValueOf(properties, EPropId::Level))
          PlaySeqLog::Debug(Format("[ABILITY] 특성 레벨 변경. {0} : {1}", ability->Name(), *level));
      break;
    default:
      break;
  }
  if (invoke) IESObjectInvoke(client, object.idspace);
}

void IESObjectRemove(Client& client, EIdspace idspace, int32_t ownerHandle, int32_t objHandle, int32_t objClassId, bool invoke) {
  // May be null, so the branches that use it test first. Those that go by handle or class id alone
  // work without an owner.
  const auto owner = client.GetFieldObject(ownerHandle);
  switch (idspace) {
    case EIdspace::Buff:
      if (owner) owner->RemoveBuff(objHandle);
      break;
    case EIdspace::FamilyBuff:
      if (const auto buff = client.FamilyData->BuffInventory->Find(objClassId)) {
        client.FamilyData->BuffInventory->Remove(buff);
        RecalcLocalRewards();
        FamilyBuffChanged(client, objClassId);
      }
      break;
    case EIdspace::Skill:
      client.SkillManager->Remove(objHandle);
      break;
    case EIdspace::Item:
      if (const auto item = client.ItemInventory->FindByHandle(objHandle)) {
        client.ItemInventory->Remove(item);
        const Str name = item->Name();
        // Cuts the name at its first brace: "Sword{x}" gives "Sword". Without a brace find returns
        // npos and substr takes the whole name.
        PlaySeqLog::Debug(Format("[ITEM] 아이템 삭제. {0}", name.view().substr(0, name.view().find('{'))));
      }
      break;
    case EIdspace::Vidaru:
      // The equipment fields can be cleared only if the owner is there; the fallthrough removes
      // the follower in either case.
      if (owner) {
        owner->EquipVidaruId = 0;
        if (owner->IsMyPlayer()) client.FamilyData->EquipVidaruHandle = 0;
      }
      [[fallthrough]];
    case EIdspace::Companion:
      client.RemoveFollower(objHandle);
      break;
    case EIdspace::Job:
      client.Character->RemoveJob(objHandle);
      break;
    case EIdspace::Quest:
    case EIdspace::CraftQuest:
      RemoveChecker(client, idspace, objClassId);
      break;
    case EIdspace::QuestRecord:
      client.Quests->RemoveRecord(objClassId);
      break;
    case EIdspace::Craft:
      if (owner && owner->IsMyPlayer()) client.CraftInventory->Remove(objClassId);
      break;
    case EIdspace::Ability:
      SetAbility(client, ownerHandle, objHandle, nullptr);
      break;
    default:
      break;
  }
  if (invoke) IESObjectInvoke(client, idspace);
}

// For idspaces other than FamilyBuff this does nothing, so a caller that passes true for `invoke`
// with them gets no event from here.
void IESObjectInvoke(Client& client, EIdspace idspace) {
  if (idspace == EIdspace::FamilyBuff) client.OnChangeFamilyBuffInventory();
}

void PlayerEquipItem(Client& client, const PKS_ZC_ITEM_EQUIP& pks) {
  const bool isSuccess = pks.result == PKS_ZC_ITEM_EQUIP::RESULT::SUCCESS;
  // A refused request changes nothing and is only logged. On success Character is updated even
  // while there is no Player object to mark for a refresh.
  if (isSuccess) {
    client.Character->Equip(pks.equipSlotId, pks.itemHandle);
    if (client.Player) client.Player->EquipmentRefresh = true;
  }
  TraceItem(client, pks.equipSlotId, pks.itemHandle, "장착", isSuccess ? Str() : EnumName(pks.result));
}

void PlayerUnequipItem(Client& client, const PKS_ZC_ITEM_UNEQUIP& pks) {
  const bool isSuccess = pks.result == PKS_ZC_ITEM_UNEQUIP::RESULT::SUCCESS;
  const int32_t* worn = client.Character->EquipSlots().Find(pks.unequipSlotId);
  // The slot is emptied only if it still holds the item named. If slot 3 now holds item 12 and the
  // answer is about item 11, item 12 stays on.
  if (isSuccess && worn && *worn == pks.itemHandle) {
    client.Character->Unequip(pks.unequipSlotId);
    if (client.Player) client.Player->EquipmentRefresh = true;
  }
  TraceItem(client, pks.unequipSlotId, pks.itemHandle, "탈착", isSuccess ? Str() : EnumName(pks.result));
}

void PlayerItemChangedSlot(Client& client, const PKS_ZC_CARD_SLOT& pks) {
  // The packet may arrive before its item, so it waits. Done runs after the timeout too, hence the
  // second lookup. Both lambdas copy what they need from pks, which is only a reference to the
  // caller's packet.
  client
      .WaitUntil([&client, handle = pks.ItemHandle](const TimeData& time) {
        return time.ElapsedTime > kCardSlotTimeout || client.ItemInventory->FindByHandle(handle);
      })
      .Done([&client, packet = pks] {
        if (const auto item = client.ItemInventory->FindByHandle(packet.ItemHandle)) item->ChangedCardSlot(packet);
      });
}

}  // namespace ClientLib

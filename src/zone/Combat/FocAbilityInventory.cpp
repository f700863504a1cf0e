#include "zone/Combat/FocAbilityInventory.h"

#include <algorithm>

#include "data/IES/GUID.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/StringParserNew.h"
#include "rules/GameCommon/Idspace.h"
#include "rules/ServiceCommon/PropNames.h"
#include "rules/ServiceCommon/TableNames.h"
#include "services/WebGameService/Progress.h"
#include "services/WebGameService/StoredCharacter.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/DataObject.h"
#include "zone/Combat/AbilityInstance.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Engine/Client.h"
#include "zone/Items/Confirm.h"
#include "zone/Items/FocFamilyCash.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Items/ItemInstance.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FocSynchronize.h"
#include "zone/Quests/FocAchievement.h"

namespace ZoneServerLib::Components::Basic {

using namespace Packet::Message;
using namespace ServiceCommon::IESNames;
using IES::IESTableManager::GetClass;

FocAbilityInventory::FocAbilityInventory() {}
FocAbilityInventory::~FocAbilityInventory() = default;

// The list.

Ptr<AbilityInstance> FocAbilityInventory::Find(int32_t classId) const {
  const auto found = std::find_if(_abilities.begin(), _abilities.end(), [&](const auto& ability) { return ability->ClassId() == classId; });
  return found == _abilities.end() ? nullptr : found->get();
}

void FocAbilityInventory::LoadAbilities(const Dict<int32_t, DbAbility>& abilities) {
  for (const auto& [id, record] : abilities) {
    if (AddAbility(record, false)) continue;
    auto sync = Parent()->Synchronize();
    Logger::Log::Warn(kLogger, "[{0}]{1} - invalid load info : ability id is {2}", sync ? sync->FamilyName() : Str(), Parent()->Name(),
                      record.ClassId);
  }
}

Ptr<AbilityInstance> FocAbilityInventory::AddAbility(const DbAbility& record, bool sync) {
  const auto ability = AbilityFactory::LoadInstance(*Parent(), record.ClassId, record.Level);
  if (!ability) return nullptr;
  _abilities.push_back(ability);
  Parent()->IES()->AddChild(ability->IES());
  if (sync) {
    PKS_ZC_IESOBJECT_ADD packet;
    packet.ownerHandle = Parent()->Handle();
    packet.obj = ability->GetAddPacket();
    Parent()->SendPacket(packet);
  }
  return ability.get();
}

void FocAbilityInventory::RemoveAbility(int32_t classId) {
  const auto ability = Find(classId);
  if (!ability) return;
  PKS_ZC_IESOBJECT_REMOVE packet;
  packet.ownerHandle = Parent()->Handle();
  packet.objHandle = ability->Handle();
  packet.idspace = GameCommon::EIdspace::Ability;
  packet.ObjClassId = classId;
  Parent()->SendPacket(packet);
  std::erase_if(_abilities, [&](const auto& each) { return each.get() == ability; });
}

void FocAbilityInventory::UpdateAbility(int32_t classId, int32_t level) {
  const auto held = Find(classId);
  const auto ability = held ? held : AddAbility({classId, level}, true);
  if (!ability) return;
  ability->Level(level);
  ability->OnChangedLevel();
  ability->RefreshActivate();
}

void FocAbilityInventory::OnDispose() { _abilities.clear(); }

// Activation.

void FocAbilityInventory::Refresh() {
  // A copy of the pointer, because scripts may learn and forget abilities.
  for (size_t i = 0; i < _abilities.size(); ++i) std::shared_ptr(_abilities[i])->RefreshActivate();
}
void FocAbilityInventory::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (msgId == ServerMsg::jobChanged) Refresh();
}
void FocAbilityInventory::OnAdded() {
  propertyChanges_ = Parent()->IES()->PropertyValueChanged().Subscribe([this](Sym name, const IESProperty&, const IESProperty&) {
    needRefresh_ |= name == PropNames::HP || name == PropNames::MaxHP || name == PropNames::MP || name == PropNames::MaxMP;
  });
}
void FocAbilityInventory::OnRemoved() { propertyChanges_.End(); }

void FocAbilityInventory::OnUpdate(double deltaTime) {
  if (std::exchange(needRefresh_, false)) Refresh();
  PKS_ZC_IESOBJECT_UPDATE_LIST changes;
  for (size_t i = 0; i < _abilities.size(); ++i) {
    const auto ability = _abilities[i];
    ability->Update(deltaTime);
    if (const auto packet = ability->GetUpdatePacket()) changes.objects.Add(*packet);
  }
  if (changes.objects.empty()) return;
  changes.ownerHandle = Parent()->Handle();
  Parent()->SendPacket(changes);
}

// Learning.

using Result = PKS_ZC_LEARN_ABILITY::RESULT;

static Result CheckRequireConditions(FieldObject& owner, const IESClass& ability) {
  const auto& held = owner.AbilityInventory()->Abilities();
  if (owner.Level() < ability.GetIntOrDefault("ReqCharLevel")) return Result::FAILED_LOW_CLV;
  for (const auto& [name, level] : GetStringIntDictionary(ability, "ReqJobLevel", 0)) {
    const int32_t reached = owner.JobLevel(name);
    if (reached == 0 || reached < level) return Result::FAILED_LOW_JLV;
  }
  for (const auto& [name, level] : GetStringIntDictionary(ability, "ReqAbility", 0)) {
    const auto found = std::find_if(held.begin(), held.end(), [&](const auto& each) { return each->ClassName() == name; });
    if (found == held.end() || (*found)->Level() < level) return Result::FAILED_LOW_ALV;
  }
  return Result::SUCCESS;
}

using Materials = std::vector<std::pair<ItemPtr, int32_t>>;

// What the level costs. Null if it can't be bought.
static Ptr<IESClass> CostOf(const IESClass& ability, int32_t level) {
  for (const auto& row : IES::IESTableManager::GetByCategory(TableNames::AbilityLevelUp, ability.GetStringOrDefault("LevelUpCategory")))
    if (row->GetIntOrDefault("Level") == level) return row;
  return nullptr;
}
static int32_t PriceOf(const IESClass& cost) { return cost.GetIntOrDefault("CostGameMoney"); }

static Result CheckLevelUpConditions(FieldObject& owner, const IESClass& ability, int32_t nextLevel, const Materials& materials) {
  if (ability.GetIntOrDefault(PropNames::MaxLevel) < nextLevel) return Result::FAILED_MAX_ALV;
  const auto found = CostOf(ability, nextLevel);
  if (!found) return Result::INVALID_LEVEL;
  const IESClass& cost = *found;
  if (owner.GameMoney() < PriceOf(cost)) return Result::FAILED_LOW_MONEY;
  const auto accepted = GetStringArray(cost, "CostItemSet");
  const int32_t needed = cost.GetIntOrDefault("CostItemCount");
  if (needed < 1 || accepted.empty()) return Result::SUCCESS;
  int64_t total = 0;
  for (const auto& [item, count] : materials) {
    if (!accepted.Contains(item->ClassName()) || count < 1 || item->StackCount() < count) return Result::FAILED;
    total += count;
  }
  return total == needed ? Result::SUCCESS : Result::FAILED;
}

// The service's result code as the client's.
static Result ToResult(WebGameService::Contracts::LearnAbility::Response::ResultCode code) {
  constexpr Result results[] = {
      Result::SUCCESS,          Result::INVALID_TABLE,   Result::INVALID_CLASSID, Result::INVALID_LEVEL,        Result::INVALID_CLASSID,
      Result::INVALID,          Result::FAILED,          Result::FAILED_LOW_CLV,  Result::FAILED_LOW_JLV,       Result::FAILED_LOW_ALV,
      Result::FAILED_LOW_MONEY, Result::FAILED_LOW_ITEM, Result::FAILED_MAX_ALV,  Result::FAILED_LVUP_LOW_JOBLV};
  const auto place = static_cast<size_t>(code);
  return place < std::size(results) ? results[place] : Result::FAILED;
}

void FocAbilityInventory::Learn(int32_t classId, const Dict<int32_t, int32_t>& materials) {
  if (!Parent() || !Parent()->Client()) return Logger::Log::Error(kLogger, "LearnAbility : FO or Client was null");
  FieldObject& owner = *Parent();
  const auto answer = [classId](Result result, int32_t nextLevel = 0, bool levelUpSuccess = false) {
    PKS_ZC_LEARN_ABILITY packet;
    packet.classId = classId;
    packet.nextLevel = nextLevel;
    packet.result = result;
    packet.levelUpSuccess = levelUpSuccess;
    return packet;
  };
  const auto refuse = [&](Result result, int32_t nextLevel = 0) { owner.SendPacket(answer(result, nextLevel)); };

  if (IsBusy(Kind::Learn)) return refuse(Result::FAILED_DUP_REQ);
  const auto row = GetClass(TableNames::Ability, classId);
  if (!row) {
    Logger::Log::Error(kLogger, "LearnAbility error - not found ability : {0}", classId);
    return refuse(Result::INVALID_CLASSID);
  }
  if (!IES::IESTableManager::Contains(TableNames::AbilityLevelUp)) return refuse(Result::INVALID_TABLE);
  if (materials.IsNull()) return refuse(Result::INVALID);
  if (const Result result = CheckRequireConditions(owner, *row); result != Result::SUCCESS) return refuse(result);

  const auto held = Find(classId);
  const int32_t nextLevel = (held ? held->Level() : 0) + 1;
  auto items = owner.Items();
  Materials offered;
  for (const auto& [handle, count] : materials)
    if (const auto item = items ? items->Get(handle) : nullptr) offered.emplace_back(item, count);
  if (const Result result = CheckLevelUpConditions(owner, *row, nextLevel, offered); result != Result::SUCCESS)
    return refuse(result, nextLevel);

  Dict<uint64_t, int32_t> ids{empty};
  std::vector<ItemPtr> known;
  for (const auto& [item, count] : offered) {
    if (item->Guid() == 0 || count == 0) continue;
    ids.Set(item->Guid(), count);
    known.push_back(item);
  }
  // The service has to know of all that pays.
  auto cash = owner.FamilyCash();
  const auto stored = Promise<>::All({items ? items->StoreCounts(known) : Promise<>::Resolved(),
                                      cash ? cash->StoreFor(PriceOf(*CostOf(*row, nextLevel))) : Promise<>::Resolved()});
  Confirm(
      Kind::Learn, {known.begin(), known.end()}, stored, "[{0}] Learning Ability is failed. {1}", answer(Result::FAILED),
      [classId, ids](IPersistencyClient& to) {
        return to.Send(Web::LearnAbility{classId, ids});
      },
      [answer](FocAbilityInventory& self, const auto& response) {
        const Result result = ToResult(response.Result);
        FieldObject& owner = *self.Parent();
        if (result == Result::SUCCESS) {
          self.UpdateAbility(response.ClassId, response.NextLevel);
          if (owner.GameMoney() != response.CurrentGameMoney) owner.SetGameMoney(response.CurrentGameMoney, false, true);
          if (auto items = owner.Items()) {
            for (const auto& [id, count] : response.UpdatedItems)
              if (const auto item = items->GetByGuid(id)) items->SetStackCountByWeb(item, count);
            if (!response.RemovedItems.empty()) items->RemoveItems(response.RemovedItems);
          }
        }
        if (auto achievements = owner.Achievement()) achievements->UpdateAbilityAchievement();
        return answer(result, response.NextLevel, response.LevelUpSuccess);
      });
}

}  // namespace ZoneServerLib::Components::Basic

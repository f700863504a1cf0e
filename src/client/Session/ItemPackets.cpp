#include <algorithm>

#include "client/Account/CharacterInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "client/Session/ClientPacketDispatcher.h"
#include "client/Session/PlaySeqLog.h"
#include "client/World/DataObjects.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "services/WebGameService/StoredItem.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/Item.h"

namespace ClientLib::ClientPacketDispatchers {

using namespace Packet::Message;
using Logger::Log::Error;
using WebGameService::Contracts::Models::Persistency::DbEquippedItem;
using WebGameService::Contracts::Models::Persistency::DbItemObject;

namespace {

// The player's character as the barrack shows it, or null.
Family::CharacterInventory::Info Summary(const Client& client) {
  return client.Player ? client.FamilyData->Chars->GetOrDefault(client.Player->Name.view()) : nullptr;
}

// The summary follows what the player wears; the player has it already, whatever goes wrong here.
template <class Change>
void ChangeSummary(const char* packet, Change change) {
  try {
    change();
  } catch (const std::exception& error) {
    Error(packet, "{0}", error.what());
  }
}

Ptr<IESClass> FindItemRow(int32_t classId, const char* operation) {
  const auto row = IES::IESTableManager::GetClass("Item", classId);
  if (!row) Error(operation, "not found item : {0}", classId);
  return row;
}

template <class Packet>
void TraceUse(const Packet& pks, Ptr<IESClass> row) {
  if (pks.result != Packet::RESULT::SUCCESS) {
    PlaySeqLog::Debug(Format("[ITEM] 아이템 사용 실패. {0}, Cooldown: {1}", pks.result, pks.cooldown));
    return;
  }
  const Str name = row ? row->GetStringOrDefault("Name") : Str();
  PlaySeqLog::Debug(Format("[ITEM] '{0}' 아이템 사용. ", name.empty() ? Format("{0}", pks.classId) : name), "아이템 사용");
}

template <class Result>
void TraceResult(const char* action, Result result, Result success) {
  if (result == success) {
    PlaySeqLog::Debug(Format("[ITEM] 아이템 {0} 성공", action), Format("아이템 {0}", action));
  } else {
    PlaySeqLog::Debug(Format("[ITEM] 아이템 {0} 실패 - {1}", action, result));
  }
}

}  // namespace

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_ITEM_EQUIP& pks) {
  PlayerEquipItem(client_, pks);
  if (pks.result != PKS_ZC_ITEM_EQUIP::RESULT::SUCCESS) return;
  ChangeSummary("PKS_ZC_ITEM_EQUIP", [&] {
    const auto item = client_.ItemInventory->FindByHandle(pks.itemHandle);
    const auto summary = Summary(client_);
    if (item && summary) summary->EquippedItemInventory.Add({pks.equipSlotId, Ref<DbItemObject>::New(item->ToDbItemObject())});
  });
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_ITEM_UNEQUIP& pks) {
  PlayerUnequipItem(client_, pks);
  // Failures name slot 0, which holds something else.
  if (pks.result != PKS_ZC_ITEM_UNEQUIP::RESULT::SUCCESS) return;
  ChangeSummary("PKS_ZC_ITEM_UNEQUIP", [&] {
    const auto summary = Summary(client_);
    if (!summary) return;
    auto& worn = summary->EquippedItemInventory;
    const auto item = std::ranges::find(worn, pks.unequipSlotId, &DbEquippedItem::EquipPos);
    if (item != worn.end()) worn.RemoveAt(item - worn.begin());
  });
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_ITEM_USE_RESULT& pks) {
  using RESULT = PKS_ZC_ITEM_USE_RESULT::RESULT;
  Ptr<IESClass> row;
  if (pks.result == RESULT::SUCCESS) {
    row = FindItemRow(pks.classId, "OnPacketReceive(PKS_ZC_ITEM_USE_RESULT)");
    const Str group = row ? row->GetStringOrDefault("CooldownGroup") : Str();
    if (!group.empty()) client_.ItemInventory->StartCooldown(group);
  } else if (pks.result == RESULT::FAILED_COOLDOWN_ITEM) {
    client_.ItemInventory->SetGroupItemCooldown(pks.classId, pks.cooldown);
  }
  TraceUse(pks, row);
}
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_ITEMBOX_USE_RESULT& pks) {
  TraceUse(pks, FindItemRow(pks.classId, "OnPacketReceive(PKS_ZC_ITEMBOX_USE_RESULT)"));
}

// The items themselves change with packets of their own.

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_ITEM_SELL_RESULT& pks) {
  if (pks.result == PKS_ZC_ITEM_SELL_RESULT::RESULT::SUCCESS) {
    PlaySeqLog::Debug("[ITEM] 아이템 판매 성공");
  } else {
    PlaySeqLog::Debug(Format("[ITEM] 아이템 판매 실패 - {0}", pks.result));
  }
}
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_ITEM_TRANSCENDENCE_RESULT& pks) {
  TraceResult("초월", pks.result, PKS_ZC_ITEM_TRANSCENDENCE_RESULT::RESULT::SUCCESS);
}
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_ITEM_REINFORCE_RESULT& pks) {
  TraceResult("강화", pks.Error, PKS_ZC_ITEM_REINFORCE_RESULT::EError::SUCCESS);
}
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_ITEM_ENCHANT_RESULT& pks) {
  TraceResult("재련", pks.result, PKS_ZC_ITEM_ENCHANT_RESULT::RESULT::SUCCESS);
}
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_ITEM_BIND_UNLOCK_RESPONSE& pks) {
  TraceResult("귀속", pks.StatusCode, PKS_ZC_ITEM_BIND_UNLOCK_RESPONSE::EStatusCode::Ok);
}
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_EQUIP_ITEM_FUSION_RESULT& pks) {
  TraceResult("합성", pks.Error, PKS_ZC_EQUIP_ITEM_FUSION_RESULT::EError::SUCCESS);
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_ITEM_LEVEL_UP_RESULT& pks) {
  const auto item = client_.ItemInventory->FindByHandle(pks.itemHandle);
  const Str name = item ? item->GetStringOrDefault("Name") : Str();
  if (pks.result == PKS_ZC_ITEM_LEVEL_UP_RESULT::RESULT::SUCCESS) {
    PlaySeqLog::Debug(Format("[ITEM] '{0}' 아이템 레벨업 성공. {1}", name, item ? item->Level() : 0), "아이템 레벨업");
  } else {
    PlaySeqLog::Debug(Format("[ITEM] '{0}' 아이템 레벨업 실패. {1}", name, pks.result));
  }
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_ITEM_CRAFT_RESULT& pks) {
  if (pks.result != PKS_ZC_ITEM_CRAFT_RESULT::RESULT::SUCCESS)
    return TraceResult("제작", pks.result, PKS_ZC_ITEM_CRAFT_RESULT::RESULT::SUCCESS);
  std::string names;
  for (const auto& made : pks.itemList)
    if (const auto item = client_.ItemInventory->FindByHandle(made.handle))
      names.append(names.empty() ? "" : ",").append(item->GetStringOrDefault("Name").view());
  PlaySeqLog::Debug(Format("[ITEM] 아이템 제작 성공 - {0}", names), "아이템 제작");
}

}  // namespace ClientLib::ClientPacketDispatchers

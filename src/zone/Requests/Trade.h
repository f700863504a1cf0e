// Helpers of requests that cost or bring something.
//
// For .cpp files only.
#pragma once

#include "data/IES/IESClass.h"
#include "services/WebGameService/StoredItem.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Engine/Client.h"
#include "zone/Items/FocFamilyCash.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::ClientPacketDispatchers {

// Calls send(service) once `first` has resolved and all earned money is stored: without that the service might refuse
// a price that the player can pay.
template <class Send>
auto Spend(Client& client, Send send, const Promise<>& first = Promise<>::Resolved()) {
  const auto player = client.Player();
  auto cash = player ? player->FamilyCash() : nullptr;
  return Promise<>::All({first, cash ? cash->SaveData() : Promise<>::Resolved()}).Then([client = client.weak_from_this(), send] {
    const auto held = client.lock();
    if (!held) throw PromiseCancelledError();
    return send(*held->PersistencyClient());
  });
}

// What a box of partners has cost if it costs game money, of which its answer doesn't tell.
inline void TakePriceOfBox(FieldObject& player, const IES::IESClass& box, bool isFree) {
  const auto cash = player.FamilyCash();
  if (!cash || isFree || box.GetStringOrDefault("CostType") != "GameMoney") return;
  player.SetGameMoney(player.GameMoney() - cash->GetAddGameMoney() - box.GetIntOrDefault("CostGameMoney"));
}

// Adds up the items by class.
inline void AddCounts(Dict<int32_t, int32_t>& counts, const Seq<DbItemObject>& items) {
  for (const DbItemObject& item : items) counts.Edit()[item.ClassId] += item.StackCount();
}

}  // namespace ZoneServerLib::ClientPacketDispatchers

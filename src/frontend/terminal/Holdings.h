// What a hero and its family have, in the form in which the service stores it, and as text. So one can compare an evening
// with the next, and what the client shows with what zone and service know.
#pragma once

#include <string>
#include <string_view>

#include "client/Fwd.h"
#include "services/WebGameService/StoredFamily.h"
#include "services/WebGameService/StoredItem.h"

namespace Terminal {

using WebGameService::Contracts::Models::Persistency::DbCompanionInfo;
using WebGameService::Contracts::Models::Persistency::DbItemObject;
using WebGameService::Contracts::Models::Persistency::FamilyLoadInfo;

// As the client shows it, in the field. Without ids, and without what isn't kept: health, place, buffs.
FamilyLoadInfo HoldingsOf(const ClientLib::Client& client);

// What the service keeps of an item, but for its cards, and of a companion: of the client's and of the zone's.
template <class Item>
DbItemObject ItemRecord(Item& item) {
  DbItemObject record;
  record.ClassId = item.ClassId();
  record.StackCount(item.StackCount());
  record.Level = item.GetIntOrDefault("Level");
  record.Exp = item.GetIntOrDefault("ItemExp");
  record.Reinforce = item.GetIntOrDefault("Reinforce");
  record.Transcendence = item.GetIntOrDefault("TranscendenceValue");
  record.Cards = {};
  return record;
}
template <class Companion>
DbCompanionInfo CompanionRecord(Companion& companion) {
  DbCompanionInfo record;
  record.ClassId = companion.ClassId();
  record.Exp = companion.Exp();
  record.Status = static_cast<int16_t>(companion.Status());
  return record;
}

// A line for each thing, sorted: "Item ShortSword: count 1, reinforce 3, worn in slot 0". What is 0 goes without saying, and
// stacks of the same things count as one.
std::string ListHoldings(const FamilyLoadInfo& family);

// The lines of which the other list has fewer, behind "-" and "+". Empty if the lists are the same.
std::string CompareHoldings(std::string_view before, std::string_view after);

}  // namespace Terminal

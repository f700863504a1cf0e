// Data-table objects and items as the service stores them.
#pragma once

#include <optional>
#include <string_view>

#include "base/DateTime.h"
#include "base/Dict.h"
#include "base/Fields.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "services/WebGameService/Fwd.h"

namespace WebGameService::Contracts {

namespace Models::Persistency {

// A stored data-table object: an item, a job, a quest or craft progress.
struct DbIESObject {
  uint64_t Guid{};  // the object's id; 0 when it has none
  int32_t ClassId{};
  Str Idspace = "";
  Dict<Str, int32_t> Props{empty};

  int32_t GetOrDefault(std::string_view key, int32_t defaultValue) const {
    const int32_t* value = Props.Find(key);
    return value ? *value : defaultValue;
  }

  FIELDS(Guid, ClassId, Idspace, Props)
};

// One job of a character.
struct DbJobObject : DbIESObject {
  int32_t JobExp() const { return GetOrDefault("JobExp", 0); }
  int32_t JobLastStanceClassId() const { return GetOrDefault("JobLastStanceClassId", 0); }
  COMPUTED(JobExp, JobLastStanceClassId)
};

// One item.
struct DbItemObject : DbIESObject {
  struct Card {
    uint64_t CardGuid{};
    int32_t CardClassId{}, CardLevel{};
    FIELDS(CardGuid, CardClassId, CardLevel)
  };
  int32_t Level = 1, Exp{}, Transcendence{}, Reinforce{};
  bool IsEquipped{};
  int32_t Slot{};
  Seq<Card> Cards;  // the cards set into the item
  std::optional<DateTime> ExpireDateTime;

  // Kept in Props; 1 when it isn't there.
  int32_t StackCount() const { return GetOrDefault("StackCount", 1); }
  void StackCount(int32_t count) { Props.Set("StackCount", count); }

  FIELDS_OF(DbIESObject, Level, Exp, Transcendence, Reinforce, IsEquipped, Slot, Cards, ExpireDateTime)
  COMPUTED(StackCount)
};

// An item in the family storage.
struct DbStorageItemObject : DbItemObject {
  uint64_t OriginCharGuid{};  // the character that stored it
  FIELDS_OF(DbItemObject, OriginCharGuid)
};

struct DbEquippedItem {
  int32_t EquipPos{};
  Ref<DbItemObject> EquippedItem;
  FIELDS(EquipPos, EquippedItem)
};

// A family-wide item.
struct DbFamilyItem {
  int32_t ClassId{}, StackCount{};
  FIELDS(ClassId, StackCount)
};

}  // namespace Models::Persistency

}  // namespace WebGameService::Contracts

// The family's characters, by the slots of the barrack.
#pragma once

#include "base/Event.h"
#include "base/OrderedMap.h"
#include "services/WebGameService/StoredCharacter.h"

namespace ClientLib::Family {

class CharacterInventory {
 public:
  // Shared: screens change a summary and hand it to AddOrUpdate again.
  using Info = Ref<WebGameService::Contracts::Models::Persistency::SimplePcLoadInfo>;

  base::Event<const Info&, bool> AddOrUpdateEvent;  // whether it is a new one
  base::Event<const Info&> RemoveEvent;

  void AddOrUpdate(const Info& info) {}
  void Remove(uint64_t guid) {}
  // Null if there is none.
  Info GetOrDefault(int32_t slot) const { return {}; }
  Info GetOrDefault(uint64_t guid) const { return {}; }
  Info GetOrDefault(std::string_view name) const { return {}; }
  void Clear() {}
};

}  // namespace ClientLib::Family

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

  // Replaces all; an absent list changes nothing.
  void Load(const Seq<WebGameService::Contracts::Models::Persistency::SimplePcLoadInfo>& chars);
  void AddOrUpdate(const Info& info);
  void Remove(int32_t slot);
  void Remove(uint64_t guid);
  // Removes those that are marked as deleted once their time is over.
  void DeleteCounting();
  // Null if there is none.
  Info GetOrDefault(int32_t slot) const;
  Info GetOrDefault(uint64_t guid) const;
  Info GetOrDefault(std::string_view name) const;
  const OrderedMap<int32_t, Info>& All() const { return chars_; }
  void Clear() { chars_.clear(); }

 private:
  const std::pair<const int32_t, Info>* Find(
      const Func<bool(const WebGameService::Contracts::Models::Persistency::SimplePcLoadInfo&)>& predicate) const;

  OrderedMap<int32_t, Info> chars_;
};

}  // namespace ClientLib::Family

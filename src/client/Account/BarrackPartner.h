// The kupoles and fellows that stand beside the family's characters in its house.
#pragma once

#include <vector>

#include "base/Event.h"
#include "base/OrderedMap.h"
#include "services/WebGameService/Barrack.h"

namespace ClientLib::Family {

// Beside the character of a slot, by class id.
struct PartnerBatchInfo {
  int32_t Slot = 0;
  std::vector<int32_t> Vidarus, Fellows;

  // Of the id spaces "Vidaru" and "Fellow"; no other has partners.
  bool Contains(std::string_view idspace, int32_t classId) const;
};

class BarrackPartnerContainer {
 public:
  using List = Seq<WebGameService::Contracts::BarrackPartnerBatch>;

  base::Event<> OnChanged;
  std::vector<int32_t> Vidarus, Fellows;  // of all slots together

  void Load(const List& list);
  void Add(const List& list);
  // Raises no event: other partners are about to take the place.
  void Clear(int32_t slot);

  Ptr<const PartnerBatchInfo> Get(int32_t slot) const { return slots_.Find(slot); }
  bool Contains(std::string_view idspace, int32_t classId) const;
  bool ContainsSlot(int32_t slot, std::string_view idspace, int32_t classId) const;
  bool ContainsWithoutSlot(int32_t slot, std::string_view idspace, int32_t classId) const;

 private:
  OrderedMap<int32_t, PartnerBatchInfo> slots_;
};

}  // namespace ClientLib::Family

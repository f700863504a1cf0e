// The bonus for owning partners, even if they aren't equipped: the sums of their options,
// which count for the player like those of its equipment.
#pragma once

#include <utility>

#include "base/OrderedMap.h"
#include "base/Sym.h"
#include "data/IES/IESObject.h"
#include "zone/Fwd.h"

namespace ZoneServerLib {

class PossessionBonus {
 public:
  // By the name of the property to which the option is added.
  using Options = OrderedMap<Sym, double>;

  explicit PossessionBonus(const char* tableId);

  // Lasts as long as the player's object.
  void Attach(FieldObject& player);
  // Sums up the options of all partners that count.
  template <class Partners>
  void Sum(const Partners& partners) {
    Options sums;
    for (const auto& partner : partners) {
      if (!partner->ApplyPossesss()) continue;
      for (const auto& [name, value] : partner->PossessOptions()) sums[name] += value;
    }
    Set(std::move(sums));
  }
  // Options that are missing in the new sums keep their last value.
  void Set(Options sums);
  void Add(const Options& more);
  void Clear();

  // Whether partners of that row's grade count, by the table.
  static bool Counts(const IESClass& partner, std::string_view tableName);

 private:
  void Apply();

  const Ref<IESObject> object_;
  Options sums_;
};

}  // namespace ZoneServerLib

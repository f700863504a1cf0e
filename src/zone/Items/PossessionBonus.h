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
  // By the name of the property that they add to.
  using Options = OrderedMap<Sym, double>;

  explicit PossessionBonus(const char* tableId);

  // For as long as the player lives.
  void Attach(FieldObject& player);
  // Of all partners that count.
  template <class Partners>
  void Sum(const Partners& partners) {
    Options sums;
    for (const auto& partner : partners) {
      if (!partner->ApplyPossesss()) continue;
      for (const auto& [name, value] : partner->PossessOptions()) sums[name] += value;
    }
    Set(std::move(sums));
  }
  // An option that isn't among the new sums keeps its last one.
  void Set(Options sums);
  void Add(const Options& more);
  void Clear();

  // Whether partners of that row's grade count, which the table says.
  static bool Counts(const IESClass& partner, std::string_view tableName);

 private:
  void Apply();

  const Ref<IESObject> object_;
  Options sums_;
};

}  // namespace ZoneServerLib

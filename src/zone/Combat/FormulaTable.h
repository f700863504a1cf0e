// Tables of formulas. A row has the name of the property that it computes and a function
// `double Calculate(const IESObject&) const`.
#pragma once

#include <array>
#include <utility>

#include "data/IES/IESObject.h"

namespace ZoneServerLib::Scripting {

// The rows' functions in the form that live objects take.
template <const auto& rows>
inline constexpr auto kDelegates = []<size_t... i>(std::index_sequence<i...>) {
  return std::array<IES::IESObject::CPDelegate, sizeof...(i)>{[](IES::IESObject& ies) { return rows[i].Calculate(ies); }...};
}
(std::make_index_sequence<std::size(rows)>());

template <const auto& rows>
void Bind(IES::IESObject& ies, size_t begin = 0, size_t end = std::size(rows)) {
  for (size_t i = begin; i < end; ++i) ies.AddCP(rows[i].name, kDelegates<rows>[i]);
}

}  // namespace ZoneServerLib::Scripting

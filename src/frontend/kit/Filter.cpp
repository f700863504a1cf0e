#include "frontend/kit/Filter.h"

void ViewModel::ChooseFilter(const Seq<Ref<Filter>>& filters, const Str& key) {
  for (const auto& filter : filters) filter->State(filter->Key == key);
}

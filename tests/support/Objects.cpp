#include "tests/support/Objects.h"

#include "base/Text.h"

namespace Tests {

Ref<IES::IESObject> Object(std::string_view text) {
  const auto words = Split(text, ' ');
  const auto name = Split(words[0], ':');
  const auto row = Ref<IES::IESClass>::New(name.size() > 1 ? Str(name[1]) : Str("Any"), 1);
  row->CustomTableId = name[0];
  for (size_t i = 1; i < words.size(); ++i) {
    const auto property = Split(words[i], '=');
    row->Set(Sym(property[0]), property[1]);
  }
  return Ref<IES::IESObject>::New(row);
}

}  // namespace Tests

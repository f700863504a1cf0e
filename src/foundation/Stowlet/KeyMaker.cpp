#include "foundation/Stowlet/KeyMaker.h"

namespace Stowlet {

std::string KeyMaker::CreateKey(EKeyType scope, std::string_view name) const {
  std::string key(GetPrefix(scope).view());
  if (!key.empty()) key += '_';
  return key += name;
}

void KeyMaker::SetPrefix(const Dict<EKeyType, Str>& prefixes) {
  for (const auto& [scope, prefix] : prefixes) SetPrefix(scope, prefix);
}

void KeyMaker::SetPrefix(EKeyType scope, const Str& prefix) {
  if (const auto index = static_cast<size_t>(scope); index < std::size(prefixes_)) prefixes_[index] = prefix;
}

Str KeyMaker::GetPrefix(EKeyType scope) const {
  const auto index = static_cast<size_t>(scope);
  return index < std::size(prefixes_) ? prefixes_[index] : "";
}

}  // namespace Stowlet

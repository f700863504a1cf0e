// Settings are kept for the device, the family or the character: the scope's prefix and the
// setting's name make the full key.
#pragma once

#include <string>

#include "base/Dict.h"
#include "base/Enum.h"
#include "base/Str.h"

namespace Stowlet {

ENUM(EKeyType, int32_t, Global, Account, Object);

class KeyMaker {
 public:
  // The prefix, "_" and the name; only the name if the prefix is empty.
  std::string CreateKey(EKeyType scope, std::string_view name) const;

  void SetPrefixGlobal(Str prefix) { SetPrefix(EKeyType::Global, prefix); }
  void SetPrefixAccount(Str prefix) { SetPrefix(EKeyType::Account, prefix); }
  void SetPrefixObject(Str prefix) { SetPrefix(EKeyType::Object, prefix); }
  void SetPrefix(const Dict<EKeyType, Str>& prefixes);
  // Of no scope it is the empty text.
  Str GetPrefix(EKeyType scope) const;

 private:
  void SetPrefix(EKeyType scope, const Str& prefix);

  Str prefixes_[3] = {"", "Account", "Object"};
};

}  // namespace Stowlet

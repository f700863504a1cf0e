#include "foundation/Stowlet/Kv7InternalStorage.h"

#include <cstdio>

#include "base/Errors.h"
#include "base/Format.h"

namespace Stowlet {

void Kv7InternalStorage::DeleteAll() {
  storage_->DeleteAll();
  cache_.clear();
}

void Kv7InternalStorage::Delete(EKeyType scope, std::string_view name) {
  const std::string key = KeyMaker.CreateKey(scope, name);
  cache_.Remove(key);
  storage_->DeleteKey(key);
}

bool Kv7InternalStorage::Has(EKeyType scope, std::string_view name) const {
  const std::string key = KeyMaker.CreateKey(scope, name);
  return cache_.contains(key) || storage_->HasKey(key);
}

Kv7InternalStorage::Property* Kv7InternalStorage::Find(std::string_view key, const Type& type) const {
  const Ref<Property>* found = cache_.Find(key);
  if (!found) return nullptr;
  if (&(*found)->type != &type) throw InvalidCastError();
  return found->get();
}

void Kv7InternalStorage::Load(EKeyType scope, const std::string& key, Ref<Property> property) {
  storage_->Get(key, property->type, property->value);
  cache_[key] = property;
  scopes_[key] = scope;
}

bool Kv7InternalStorage::Claim(EKeyType scope, const std::string& key, const Type& type, const void* value) {
  if (const EKeyType used = *scopes_.TryAdd(key, scope).first; used != scope) {
    const std::string message = Format("{0} already used - usedType : {1}", key, used);
    if (ErrorLogging)
      ErrorLogging("Kv7InternalStorage", message);
    else
      std::fprintf(stderr, "[ERROR][Kv7InternalStorage] %s\n", message.c_str());
    return false;
  }
  if (type.Kind == Kind::List && type.Get(value).IsNull) throw ArgumentNullError("value");
  return true;
}

}  // namespace Stowlet

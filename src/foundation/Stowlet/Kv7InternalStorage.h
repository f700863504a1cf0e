// The client's small device-side settings: typed values under a scope and a name. Each is
// read from the backend once and then served from here; every write goes to both. A key
// belongs to one scope and holds one type. Main thread only.
#pragma once

#include "base/Func.h"
#include "base/OrderedMap.h"
#include "base/Ref.h"
#include "foundation/Stowlet/IStowletStorage.h"
#include "foundation/Stowlet/KeyMaker.h"

namespace Stowlet {

class Kv7InternalStorage {
 public:
  Stowlet::KeyMaker KeyMaker;
  // Told of misused keys; without it they go to stderr.
  Func<void(std::string_view loggerName, std::string_view message)> ErrorLogging;

  void SetStorage(Ref<IStowletStorage> storage) { storage_ = storage; }
  void Save() { storage_->Save(); }
  void DeleteAll();
  void Delete(EKeyType scope, std::string_view name);
  bool Has(EKeyType scope, std::string_view name) const;

  // The stored value; the first default for a missing one is kept like a stored value.
  template <class T>
  T Get(EKeyType scope, std::string_view name, T defaultValue = T()) {
    std::string key = KeyMaker.CreateKey(scope, name);
    if (Property* cached = Find(key, TypeOf<T>)) return *static_cast<T*>(cached->value);
    auto property = Ref<PropertyOf<T>>::New(static_cast<T&&>(defaultValue));
    Load(scope, key, property);
    return property->held;
  }
  int32_t GetInt(EKeyType scope, std::string_view name, int32_t defaultValue = 0) { return Get(scope, name, defaultValue); }
  float GetFloat(EKeyType scope, std::string_view name, float defaultValue = 0) { return Get(scope, name, defaultValue); }
  Str GetString(EKeyType scope, std::string_view name, Str defaultValue = "") { return Get(scope, name, defaultValue); }
  bool GetBool(EKeyType scope, std::string_view name, bool defaultValue = false) { return Get(scope, name, defaultValue); }
  Seq<Str> GetStringList(EKeyType scope, std::string_view name) { return Get(scope, name, Seq<Str>(base::empty)); }
  Seq<int32_t> GetIntList(EKeyType scope, std::string_view name) { return Get(scope, name, Seq<int32_t>(base::empty)); }
  Dict<Str, Seq<Str>> GetStringStringListDictionary(EKeyType scope, std::string_view name) {
    return Get(scope, name, Dict<Str, Seq<Str>>(base::empty));
  }

  int32_t GetIntByGlobal(std::string_view name, int32_t defaultValue) { return GetInt(EKeyType::Global, name, defaultValue); }
  Str GetStringByGlobal(std::string_view name, Str defaultValue) { return GetString(EKeyType::Global, name, defaultValue); }
  bool GetBoolByGlobal(std::string_view name, bool defaultValue) { return GetBool(EKeyType::Global, name, defaultValue); }
  int32_t GetIntByObject(std::string_view name, int32_t defaultValue) { return GetInt(EKeyType::Object, name, defaultValue); }
  float GetFloatByObject(std::string_view name, float defaultValue) { return GetFloat(EKeyType::Object, name, defaultValue); }
  bool GetBoolByObject(std::string_view name, bool defaultValue) { return GetBool(EKeyType::Object, name, defaultValue); }

  // Any text is kept as a text, and any real number as a float.
  template <class T>
  void Set(EKeyType scope, std::string_view name, const T& value) {
    if constexpr (std::is_convertible_v<const T&, std::string_view> && !std::is_same_v<T, Str>) {
      Set(scope, name, Str(value));
    } else if constexpr (std::is_same_v<T, double>) {
      Set(scope, name, static_cast<float>(value));
    } else if (std::string key = KeyMaker.CreateKey(scope, name); Claim(scope, key, TypeOf<T>, &value)) {
      if (Property* cached = Find(key, TypeOf<T>))
        *static_cast<T*>(cached->value) = value;
      else
        cache_.Add(key, Ref<PropertyOf<T>>::New(value));
      storage_->Set(key, TypeOf<T>, &value);
    }
  }
  template <class T>
  void Set(EKeyType scope, std::string_view name, const std::vector<T>& list) {
    Set(scope, name, Seq<T>(list));
  }
  // For the device as a whole.
  template <class T>
  void Set(std::string_view name, const T& value) {
    Set(EKeyType::Global, name, value);
  }

 private:
  struct Property {
    const Type& type;
    void* value;
  };
  template <class T>
  struct PropertyOf : Property {
    T held;
    explicit PropertyOf(T initial) : Property{TypeOf<T>, &held}, held(static_cast<T&&>(initial)) {}
  };

  // Null if it isn't here; InvalidCastError for another type.
  Property* Find(std::string_view key, const Type& type) const;
  void Load(EKeyType scope, const std::string& key, Ref<Property> property);
  // Whether the scope may write the key. ArgumentNullError for an absent list.
  bool Claim(EKeyType scope, const std::string& key, const Type& type, const void* value);

  Ref<IStowletStorage> storage_ = Ref<EmptyStorage>::New();
  OrderedMap<std::string, Ref<Property>> cache_;
  OrderedMap<std::string, EKeyType> scopes_;
};

}  // namespace Stowlet

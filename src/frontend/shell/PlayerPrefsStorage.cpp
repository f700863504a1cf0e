#include "frontend/shell/PlayerPrefsStorage.h"

#include "base/Format.h"
#include "base/Json.h"
#include "engine/Log.h"
#include "engine/PlayerPrefs.h"

namespace PlayerPrefs = engine::PlayerPrefs;

void PlayerPrefsStorage::Save() { PlayerPrefs::Save(); }
void PlayerPrefsStorage::DeleteAll() { PlayerPrefs::DeleteAll(); }
void PlayerPrefsStorage::DeleteKey(std::string_view key) { PlayerPrefs::DeleteKey(key); }
bool PlayerPrefsStorage::HasKey(std::string_view key) { return PlayerPrefs::HasKey(key); }

void PlayerPrefsStorage::Set(std::string_view key, const Type& type, const void* value) {
  switch (type.Kind) {
    case Kind::Int32:
      return PlayerPrefs::SetInt(key, *static_cast<const int32_t*>(value));
    case Kind::Bool:
      return PlayerPrefs::SetInt(key, *static_cast<const bool*>(value));
    case Kind::Float:
      return PlayerPrefs::SetFloat(key, *static_cast<const float*>(value));
    case Kind::Str:
      return PlayerPrefs::SetString(key, *static_cast<const Str*>(value));
    default:
      return PlayerPrefs::SetString(key, Json::Encode(type, value));
  }
}

bool PlayerPrefsStorage::Get(std::string_view key, const Type& type, void* value) {
  if (!HasKey(key)) return false;
  switch (type.Kind) {
    case Kind::Int32: {
      auto& number = *static_cast<int32_t*>(value);
      number = PlayerPrefs::GetInt(key, number);
      return true;
    }
    case Kind::Bool: {
      auto& flag = *static_cast<bool*>(value);
      flag = PlayerPrefs::GetInt(key, flag) == 1;
      return true;
    }
    case Kind::Float: {
      auto& number = *static_cast<float*>(value);
      number = PlayerPrefs::GetFloat(key, number);
      return true;
    }
    case Kind::Str: {
      auto& text = *static_cast<Str*>(value);
      text = PlayerPrefs::GetString(key, text);
      return true;
    }
    default:
      break;
  }
  const Str json = PlayerPrefs::GetString(key);
  if (json.empty()) return false;
  try {
    Json::Decode(json, type, value);
    return true;
  } catch (const std::exception& error) {
    const bool isStringList = type.Kind == Kind::List && type.Item->Kind == Kind::Str;
    engine::Log::Error(Format("[PlayerPrefsStorage] {0} error - {1}", isStringList ? "GetStringList" : "Get<T>", error.what()));
    // Values that were read before the error don't count.
    if (type.IsContainer()) {
      type.Resize(value, 0);
    } else {
      type.Reset(value);
    }
    return false;
  }
}

#include "engine/PlayerPrefs.h"

#include <cstdio>
#include <fstream>
#include <iterator>
#include <string>

#include "base/Errors.h"
#include "base/Fields.h"
#include "base/Format.h"
#include "base/Json.h"
#include "base/OrderedMap.h"
#include "engine/Device/Files.h"
#include "engine/Log.h"

namespace engine::PlayerPrefs {
namespace {

struct Values {
  Dict<Str, int32_t> Ints;
  Dict<Str, float> Floats;
  Dict<Str, Str> Strings;
  FIELDS(Ints, Floats, Strings)
};

Values values;
std::string file;

template <class T>
T Get(const Dict<Str, T>& map, std::string_view key, const T& defaultValue) {
  const T* value = map.Find(key);
  return value ? *value : defaultValue;
}

// A key has one value, of whatever kind.
template <class T>
void Set(Dict<Str, T>& map, std::string_view key, const T& value) {
  if (!map.contains(key)) DeleteKey(key);
  map.Set(Str(key), value);
}

}  // namespace

void Open(const Str& path) {
  file = path.view();
  values = {};
  std::ifstream in(file, std::ios::binary);
  if (!in) return;
  const std::string text{std::istreambuf_iterator<char>(in), {}};
  try {
    Json::Decode(text, values);
  } catch (const Error& error) {
    // A file that can't be read is kept under another name.
    values = {};
    std::rename(file.c_str(), (file + ".bad").c_str());
    Log::Error(Format("{0}: {1}", file, error.Message()));
  }
}

int32_t GetInt(std::string_view key, int32_t defaultValue) { return Get(values.Ints, key, defaultValue); }
float GetFloat(std::string_view key, float defaultValue) { return Get(values.Floats, key, defaultValue); }
Str GetString(std::string_view key, const Str& defaultValue) { return Get(values.Strings, key, defaultValue); }
void SetInt(std::string_view key, int32_t value) { Set(values.Ints, key, value); }
void SetFloat(std::string_view key, float value) { Set(values.Floats, key, value); }
void SetString(std::string_view key, const Str& value) { Set(values.Strings, key, value); }

bool HasKey(std::string_view key) { return values.Ints.contains(key) || values.Floats.contains(key) || values.Strings.contains(key); }

void DeleteKey(std::string_view key) {
  values.Ints.Remove(key);
  values.Floats.Remove(key);
  values.Strings.Remove(key);
}

void DeleteAll() { values = {}; }

bool Save() { return file.empty() || Files::Write(file, Json::Encode(values)); }

}  // namespace engine::PlayerPrefs

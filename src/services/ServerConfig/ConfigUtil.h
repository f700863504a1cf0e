// Settings records as XML files, and addresses taken apart.
#pragma once

#include "base/Ref.h"
#include "base/Xml.h"

namespace ServerConfig::ConfigUtil {

// Reads the file into the record. False if there is no such file; throws if it can't be read.
bool Read(const Str& file, const Type& type, void* record);
// Replaces the file.
void Write(const Str& file, const Type& type, const void* record);
void Report(const std::exception& error);

// Null without the file, and when it can't be read, which is reported on the standard output.
template <class T>
Ref<T> Load(const Str& config_file) {
  try {
    const auto config = Ref<T>::New();
    if (Read(config_file, TypeOf<T>, config.get())) return config;
  } catch (const std::exception& error) {
    Report(error);
  }
  return {};
}
template <class T>
void Save(const T& cfg, const Str& config_file) {
  Write(config_file, TypeOf<T>, &cfg);
}
// Makes the file when there is none. Throws if it can't be read.
template <class T>
Ref<T> LoadOrDefault(const Str& config_file) {
  const auto config = Ref<T>::New();
  if (!Read(config_file, TypeOf<T>, config.get())) Save(*config, config_file);
  return config;
}

struct Url {
  Str proto, host;
  int32_t port = 0;
  Str others;
};
// "http://host:51750/api" has the parts "http", "host", 51750 and "/api"; a missing
// one is empty. ArgumentNullError for an absent address.
Url UrlSplit(const Str& url);

}  // namespace ServerConfig::ConfigUtil

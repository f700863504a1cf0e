/*
 * Does the untyped file work behind the Load and Save templates, which pass a record as a type
 * description and a bare pointer, and splits addresses by scanning once from left to right.
 */
#include "services/ServerConfig/ConfigUtil.h"

#include <cstdio>
#include <filesystem>
#include <fstream>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "foundation/Util/StreamUtil.h"

namespace ServerConfig::ConfigUtil {

bool Read(const Str& file, const Type& type, void* record) {
  if (!std::filesystem::exists(file.c_str())) return false;
  std::ifstream stream(file.c_str(), std::ios::binary);
  // Throwing keeps an unreadable file apart from a missing one, so LoadOrDefault doesn't write
  // defaults over it.
  if (!stream) throw Error(Format("{0} can't be read.", file));
  Xml::Decode(Util::StreamUtil::StreamToText(stream), type, record);
  return true;
}

void Write(const Str& file, const Type& type, const void* record) {
  std::ofstream stream(file.c_str(), std::ios::binary);
  stream << Xml::Encode(type, record);
  // Closing flushes the last bytes, so the test below also sees a failure there.
  stream.close();
  if (!stream) throw Error(Format("{0} can't be written.", file));
}

void Report(const std::exception& error) { std::puts(error.what()); }

Url UrlSplit(const Str& url) {
  if (url.IsNull()) throw ArgumentNullError("url");
  Url parts;
  std::string_view rest = url;
  for (std::string_view scheme : {"tcp://", "udp://", "http://", "https://", "file://"}) {
    if (!EqualsIgnoreCase(rest.substr(0, scheme.size()), scheme)) continue;
    parts.proto = scheme.substr(0, scheme.find(':'));
    rest.remove_prefix(scheme.size());
    break;
  }
  const size_t colon = std::min(rest.find(':'), rest.size());
  parts.host = rest.substr(0, colon);
  // Without a colon, `colon + 1` would pass the end. "localhost:6379" leaves "6379" here.
  rest.remove_prefix(std::min(colon + 1, rest.size()));
  const size_t digits = std::min(rest.find_first_not_of("0123456789"), rest.size());
  TryParse(rest.substr(0, digits), parts.port);
  parts.others = rest.substr(digits);
  return parts;
}

}  // namespace ServerConfig::ConfigUtil

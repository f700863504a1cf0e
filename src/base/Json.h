// Records by name, from their FIELDS: JSON, its binary form BSON, and query strings.
//
// Written are all members: absent texts, lists and records as null, enumerations as
// numbers (but by name in map keys), 1 as 1.0 where it is a real, date-times in
// ISO 8601. Reading takes names in any letter case and enumerations by number or
// name, skips unknown members and leaves missing ones as they are. Null for a value
// that can't be absent is an error.
//
// A text takes any value, so it serves for what has no fixed form: numbers, lists
// and objects come as their JSON. `Seq<Str>` takes a list of answers apart,
// `Dict<Str, Str>` an object whose members aren't known.
#pragma once

#include "base/Reflect.h"

namespace base::Json {

// How deep lists and objects may nest.
inline constexpr size_t MaxDepth = 100;

std::string Encode(const Type& type, const void* value);
template <class T>
std::string Encode(const T& value) {
  return Encode(TypeOf<T>, &value);
}

// FormatError for malformed text and for values of the wrong form.
void Decode(std::string_view json, const Type& type, void* value);
template <class T>
void Decode(std::string_view json, T& value) {
  Decode(json, TypeOf<T>, &value);
}
// For files that are damaged: takes all that can be read, leaves the rest as it is, and says what that was.
std::vector<std::string> Salvage(std::string_view json, const Type& type, void* value);
template <class T>
std::vector<std::string> Salvage(std::string_view json, T& value) {
  return Salvage(json, TypeOf<T>, &value);
}
void DecodeBson(std::string_view bson, const Type& type, void* value);
template <class T>
void DecodeBson(std::string_view bson, T& value) {
  DecodeBson(bson, TypeOf<T>, &value);
}

// The same document in another form.
std::string ToBson(std::string_view json);
std::string Indented(std::string_view json);

// "name=value&name=value" of a record's plain values: without absent ones, booleans
// as "True" and "False", enumerations by name.
std::string EncodeQuery(const Type& type, const void* record);
template <class T>
std::string EncodeQuery(const T& record) {
  return EncodeQuery(TypeOf<T>, &record);
}
void DecodeQuery(std::string_view query, const Type& type, void* record);
template <class T>
void DecodeQuery(std::string_view query, T& record) {
  DecodeQuery(query, TypeOf<T>, &record);
}

// For names and values in an address: all but letters, digits and "-_.~" as %XX.
std::string PercentEncoded(std::string_view text);

}  // namespace base::Json

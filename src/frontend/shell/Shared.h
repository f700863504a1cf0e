// Small functions for the screens: flags, chances, directions, objects, lists, and texts as they stand in layout files.
#pragma once

#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

#include "base/OrderedMap.h"
#include "base/Reflect.h"
#include "base/Text.h"
#include "engine/Math.h"
#include "engine/Scene.h"

namespace pugi {
class xml_node;
}

namespace OVK::Shared {

using engine::Color;
using engine::GameObject;
using engine::Quaternion;
using engine::Vector2;
using engine::Vector3;

// Flags.

constexpr bool IsBoolFromFlag(int32_t value, int32_t bitIndex) { return value & (1u << (bitIndex & 31)); }
constexpr bool IsContainFromFlag(int32_t value, int32_t flag) { return value & flag; }
constexpr bool IsAllContainFromFlag(int32_t value, int32_t flag) { return (value & flag) == flag; }
// A negative index changes nothing, nor does a key that isn't among the names.
constexpr int32_t SetFlag(int32_t preKey, int32_t bitIndex, bool value) {
  if (bitIndex < 0) return preKey;
  const auto bit = static_cast<int32_t>(1u << (bitIndex & 31));
  return value ? preKey | bit : preKey & ~bit;
}
int32_t SetFlag(int32_t preKey, const std::vector<Str>& names, std::string_view key, bool value);

// Chances.

bool IsLucky(float percent);
float Chance(double from, double to);  // any number in between
// A direction over the ground.
Vector3 MakeRandomAngle();
Vector3 MakeRandomPosition(float min, float max);
inline Vector3 MakeRandomPosition(float range) { return MakeRandomPosition(0, range); }
inline Vector3 MakeRandomPosition(Vector3 center, float min, float max) { return center + MakeRandomPosition(min, max); }
inline Vector3 MakeRandomPosition(Vector3 center, float range) { return center + MakeRandomPosition(0, range); }
// Below the count, which is at least 1.
int32_t RandomIndex(size_t count);
// Nothing for an empty list.
template <class T>
std::optional<T> GetRandomElement(const std::vector<T>& list) {
  if (list.empty()) return {};
  return list[static_cast<size_t>(RandomIndex(list.size()))];
}

// Directions: degrees from +z towards +x, and snapped to one of sixteen or eight.

inline float MakeAngle(float x, float z) { return std::atan2(x, z) * 57.29578f; }
inline float MakeAngle(Vector3 dir) { return MakeAngle(dir.x, dir.z); }
inline float MakeAngle(Vector3 from, Vector3 to) { return MakeAngle(to - from); }
inline float MakeAngle16(float angle) { return std::floor((angle + 11.25f) / 22.5f) * 22.5f; }
inline float MakeAngle16(float x, float z) { return MakeAngle16(MakeAngle(x, z)); }
inline float MakeAngle16(Vector3 dir) { return MakeAngle16(MakeAngle(dir)); }
inline float MakeAngle8(float angle) { return std::floor((angle + 22.5f) / 45) * 45; }
inline float MakeAngle8(float x, float z) { return MakeAngle8(MakeAngle(x, z)); }
inline float MakeAngle8(Vector3 dir) { return MakeAngle8(MakeAngle(dir)); }
inline Quaternion MakeQuaternion360(float angle, float pitch, float roll) { return Quaternion::Euler(pitch, angle, roll); }
inline Quaternion MakeQuaternion360(Vector3 dir, float pitch, float roll) { return MakeQuaternion360(MakeAngle(dir), pitch, roll); }
inline Quaternion MakeQuaternion16(float angle, float pitch, float roll) { return MakeQuaternion360(MakeAngle16(angle), pitch, roll); }
inline Quaternion MakeQuaternion16(Vector3 dir, float pitch, float roll) { return MakeQuaternion16(MakeAngle(dir), pitch, roll); }
inline Quaternion MakeQuaternion8(float angle, float pitch, float roll) { return MakeQuaternion360(MakeAngle8(angle), pitch, roll); }
inline Quaternion MakeQuaternion8(Vector3 dir, float pitch, float roll) { return MakeQuaternion8(MakeAngle(dir), pitch, roll); }

constexpr Vector2 ToVector2(Vector3 v) { return {v.x, v.z}; }
constexpr Vector3 ToVector3(Vector2 v) { return {v.x, 0, v.y}; }
constexpr Color MakeColor(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 255) { return {r / 255.f, g / 255.f, b / 255.f, a / 255.f}; }

// Objects.

// Of all below it too.
void SetLayer(GameObject& object, int32_t layer);
// A copy with the template's name, in the parent's place; null without a template.
Ptr<GameObject> Instantiate(Ptr<const GameObject> original, GameObject& parent);
// At the end of the frame, or at once.
void RemoveAllChild(Ptr<GameObject> object);
void RemoveAllChildImmediate(Ptr<GameObject> object);

// Texts. Without separators given, they are split at commas and spaces, each on its own.

inline constexpr std::string_view kSeparators = ", ";

inline bool IsNone(std::string_view text) { return text.empty() || EqualsIgnoreCase(text, "none"); }
// Whether all are empty.
bool IsEmpty(const std::vector<Str>& texts);
inline bool Compare(std::string_view a, std::string_view b, bool ignoreCase) { return ignoreCase ? EqualsIgnoreCase(a, b) : a == b; }
template <NamedEnum E>
bool Compare(E value, std::string_view text) {
  return EqualsIgnoreCase(EnumName(value), text);
}
// With ignoreSize the shorter list decides.
template <class T>
bool Compare(const std::vector<T>& a, const std::vector<T>& b, bool ignoreSize) {
  return (ignoreSize || a.size() == b.size()) &&
         std::equal(a.begin(), a.begin() + static_cast<ptrdiff_t>(std::min(a.size(), b.size())), b.begin());
}
// Whether one of its parts is the value.
bool Contains(std::string_view data, std::string_view value, bool ignoreCase);

std::vector<std::string_view> SplitString(std::string_view text, std::string_view separators = kSeparators);
inline std::string_view SplitFirstString(std::string_view text, std::string_view separators = kSeparators) {
  return text.substr(0, text.find_first_of(separators));
}
Str MakePathCombine(std::initializer_list<std::string_view> parts);
// "ui/atlas/common": the bundle "ui/atlas" with the asset "common", or the root "ui" with "atlas/common" below it. False, and
// empty texts, for a single name.
bool SplitBundlePath(std::string_view path, Str& bundleName, Str& assetName);
bool SplitBundleRoot(std::string_view path, Str& rootName, Str& subName);

// A part that is missing or no number keeps its default: 0, and 1 of a colour, whose parts go up to 255.
Vector2 SplitVector2(std::string_view text, std::string_view separators = kSeparators);
Vector3 SplitVector3(std::string_view text, std::string_view separators = kSeparators);
std::vector<Vector3> SplitVector3List(std::string_view text);  // at semicolons
Color SplitColor(std::string_view text);

Str ToString(Color color, std::string_view separator);
Str ToString(Vector2 value, std::string_view separator);
Str ToString(Vector3 value, std::string_view separator);
Str ToString(const std::vector<Str>& list, bool toLower);
// With two decimals at most.
Str ToSimpleString(float value);
Str ToSimpleString(Vector3 value, std::string_view separator = ",");
Str ToSimpleString(const std::vector<Vector3>& values);
// The highest of 32 bits first.
Str ToBitString(int32_t value, std::string_view trueValue, std::string_view falseValue);

// Lists and maps. Elements that aren't there are left alone.

template <class T>
void Swap(std::vector<T>& list, int32_t idxA, int32_t idxB) {
  const auto isIn = [&](int32_t index) { return index >= 0 && static_cast<size_t>(index) < list.size(); };
  if (isIn(idxA) && isIn(idxB)) std::swap(list[static_cast<size_t>(idxA)], list[static_cast<size_t>(idxB)]);
}
template <class K, class V>
void Swap(OrderedMap<K, V>& map, const K& keyA, const K& keyB) {
  V *a = map.Find(keyA), *b = map.Find(keyB);
  if (a && b) std::swap(*a, *b);
}

// XML. Numbers, booleans, texts and enumerations by name, in any letter case.

// False for a missing node, attribute or text, and for what doesn't read as the type.
bool ReadXmlAttribute(const pugi::xml_node& node, std::string_view name, const Type& type, void* value);
bool ReadXmlInnerText(const pugi::xml_node& node, const Type& type, void* value);
// The attribute's parts; with a name like "Item{0}" and a first index, the attributes with those names.
std::vector<Str> XmlAttributeTexts(const pugi::xml_node& node, std::string_view name);
std::vector<Str> XmlAttributeTexts(const pugi::xml_node& node, std::string_view nameFormat, int32_t startIndex);
bool ReadValue(std::string_view text, const Type& type, void* value);

template <class T>
bool GetXmlAttribute(const pugi::xml_node& node, std::string_view name, T* value) {
  return ReadXmlAttribute(node, name, TypeOf<T>, value);
}
template <class T>
T GetXmlAttribute(const pugi::xml_node& node, std::string_view name, const T& defaultValue) {
  T value{};
  return GetXmlAttribute(node, name, &value) ? value : defaultValue;
}
template <class T>
T GetXmlInnerText(const pugi::xml_node& node, const T& defaultValue) {
  T value{};
  return ReadXmlInnerText(node, TypeOf<T>, &value) ? value : defaultValue;
}
// Texts that don't read as the type give the default, which also stands alone in an empty list if asked for.
template <class T>
std::vector<T> GetXmlValues(const std::vector<Str>& texts, const T& defaultValue, bool emptyAddDefault) {
  std::vector<T> values;
  for (const Str& text : texts) {
    T value{};
    values.push_back(ReadValue(text, TypeOf<T>, &value) ? value : defaultValue);
  }
  if (values.empty() && emptyAddDefault) values.push_back(defaultValue);
  return values;
}
template <class T>
std::vector<T> GetXmlAttributes(const pugi::xml_node& node, std::string_view name, const T& defaultValue, bool emptyAddDefault) {
  return GetXmlValues(XmlAttributeTexts(node, name), defaultValue, emptyAddDefault);
}
template <class T>
std::vector<T> GetXmlAttributes(const pugi::xml_node& node, std::string_view nameFormat, int32_t startIndex, const T& defaultValue,
                                bool emptyAddDefault) {
  return GetXmlValues(XmlAttributeTexts(node, nameFormat, startIndex), defaultValue, emptyAddDefault);
}

}  // namespace OVK::Shared

#include "frontend/shell/Shared.h"

#include <filesystem>
#include <pugixml.hpp>

#include "base/Format.h"
#include "base/Numbers.h"
#include "foundation/Util/RAND.h"

namespace OVK::Shared {

using Util::RAND::Range;
using Util::RAND::RangeInt;

namespace {

void ReadNumbers(std::string_view text, std::string_view separators, float* first, size_t count) {
  if (text.empty()) return;
  const auto parts = SplitString(text, separators);
  for (size_t i = 0; i < count && i < parts.size(); ++i)
    if (float number; TryParse(parts[i], number)) first[i] = number;
}

// The path's names without empty ones, if there are two at least.
std::vector<std::string_view> BundleNames(std::string_view path) {
  auto names = Split(path, '/', true);
  if (names.size() < 2) names.clear();
  return names;
}

int32_t ToByte(float part) { return static_cast<int32_t>(std::clamp(part, 0.f, 1.f) * 255); }

}  // namespace

// Flags, chances.

int32_t SetFlag(int32_t preKey, const std::vector<Str>& names, std::string_view key, bool value) {
  const auto found = std::ranges::find_if(names, [=](const Str& name) { return name == key; });
  return found == names.end() ? preKey : SetFlag(preKey, static_cast<int32_t>(found - names.begin()), value);
}

bool IsLucky(float percent) { return percent > 0 && (percent >= 100 || Range(0, 100) <= percent); }
Vector3 MakeRandomAngle() { return Quaternion::Euler(0, static_cast<float>(RangeInt(0, 360)), 0) * Vector3{0, 0, 1}; }
float Chance(double from, double to) { return static_cast<float>(Range(from, to)); }
Vector3 MakeRandomPosition(float min, float max) { return MakeRandomAngle() * static_cast<float>(Range(min, max)); }
int32_t RandomIndex(size_t count) { return count == 1 ? 0 : RangeInt(0, static_cast<int32_t>(count)); }

// Objects.

void SetLayer(GameObject& object, int32_t layer) {
  object.Layer = layer;
  for (const auto& child : object.Children()) SetLayer(*child, layer);
}

Ptr<GameObject> Instantiate(Ptr<const GameObject> original, GameObject& parent) {
  if (!original) return nullptr;
  GameObject& copy = original->CopyTo(parent);
  SetLayer(copy, original->Layer);
  return &copy;
}

void RemoveAllChild(Ptr<GameObject> object) {
  if (!object) return;
  for (size_t i = object->Children().size(); i > 0; --i) object->Children()[i - 1]->DestroyLater();
}
void RemoveAllChildImmediate(Ptr<GameObject> object) {
  while (object && !object->Children().empty()) object->Children().back()->Destroy();
}

// Texts.

bool IsEmpty(const std::vector<Str>& texts) {
  return std::ranges::all_of(texts, [](const Str& text) { return text.empty(); });
}

bool Contains(std::string_view data, std::string_view value, bool ignoreCase) {
  return std::ranges::any_of(SplitString(data), [=](std::string_view part) { return Compare(part, value, ignoreCase); });
}

std::vector<std::string_view> SplitString(std::string_view text, std::string_view separators) {
  std::vector<std::string_view> parts;
  for (size_t end; (end = text.find_first_of(separators)) != text.npos; text.remove_prefix(end + 1)) parts.push_back(text.substr(0, end));
  parts.push_back(text);
  return parts;
}

Str MakePathCombine(std::initializer_list<std::string_view> parts) {
  std::filesystem::path path;
  for (const std::string_view part : parts) path /= part;
  return path.string();
}

bool SplitBundlePath(std::string_view path, Str& bundleName, Str& assetName) {
  auto names = BundleNames(path);
  assetName = names.empty() ? "" : names.back();
  if (!names.empty()) names.pop_back();
  bundleName = Join("/", names);
  return !names.empty();
}

bool SplitBundleRoot(std::string_view path, Str& rootName, Str& subName) {
  auto names = BundleNames(path);
  rootName = names.empty() ? "" : names.front();
  if (!names.empty()) names.erase(names.begin());
  subName = Join("/", names);
  return !names.empty();
}

Vector2 SplitVector2(std::string_view text, std::string_view separators) {
  float n[2] = {};
  ReadNumbers(text, separators, n, 2);
  return {n[0], n[1]};
}
Vector3 SplitVector3(std::string_view text, std::string_view separators) {
  float n[3] = {};
  ReadNumbers(text, separators, n, 3);
  return {n[0], n[1], n[2]};
}
std::vector<Vector3> SplitVector3List(std::string_view text) {
  std::vector<Vector3> list;
  if (text.empty()) return list;
  for (const std::string_view part : Split(text, ';')) list.push_back(SplitVector3(part));
  return list;
}
Color SplitColor(std::string_view text) {
  float n[4] = {1, 1, 1, 1};
  const auto parts = SplitString(text);
  for (size_t i = 0; i < 4 && i < parts.size(); ++i)
    if (int32_t number; TryParse(parts[i], number)) n[i] = std::clamp(static_cast<float>(number) / 255, 0.f, 1.f);
  return {n[0], n[1], n[2], n[3]};
}

Str ToString(Color c, std::string_view separator) {
  return Format("{0}{4}{1}{4}{2}{4}{3}", ToByte(c.r), ToByte(c.g), ToByte(c.b), ToByte(c.a), separator);
}
Str ToString(Vector2 v, std::string_view separator) { return Format("{0}{2}{1}", v.x, v.y, separator); }
Str ToString(Vector3 v, std::string_view separator) { return Format("{0}{3}{1}{3}{2}", v.x, v.y, v.z, separator); }
Str ToString(const std::vector<Str>& list, bool toLower) {
  const std::string text = Join(",", list);
  return toLower ? ToLower(text) : text;
}
Str ToSimpleString(float value) { return Format("{0:0.##}", value); }
Str ToSimpleString(Vector3 v, std::string_view separator) { return Format("{0:0.##}{3}{1:0.##}{3}{2:0.##}", v.x, v.y, v.z, separator); }
Str ToSimpleString(const std::vector<Vector3>& values) {
  std::vector<Str> texts;
  for (const Vector3 value : values) texts.push_back(ToSimpleString(value));
  return Join(";", texts);
}
Str ToBitString(int32_t value, std::string_view trueValue, std::string_view falseValue) {
  std::string text;
  for (int32_t bit = 31; bit >= 0; --bit) text += IsBoolFromFlag(value, bit) ? trueValue : falseValue;
  return text;
}

// XML.

bool ReadValue(std::string_view text, const Type& type, void* value) {
  try {
    ReadText(type, value, text);
    return true;
  } catch (const std::exception&) {
    return false;
  }
}

bool ReadXmlAttribute(const pugi::xml_node& node, std::string_view name, const Type& type, void* value) {
  const auto attribute = node.attribute(std::string(name).c_str());
  return attribute && ReadValue(attribute.value(), type, value);
}
bool ReadXmlInnerText(const pugi::xml_node& node, const Type& type, void* value) {
  return node && ReadValue(node.text().get(), type, value);
}

std::vector<Str> XmlAttributeTexts(const pugi::xml_node& node, std::string_view name) {
  const auto attribute = node.attribute(std::string(name).c_str());
  if (!attribute) return {};
  const auto parts = SplitString(attribute.value());
  return {parts.begin(), parts.end()};
}
std::vector<Str> XmlAttributeTexts(const pugi::xml_node& node, std::string_view nameFormat, int32_t startIndex) {
  std::vector<Str> texts;
  while (const auto attribute = node.attribute(Format(nameFormat, startIndex++).c_str())) texts.push_back(attribute.value());
  return texts;
}

}  // namespace OVK::Shared

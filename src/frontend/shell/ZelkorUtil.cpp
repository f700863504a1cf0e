#include "frontend/shell/ZelkorUtil.h"

#include <algorithm>
#include <iterator>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "engine/Log.h"

namespace ZelkorUtil {
namespace {

// Reads as many numbers as there are places for.
void Read(std::string_view text, std::string_view separators, float* first, size_t count) {
  for (size_t i = 0; i < count; ++i) {
    const size_t end = text.find_first_of(separators);
    first[i] = ParseFloat(text.substr(0, end));
    if (end == text.npos) return;
    text.remove_prefix(end + 1);
  }
}

// What stands in brackets; `type` is for the log.
void ReadInBrackets(std::string_view text, const char* type, float* first, size_t count) {
  if (text.empty()) return;
  const size_t open = text.find('('), close = text.find(')');
  if (open == text.npos || close == text.npos) {
    engine::Log::Error(Format("{0} expected in {1}", open == text.npos ? "(" : ")", type));
    return;
  }
  if (close < open) throw FormatError();
  Read(text.substr(open + 1, close - open - 1), ",;", first, count);
}

template <size_t Count>
void ReadSpaced(std::string_view text, float (&numbers)[Count]) {
  if (!text.empty()) Read(text, " ", numbers, Count);
}

}  // namespace

Str Vector2ToString(Vector2 value, std::string_view format) {
  const Str number = Format("{{0:{0}}}", format);
  return Format("({0},{1})", Format(number, value.x), Format(number, value.y));
}
Str Vector3ToString(Vector3 value, std::string_view format) {
  const Str number = Format("{{0:{0}}}", format);
  return Format("({0},{1},{2})", Format(number, value.x), Format(number, value.y), Format(number, value.z));
}

Vector3 ToVector3(std::string_view text) {
  float n[3] = {};
  ReadInBrackets(text, "Vec3", n, 3);
  return {n[0], n[1], n[2]};
}
Vector2 ToVector2(std::string_view text) {
  float n[2] = {};
  ReadInBrackets(text, "Vec2", n, 2);
  return {n[0], n[1]};
}
Color ToColor(std::string_view text) {
  float n[4] = {0, 0, 0, 1};
  ReadInBrackets(text, "Color", n, 4);
  return {n[0], n[1], n[2], n[3]};
}

Vector3 ToVector3ZelkorFormat(std::string_view text) {
  float n[3] = {};
  ReadSpaced(text, n);
  return {n[0], n[1], n[2]};
}
Vector4 ToVector4(std::string_view text) {
  float n[4] = {};
  ReadSpaced(text, n);
  return {n[0], n[1], n[2], n[3]};
}
Color ToColor32(std::string_view text) {
  float n[4] = {0, 0, 0, 255};
  ReadSpaced(text, n);
  return {n[0] / 255, n[1] / 255, n[2] / 255, n[3] / 255};
}

Ptr<GameObject> FindTransform(const GameObject& root, std::string_view name) {
  if (name.empty()) return nullptr;
  for (const auto& child : root.Children()) {
    if (child->Name == name) return child;
    if (const auto found = FindTransform(*child, name)) return found;
  }
  return nullptr;
}

Ptr<GameObject> SelectTransform(GameObject& node, std::string_view path) {
  GameObject* at = &node;
  for (const std::string_view name : Split(path, '/')) {
    const auto& children = at->Children();
    const auto found = std::ranges::find_if(children, [=](const auto& child) { return child->Name == name; });
    if (found == children.end()) return nullptr;
    at = found->get();
  }
  return at;
}

}  // namespace ZelkorUtil

// Between the game's logic and the scene. A place on the ground is (x, y) there and (x, height, z) here.
#pragma once

#include "base/Str.h"
#include "data/IES/Fwd.h"
#include "engine/Math.h"
#include "engine/Scene.h"
#include "foundation/Util/Vec3.h"

namespace ZelkorUtil {

using engine::Color;
using engine::GameObject;
using engine::Vector2;
using engine::Vector3;
using engine::Vector4;

inline Vector3 ToVector3(Util::Vec2 value, float y) { return {static_cast<float>(value.X), y, static_cast<float>(value.Y)}; }
inline Vector3 ToVector3(Util::Vec3 value) {
  return {static_cast<float>(value.X), static_cast<float>(value.Y), static_cast<float>(value.Z)};
}
inline Vector2 ToVector2(Util::Vec2 value) { return {static_cast<float>(value.X), static_cast<float>(value.Y)}; }
inline Util::Vec2 ToVec2(Vector3 pos) { return {pos.x, pos.z}; }
inline Color ToColor(Util::Vec3 value) {
  return {static_cast<float>(value.X), static_cast<float>(value.Y), static_cast<float>(value.Z), 1};
}

// "(1.0,2.5,3.0)" with each number in the format.
Str Vector2ToString(Vector2 value, std::string_view format);
Str Vector3ToString(Vector3 value, std::string_view format);
// "(1,2,3)" or "(1;2;3)". What isn't given is 0, and a colour's alpha 1. FormatError for what is no number.
Vector3 ToVector3(std::string_view text);
Vector2 ToVector2(std::string_view text);
Color ToColor(std::string_view text);
// "1 2 3". A colour's parts go up to 255.
Vector3 ToVector3ZelkorFormat(std::string_view text);
Vector4 ToVector4(std::string_view text);
Color ToColor32(std::string_view text);

// The first one below the root, null if there is none; a path goes from child to child: "Body/Hand".
Ptr<GameObject> FindTransform(const GameObject& root, std::string_view name);
Ptr<GameObject> SelectTransform(GameObject& node, std::string_view path);
template <class T>
Ptr<T> SelectComponent(GameObject& node, std::string_view path) {
  const auto object = SelectTransform(node, path);
  return object ? object->template GetComponent<T>() : nullptr;
}

}  // namespace ZelkorUtil

// Keeps its object when the scene changes.
class DontDestroy final : public engine::Component {
  void Awake() override { Object().SurvivesSceneChange = true; }
};

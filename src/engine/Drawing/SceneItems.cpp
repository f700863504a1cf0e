#include "engine/Drawing/SceneItems.h"

#include <algorithm>
#include <cstring>
#include <tuple>
#include <unordered_map>

namespace engine {
namespace {

// As the shader reads it.
struct Look {
  Vector4 Multiply{1, 1, 1, 1}, Add, Fresnel{0, 0, 0, 3}, Selected, Outline;  // Add.w: how grey
  Vector4 Flat[3] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}};
  Vector4 Glow{1, 1, 1, 0};  // w: what is less opaque isn't drawn
  friend bool operator==(const Look&, const Look&) = default;
};
constexpr float kOutline = 1.3f;  // pixels, at a scale of 1

// A renderer's own values stand over its material's, and these over the ones for all.
struct Reader {
  const Values* From[3];

  const Values::Value* Find(Sym name) const {
    for (const Values* values : From)
      for (const Values::Value& value : values->All())
        if (value.Name == name) return &value;
    return nullptr;
  }
  Vector4 Get(Sym name, Vector4 otherwise) const {
    const Values::Value* value = Find(name);
    return value ? value->Rows[0] : otherwise;
  }
  bool IsEmpty() const {
    return std::all_of(std::begin(From), std::end(From), [](const Values* values) { return values->All().empty(); });
  }
};

Vector4 Times(Vector4 a, Vector4 b) { return {a.x * b.x, a.y * b.y, a.z * b.z, a.w * b.w}; }

void Put(Vector4 (&rows)[3], const Matrix4& m) {
  for (int i = 0; i < 3; ++i) rows[i] = {m.m[i], m.m[4 + i], m.m[8 + i], m.m[12 + i]};
}

Look Read(const Reader& values, const Material& material) {
  constexpr Vector4 white{1, 1, 1, 1};
  Look look;
  look.Multiply = Times(Times(values.Get(Looks::Tint, white), values.Get(Looks::Multiply, white)), values.Get(Looks::Light, white));
  look.Add = values.Get(Looks::Add, {});
  look.Add.w = values.Get(Looks::Grey, {}).x;
  const Vector4 fresnel = values.Get(Looks::Fresnel, {});
  if (fresnel.x || fresnel.y || fresnel.z) look.Fresnel = fresnel;
  look.Selected = values.Get(Looks::Selected, {});
  const Vector4 outline = values.Get(Looks::OutlineColor, {});
  if (outline.w > 0) look.Outline = {outline.x, outline.y, outline.z, kOutline * values.Get(Looks::OutlineScale, white).x};
  const Values::Value* flat = material.Keyword(Looks::IsFlat) ? values.Find(Looks::Flat) : nullptr;
  if (flat) {
    Matrix4 matrix;
    std::memcpy(matrix.m, flat->Rows, sizeof matrix.m);
    Put(look.Flat, matrix);
  }
  const Vector4 glow = values.Get(Looks::GlowColor, white);
  const float power = values.Get(Looks::GlowPower, white).x;
  look.Glow = {glow.x * power, glow.y * power, glow.z * power, values.Get(Looks::Cutoff, {}).x};
  return look;
}

template <class T>
uint32_t Append(std::vector<Vector4>& rows, const T& data, size_t count) {
  const size_t first = rows.size();
  rows.resize(first + count);
  std::memcpy(static_cast<void*>(&rows[first]), &data, count * sizeof(Vector4));
  return static_cast<uint32_t>(first);
}

void SetLook(SceneItem& item, const Reader& values, std::vector<Vector4>& rows) {
  if (const Values::Value* picture = values.Find(Looks::Texture)) item.Image = picture->Image.get();
  if (item.Image && !(item.Kind & SceneItem::IsGround)) item.Kind |= SceneItem::HasPicture;
  const Look look = Read(values, *item.Material);
  if (look != Look()) {
    item.Look = Append(rows, look, sizeof(Look) / sizeof(Vector4));
    item.Kind |= SceneItem::HasLook;
  }
  if (look.Outline.w > 0) item.Extra |= SceneItem::HasOutline;
  const float silhouette = values.Get(Looks::Silhouette, {}).x;
  if (silhouette == 5) item.Extra |= SceneItem::ShinesThrough;
  if (silhouette == 3) item.Extra |= SceneItem::CoversShades;
}

}  // namespace

void SceneItems::Collect() {
  static const Material plain{};
  All.clear(), Rows.clear(), NoMeshes.clear();
  const uint32_t plainLook = Append(Rows, Look(), sizeof(Look) / sizeof(Vector4));
  std::unordered_map<const Skin*, uint32_t> known;

  const auto addFigure = [&](const Vector4* palette, size_t colors, const Matrix4* bones, size_t count) {
    const size_t first = Rows.size();
    Rows.resize(first + kPalette + 3 * count, {1, 1, 1, 1});
    if (colors) std::copy_n(palette, std::min<size_t>(colors, kPalette), &Rows[first]);
    Vector4 rows[3];
    for (size_t i = 0; i < count; ++i) Put(rows, bones[i]), std::copy_n(rows, 3, &Rows[first + kPalette + 3 * i]);
    return static_cast<uint32_t>(first);
  };

  for (Renderer* renderer : Renderer::All()) {
    const auto* drawn = renderer->IsMesh ? static_cast<const MeshRenderer*>(renderer) : nullptr;
    if (!drawn) {
      NoMeshes.push_back(renderer);
      continue;
    }
    if (!drawn->Shape || drawn->Shape->Data.Indices.empty()) continue;
    const Material& material = drawn->Materials.empty() || !drawn->Materials[0] ? plain : *drawn->Materials[0];
    SceneItem item{drawn->Shape.get(), nullptr, &material, material.Queue};
    item.Layer = 1u << (drawn->Object().Layer & 31);
    item.Look = plainLook;
    if (drawn->CastsShadow && item.Queue < kBlended) item.Extra |= SceneItem::CastsShadow;
    if (material.Keyword(Looks::Unlit)) item.Kind |= SceneItem::IsUnlit;
    if (material.Keyword(Looks::Ground)) item.Kind |= SceneItem::IsGround;
    if (const Reader values{{&drawn->Own, &material.Values, &ForAll()}}; !values.IsEmpty()) SetLook(item, values, Rows);

    const Matrix4 place = drawn->Place();
    const Vector3 scale = drawn->Object().Scale();
    if (!drawn->Hangs && scale.x * scale.y * scale.z < 0) item.Extra |= SceneItem::IsMirrored;
    if (const Skin* skin = drawn->Hangs.get()) {
      if (skin->Bones.empty()) continue;
      const auto [at, isNew] = known.try_emplace(skin);
      if (isNew)
        at->second =
            addFigure(reinterpret_cast<const Vector4*>(skin->Palette.data()), skin->Palette.size(), skin->Bones.data(), skin->Bones.size());
      item.Figure = at->second;
      item.Kind |= SceneItem::IsFigure;
    } else {
      item.Figure = addFigure(nullptr, 0, &place, 1);
    }
    const Mesh& mesh = *drawn->Shape;
    const Vector3 half = (mesh.High - mesh.Low) * .5f;
    const float size = std::max({Vector3{place.m[0], place.m[1], place.m[2]}.Length(), Vector3{place.m[4], place.m[5], place.m[6]}.Length(),
                                 Vector3{place.m[8], place.m[9], place.m[10]}.Length()});
    item.Middle = place.Point(mesh.Low + half);
    item.Reach = half.Length() * size * (drawn->Hangs ? 2.f : 1.f);  // arms and weapons reach out
    All.push_back(item);
  }
  std::stable_sort(All.begin(), All.end(), [](const SceneItem& a, const SceneItem& b) {
    const int isMirrored = a.Extra & SceneItem::IsMirrored, isOther = b.Extra & SceneItem::IsMirrored;
    return std::tie(a.Queue, a.Kind, a.Image, a.Shape, isMirrored) < std::tie(b.Queue, b.Kind, b.Image, b.Shape, isOther);
  });
}

}  // namespace engine

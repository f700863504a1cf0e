#include "engine/Drawing/Material.h"

#include <algorithm>
#include <cstring>

namespace engine {

const Values::Value* Values::Find(Sym name) const {
  for (const Value& value : all_)
    if (value.Name == name) return &value;
  return nullptr;
}
Values::Value& Values::Add(Sym name) {
  if (const Value* known = Find(name)) return const_cast<Value&>(*known);
  all_.push_back({name});
  return all_.back();
}

void Values::Set(Sym name, const Matrix4& matrix) { std::memcpy(Add(name).Rows, matrix.m, sizeof matrix.m); }
void Values::Set(Sym name, Ref<engine::Picture> picture) { Add(name).Image = picture; }
void Values::Remove(Sym name) {
  std::erase_if(all_, [name](const Value& value) { return value.Name == name; });
}

Color Values::Color(Sym name, const engine::Color& otherwise) const {
  const Value* value = Find(name);
  return value ? engine::Color{value->Rows[0].x, value->Rows[0].y, value->Rows[0].z, value->Rows[0].w} : otherwise;
}
Matrix4 Values::Matrix(Sym name) const {
  Matrix4 matrix;
  if (const Value* value = Find(name)) std::memcpy(matrix.m, value->Rows, sizeof matrix.m);
  return matrix;
}
Ref<Picture> Values::Picture(Sym name) const {
  const Value* value = Find(name);
  return value ? value->Image : nullptr;
}

bool Material::Keyword(Sym name) const { return std::find(keywords_.begin(), keywords_.end(), name) != keywords_.end(); }
void Material::Keyword(Sym name, bool isOn) {
  std::erase(keywords_, name);
  if (isOn) keywords_.push_back(name);
}

Values& ForAll() {
  static Values values;
  return values;
}

}  // namespace engine

// How things look: values by name. A renderer's own values go before its materials' values, and these before the global ones.
//
//   renderer.Own.Set(Looks::Multiply, Color{1, .5f, .5f});
//   renderer.Materials[0]->Values.Set(Looks::Texture, picture);
//   ForAll().Set(Looks::Shine, glow.Target);
#pragma once

#include <vector>

#include "base/Sym.h"
#include "engine/Drawing/Picture.h"
#include "engine/Matrix.h"

namespace engine {

class Values {
 public:
  void Set(Sym name, float number) { Put(name, {number}); }
  void Set(Sym name, Vector4 vector) { Put(name, vector); }
  void Set(Sym name, const Color& color) { Put(name, {color.r, color.g, color.b, color.a}); }
  void Set(Sym name, const Matrix4& matrix);
  void Set(Sym name, Ref<Picture> picture);
  void Remove(Sym name);
  void Clear() { all_.clear(); }

  bool Has(Sym name) const { return Find(name); }
  float Number(Sym name, float otherwise = 0) const { return Find(name) ? Find(name)->Rows[0].x : otherwise; }
  Vector4 Vector(Sym name, Vector4 otherwise = {}) const { return Find(name) ? Find(name)->Rows[0] : otherwise; }
  engine::Color Color(Sym name, const engine::Color& otherwise = {1, 1, 1, 1}) const;
  Matrix4 Matrix(Sym name) const;
  Ref<engine::Picture> Picture(Sym name) const;

  struct Value {
    Sym Name;
    Vector4 Rows[4];
    Ref<engine::Picture> Image;
  };
  const std::vector<Value>& All() const { return all_; }

 private:
  const Value* Find(Sym name) const;
  Value& Add(Sym name);
  void Put(Sym name, Vector4 vector) { Add(name).Rows[0] = vector; }
  std::vector<Value> all_;
};

class Material : public Counted {
 public:
  Str Name, Shader;
  engine::Values Values;
  int32_t Queue = 2000;  // lower ones are drawn first; from 3000 on they are transparent

  bool Keyword(Sym name) const;
  void Keyword(Sym name, bool isOn);
  Ref<Material> Copy() const { return Ref<Material>::New(*this); }

 private:
  std::vector<Sym> keywords_;
};

// Values for all materials and renderers that don't have one of that name.
Values& ForAll();

// The names that the renderer knows. Others are kept, but have no effect.
namespace Looks {
// Colours, which are multiplied, and one that is added.
inline const Sym Tint{"_Color"}, Multiply{"_MultiplyColor"}, Light{"_LightColor"}, Add{"_AdditiveColor"};
inline const Sym Fresnel{"_FresnelColor"};                                      // of its edges; alpha: the greater, the narrower
inline const Sym Selected{"_SelectedColor"};                                    // laid over it by its alpha
inline const Sym Grey{"_Grayscale"};                                            // 0 to 1
inline const Sym Texture{"_MainTex"}, Cutoff{"_Cutoff"};                        // its picture; what is less opaque isn't drawn
inline const Sym OutlineColor{"_OutlineColor"}, OutlineScale{"_OutlineScale"};  // none with alpha 0
// 5: through what hides it one sees a flat shade of it, but not through others that have 5 or 3.
inline const Sym Silhouette{"_StencilComp"};
inline const Sym Flat{"final2DMat"}, IsFlat{"USE2DSHADER"};         // where its points are drawn, if the keyword is on
inline const Sym GlowColor{"_GlowColor"}, GlowPower{"_GlowPower"};  // for cameras that draw all with one material
inline const Sym Shine{"_WeaponEffectBuffer"};  // for all: a picture that is laid softly over those of main cameras, as light
inline const Sym Unlit{"UNLIT"};                // a keyword: it needs no light
// A keyword: its picture is the grain, in metres, and `Under` what shows between.
inline const Sym Ground{"GROUND"}, GrainSize{"_GrainSize"}, Under{"_Under"};
}  // namespace Looks

}  // namespace engine

// Colours that lie over a figure or a thing for a while, on top of each other: it flashes, it is frozen, one sees through it.
#pragma once

#include "base/Enum.h"
#include "engine/Scene.h"

class Colorize : public engine::Component {
 public:
  ENUM(Type, int32_t, Grayscale, Multiply, Additive, Fresnel);  // grey and edges take their strength from the colour's alpha
  struct ColorInfo {
    int32_t handle = -1;
    engine::Color color{1, 1, 1, 1};
    float duration = 0, fadeTime = 0;  // seconds; 0: until it's removed
    bool loop = false;
    float interval = 0;  // between the rounds
  };

  // Of one handle there is one layer: it changes, if it's to be overwritten.
  void Add(Type type, const ColorInfo& info, bool overwrite);
  void Remove(int32_t handle, Type type, bool immediate = false);
  void ClearList(Type type, bool immediate);
  void Clear(bool immediate);
  int32_t Count(Type type) const;
  bool IsProgressing() const;

  // How it looks without any layer.
  void SetDefault(Type type, const engine::Color& color);
  void ClearDefault();
  void Reset();

  // What it colours has changed.
  void CheckMaterials();
  bool IsRoot = false;  // also what stands below with colours of its own
  int32_t LayerMask = -1;
};

// Colours that lie over a figure or a thing for a while, on top of each other: it flashes, it is frozen, one sees through it.
#pragma once

#include <vector>

#include "base/Enum.h"
#include "engine/Scene.h"

namespace engine {
class Renderer;
}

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

  // Of one handle there is one layer: it changes, if it's to be overwritten or fades out already.
  void Add(Type type, const ColorInfo& info, bool overwrite);
  void Remove(int32_t handle, Type type, bool immediate = false);
  void ClearList(Type type, bool immediate);
  void Clear(bool immediate);
  int32_t Count(Type type) const;
  bool IsProgressing() const;  // it, or one above that colours it too

  // How it looks without any layer.
  void SetDefault(Type type, const engine::Color& color);
  void ClearDefault();
  void Reset();

  // To be called when the coloured object has other materials.
  void CheckMaterials();
  bool IsRoot = false;  // also what stands below with colours of its own
  int32_t LayerMask = -1;

 private:
  static constexpr int kTypes = 4;
  static constexpr engine::Color kNeutral[kTypes] = {{0, 0, 0, 0}, {1, 1, 1, 1}, {0, 0, 0, 1}, {0, 0, 0, 1}};
  struct Layer : ColorInfo {
    float elapsed = 0, factor = 0;
    bool removing = false;

    bool IsFinished() const { return !loop && (duration > 0 || removing) && elapsed >= duration + 2 * fadeTime; }
    void UpdateFactor();
    void FadeOut();
    void Blend(engine::Color& color) const;
  };

  void Start() override { CheckMaterials(); }
  void OnDisable() override;
  void OnDestroy() override;
  void Update() override;

  bool IsOwn() const;  // it has something to show itself
  void Collect();
  void CheckRoot();
  void Apply();  // the root's layers, too
  void Write(const engine::Color (&colors)[kTypes], int32_t layers);

  std::vector<Layer> layers_[kTypes];  // the oldest first
  engine::Color default_[kTypes] = {kNeutral[0], kNeutral[1], kNeutral[2], kNeutral[3]};
  engine::Color now_[kTypes] = {kNeutral[0], kNeutral[1], kNeutral[2], kNeutral[3]};
  engine::Color written_[kTypes] = {kNeutral[0], kNeutral[1], kNeutral[2], kNeutral[3]};
  bool hasDefault_ = false, isRemoving_ = false;
  engine::Live<Colorize> root_;
  std::vector<engine::Live<Colorize>> children_;
  std::vector<engine::Live<engine::Renderer>> renderers_;
};

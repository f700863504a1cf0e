// A view of the scene: from where, of which layers, and how the picture looks. All questions are answered without a window, too.
#pragma once

#include "base/Enum.h"
#include "engine/Drawing/Material.h"
#include "engine/Scene.h"

namespace engine {

// From a point onwards. `Way` is 1 long.
struct Ray {
  Vector3 From, Way;
  Vector3 At(float distance) const { return From + Way * distance; }
};

class Camera : public Component {
 public:
  // The one that others mean if they name none: of the active ones that are marked, the one that was switched on last.
  static Ptr<Camera> Main();
  static Ptr<Camera> Find(std::string_view name);  // an active one, by its object's name
  static const std::vector<Camera*>& All();        // active ones, as they draw
  bool IsMain = false;

  uint32_t Layers = ~0u;  // a bit for each layer of objects that it draws: 1 << GameObject::Layer
  int32_t Order = 0;      // lower ones draw first

  // What is cleared in its part of the picture before it draws. Nothing: earlier cameras' pictures stay, and hide what is behind them.
  ENUM(Clearing, uint8_t, Colors, Depth, Nothing);
  Clearing Clears = Clearing::Colors;
  Color Background{0, 0, 0, 0};
  bool HasShadows = true;
  bool IsOfDay = false;  // sees all in the light of a clear day, whatever hour it is
  Ref<Material> Only;    // with which all is drawn, in place of what each has

  Ref<Picture> Target;   // null: the window
  Box Part{0, 0, 1, 1};  // its place there, in shares
  float Aspect = 0;      // width by height; 0: that of its place

  bool IsFlat = false;  // what is far isn't smaller
  float FlatSize = 5;   // then: half the height of what it sees
  float Degrees = 60;   // else: how far it sees from its lower to its upper edge
  float Near = .3f, Far = 1000;
  Vector3 Shake;  // how far it is off its object, along its own axes

  // Filters for its picture.
  float Blur = 0, Grey = 0, Bloom = 0;  // 0 to 1; bloom: what is bright shines
  float Aperture = 0;                   // 0 to 1: how blurred things nearer or further than Focus are
  Live<GameObject> Focus;
  Color Fade{0, 0, 0, 0};  // laid over it by its alpha

  Matrix4 View() const;        // from the world to what it sees: x right, y up, z ahead
  Matrix4 Projection() const;  // and from there to -1 to 1
  // In shares of its place, from the lower left corner; z is how far ahead of it the point is, less than 0 behind it.
  Vector3 ToShares(Vector3 world) const;
  Vector3 FromShares(Vector3 shares) const;
  bool Sees(Vector3 world) const;  // strictly within its place, and not behind it
  // In units of the UI, of which (0, 0) is the window's middle. Pictures that it draws into count as filling the window.
  Vector2 ToUi(Vector3 world) const;
  Ray RayAt(Vector2 ui) const;

 private:
  void OnEnable() override;
  void OnDisable() override;
  Vector3 Eye() const;
  float Shape() const;
};

}  // namespace engine

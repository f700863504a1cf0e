// Figures in a window: a stage of its own, which a camera draws into the texture widget of the same object.
//
//   GameObject& stage = view->Take(*this);            // what stands below it is shown
//   view->Show(*this, "Mon_GreyWolf_01", [] { ... });  // or a figure of the game's art at once
//   view->Release(*this);
//
// Several screens may use one view. The newest that is in sight has it; when it hides or lets go, the one before shows again.
#pragma once

#include "base/Func.h"
#include "engine/Scene.h"
#include "engine/Ui/Touch.h"

namespace engine {

class Camera;
class Figure;
class Picture;

class FigureView : public Component, public Touchable {
 public:
  struct Shot {
    float Size = 1;           // half the height that is seen, in metres
    Vector3 Place{0, -1, 0};  // of the figure's feet, from the picture's middle
    float Steepness = 20;     // from how far above one looks, in degrees
    bool IsFlat = true;       // what is far isn't smaller
  };
  static constexpr int32_t kLayer = 20;  // "UIActor": only this camera draws it

  // An empty stage for `user`; its earlier stage is destroyed, with all that this still waited for.
  GameObject& Take(Component& user, const Shot& shot);
  GameObject& Take(Component& user) { return Take(user, Shot()); }
  void Release(const Component& user);
  // Shows a figure of that look (see Figure.h), as large as fits in. `built` comes in the next frame, unless it is replaced by then.
  Figure& Show(Component& user, const Str& look, Func<void()> built = {});

  // Null if nothing is shown.
  Ptr<GameObject> Stage() const;
  Ptr<Camera> Eye() const;
  void Aim(const Shot& shot);
  // So that all that stands there is seen, but never nearer than a size of `nearest`.
  void Fit(float nearest = .3f);

  float TurnsBy = 1;    // degrees for a unit that it is dragged; 0: it can't be turned
  float Angle = 22.5f;  // the steps in which a drag turns it, in degrees
  void Turn(float degrees);

  template <class V>
  void fields(V& v) {
    v("turnsBy", TurnsBy);
    v("angle", Angle);
  }

 private:
  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;
  void LateUpdate() override;
  void Pressed(bool isDown) override;
  bool Dragged(Vector2 step) override;
  void MakeRig();
  void Choose();
  void Picture(const Ref<engine::Picture>& picture);

  struct Place {
    Live<Component> User;
    Live<GameObject> Stage;
    Shot Aimed;
  };
  std::vector<Place> places_;  // the newest last
  Place* shown_ = nullptr;
  float dragged_ = 0;     // where the finger has turned it, between the steps, too
  Live<GameObject> rig_;  // holds the camera and the stages
};

}  // namespace engine

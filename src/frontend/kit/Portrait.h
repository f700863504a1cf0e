// Who speaks or stands by, as a figure in the place of a flat picture:
//
//   Portrait::Of(texture_portrait).Show("Villager");
//   Portrait::Of(texture_portrait).Show("Villager@Worried");  // with the face of a row of "Emotion"
//
// While it loads, the place is empty. Without such a figure, and for an empty name, the flat picture is there. The figure is given back
// while the screen is out of sight.
#pragma once

#include "engine/Scene.h"
#include "engine/Ui/Layout.h"
#include "engine/Ui/Pictures.h"

namespace kit {

class Portrait final : public engine::Component {
 public:
  static Portrait& Of(engine::GameObject& place);
  template <class T>
  static Portrait& Of(const engine::Use<T>& place) {
    if constexpr (std::is_same_v<T, engine::GameObject>) {
      return Of(*place);
    } else {
      return Of(place->Object());
    }
  }

  void Show(const Str& figure);

 private:
  void Update() override;
  void Take();
  void OnDisable() override { GiveBack(); }
  void GiveBack();
  void ShowFlat(bool isShown);

  engine::Live<engine::GameObject> place_, figure_;
  Str name_ = "";  // who is to be there
};

// The figure, else the flat picture, which is so high. Nobody if both names are empty.
void ShowSpeaker(const engine::Use<engine::Texture>& place, const Str& figure, const Str& picture, float height);

}  // namespace kit

using namespace kit;

// The makers' signs, one after the other; then the game begins.
#include <algorithm>

#include "base/Fields.h"
#include "engine/Assets/Scenes.h"
#include "engine/Tween.h"
#include "engine/Ui/Layout.h"
#include "engine/Ui/Pictures.h"
#include "engine/Ui/Widget.h"
#include "engine/Wait.h"
#include "frontend/shell/GameManager.h"

using namespace engine;

namespace {

struct UISplash final : Component {
  Use<GameObject> CI;      // holds the signs
  Use<Sprite> Background;  // in front of them at first
  FIELDS(CI, Background)

 private:
  void Awake() override {
    CI->Active(false);
    Background->Depth = 999999;
  }
  void Start() override { StartRoutine(Run(this)); }

  static Routine<Wait> Run(Live<UISplash> self) {
    const std::vector<Tween*> signs = self->CI->GetComponentsBelow<Tween>();
    auto pause = Wait::Seconds(1);
    co_yield pause;
    self->Background->Depth = 0;
    self->CI->Active(true);
    for (Tween* sign : signs) {
      sign->Reset();
      sign->Play();
    }
    auto untilSeen =
        Wait::While([signs] { return std::any_of(signs.begin(), signs.end(), [](Tween* sign) { return sign->IsPlaying(); }); });
    co_yield untilSeen;
    Scenes::Load("Main", false).Then([] { GameManager::Begin(); });
  }
};

// Of the scene "Splash".
struct Splash final : Component {
 private:
  void Start() override { Make<UISplash>(Root::Window()); }
};
LAYOUT_CLASS(Splash);

}  // namespace

// Buttons that have no sound of their own.
#include "frontend/kit/FixedTabs.h"
#include "frontend/sound/SoundManager.h"
#include "frontend/widgets/Buttons.h"

namespace {

// On the object "Main" that all scenes share.
struct ClickSounds final : engine::Component {
  const Subscription Clicks = engine::Touches::OnClick.Subscribe([](GameObject& clicked) {
    if (clicked.GetComponent<Button>() && !clicked.GetComponent<UI_Button>() && !clicked.GetComponent<UI_Sound>() &&
        !clicked.GetComponentAbove<Slot_Tab>())
      SOUND::PlayPelbrinSound("button_click_big");
  });
};
LAYOUT_CLASS(ClickSounds);

}  // namespace

// What the world says runs from right to left over the field, line after line.
#include "engine/Ui/Pictures.h"
#include "frontend/hud/HudState.h"
#include "frontend/windows/Window.h"

namespace {

struct UIElement_ChatDisplayMSG final : View {
  Use<Label> label;
  FIELDS(label)
};

// Moves texts from hudState().chatDisplayList onto labels that run left, at most one a frame. Once
// kMost are running, the rest wait in that list. A line past kEnd is switched off and kept for
// reuse.
struct UIWindow_ChatDisplay final : UIWindow {
  static constexpr size_t kMost = 15;
  static constexpr float kSpeed = 100, kGap = 100, kEnd = -1000;  // units a second; between two lines; where they are gone
  Use<GameObject> scroll;
  Use<engine::Area> widget;
  Use<Sprite> sprite_bg;
  FIELDS(scroll, widget, sprite_bg)

 private:
  using Line = engine::Live<UIElement_ChatDisplayMSG>;
  static float EndOf(const Line& line) { return line->Object().LocalPosition.x + line->label->Size().x; }

  void OnShown() override { widget->Alpha = running_.empty() ? 0 : 1; }
  void Update() override {
    auto& texts = hudState().chatDisplayList;
    if (!texts.empty() && running_.size() < kMost) {
      const Line line = Take();
      // A background 600 wide gives a start of (600 + 100) / 2 = 350. If the last line still ends
      // at 500, the new one starts at 600 instead, so that the two keep their gap.
      const float start = (sprite_bg->Size().x + kGap) / 2;
      line->label->Text = texts.front();
      line->Object().LocalPosition = {running_.empty() ? start : std::max(start, EndOf(running_.back()) + kGap), 0, 0};
      texts.erase(texts.begin());
      running_.push_back(line);
    }
    for (const Line& line : running_) line->Object().LocalPosition.x -= kSpeed * engine::Time::deltaTime();
    // Each line starts behind the one before and all run at the same speed, so the front one is
    // the first to pass kEnd.
    if (!running_.empty() && EndOf(running_.front()) < kEnd) {
      running_.front()->Object().Active(false);
      idle_.push_back(running_.front());
      running_.erase(running_.begin());
    }
    widget->Alpha = running_.empty() ? 0 : 1;
  }
  Line Take() {
    if (idle_.empty()) return &engine::Make<UIElement_ChatDisplayMSG>(*scroll);
    const Line line = idle_.back();
    idle_.pop_back();
    line->Object().Active(true);
    return line;
  }

  std::vector<Line> running_, idle_;  // the oldest first
};
WINDOW(UIWindow_ChatDisplay, MainUI);

}  // namespace

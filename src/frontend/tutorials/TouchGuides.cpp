#include "frontend/tutorials/TouchGuides.h"

#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Wait.h"
#include "frontend/tutorials/TutorialSlots.h"
#include "frontend/windows/SpaceRatio.h"

namespace {

// Places are given for a window 1280 wide, and keep their distance from the nearer side: that of the window, or of what no notch covers.
engine::Vector2 PlaceIn(const Use<engine::Widget>& area, const Util::Vec2& place) {
  const float wider = (area->Size().x - 1280) / 2, x = static_cast<float>(place.X);
  return {x + (x < 0 ? -wider : wider), static_cast<float>(place.Y)};
}

struct UIElement_TouchGuide final : SystemPopup {
  static constexpr Place kPlace{.Name = "TouchGuidePopup", .Depth = 2260};
  UIElement_TouchGuide() { TakesTouches = false; }  // it shows where to touch
  Use<GameObject> Root_TouchGuide;
  FIELDS(Root_TouchGuide)

  void ShowTouchGuide(const IES::IESClass& row) {
    const Seq<Str> kinds = IES::GetStringArray(row, "TouchGuides"), events = IES::GetStringArray(row, "TouchEvents"),
                   anchors = IES::GetStringArray(row, "AnchorTypes");
    const Seq<Util::Vec2> places = IES::GetVec2Array(row, "TargetPositions");
    if (kinds.size() != places.size() || kinds.size() != events.size() || kinds.size() != anchors.size())
      return Logger::Log::Error("TouchGuide", "Show TouchGuide Faild! TouchGuide Doesn't match with Positions");
    for (const auto& guide : std::vector(Root_TouchGuide->Children())) guide->Destroy();
    const bool isStepByStep = row.GetStringOrDefault("CloseType") == "StepByStep";
    const auto& space = UISpaceRatio::Inst();
    for (int32_t i = 0; i < std::ssize(kinds); ++i) {
      auto& guide = engine::Make<UISlot_TouchGuide>(*Root_TouchGuide);
      guide.SetTouchGuide(kinds[i], PlaceIn(anchors[i] == "NochX" ? space.NotchX : space.FullScreen, places[i]), events[i],
                          IfAlive([this, isStepByStep, guide = engine::Live<GameObject>(&guide.Object())] {
                            isStepByStep&& guide ? guide->Active(false) : Close();
                          }));
    }
    // The guides wait for a moment, so that a player who is just touching the screen doesn't touch them too.
    SetActive(Root_TouchGuide, false);
    Show();
    if (const int32_t depth = row.GetIntOrDefault("TouchPanelDepth"); depth != 0) SetDepth(depth);
    WaitFor(0.5f).Then(IfAlive([this] { SetActive(Root_TouchGuide, true); }));
  }
};

engine::Live<UIElement_TouchGuide> current;

}  // namespace

void ShowTouchGuide(const Str& name) {
  const auto row = FindRow("UITouchGuide", name);
  if (!row) return;
  current = &Popup<UIElement_TouchGuide>();
  current->ShowTouchGuide(*row);
}
void CloseTouchGuide() {
  if (current) current->Close();
}

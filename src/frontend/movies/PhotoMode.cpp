// Photographs of the field: the hero strikes poses, the camera turns about, and the picture gets a frame, colours, stickers and words
// before it goes into the player's album.
#include <algorithm>
#include <array>
#include <optional>

#include "base/DateTime.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Device/Device.h"
#include "engine/Device/Files.h"
#include "engine/Device/Window.h"
#include "engine/Drawing/Bloom.h"
#include "engine/Tween.h"
#include "engine/Wait.h"
#include "frontend/actors/Actor.h"
#include "frontend/actors/Poses.h"
#include "frontend/assets/Icons.h"
#include "frontend/field/Agent.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/field/TestCamera.h"
#include "frontend/hud/UIWindow_Hud.h"
#include "frontend/kit/FixedTabs.h"
#include "frontend/kit/Pool.h"
#include "frontend/publisher/Publisher.h"
#include "frontend/publisher/WebView.h"
#include "frontend/shell/GameManager.h"
#include "frontend/shell/ZelkorUtil.h"
#include "frontend/tutorials/Tutorials.h"
#include "frontend/widgets/Gestures.h"
#include "frontend/widgets/SmallSlots.h"
#include "frontend/windows/GameView.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIGlobal.h"

using engine::Live, engine::Picture, engine::Slider, engine::Vector2, engine::Wait;

namespace {

Ptr<Actor> Hero() {
  const auto agent = FieldObjectGenerator::GetPlayerAgent();
  return agent ? agent->actor.get() : nullptr;
}

// Something that lies on the picture. It goes where a finger moves it.
struct OnPicture : Slot, engine::Touchable {
  Use<GameObject> Btn_Close;

  void Close() { Object().Destroy(); }
  bool Dragged(Vector2 step) override {
    Object().Position(Object().Position() + engine::Vector3{step.x, step.y, 0});
    return true;
  }
  virtual void ShowButtons(bool areShown) { SetActive(Btn_Close, areShown); }
};

struct Slot_Sticker final : OnPicture {
  Use<engine::Texture> texture_icon;
  Use<Sprite> Edge;
  Use<Button> btn_rotate;
  FIELDS(texture_icon, Edge, Btn_Close, btn_rotate)
  ACTIONS(Close)

  void UpdateSlot(const IES::IESClass& row) {
    UI::RequestTexture(row, texture_icon, IfAlive([this](const Ref<Picture>& picture) {
                         if (picture && !picture->IsByName) Fit(texture_icon->OwnSize());
                       }));
    Fit(texture_icon->Size());
  }
  void ShowButtons(bool areShown) override {
    OnPicture::ShowButtons(areShown);
    SetActive(btn_rotate, areShown);
    SetActive(Edge, areShown);
  }

 private:
  void Awake() override {
    texture_icon->Object().AddComponent<engine::Collider>();
    turn_ = &btn_rotate->Object().AddComponent<UITouchRotate>();
    turn_->target = &Object();
    turn_->widget = texture_icon.get();
    turn_->OnResized = [this] { Frame(); };
  }
  void Fit(Vector2 size) {
    constexpr float kTallest = 512, kSmall = 256;
    const float longer = std::max(size.x, size.y);
    turn_->minScale = 64;
    turn_->maxScale = longer > kSmall ? longer : longer * 2;
    texture_icon->Size(size.y > kTallest ? size * (kTallest / size.y) : size);
    Frame();
  }
  void Frame() {
    const Vector2 size = texture_icon->Size();
    Edge->Size(size);
    Btn_Close->LocalPosition = {size.x / -2, size.y / 2, 0};
    btn_rotate->Object().LocalPosition = {size.x / 2, size.y / -2, 0};
  }
  Live<UITouchRotate> turn_;
};

// What somebody says, in the player's words.
struct Slot_Talk final : OnPicture {
  Use<Input> Input_Talk;
  FIELDS(Input_Talk, Btn_Close)
  ACTIONS(Close)
};

// A knob that a finger pushes about its place.
struct PhotoStick final : View, engine::Touchable {
  Vector2 Push;

  void Pressed(bool isDown) override {
    GameManager::IsDirJoystickActivated = isDown;
    if (!isDown) Rest();
  }
  bool Dragged(Vector2) override {
    const auto touch = engine::Touches::Current();
    const auto parent = Object().Parent();
    if (!touch || !parent) return true;
    const Vector2 knob = PushStick(Push, touch->PlaceOn(*parent) - Vector2{home_.x, home_.y}, {.Dead = 2});
    Object().LocalPosition = home_ + engine::Vector3{knob.x, knob.y, 0};
    return true;
  }
  // -1, 0 or 1 each: half of the way counts as nothing.
  Vector2 Steps() const {
    const auto step = [](float push) { return push > .5f ? 1.f : push < -.5f ? -1.f : 0.f; };
    return {step(Push.x), step(Push.y)};
  }

 private:
  void Awake() override { home_ = Object().LocalPosition; }
  void OnHidden() override {
    if (Push != Vector2()) GameManager::IsDirJoystickActivated = false;
    Rest();
  }
  void Rest() {
    Push = {};
    Object().LocalPosition = home_;
  }
  engine::Vector3 home_;
};

// A picture of that size whose borders are as wide as they were. In pixels.
struct Borders {
  int Left = 0, Right = 0, Bottom = 0, Top = 0;
};
Ref<Picture> Stretch(Picture& from, const Borders& borders, int width, int height) {
  const auto along = [](int at, int size, int old, int first, int last) {
    if (at < first) return std::min(at, old - 1);
    if (at >= size - last) return std::max(old - size + at, 0);
    return std::clamp(first + (at - first) * (old - first - last) / std::max(size - first - last, 1), 0, old - 1);
  };
  const std::vector<uint32_t>& old = from.Pixels();
  std::vector<uint32_t> pixels(static_cast<size_t>(width) * static_cast<size_t>(height));
  for (int y = 0; y < height; ++y) {
    const int row = along(y, height, from.Height(), borders.Top, borders.Bottom) * from.Width();
    for (int x = 0; x < width; ++x)
      pixels[static_cast<size_t>(y * width + x)] =
          old[static_cast<size_t>(row + along(x, width, from.Width(), borders.Left, borders.Right))];
  }
  const auto stretched = Ref<Picture>::New(width, height);
  stretched->Name = from.Name;
  stretched->Put(0, 0, width, height, pixels.data());
  return stretched;
}

// What the player can change about the picture's shine, each from 0 to 1 of its range.
struct Shine {
  static constexpr size_t kCount = 4;  // from which brightness, how much, how softly, in how many steps
  static constexpr float kLeast[kCount] = {0, 0, 0, 1}, kMost[kCount] = {1, 1, 4, 6};

  float Strength = 0;
  engine::Bloom How;
  static Shine Of(const engine::Camera& camera) { return {camera.Bloom, engine::Bloom::Now}; }
  void Apply(engine::Camera& camera) const {
    camera.Bloom = Strength;
    engine::Bloom::Now = How;
  }
  float Value(size_t number) const {
    const float values[kCount] = {How.From, Strength, How.Softness, static_cast<float>(How.Steps)};
    return values[number];
  }
  void Value(size_t number, float value) {
    if (number == 0) How.From = value;
    if (number == 1) Strength = value;
    if (number == 2) How.Softness = value;
    if (number == 3) How.Steps = static_cast<int32_t>(value);
  }
};

struct UIWindow_CameraMode final : UIWindow {
  enum Tab : size_t { kPoses, kStickers, kFrames, kFilters, kCamera, kNone };
  engine::Uses<Slot_Tab, 5> Tabs;
  Use<GameObject> HelpIcon, transformParent, obj_modeList, obj_camera, AddTalk, root_sticker, obj_frame, Obj_CaptureNonTouch, BtnMainCam,
      BtnTestCam;
  Use<engine::ScrollView> scrollView;
  Rows<Slot_CameraMode> grid;
  Use<engine::Texture> texture_frame;
  engine::Uses<Slider, 4> cameraSliders;
  engine::Uses<Label, 4> cameraSliderLabels;
  Use<engine::Toggle> DofToggle;
  Use<Slider> Slider_Dof;
  engine::Sample<Slot_Sticker> slot_sticker;
  engine::Sample<Slot_Talk> slot_Talk;
  FIELDS(Tabs, HelpIcon, transformParent, obj_modeList, obj_camera, AddTalk, root_sticker, obj_frame, Obj_CaptureNonTouch, BtnMainCam,
         BtnTestCam, scrollView, grid, texture_frame, cameraSliders, cameraSliderLabels, DofToggle, Slider_Dof, slot_sticker, slot_Talk)

  static constexpr char kHelp[] = "Guide_CameraMode";
  static void OnClickClose() { UIGlobal::CloseFocusWindow(); }
  // Popups are out of sight with the field's windows.
  static void OnClick_HelpIcon() {
    SystemPopup::ShowAll(true);
    WebViewPopup(kHelp);
  }
  static void OnClick_TutorialReplay() {
    SystemPopup::ShowAll(true);
    TutorialPopup("CameraMode", 0, true);
  }
  void OnClick_AddTalk() { slot_Talk.Make(*root_sticker).Input_Talk->Focus(true); }

  void OnToggle_Dof() {
    const auto hero = Hero();
    if (!camera_ || (DofToggle->Value && !hero)) return;
    camera_->FocusDof(DofToggle->Value, DofToggle->Value ? hero->FocusTransform() : nullptr);
  }
  void OnSlider_Dof() {
    if (camera_) camera_->SetDofAperture(Slider_Dof->Value);
  }
  void ChangeSliderThreshold() { ChangeShine(0); }
  void ChangeSliderIntensity() { ChangeShine(1); }
  void ChangeSliderBlurSize() { ChangeShine(2); }
  void ChangeSliderBlurIterations() { ChangeShine(3); }

  void OnClickUI() { ShowInterface(!isInterfaceShown_); }
  void OnButtonCapture() {
    capture_.Stop();
    capture_ = StartRoutine(Capture(this));
  }
  ACTIONS(OnClickClose, OnClick_HelpIcon, OnClick_TutorialReplay, OnClick_AddTalk, OnToggle_Dof, OnSlider_Dof, ChangeSliderThreshold,
          ChangeSliderIntensity, ChangeSliderBlurSize, ChangeSliderBlurIterations, OnClickUI, OnButtonCapture)

 private:
  // As the field had it.
  struct Before {
    engine::Vector3 Offset, Angles;
    float Far;
    Shine Light;
  };

  void Awake() override {
    turn_ = &BtnMainCam->AddComponent<PhotoStick>();
    move_ = &BtnTestCam->AddComponent<PhotoStick>();
    for (size_t tab = 0; tab < Tabs.size(); ++tab)
      Tabs[tab]->onClick = [this, tab] { ChooseTab(tab == tab_ ? kNone : static_cast<Tab>(tab)); };
  }

  void OnShown() override {
    while (!root_sticker->Children().empty()) root_sticker->Children().front()->Destroy();
    chosen_ = {};
    SetActive(obj_frame, false);
    SetActive(HelpIcon, HasWebView(kHelp));
    ChooseTab(kNone);
    ShowInterface(true);
    camera_ = TestCamera::inst;
    const auto eye = TestCamera::Eye();
    if (!eye) return;
    before_ = {camera_->Offset, camera_->Angles, eye->Far, Shine::Of(*eye)};
    eye->Far = 100;
    light_ = before_->Light;
    if (light_.Strength <= 0) light_.Strength = .25f;
    light_.Apply(*eye);
    for (size_t i = 0; i < Shine::kCount; ++i) {
      cameraSliders[i]->Value = (light_.Value(i) - Shine::kLeast[i]) / (Shine::kMost[i] - Shine::kLeast[i]);
      TellShine(i, light_.Value(i));
    }
    OnSlider_Dof();
    DofToggle->Value = true;
    OnToggle_Dof();
    UiPromotionBanner("6");
    kit::CallAfter(0, IfAlive([this] { Explain(); }));  // whoever opens this window hides all popups
  }
  void Explain() {
    if (!Object().IsActiveInTree()) return;
    SystemPopup::ShowAll(true);
    OpenUI::Tutorial("CameraMode");
  }
  void OnHidden() override {
    UiPromotionBanner("7");
    capture_.Stop();
    ShowInterface(true);
    GameView::SetFilter({1, 1, 1, 1});
    if (const auto hero = Hero(); hero && chosen_[kPoses]) hero->StopEmotion();
    const auto before = std::exchange(before_, std::nullopt);
    const auto eye = TestCamera::Eye();
    if (!before || !camera_ || !eye) return;
    camera_->Offset = before->Offset;
    camera_->Angles = before->Angles;
    camera_->FocusDof(false, nullptr);
    eye->Far = before->Far;
    before->Light.Apply(*eye);
  }

  void Update() override {
    if (!camera_) return;
    const float step = 7.2f * engine::Time::deltaTime();  // degrees; a tenth and a twentieth as many metres
    const Vector2 turn = turn_->Steps(), move = move_->Steps();
    engine::Vector3 &angles = camera_->Angles, &offset = camera_->Offset;
    if (turn.y != 0) angles.x = std::clamp(angles.x + turn.y * step, 15.f, 40.f);
    if (turn.x != 0) angles.y = std::clamp(angles.y + turn.x * step, 100.f, 170.f);
    if (move.y != 0) offset.z = std::clamp(offset.z + move.y * step / 10, -22.f, -10.f);
    if (move.x != 0) offset.x = std::clamp(offset.x + move.x * step / 20, 0.f, 1.f);
  }

  void ChangeShine(size_t number) {
    const auto eye = TestCamera::Eye();
    if (!eye) return;
    const float value = Shine::kLeast[number] + cameraSliders[number]->Value * (Shine::kMost[number] - Shine::kLeast[number]);
    light_.Value(number, value);
    light_.Apply(*eye);
    TellShine(number, value);
  }
  void TellShine(size_t number, float value) { SetLabelText(cameraSliderLabels[number], Format("{0:F2}", value)); }

  // What can be chosen.
  void ChooseTab(Tab chosen) {
    tab_ = chosen;
    for (size_t tab = 0; tab < Tabs.size(); ++tab) Tabs[tab]->SetActive(tab == chosen);
    SetActive(obj_modeList, chosen < kCamera);
    SetActive(obj_camera, chosen == kCamera);
    SetActive(AddTalk, chosen == kStickers);
    if (chosen >= kCamera) return;
    constexpr const char* kCategories[] = {"", "Sticker", "Frame", "Filter"};
    const IES::RowList rows = chosen == kPoses ? UsablePoses() : IES::IESTableManager::GetByCategory("PhotoMode", kCategories[chosen]);
    grid.Fill(rows, [this](Slot_CameraMode& slot, const Ptr<IES::IESClass>& row) {
      slot.UpdateSlot(row);
      SetActive(slot.sprite_select, chosen_[tab_] == row->ClassId());
      slot.Choose = [this, &slot, row] { Choose(slot, *row); };
    });
    scrollView->ToStart();
  }
  void Choose(const Slot_CameraMode& slot, IES::IESClass& row) {
    if (tab_ == kStickers) return slot_sticker.Make(*root_sticker).UpdateSlot(row);
    if (tab_ == kPoses) {
      const auto hero = Hero();
      if (!hero) return;
      hero->PlayEmotion(&row);
    }
    const bool isOn = tab_ == kPoses || chosen_[tab_] != row.ClassId();  // a second click on it takes a frame or filter away
    chosen_[tab_] = isOn ? row.ClassId() : 0;
    for (const Slot_CameraMode* each : grid->Object().GetComponentsBelow<Slot_CameraMode>())
      SetActive(each->sprite_select, isOn && each == &slot);
    if (tab_ == kFrames) ShowFrame(isOn ? &row : nullptr);
    if (tab_ == kFilters) GameView::SetFilter(isOn ? ZelkorUtil::ToColor(GetVec3(row, "Color", {1, 1, 1})) : engine::Color{1, 1, 1, 1});
  }
  void ShowFrame(Ptr<const IES::IESClass> row) {
    SetActive(obj_frame, !!row);
    if (!row) return;
    const auto border = [&](const char* side) { return row->GetIntOrDefault(side); };
    const Borders borders{border("Left"), border("Right"), border("Bottom"), border("Top")};
    UI::RequestTexture(*row, texture_frame, IfAlive([this, borders](const Ref<Picture>& picture) {
      if (!picture || picture->IsByName) return;
      const Vector2 size = texture_frame->Size();
      texture_frame->Picture(Stretch(*picture, borders, static_cast<int>(size.x), static_cast<int>(size.y)));
    }));
  }

  // The picture without anything that isn't part of it.
  void ShowInterface(bool isShown) {
    isInterfaceShown_ = isShown;
    engine::Tween::Begin(*transformParent, engine::Tween::What::Alpha, {isShown ? 1.f : 0.f}, .25f);
    for (OnPicture* each : root_sticker->GetComponentsBelow<OnPicture>()) each->ShowButtons(isShown);
    SetActive(Obj_CaptureNonTouch, !isShown);
    if (!isShown) Hud::CleanUpBallonList();
    if (const auto plates = UIGlobal::FindWindow("UIWindow_Hud")) plates->Object().Active(isShown);
  }
  static Routine<Wait> Capture(Live<UIWindow_CameraMode> window) {
    window->ShowInterface(false);
    auto untilFaded = Wait::Seconds(.5f);
    co_yield untilFaded;
    auto untilDrawn = Wait::Drawn();
    co_yield untilDrawn;
    if (!window) co_return;
    if (const auto picture = engine::Window::Shown()) {
      const Str file = Format("{0}/MVOR_{1:yyyyMMdd_HHmmss}.png", engine::Device::PictureFolder("MVOR"), DateTime::Now());
      if (!engine::Files::Write(file, picture->ToPng())) {
        SystemPopup::ShowAll(true);
        kit::Confirm(Text(2097));
      }
    }
    window->ShowInterface(true);
  }

  Live<TestCamera> camera_;
  Live<PhotoStick> turn_, move_;
  std::optional<Before> before_;
  Shine light_;
  Tab tab_ = kNone;
  std::array<int32_t, kCamera> chosen_{};  // the rows of each tab; 0: none
  bool isInterfaceShown_ = true;
  engine::RoutineHandle capture_;
};
WINDOW(UIWindow_CameraMode, Normal);

}  // namespace

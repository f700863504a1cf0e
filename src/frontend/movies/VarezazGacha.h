// Opens a box of items: the player turns a drum full of balls, one for each item rolls out, and he opens them. What a ball looks like may
// hide that it holds more. Its window shows what can be pressed, and what was in a ball.
#pragma once

#include "engine/Tween.h"
#include "engine/Ui/Effects.h"
#include "engine/Ui/Pictures.h"
#include "frontend/movies/GachaScene.h"

namespace Util {
class Random;
}
class UIWindow_VarezazGacha;

class VarezazGacha final : public GachaScene {
 public:
  using VarezazGrade = Gacha::VarezazGrade;
  VarezazGacha();

  struct GachaBall {
    Ptr<IES::IESClass> Row;
    VarezazGrade realGrade{}, displayGrade{};  // the latter is what one sees first
    engine::Vector3 deployPos{};
    std::vector<Ref<GachaModel>> Looks{};  // one for each grade from there on
    size_t Look = 0;
    bool IsOpened = false, IsChecked = false;

    Ptr<GachaModel> Current() const { return Look < Looks.size() ? Looks[Look].get() : nullptr; }
    void ChangeCurBallModel();
    void Hide();
  };
  // Seldom as less than it is, and then only A and S.
  static VarezazGrade ChooseDisplayGrade(VarezazGrade real, int32_t percentUpgrade, Util::Random& random);
  const std::vector<GachaBall>& Balls() const { return gachaBalls_; }
  static int32_t UserGender;  // 1 is a man: what the pictures of clothes go by

  // From its window. Heights are shares of the window's.
  void OnDragStart(float height);
  void OnDrag(float height);
  void OnDragEnd();
  void OnBackButton();
  void OnClickItem(int32_t index);
  void OnClickItemConfirm();
  void OnClickSkip();

  engine::Use<engine::GameObject> Canvas;
  bool manualRolling = false;  // the drum turns with the finger
  Str gachaBallNormal = "gacha_ball_normal", gachaBallRare = "gacha_ball_purple", gachaBallUnique = "gacha_ball_rainbow";
  Str rollMachineAnimation = "shot_2";
  float canvasColorizeTime = .25f;
  engine::Color canvasColorTarget{.5f, .5f, .5f, 1};
  float deploySpace = 1.6f, iconPosY_Offset = .55f, gacha_ball_screen_scale = 2.5f;
  float dragSensitivity = 100, maxDeltaAngle = 10, minDeltaAngle = 1, decreaseTime = 2;
  int32_t percentUpgrade = 20;
  template <class V>
  void fields(V& v) {
    GachaScene::fields(v);
    v("Canvas, manualRolling, gachaBallNormal, gachaBallRare, gachaBallUnique, rollMachineAnimation, canvasColorizeTime, "
      "canvasColorTarget, deploySpace, iconPosY_Offset, gacha_ball_screen_scale, dragSensitivity, maxDeltaAngle, minDeltaAngle, "
      "decreaseTime, percentUpgrade",
      Canvas, manualRolling, gachaBallNormal, gachaBallRare, gachaBallUnique, rollMachineAnimation, canvasColorizeTime, canvasColorTarget,
      deploySpace, iconPosY_Offset, gacha_ball_screen_scale, dragSensitivity, maxDeltaAngle, minDeltaAngle, decreaseTime, percentUpgrade);
  }

 private:
  void Awake() override;
  void Update() override;
  void ShowBackground(const Ref<engine::Asset>& background) override;
  kit::UIWindow& OpenWindow() override;
  void OnActorBuilt() override;
  void Load(const std::vector<Gacha::GachaResult>& results) override;
  void StartIntro() override;
  void StartResult() override;
  void ClearWindow() override;
  void Clear() override;

  void StartRollingMachine();
  void StartIntroOut();
  void StartFlyingBall();
  void ShowBoard();
  void OpenNextBall();
  void Turn(float degrees);
  void Colorize(const engine::Color& color);
  void SoundOf(std::string_view stem, VarezazGrade grade);
  const Str& PresetOf(VarezazGrade grade) const;
  static void Follow(GachaModel& ball, const engine::Live<engine::GameObject>& bone);
  engine::Live<engine::GameObject> WayOut(size_t ball) const;

  using Self = engine::Live<VarezazGacha>;
  using Routine = base::Routine<engine::Wait>;
  static Routine RollMachineByAnimation(Self self);
  static Routine RollMachineByScript(Self self);
  static Routine TrackingGachaBall(Self self, float seconds);
  static Routine FlyingBall(Self self, float seconds);
  static Routine FlyOne(Self self, size_t index, float seconds);
  static Routine CheckItem(Self self, size_t index);
  static Routine AutoOpen(Self self);

  // Called by its sequences.
  void ShowIntroGachaMachine();
  void HideIntroGachaMachine();
  void PlayMachineEnd();
  void StopMachine();
  void TrackingBall(float seconds) { StartRoutine(TrackingGachaBall(this, seconds)); }
  void FlyingGachaBall(float seconds) { StartRoutine(FlyingBall(this, seconds)); }
  void HideAllGachaBall();
  void HideBallEffect() { Effects->Return("Ball"); }
  void HideOpenEffect() { Effects->Return("Open"); }
  void ShowSkipBtn();
  void HideSkipBtn();
  void PlayIntroRayEffect() { Effects->Play("Ray"); }
  void PlayMachineLandSound() { Sound("machine_land"); }
  void PlayMachineDropSound() { SoundOf("machine_drop", maxGrade_); }
  void PlayIntroRayStartSound() { Sound("machine_ray_start"); }
  void PlayIntroRayEndSound();
  HANDLERS(IntroView, ResultView, ShowIntroGachaMachine, HideIntroGachaMachine, PlayMachineEnd, StopMachine, TrackingBall, FlyingGachaBall,
           HideAllGachaBall, HideBallEffect, HideOpenEffect, ShowSkipBtn, HideSkipBtn, PlayIntroRayEffect, PlayMachineLandSound,
           PlayMachineDropSound, PlayIntroRayStartSound, PlayIntroRayEndSound)

  std::vector<engine::Live<engine::GameObject>> dummiesInside_, dummiesOutside_;
  std::vector<Ref<GachaModel>> insideBalls_;
  std::vector<GachaBall> gachaBalls_;
  VarezazGrade maxGrade_ = VarezazGrade::C;
  float dragStart_ = 0, dragPrev_ = 0, deltaAngle_ = 0, turned_ = 0;
  int32_t curOpenedIndex_ = -1;
  bool autoOpenMode_ = false, closeItemDetail_ = false;
  engine::RoutineHandle checkItem_;
  engine::Live<engine::GameObject> background_;
  engine::Live<UIWindow_VarezazGacha> ui_;
};

class UIWindow_VarezazGacha final : public kit::UIWindow {
 public:
  engine::Live<VarezazGacha> listner;

  void CreateItemBtn(int32_t index, engine::Vector3 place);
  void CreateItemIcon(const IES::IESClass& item, engine::Vector3 place);
  void ShowDetailItem(Gacha::VarezazGrade grade, const IES::IESClass& item);
  void Clear();
  void SetAllVisible(bool isVisible);
  void SetVisibleLoading(bool isVisible) { kit::SetActive(go_Loading, isVisible); }
  void SetVisibleDragArrow(bool isVisible);
  void SetVisibleSkipBtn(bool isVisible) { kit::SetActive(go_btnSkip, isVisible); }
  void SetVisibleResultBtnGroup(bool isVisible) { kit::SetActive(go_resultBtnGroup, isVisible); }
  void SetVisibleDetailView(bool isVisible) { kit::SetActive(detailRoot, isVisible); }

  engine::Use<engine::GameObject> go_Loading, go_btnSkip, go_resultBtnGroup, dragArrow, itemRoot, detailRoot;
  engine::Use<engine::Tween> dragArrowTweenPosition;
  engine::Use<engine::Button> DragArea;
  engine::Sample<engine::GameObject> itemIconPreset, itemBtnPreset;
  engine::Uses<engine::GameObject, 3> detailPanelByGrade;
  engine::Use<engine::Texture> detailIcon;
  engine::Use<engine::Label> detailItemName;
  engine::Use<engine::UiParticles> lightEff;
  FIELDS(go_Loading, go_btnSkip, go_resultBtnGroup, dragArrow, itemRoot, detailRoot, dragArrowTweenPosition, DragArea, itemIconPreset,
         itemBtnPreset, detailPanelByGrade, detailIcon, detailItemName, lightEff)

  void ClickSkip();
  void ClickAgain();
  void ClickExit();
  void ClickItemConfirm();
  ACTIONS(ClickSkip, ClickAgain, ClickExit, ClickItemConfirm)

 private:
  void Awake() override;
  void Update() override;
  bool HideCheck() override;
  void Drag(bool isDown);
  bool isDraging_ = false;
};

// Opens a box of partners: a kupole calls them, each gets a board, and the player turns one after the other. The rarest ones come out to
// him first. Its window shows these, and what can be pressed.
#pragma once

#include "engine/Ui/Effects.h"
#include "engine/Ui/Pictures.h"
#include "frontend/movies/GachaScene.h"

namespace Util {
class Random;
}
class UIWindow_GachaBoard;

class GachaBoard final : public GachaScene {
 public:
  // The constructor has no arguments, yet the base wants its list of allowed state changes, which
  // ChangeSceneState checks later on and which can't be altered once the scene exists.
  GachaBoard();

  // One drawn result with what the scene needs to show it. Both model handles start null, and
  // Models.Load also gives null for an empty preset name, so test them before use.
  struct Entry {
    Ptr<IES::IESClass> Row, Reward;
    bool IsNew;
    Gacha::Grade grade;
    engine::Vector3 deployPos;
    Seq<Str> Voice{};  // empty without any
    Ref<GachaModel> partner{}, board{};
    bool IsUR() const { return grade == Gacha::Grade::UR; }
  };
  // One line of up to 6, else two; in the order of the results.
  static std::vector<engine::Vector3> MakeDeployPositions(const MapPoint& places, const Str& line, size_t count);
  // What sprouts and circle promise, which needn't be all that comes.
  struct Promised {
    Gacha::Grade Sprout, Circle;
  };
  // Static, with the generator handed in, so the two grades can be worked out without a loaded
  // scene.
  static Promised SetMaxGrade(Gacha::Grade grade, Util::Random& random);

  // From its window.
  void OnTouchBackScreen() { OnClickNext(); }
  // The window's HideCheck calls this and then refuses to close, so the back key has no other
  // effect than what happens here.
  void OnBackButton();
  // Reached in two ways: by the button for the next one, and by a touch anywhere on the back
  // screen through OnTouchBackScreen.
  void OnClickNext();
  void OnClickSkip();
  void OnClickURExit();
  // The base starts the dissolve at once, which is accepted only in a state that has a road to
  // Dissolve.
  void OnClickExit() override;
  // The window calls this at the end of EndUR. The figure is parked and the window's state is None
  // again by then, so another PlayUR wouldn't be refused.
  void OnExitUR();
  void OnPlayURVoice();
  // Comes just before the figure starts to fly, with the window already in Moving. It is left out
  // when the flight is skipped or there is no figure.
  void OnMoveURQuorra();

  Str Kind;
  engine::Use<engine::GameObject> IntroBG, ResultBG;
  template <class V>
  void fields(V& v) {
    // The base's fields go first; without this call Background, Camera, Sequences and the others
    // would stay unset.
    GachaScene::fields(v);
    v("Kind, IntroBG, ResultBG", Kind, IntroBG, ResultBG);
  }

 private:
  struct Partners;  // what differs
  // The base version makes Inst() find this scene, which it can't unless that version runs too.
  void Awake() override;
  void Update() override;
  void LateUpdate() override;
  // Init calls this at most once in the scene's life, and not at all if the asset fails to load or
  // takes too long. A further draw finds the background in place.
  void ShowBackground(const Ref<engine::Asset>& background) override;
  // Called anew for each draw, after the other windows were hidden on the first one.
  kit::UIWindow& OpenWindow() override;
  void OnActorBuilt() override;
  // Models asked for here get up to 10 seconds to be built. Those that fail are dropped before the
  // intro starts, so their handles may lead to nothing.
  void Load(const std::vector<Gacha::GachaResult>& results) override;
  // Asked again and again after Load, together with Models.AreBuilt(). If it stays true for 10
  // seconds, the scene goes on regardless.
  bool IsLoading() const override;
  void StartIntro() override;
  // Init comes straight here, without an intro, when no result is left after rows missing from the
  // tables were taken out.
  void StartResult() override;
  // Has to bear a second call: StartDissolve runs it first, and Clear runs it again once the
  // dissolve has ended.
  void ClearWindow() override;
  void Clear() override;

  void OnEndIntro();
  void OnEndIntroOut();
  void SkipIntro();
  void ShowNextActor();
  Ptr<Entry> CurVidaru();
  void OpenNext();
  void Speak(const Entry& entry);
  void PlayUR();
  void SetActorsVisible(bool areVisible);
  // A speed of 0 holds the background at the given share of the state, and 1 lets it run on from
  // there. PauseIntroBG with a share of .4 becomes ("select", .4, 0), for example.
  void MoveBackground(const char* state, float share, float speed);
  // Static with a Live handle, as a routine outlasts the call that starts it. StopRoutines in
  // StartDissolve and Clear ends it early.
  static base::Routine<engine::Wait> ShowBoard(engine::Live<GachaBoard> self);
  static base::Routine<engine::Wait> AutoOpen(engine::Live<GachaBoard> self);

  // Called by its sequences.
  void ShowIntroVidaru();
  void ShowIntroVidaruShort();
  void HideIntroVidaru();
  void PlayVidaruVoice();
  void PlayIntroStartSound() { Sound("start"); }
  void PlayIntroSprout();
  void PlayIntroWind() { Effects->Play("IntroWind"); }
  void PlayIntroStarBGEffect() { Effects->Play("IntroStarBG"); }
  void PlayIntroCircle();
  // The ending is added to the scene's stem and also serves as the key under which the handle is
  // kept, so StopSounds needs the same word.
  void PlayIntroCircleSound() { Sound("circle_start"); }
  void PlayIntroCircleGradeSound();
  void PlayIntroRayEffect() { Effects->Play("Ray"); }
  void StopIntroEffect() { Effects->Return("Intro"); }
  void PlayBoard() { StartRoutine(ShowBoard(this)); }
  void ShowVidaru();
  void HideAllVidaru();
  void HideBoardEffect() { Effects->Return("Board"); }
  void HideActorEffect() { Effects->Return("Actor"); }
  void ShowResultBG() { SetActive(ResultBG, true); }
  void HideResultBG() { SetActive(ResultBG, false); }
  void HideIntroBG() { MoveBackground("idle", 0, 0); }
  void PauseIntroBG(float, float share) { MoveBackground("select", share, 0); }
  void PlayIntroBG(float, float share) { MoveBackground("select", share, 1); }
  void ShowSkipBtn();
  void HideSkipBtn();
  void ShowNextBtn();
  void HideNextBtn();
  HANDLERS(IntroView, ResultView, ShowIntroVidaru, ShowIntroVidaruShort, HideIntroVidaru, PlayVidaruVoice, PlayIntroStartSound,
           PlayIntroSprout, PlayIntroWind, PlayIntroStarBGEffect, PlayIntroCircle, PlayIntroCircleSound, PlayIntroCircleGradeSound,
           PlayIntroRayEffect, StopIntroEffect, PlayBoard, ShowVidaru, HideAllVidaru, HideBoardEffect, HideActorEffect, ShowResultBG,
           HideResultBG, HideIntroBG, PauseIntroBG, PlayIntroBG, ShowSkipBtn, HideSkipBtn, ShowNextBtn, HideNextBtn)

  const Partners* kind_ = nullptr;
  Promised promised_{Gacha::Grade::R, Gacha::Grade::R};
  std::vector<Entry> entries_;
  // An index into entries_; -1 as long as none has been opened.
  int32_t curVidaruIdx_ = -1;  // opened last
  bool autoOpenMode_ = false, waitingReward_ = false;
  bool isPending_ = false;  // the figure that was opened last isn't to be seen yet
  engine::Live<engine::Camera> introCamera_;
  engine::Live<engine::GameObject> background_;
  engine::Live<UIWindow_GachaBoard> ui_;
};

class UIWindow_GachaBoard final : public kit::UIWindow {
 public:
  // PlayUR leads from None to Opening, the end of its sequence to Wait, StopUR to Moving, and the
  // end of the flight back to None. Clear returns to None from anywhere.
  ENUM(UIState, int32_t, None, Opening, Wait, Moving);
  // Tested before each call, so buttons and sequences do no harm while no scene is attached.
  engine::Live<GachaBoard> listner;
  UIState State() const { return state_; }

  // Loads these figures, so that nobody waits for them later. False as long as one of them is on its way.
  bool QuorraPreLoad(const std::vector<Str>& names);
  void SetInfo(const Str& name, const Str& description, const Str& dialog);
  // All over the screen, `height` above its middle. Then he goes to his board, or is gone at once.
  void PlayUR(const Str& quorraName, const Str& actionType, float height, engine::Vector3 target);
  // Does nothing while the figure is still coming out or already flying. With skipMoving it is put
  // away at once, and OnExitUR follows before this returns.
  void StopUR(bool skipMoving = false);
  void CreateItemIcon(const IES::IESClass& item, engine::Vector3 place);
  // Empties the pool of figures as well, so QuorraPreLoad is needed again before the next PlayUR.
  void Clear();

  void SetAllVisible(bool isVisible);
  void SetVisibleLoading(bool isVisible) { kit::SetActive(go_Loading, isVisible); }
  void SetVisibleNextBtn(bool isVisible) { kit::SetActive(go_btnNext, isVisible); }
  void SetVisibleSkipBtn(bool isVisible) { kit::SetActive(go_btnSkip, isVisible); }
  void SetVisibleResultBtnGroup(bool isVisible) { kit::SetActive(go_resultBtnGroup, isVisible); }

  engine::Use<engine::GameObject> go_Loading, go_btnNext, go_btnSkip, go_resultBtnGroup, go_urBackground, go_urDialogBackground,
      go_btnURExit, itemRoot, quorraParking, quorraRoot, quorraRootAni;
  engine::Use<engine::Label> label_dialog, label_name, label_desc;
  engine::Use<engine::UiParticles> lightEff, bgEff;
  engine::Sample<engine::GameObject> itemIconPreset;
  engine::Use<SequencePlayer> Sequences;
  // The first two are seconds. The last is the size at the end of the flight, as a share of full
  // size.
  float urFadeOutTime = .25f, quorraMoveTime = .75f, quorraMoveScale = .35f;
  FIELDS(go_Loading, go_btnNext, go_btnSkip, go_resultBtnGroup, go_urBackground, go_urDialogBackground, go_btnURExit, itemRoot,
         quorraParking, quorraRoot, quorraRootAni, label_dialog, label_name, label_desc, lightEff, bgEff, itemIconPreset, Sequences,
         urFadeOutTime, quorraMoveTime, quorraMoveScale)

  void TouchBackScreen();
  void ClickNext();
  void ClickSkip();
  void ClickAgain();
  void ClickURExit();
  void ClickExit();
  ACTIONS(TouchBackScreen, ClickNext, ClickSkip, ClickAgain, ClickURExit, ClickExit)

 private:
  void Awake() override;
  bool HideCheck() override;
  void SetURVisible(bool isVisible);
  void EndUR();
  static base::Routine<engine::Wait> MoveQuorraToTarget(engine::Live<UIWindow_GachaBoard> self);

  // Called by its sequences.
  void DialogBackground();
  void DissolveDialogBackground();
  void HideDialogBackground() { kit::SetActive(go_urDialogBackground, false); }
  void DialogLabel();
  void DissolveDialogLabel();
  void HideDialogLabel() { kit::SetActive(label_dialog, true); }
  void ShowURBackground() { kit::SetActive(go_urBackground, true); }
  void HideURBackground() { kit::SetActive(go_urBackground, false); }
  void ShowURExitBtn() { kit::SetActive(go_btnURExit, true); }
  void HideURExitBtn() { kit::SetActive(go_btnURExit, false); }
  void ShowName() { kit::SetActive(label_name, true); }
  void HideName() { kit::SetActive(label_name, false); }
  void ShowDesc() { kit::SetActive(label_desc, true); }
  void HideDesc() { kit::SetActive(label_desc, false); }
  void PlayQuorraRootAni();
  void HideQuorra();
  void PlayLightEffect();
  void PlayBGEffect();
  void StopBGEffect();
  void PlayURSound1() { URSound(1); }
  void PlayURSound2() { URSound(2); }
  void PlayURSound3() { URSound(3); }
  void PlayURSound4() { URSound(4); }
  void PlayURVoice();
  // The two dissolving handlers aren't listed, because Awake registers them by hand under the
  // names of the steps they undo.
  HANDLERS(DialogBackground, HideDialogBackground, DialogLabel, HideDialogLabel, ShowURBackground, HideURBackground, ShowURExitBtn,
           HideURExitBtn, ShowName, HideName, ShowDesc, HideDesc, PlayQuorraRootAni, HideQuorra, PlayLightEffect, PlayBGEffect,
           StopBGEffect, PlayURSound1, PlayURSound2, PlayURSound3, PlayURSound4, PlayURVoice)
  void URSound(int32_t number);

  // With neither member set, the figure is still on its way. Object means it can be shown,
  // IsMissing that asking again is pointless.
  struct Figure {
    engine::Live<engine::GameObject> Object;
    bool IsMissing = false;
  };
  OrderedMap<Str, Figure> quorraPool_;
  // Borrowed from quorraPool_. It stays set after HideQuorra, until the next PlayUR or Clear.
  engine::Live<engine::GameObject> quorra_;  // the one that is shown
  // These differ when no sequence is named after the action: the clip keeps the wanted name, while
  // the sequence becomes the default one.
  Str curRootAni_, curSequenceName_;
  engine::Vector3 quorraMovePosition_;
  engine::RoutineHandle moving_;
  UIState state_{};
};

// The places in which loot boxes are opened: "VidaruGacha", "FellowGacha" (GachaBoard.cpp) and "VarezazGacha" (GachaMachine.cpp). Whoever
// has loaded one as a scene hands in what the service has drawn, waits while it plays, and unloads it:
//
//   const auto scene = GachaScene::Inst();  // once IsLoadingIntro is false:
//   scene->onUseAgain = [] { ... };
//   scene->SetResults(results);
#pragma once

#include <initializer_list>
#include <vector>

#include "base/Func.h"
#include "base/Routine.h"
#include "data/IES/Fwd.h"
#include "engine/Assets/Bundles.h"
#include "engine/Ui/Layout.h"
#include "engine/Wait.h"
#include "frontend/movies/GachaModels.h"
#include "frontend/movies/GachaStage.h"
#include "frontend/movies/MapPoint.h"
#include "frontend/movies/SequencePlayer.h"
#include "frontend/windows/Window.h"

namespace Gacha {

ENUM(SceneState, int32_t, None, Init, Intro, IntroShort, DragSpin, SpinningMachine, IntroOut, PlayBoard, FlyingBall, OpenActor, PlayUR,
     OpenItem, Result, Dissolve);

// The states that may follow a state.
struct Road {
  SceneState From;
  std::vector<SceneState> To;
};

// A row that was drawn.
struct GachaResult {
  Ptr<IES::IESClass> Row = nullptr;     // of "Vidaru", "Fellow" or "Item"
  bool IsNew = true;                    // else the family has it already, and gets
  Ptr<IES::IESClass> Reward = nullptr;  // this family item for it
  int32_t Grade = 0;                    // of an item: its "Index" among what the box may hold, 1 being the rarest
};

}  // namespace Gacha

class GachaScene : public engine::Component {
 public:
  using SceneState = Gacha::SceneState;
  static Ptr<GachaScene> Inst();  // null unless such a scene is loaded

  bool IsLoadingIntro = true;
  bool IsPlaying = false;  // until the player leaves the results, or something that can't be: then the scene isn't needed any more
  Func<void()> onUseAgain;
  // Once, and again for each further draw, which begins anew.
  void SetResults(const std::vector<Gacha::GachaResult>& results, bool again = false);
  // The player leaves the results.
  virtual void OnClickExit() { StartDissolve(); }
  void OnClickAgain();
  SceneState State() const { return state_; }

  Str Background;  // its key, "bundle|name"
  Str Music, Bank, IntroActor;
  engine::Use<GachaCamera> Camera;
  engine::Use<GachaEffects> Effects;
  engine::Use<MapPoint> Places;
  engine::Use<SequencePlayer> Sequences;
  FIELDS(Background, Music, Bank, IntroActor, Camera, Effects, Places, Sequences)

 protected:
  explicit GachaScene(const std::vector<Gacha::Road>& roads) : roads_(roads) {}
  void SetStem(const Str& stem) { stem_ = stem; }  // with which the names of its sounds begin

  // Its parts of the way, in this order. What is asked of Models is there when the next one is called, or after 10 seconds.
  virtual void ShowBackground(const Ref<engine::Asset>& background) = 0;
  virtual kit::UIWindow& OpenWindow() = 0;  // which waits for what comes
  virtual void OnActorBuilt() {}
  virtual void Load(const std::vector<Gacha::GachaResult>& results) = 0;
  virtual bool IsLoading() const { return false; }
  virtual void StartIntro() = 0;
  virtual void StartResult() = 0;
  virtual void ClearWindow() = 0;
  virtual void Clear();

  bool ChangeSceneState(SceneState next);
  void StartDissolve();
  static engine::Wait Until(Func<bool()> isSo, float seconds = 10);

  // By the rest of its name.
  void Sound(std::string_view ending);
  bool HasSounded(std::string_view ending) const { return sounds_.Find(ending); }
  int32_t HandleOf(std::string_view ending) const { return HasSounded(ending) ? *sounds_.Find(ending) : -1; }
  void StopSounds(std::initializer_list<std::string_view> endings);
  void Voice(const Str& name, const Seq<Str>& arguments);

  void IntroView() { Camera->UpdateView("Intro", 0); }
  void ResultView() { Camera->UpdateView("Result", 0); }

  GachaModels Models{*this};
  Ref<GachaModel> introActor_;
  engine::Live<kit::UIWindow> window_;

  void Awake() override;
  void Start() override { Initialize(); }
  void Update() override;
  void OnDestroy() override;

 private:
  void Initialize();
  void HideOthers();
  static base::Routine<engine::Wait> Init(engine::Live<GachaScene> self);

  const std::vector<Gacha::Road> roads_;
  Str stem_;
  SceneState state_{};
  std::vector<Gacha::GachaResult> results_;
  bool hasResults_ = false, hasBackground_ = false;
  OrderedMap<Str, int32_t> sounds_;
  std::vector<engine::Live<kit::UIWindow>> hidden_;  // what was open before
};

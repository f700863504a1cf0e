// What developers try out: how long a question about hit types takes, and how a screen with many figures looks.
#include <chrono>
#include <random>

#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "engine/Log.h"
#include "engine/Ui/FigureView.h"
#include "frontend/actors/Actor.h"
#include "frontend/kit/Rows.h"
#include "frontend/widgets/ActorView.h"
#include "rules/GameCommon/HitMaskUtil.h"

namespace {

using GameCommon::HitType;

// Two ways to ask whether one hit type holds another. Each runs in the frame after it was asked for.
struct Test final : engine::Component {
  // How often each question is asked in one run.
  int32_t count = 100'000;
  bool A = false, B = false;
  FIELDS(count, A, B)

 private:
  void Update() override {
    // Volatile makes the compiler read both values and store the answer in every round. Otherwise
    // it could work out the result once and drop the loop, and the time would say nothing.
    volatile int32_t mask = static_cast<int32_t>(HitType::DOT), flag = static_cast<int32_t>(HitType::HEAL);
    volatile bool holds = false;
    const auto run = [&](bool& isWanted, const char* name, auto ask) {
      // Takes the wish back as it reads it, so setting A or B once gives one run.
      if (!std::exchange(isWanted, false)) return;
      // A steady clock doesn't jump when the system's time is set, so the difference can be
      // trusted as a duration.
      const auto start = std::chrono::steady_clock::now();
      for (int32_t i = 0; i < count; ++i) holds = ask();
      const std::chrono::duration<double, std::milli> spent = std::chrono::steady_clock::now() - start;
      engine::Log::Message(Format("{0}: {1} times in {2:F2} ms", name, count, spent.count()));
    };
    // True if all bits of the flag are in the mask: for 6 and 2 it holds, for 4 and 2 it doesn't.
    run(A, "A", [&] { return (mask & flag) == flag; });
    run(B, "B", [&] { return GameCommon::HitMaskUtil::HasFlag(mask, static_cast<HitType>(flag)); });
  }
};
LAYOUT_CLASS(Test);

// Any hero, or any other one.
void ShowSomebody(const Use<engine::FigureView>& view, engine::Component& user, bool isHero) {
  // Seeded once and shared by all calls, so figures that are chosen right after each other come
  // from one running sequence.
  static std::minstd_rand chance{std::random_device()()};
  std::vector<Ptr<IES::IESClass>> fitting;
  if (IES::IESTableManager::Contains("ActorPresetList"))
    for (const auto& row : IES::IESTableManager::GetTable("ActorPresetList")->Rows())
      if ((row->Category() == "PC") == isHero && row->ContainsKey("Root")) fitting.push_back(row);
  // With no table or no fitting row the view is left alone, which also keeps the remainder from
  // dividing by 0.
  if (!fitting.empty()) ShowActor(view, user, *fitting[chance() % fitting.size()]);
}

struct Slot_Subjugation final : Slot {
  Use<Label> label_name;
  Use<engine::Slider> slider;
  Use<engine::FigureView> hero, monster;
  FIELDS(label_name, slider, hero, monster)

  Func<void()> Choose;
  // Choose has to be set before a click can come; the window does it as it fills the rows.
  void ClickItem() { Choose(); }
  ACTIONS(ClickItem)

 private:
  void OnShown() override {
    ShowSomebody(hero, *this, true);
    ShowSomebody(monster, *this, false);
  }
};

struct TestUI_Subjugation final : View {
  static constexpr int32_t kRows = 3;
  Rows<Slot_Subjugation> modelList;
  Use<Label> TitleUiLabel;
  Use<engine::Slider> MainUiSlider;
  Use<engine::FigureView> mainModel, mainModelMon;
  Use<GameObject> obj_info;
  FIELDS(modelList, TitleUiLabel, MainUiSlider, mainModel, mainModelMon, obj_info)

  void OnInfoLabel() { SetActive(obj_info, !obj_info->Active()); }
  ACTIONS(OnInfoLabel)

 private:
  void OnShown() override {
    SetActive(obj_info, false);
    std::vector<int32_t> rows;
    for (int32_t row = 1; row <= kRows; ++row) rows.push_back(row);
    modelList.Fill(rows, [this](Slot_Subjugation& slot, int32_t row) {
      SetLabelText(slot.label_name, Format("Hunt {0}", row));
      // Divides by one more than the number of rows, so the three show 0.25, 0.5 and 0.75, and
      // none is empty or full.
      slot.slider->Value = static_cast<float>(row) / (kRows + 1);
      // The function is kept in the very slot that it refers to, so it doesn't outlast it.
      slot.Choose = [this, &slot] { Show(slot); };
    });
    ShowModels();
  }
  // Takes the title and the slider from the slot, but not its figures: ShowModels draws new ones
  // by chance.
  void Show(const Slot_Subjugation& slot) {
    SetLabelText(TitleUiLabel, slot.label_name->Text);
    MainUiSlider->Value = slot.slider->Value;
    ShowModels();
  }
  void ShowModels() {
    ShowSomebody(mainModel, *this, true);
    ShowSomebody(mainModelMon, *this, false);
  }
};

struct TestScreens final : engine::Component {
  void Awake() override { window_ = &engine::Make<TestUI_Subjugation>(engine::Root::Window()); }
  void OnDestroy() override {
    // The window may have been destroyed before this component, and the reference is empty then.
    if (window_) window_->Object().Destroy();
  }
  engine::Live<TestUI_Subjugation> window_;
};
LAYOUT_CLASS(TestScreens);

}  // namespace

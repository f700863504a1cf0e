// What the house has ready: at home one takes it here, in the field one only sees it.
#include <optional>

#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/assets/Icons.h"
#include "frontend/dots/MenuTrees.h"
#include "frontend/house/Barrack.h"
#include "frontend/house/Progress.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/Tables.h"
#include "frontend/shell/GameManager.h"
#include "frontend/windows/UIEvents.h"

using ViewModel::ProgressionState;

namespace {

// One line of the view. Take and Open stay empty in the field, and the click handlers tell field
// from home by that.
struct UISlot_BarrackProgressionView final : Slot {
  Use<engine::Texture> Texture_Icon;
  Use<Label> Label_Name, Label_State, Label_Ready;
  Use<GameObject> Gob_AbleToReward;
  FIELDS(Texture_Icon, Label_Name, Label_State, Label_Ready, Gob_AbleToReward)

  Func<void()> Take, Open;  // at home

  void Name(Ptr<const IES::IESClass> row, const Str& name) {
    // Without a row the icon stays as it was and only the name changes.
    if (row) SetItemIcon(*row, Texture_Icon);
    SetLabelText(Label_Name, name);
  }
  void Set(ProgressionState state, bool isTask) {
    // Update calls this again and again, so an unchanged state redraws nothing. state_ starts
    // without a value, so the first call draws even Empty.
    if (state == state_) return;
    state_ = state;
    // Indexed by the value of the state: Empty 0, Progress 1, AbleToReceive 2. A new state needs
    // its text at the same position.
    const int32_t texts[] = {TextId(2063), isTask ? TextId(1903) : TextId(2064), TextId(140)};
    const bool isReady = state == ProgressionState::AbleToReceive;
    const Str text = Text(texts[static_cast<size_t>(state)]);
    SetActive(Gob_AbleToReward, isReady);
    SetLabelText(Label_State, isReady ? Str("") : text);
    SetLabelText(Label_Ready, text);
  }
  void OnClickButton() {
    if (state_ != ProgressionState::AbleToReceive) return;
    Take ? Take() : Toast(Text(2141));
  }
  void OnClickButton2() {
    if (Open) Open();
  }
  ACTIONS(OnClickButton, OnClickButton2)

 private:
  std::optional<ProgressionState> state_;
};

constexpr char kAtHome[] = "ProgressionView";

}  // namespace

struct UIElement_BarrackProgressionInfoView final : UIElement, Hears<UIEvent_Tutorial> {
  Use<UISlot_BarrackProgressionView> Grain, Fruit, Meet, Task, Cook;
  Use<GameObject> ReturnToBarrackButton, Reddot;
  FIELDS(Grain, Fruit, Meet, Task, Cook, ReturnToBarrackButton, Reddot)

  void On(const UIEvent_Tutorial& event) override {
    if (event.EventType == TutorialTouchEventType::MoveToBarrack) GameManager::ReturnBarrack();
  }
  void OnClick_ReturnToBarrack() { GameManager::AskToReturnBarrack(); }
  void OnClick_CloseSelf() { Close(); }
  ACTIONS(OnClick_ReturnToBarrack, OnClick_CloseSelf)

 private:
  // Ties a slot to the group it asks for and to the item that gives its name and icon. The slot is
  // a reference, so changes reach the real one although the list is built anew on each call.
  struct Made {
    UISlot_BarrackProgressionView& Slot;
    const char* Group;
    int32_t Item;
  };
  std::vector<Made> Products() {
    using namespace BarrackUIUtil;
    return {{*Grain, "Grain", kGrain}, {*Fruit, "Fruit", kFruits}, {*Meet, "Meat", kMeat}};
  }
  void OnShown() override;
  void Update() override {
    for (const auto& [slot, group, item] : Products()) slot.Set(house_.StateOf(group), false);
    Task->Set(house_.StateOfTasks("Task"), true);
    Cook->Set(house_.StateOfTasks("Cook"), true);
  }
  void OpenTasks(const char* type, int32_t missing) {
    const auto place = house_.FacilityOf(type);
    // The caller chooses the text for the case that no such facility stands in the house.
    if (!place) return Toast(Text(missing));
    Open("BarrackTask", Format("{0}", place->Guid), {.HidesAll = true});
  }

  ViewModel::HouseProgress house_;
};
SCREEN(UIElement_BarrackProgressionInfoView, "BarrackProgressionInfoView", "UIWindow_MainUI");
// The same class serves both windows. OnShown compares the object's name with this one to know
// that it is at home.
static const ScreenClass atHome([](GameObject& object)
                                    -> UIElement& { return engine::Attach<UIElement_BarrackProgressionInfoView>(object); },
                                kAtHome, "UIWindow_BarrackMain");

void UIElement_BarrackProgressionInfoView::OnShown() {
  const bool isAtHome = Object().Name == kAtHome;
  // Comes before anything asks house_, as its lists are empty until then.
  house_.Init();
  for (const auto& [slot, group, item] : Products()) {
    const auto row = FindRow("FamilyItem", item);
    slot.Name(row, row ? IES::GetName(*row) : Str(group));
    // The group is copied as a pointer to a literal, so it outlasts the list made for this loop.
    if (isAtHome) slot.Take = [this, group = group] { house_.Take(group); };
  }
  Task->Name(FindRow("TaskType", "Explore"), Text(1811));
  Cook->Name(FindRow("TaskType", "Cook"), Text(1810));
  if (isAtHome) {
    // Tasks aren't taken here: both buttons open the list of tasks. The first does so only when
    // something is ready, the second in any state.
    Task->Take = Task->Open = [this] { OpenTasks("Task", 1936); };
    Cook->Take = Cook->Open = [this] { OpenTasks("Cook", 1937); };
  }
  SetActive(ReturnToBarrackButton, !isAtHome);
  const auto dots = RedDots();
  const auto node = dots ? dots->Find("BarrackInGame") : nullptr;
  SetActive(Reddot, node && node->Activity());
}

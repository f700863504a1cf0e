// What the player has to do now, at a glance: all quests that he has, whatever their kind.
#include "frontend/kit/Screen.h"
#include "frontend/quests/HudQuests.h"
#include "frontend/quests/QuestLine.h"
#include "frontend/quests/QuestState.h"
#include "frontend/session/Events.h"

namespace {

// One row of the list. Init reads baseClass without a check, so it relies on Draw passing on just
// the quests that have one.
struct UISlot_QuestView final : Slot {
  Use<Sprite> sprite_Icon;
  Use<Label> label_title, label_text, label_state;
  FIELDS(sprite_Icon, label_title, label_text, label_state)

  void Init(const Ref<UI::QuestInfo>& quest) {
    const QuestColor& color = GetColor(quest->baseClass.get());
    SetQuestIcon(sprite_Icon, quest->baseClass->GetStringOrDefault("QuestType"));
    sprite_Icon->Tint = color.Tint;
    SetLabelText(label_title, Format("{0}{1}", color.Tag, quest->title));
    SetLabelText(label_text, quest->caption);
    // A goal of 1 shows no count; 3 of 10 gives "3 / 10".
    SetLabelText(label_state, quest->MaxValue > 1 ? Str(Format("{0} / {1}", quest->currentValue, quest->MaxValue)) : Str(""));
  }
};

// A change of the quest list only sets a flag, and the next Update redraws once, however many
// changes came in between.
struct UIElement_QuestView final : UIElement {
  Rows<UISlot_QuestView> Grid;
  Use<engine::ScrollView> ScrollView;
  Use<GameObject> Empty;
  FIELDS(Grid, ScrollView, Empty)

  UIElement_QuestView() {
    UIContentName = ViewModel::UIContentName::Quest;
    ContentManager = "QuestList";
  }

 private:
  void OnShown() override {
    Draw();
    // Scrolls back on showing alone; a redraw from Update doesn't ask for it.
    ScrollView->ToStart();
    Listen(PlayerQuestListChanged, [this] { isOutdated_ = true; });
  }
  void Update() override {
    // The flag is cleared before drawing, so a change that arrives during Draw leads to another
    // one.
    if (std::exchange(isOutdated_, false)) Draw();
  }
  void Draw() {
    std::vector<Ref<UI::QuestInfo>> quests;
    for (const auto& category : questState().PlayerQuestList)
      for (const auto& quest : category->questList)
        if (quest->baseClass) quests.push_back(quest);
    Grid.Fill(quests, &UISlot_QuestView::Init);
    // Goes by the filtered quests: a list whose quests all lack a baseClass counts as empty.
    SetActive(Empty, quests.empty());
  }

  bool isOutdated_ = false;
};
SCREEN(UIElement_QuestView, "Quest");

}  // namespace

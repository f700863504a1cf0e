// The quest that the player plays, what is to be done and how far it is, and those that he follows besides. A click leads the hero there.
#include "client/Quests/CurrentQuest.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/ProgressCheckers.h"
#include "frontend/kit/Screen.h"
#include "frontend/quests/FollowedQuests.h"
#include "frontend/quests/HudQuests.h"
#include "frontend/session/SessionState.h"
#include "frontend/windows/UIEvents.h"

namespace {

// The quest being played. It keeps no quest of its own: redraws and clicks both ask Current(), so
// a click acts on what is current at that moment, even if the labels are older.
struct UIElement_Quest final : UIElement, Hears<UIEvent_UpdateQuests> {
  Use<GameObject> SeletedQuest, Gauge;
  Use<Label> label_title, label_caption, label_state;
  Use<Sprite> sprite_action;
  Use<engine::Bar> sprite_gauge;
  FIELDS(SeletedQuest, Gauge, label_title, label_caption, label_state, sprite_action, sprite_gauge)

  void On(const UIEvent_UpdateQuests&) override { UpdateQuest(); }
  void OnClick_Slot() {
    // Without a current quest a click does nothing.
    if (const auto quest = Current()) OnClickProgressChecker(client(), quest->idspace, quest->checkerId, true);
  }
  ACTIONS(OnClick_Slot)

 private:
  void OnShown() override { UpdateQuest(); }

  // Finds the current quest in the session's list. Id and idspace must both match, since the same
  // id in another idspace is another quest. Null if the list doesn't hold it.
  static Ref<QuestInfo> Current() {
    const int32_t id = CurrQuestId(client());
    const Str idspace = CurrQuestIdspace(client());
    for (const auto& category : session().PlayerQuestList)
      for (const auto& quest : category->questList)
        if (quest->checkerId == id && quest->idspace == idspace) return quest;
    return nullptr;
  }

  void UpdateQuest() {
    const auto quest = Current();
    // Comes before the early return, so that losing the quest hides this part; the labels then
    // keep their old texts.
    SetActive(SeletedQuest, !!quest);
    if (!quest) return;
    SetLabelText(label_title, quest->title);
    SetLabelText(label_caption, quest->caption);
    SetQuestIcon(sprite_action, quest->checker->GetStringOrDefault("QuestType"));
    const bool isCounted = quest->MaxValue > 1;
    // With a goal of 1, label and gauge are both dropped; 2 of 5 gives "2/5".
    SetLabelText(label_state, isCounted ? Str(Format("{0}/{1}", quest->currentValue, quest->MaxValue)) : Str(""));
    SetActive(Gauge, isCounted);
    // The gauge sprite may be missing from a layout, hence the check.
    if (sprite_gauge) sprite_gauge->Fill = Share(quest->currentValue, quest->MaxValue);
  }
};
LAYOUT_CLASS(UIElement_Quest);

// One followed quest. UpdateInfo stores the quest in quest_ and the click handler reads it when
// the button is pressed, so refilling the row also redirects the button.
struct Slot_QuestRecommend final : Slot {
  Use<Label> label_title, label_text;
  Use<Sprite> sprite_Icon;
  Use<Button> btn;
  FIELDS(label_title, label_text, sprite_Icon, btn)

  void UpdateInfo(const FollowedQuests::QuestInfo& info) {
    quest_ = info.baseClass;
    // The row is dereferenced at once, so the info must carry a baseClass. The texts combine it
    // with the progress checker found by the same idspace and id.
    const QuestTexts texts = GetQuestFormattedCaption(*quest_, FindProgressChecker(client(), quest_->Idspace(), quest_->ClassId()));
    SetLabelText(label_title, texts.Title);
    SetLabelText(label_text, texts.Caption);
    SetQuestIcon(sprite_Icon, quest_->GetStringOrDefault("QuestType"));
  }

 private:
  void OnShown() override {
    Listen(btn->OnClick, [this] { OnClickProgressChecker(client(), quest_->Idspace(), quest_->ClassId(), true); });
  }
  Ptr<IES::IESClass> quest_;
};

// Fetches the followed quests afresh and refills all rows, on showing and on each
// UIEvent_UpdateQuests.
struct UIElement_QuestRecommend final : UIElement, Hears<UIEvent_UpdateQuests> {
  Rows<Slot_QuestRecommend> grid;
  FIELDS(grid)

  void On(const UIEvent_UpdateQuests&) override { UpdateContentList(); }

 private:
  void OnShown() override { UpdateContentList(); }
  void UpdateContentList() { grid.Fill(FollowedQuests::UpdateQuestList(), &Slot_QuestRecommend::UpdateInfo); }
};
LAYOUT_CLASS(UIElement_QuestRecommend);

}  // namespace

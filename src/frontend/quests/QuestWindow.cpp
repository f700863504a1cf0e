// The quests over the field: the one that the player plays, and below it those that he follows.
#include "client/Quests/CurrentQuest.h"
#include "client/Quests/QuestLog.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/FixedTabs.h"
#include "frontend/quests/FollowedQuests.h"
#include "frontend/quests/QuestState.h"
#include "frontend/session/Events.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"

namespace {

// Joins quest changes into one refresh. The handlers leave a request in questState(), and the next
// Update takes it and sends UIEvent_UpdateQuests to the views in the window.
struct UIWindow_Quest final : UIWindow {
  engine::Uses<Slot_Tab, 2> tabs;
  Use<GameObject> others, obj_LockQuestRecommend;
  Use<Label> label_QuestRecommend;
  FIELDS(tabs, others, obj_LockQuestRecommend, label_QuestRecommend)

 private:
  // In these zones no followed quests are counted, and their place stays locked.
  static bool HasOneQuest() { return ZoneBuilder::IsInstanceZone() || ZoneBuilder::ZoneClassName() == "pvp_mine"; }

  void OnShown() override {
    WhenChosen(tabs, [this](size_t tab) { SetActive(others, tab == 0); });
    SetActive(others, true);
    // Must be set before QuestChanged, which returns early in zones with one quest and leaves the
    // lock as it is.
    SetActive(obj_LockQuestRecommend, HasOneQuest());
    QuestChanged();
    Listen(QuestChangedEventHandler, [this](const QuestChangedEventArgs&) { QuestChanged(); });
    Listen(RecordChangedEventHandler, [this](const QuestChangedEventArgs&) { QuestChanged(); });
    Listen(CraftQuestChangedEventHandler, [this](const QuestChangedEventArgs&) { QuestChanged(); });
  }
  void Update() override {
    // Taking the request empties it, so it is handled once, and one written while this runs waits
    // for the next Update.
    const HudQuestUpdateInfo request = std::exchange(questState().IsUpdateQuestMsgList, {});
    // The new quest is set before the event goes out, so views that look up the current quest find
    // the new one. In a dungeon the switch is dropped, but the refresh can still follow.
    if (request.HasQuestChanged() && !client().IsDungeon()) SetCurrQuest(client(), request.classId, request.idspace);
    if (request.IsUpdated()) SendTo("UIWindow_Quest", UIEvent_UpdateQuests{});
  }

  void QuestChanged() {
    questState().IsUpdateQuestMsgList = {.reason = "UIWindow_Quest-QuestChanged", .updateRequested = true};
    if (HasOneQuest()) return SetLabelText(label_QuestRecommend, "");
    const size_t count = FollowedQuests::UpdateQuestList().size();
    // A single followed quest that is also the current one counts as none. With two or more the
    // number shown includes the current one, so two give 2.
    const bool hasOthers = count > 1 || (count == 1 && !FollowedQuests::ContainQuest(client().Quests->CurrentId()));
    SetActive(obj_LockQuestRecommend, !hasOthers);
    SetLabelText(label_QuestRecommend, hasOthers ? Text(1139, count) : Str(""));
  }
};
WINDOW(UIWindow_Quest, MainUI);

}  // namespace

void SelectQuestTab() {
  // Acts like a click on the first tab, which also shows the followed quests again. Without the
  // window nothing happens.
  if (const auto window = UIGlobal::FindWindow<UIWindow_Quest>()) window->tabs[0]->OnClick_Tab();
}

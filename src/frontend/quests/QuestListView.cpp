// The screen that lists the quests.
#include "base/Numbers.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/Client.h"
#include "frontend/items/ItemView.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/Tables.h"
#include "frontend/quests/QuestList.h"
#include "frontend/session/Events.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"
#include "rules/GameCommon/Idspace.h"
#include "wire/Packet/Message/DataObject.h"

namespace {

struct UISlot_QuestListView final : Follows<Slot, ViewModel::QuestListSlotViewModel> {
  Use<Label> title;
  Use<GameObject> questIconCombat, questIconTxt, favoritesIcon, favoritesOffIcon, selectedBackground, unselectedBackground;
  FIELDS(title, questIconCombat, questIconTxt, favoritesIcon, favoritesOffIcon, selectedBackground, unselectedBackground)

  CHANGES {
    SetLabelText(title, vm->Title);
    title->Tint = vm->Started ? engine::Color{1, 1, 1, 1} : engine::Color{0.6f, 0.6f, 0.6f, 1};
    ShowOnly(vm->QuestType == "Trigger" ? 0 : 1, questIconTxt, questIconCombat);
    DRAW(Bookmark) ShowOnly(vm->Bookmark() ? 0 : 1, favoritesIcon, favoritesOffIcon);
    DRAW(Selected) ShowOnly(vm->Selected() ? 0 : 1, selectedBackground, unselectedBackground);
  }
  void OnClick_Select() { vm->OnClicked_Select(); }
  void OnClick_Bookmark() { vm->OnBookMarkChanged(); }
  ACTIONS(OnClick_Select, OnClick_Bookmark)
};

struct UIElement_QuestListView final : Follows<UIElement, ViewModel::QuestListViewModel>,
                                       Hears<UIEvent_ClickSubTab>,
                                       Hears<UIEvent_Shortcut> {
  Rows<UISlot_QuestListView> questGrid;
  Rows<UISlot_ItemView> rewardGrid;
  Use<engine::ScrollView> questScrollView;
  Use<GameObject> emptyGridObject, content, emptyQuestObject, QuestStart, AutoPlay, QuestCancel, Lock_Cancel;
  Use<Sprite> questIcon;
  Use<Label> title, difficulty, zone, recommendLevel, description, tip, bookmarkTip, reward;
  FIELDS(questGrid, rewardGrid, questScrollView, emptyGridObject, content, emptyQuestObject, QuestStart, AutoPlay, QuestCancel, Lock_Cancel,
         questIcon, title, difficulty, zone, recommendLevel, description, tip, bookmarkTip, reward)

  UIElement_QuestListView() {
    UIContentName = ViewModel::UIContentName::QuestList;
    tutorialType = Tutorial::QuestList;
  }

  CHANGES {
    TEXT(BookmarkTip, bookmarkTip);
    DRAW(QuestSlotVMs) {
      questGrid.Fill(vm->QuestSlotVMs());
      SetActive(emptyGridObject, vm->QuestSlotVMs().empty());
    }
    DRAW(SelectedQuest) DrawDetail();
  }

  void OnChangedCurrentTab(const Str& tab) override {
    vm->ChangeCategory(tab);
    questScrollView->ToStart();
    if (tab == "Sub") {
      Broadcast(UIEvent_SubTabSet{"Quest", Format("{0}", vm->GetSubTabFilterValue())});
    } else {
      Broadcast(UIEvent_SubTabClear{});
    }
  }
  void On(const UIEvent_ClickSubTab& event) override {
    if (int32_t episode; IsActive() && TryParse(event.FilterValue, episode)) vm->ChangeEpisode(episode);
  }

  void On(const UIEvent_Shortcut& event) override {
    if (event.TargetElementName == Object().Name && !event.Shortcut.empty()) wanted_ = event.Shortcut[0];
  }

  void OnClickQuestStart() {
    Leave([this] { vm->ReqStartQuest(); });
  }
  void OnClickAutoPlay() {
    Leave([this] { vm->AutoPlayQuest(); });
  }
  void OnClickQuestRemove() {
    if (client().IsDungeon()) return Toast(Text(1614));
    Toast(Text(523, vm->SelectedQuest()->Title));
    vm->RemoveQuest();
  }
  void OnClickQuestZone() {
    UIGlobal::CloseAllElementExceptMainUI();
    vm->QuestZone();
  }
  void OnClick_RemoveLock() { Toast(Text(2077)); }
  ACTIONS(OnClickQuestStart, OnClickAutoPlay, OnClickQuestRemove, OnClickQuestZone, OnClick_RemoveLock)

 private:
  // The field is seen again, where the hero sets off. What opens then stays open.
  template <class F>
  void Leave(F action) {
    if (client().IsDungeon()) return Toast(Text(1614));
    UIGlobal::CloseAllElementExceptMainUI();
    action();
  }

  void OnShown() override {
    vm->UpdateQuests();
    const auto mark = [this](GameCommon::EIdspace idspace) {
      using enum GameCommon::EIdspace;
      isOutdated_ |= idspace == Quest || idspace == CraftQuest || idspace == QuestRecord;
    };
    Listen(IESObjectAddedEventHandler, [mark](const PKS_ZC_IESOBJECT& object) { mark(object.idspace); });
    Listen(IESObjectUpdatedEventHandler, [mark](const PKS_ZC_IESOBJECT& object) { mark(object.idspace); });
    Listen(IESObjectRemovedEventHandler,
           [this](const IESObjectRemovedEventArgs& object) { isOutdated_ |= object.Idspace == GameCommon::EIdspace::CraftQuest; });
  }
  void OnHidden() override { vm->Forget(); }
  // Once a frame, however much has changed.
  void Update() override {
    if (std::exchange(isOutdated_, false)) vm->UpdateQuests();
    if (const Str wanted = std::exchange(wanted_, Str()); !wanted.empty()) ShowQuest(wanted);
  }
  void ShowQuest(const Str& name) {
    const auto search = ClientLib::First(client().Quests->Attached(),
                                         [&](const auto& each) { return each.IdSpace() == "CraftQuest" && each.ClassName() == name; });
    if (const Ptr<IES::IESClass> quest = search ? Ptr<IES::IESClass>(search->BaseClass.get()) : FindRow("Quest", name)) ShowQuest(*quest);
  }
  void ShowQuest(const IES::IESClass& quest) {
    const Str tab = vm->CategoryOf(quest);
    Broadcast(UIEvent_ClickTabByKey{tab});
    if (tab == "Sub") Broadcast(UIEvent_RefreshSubTab{quest.GetStringOrDefault("Episode")});
    vm->SelectQuest(quest.ClassName());
  }

  void DrawDetail() {
    const auto& quest = vm->SelectedQuest();
    ShowOnly(quest ? 0 : 1, content, emptyQuestObject);
    if (!quest) return;
    const auto& detail = vm->Detail;
    SetLabelText(title, detail.Title);
    SetLabelText(description, detail.Description);
    SetLabelText(difficulty, detail.Difficulty);
    SetLabelText(recommendLevel, detail.RecommendLv);
    SetLabelText(zone, detail.Zone);
    SetLabelText(tip, detail.Tip);
    SetLabelText(reward, Text(detail.rewards.empty() ? 2076 : 1081));
    rewardGrid.Fill(IconsOf(detail.rewards));
    ShowOnly(detail.ShowCancelButton ? 0 : 1, QuestCancel, Lock_Cancel);
    ShowOnly(quest->Started ? 0 : 1, AutoPlay, QuestStart);
  }

  bool isOutdated_ = false;
  Str wanted_;  // the quest that it was opened for
};
SCREEN(UIElement_QuestListView, "QuestList");

}  // namespace

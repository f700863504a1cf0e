// The quests that the player follows besides the current one, and those that he can begin here.
#include "base/Text.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/ProgressCheckers.h"
#include "client/Quests/QuestLog.h"
#include "client/Quests/QuestRequests.h"
#include "client/Session/Client.h"
#include "frontend/kit/Screen.h"
#include "frontend/quests/FollowedQuests.h"
#include "frontend/quests/HudQuests.h"
#include "frontend/quests/QuestLine.h"
#include "frontend/quests/QuestPlay.h"
#include "frontend/quests/QuestState.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"
#include "services/WebGameService/QuestNames.h"

using ClientLib::ProgressChecker;
using WebGameService::Contracts::Models::Quest::ProgressCheckerState;

namespace {

struct Slot_QuestRecommend final : Slot {
  Use<Label> label_title, label_text;
  Use<Sprite> sprite_Icon;
  FIELDS(label_title, label_text, sprite_Icon)

  int32_t ClassId() const { return quest_->baseClass->ClassId(); }

  void UpdateInfo(const FollowedQuests::QuestInfo& info) {
    const IES::IESClass& row = *info.baseClass;
    isStarted_ = info.state == static_cast<int32_t>(ProgressCheckerState::Started);
    quest_ = isStarted_ ? FindHudQuest(row.Idspace(), row.ClassId()) : nullptr;
    if (const auto step = quest_ ? TryGetLocalProgressChecker(row) : nullptr) quest_ = QuestInfoOf(step.get());
    if (!quest_) quest_ = QuestInfoOf(Ref<ProgressChecker>::New(info.baseClass, 0, Seq<Packet::Message::PKS_ZC_PROPERTY>{empty}, client()));
    const auto child = GetChildQuest(quest_->checker->GetStringOrDefault("QuestExtend"));
    const UI::QuestInfo& shown = child ? *child : *quest_;
    title_ = shown.title;
    const int32_t done = quest_->checker->GetIntOrDefault("Value"), goal = quest_->checker->GetIntOrDefault("trigger_count");
    SetLabelText(label_text, goal > 1 ? Str(Format("{0} {1}/{2}", shown.caption, done, goal)) : shown.caption);
    SetQuestIcon(sprite_Icon, row.GetStringOrDefault("QuestType"));
    UpdateDist();
  }

  void OnClick_Play() {
    GoOnWith(*quest_, IfAlive([this] { Play(); }));
  }
  // The book has the quest itself, not the client's own step for it.
  void OnClick_Detail() {
    const auto root = ClientLib::GetRootProgressChecker(client(), quest_->baseClass->Idspace(), quest_->baseClass->ClassId());
    OpenUI::OpenUIAtContentView("QuestList", root ? root->ClassName() : quest_->baseClass->ClassName());
  }
  ACTIONS(OnClick_Play, OnClick_Detail)

  void Play() {
    const Ref<IES::IESClass> row = quest_->baseClass;
    if (isStarted_) {
      questState().IsUpdateQuestMsgList = {"Slot_QuestRecommend-OnClick_Play", true, row->ClassId(), row->Idspace()};
      if (Contains(label_text->Text, "???")) {
        OnAutoLogic(questState().selectedQuest.get());
      } else {
        OnAutoLogic(row.get(), true);
      }
    } else {
      ReqStartSubQuest(client(), row->ClassId());
      questState().ReservedAutoPlayId = row->ClassId();
    }
    SelectQuestTab();
  }

 private:
  void Update() override {
    if (quest_ && clock_.IsDue()) UpdateDist();
  }
  void UpdateDist() {
    const QuestColor& color = isStarted_ ? GetColor(quest_->baseClass.get()) : GrayQuest;
    SetLabelText(label_title, GetQuestTitle(color, title_, *quest_->baseClass));
    sprite_Icon->Tint = color.Tint;
  }

  Ref<UI::QuestInfo> quest_;
  Str title_;
  bool isStarted_ = false;
  DistanceClock clock_;
};

struct UIElement_QuestRecommend final : UIElement, Hears<UIEvent_UpdateQuests> {
  Rows<Slot_QuestRecommend> grid;
  Use<engine::ScrollView> panel;
  FIELDS(grid, panel)

  void On(const UIEvent_UpdateQuests&) override { UpdateContentList(); }

 private:
  void OnShown() override { UpdateContentList(); }
  void UpdateContentList() {
    if (!client().Player) return;
    grid.Fill(FollowedQuests::UpdateQuestList(), &Slot_QuestRecommend::UpdateInfo);
    SetActive(grid, !client().IsDungeon());
    panel->ToStart();
    Broadcast(UIEvent_RecommendQuestChanged{});
  }
};
LAYOUT_CLASS(UIElement_QuestRecommend);

}  // namespace

void OnChangeQuestSlot(int32_t classId) {
  const auto window = classId == 0 ? nullptr : UIGlobal::FindWindow("UIWindow_Quest");
  if (!window) return;
  for (Slot_QuestRecommend* slot : window->Object().GetComponentsBelow<Slot_QuestRecommend>()) {
    if (!slot->IsActive() || slot->ClassId() != classId) continue;
    slot->Play();
    questState().CurrentSelectedQuest = 0;
    return;
  }
}

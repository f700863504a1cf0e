// The quest that the player plays: what is to be done, how far it is, and how far he is with it. A tap, and the hero goes on with it.
#include "base/Text.h"
#include "client/Control/AutoMode.h"
#include "client/Quests/CurrentQuest.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/ProgressCheckers.h"
#include "client/Quests/QuestLog.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "client/World/Statues.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/Tables.h"
#include "frontend/quests/HudQuests.h"
#include "frontend/quests/QuestLine.h"
#include "frontend/quests/QuestPlay.h"
#include "frontend/quests/QuestState.h"
#include "frontend/rules/World.h"
#include "frontend/sound/SoundManager.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIEvents.h"

using ClientLib::ProgressChecker, IES::IESClass, IES::IESTableManager::GetClass;

namespace {

constexpr char kDungeon[] = "DungeonAutoPlay";  // the idspace of a dungeon's own aim

// The player has just said that he will do it. What consists of steps begins with its first one, which comes a moment later.
bool IsReserved(const IESClass& quest) {
  const int32_t id = questState().ReservedAutoPlayId;
  // The quest as a whole is not played itself if it has steps. If quest 5 with the QuestExtend
  // "Hunt" is reserved, this is false for 5, and the lines below say true for a quest of the group
  // "Hunt".
  if (id == quest.ClassId()) return !quest.ContainsKey("QuestExtend");
  // The group must not be empty: a reserved quest without QuestExtend gives an empty string too,
  // and the two would match.
  const auto whole = id != 0 && !quest.Group().empty() ? IES::IESTableManager::GetClass("Quest", id) : nullptr;
  return whole && whole->GetStringOrDefault("QuestExtend") == quest.Group();
}

// The one line that shows the current quest. UpdateQuestInfo sets quest_, which taps, title and
// the state of play are read from; until then Update does nothing, and a tap or UpdateDist must
// not come before it.
struct Slot_Quest final : Slot {
  Use<GameObject> btn_warp, texture_actvie, Gauge;
  Use<Label> label_title, label_caption, label_state;
  Use<Sprite> sprite_action;
  Use<engine::Bar> sprite_gauge;
  FIELDS(btn_warp, texture_actvie, Gauge, label_title, label_caption, label_state, sprite_action, sprite_gauge)

  bool Shows(const IESClass& quest) const { return quest_ && std::abs(quest_->baseClass->ClassId()) == std::abs(quest.ClassId()); }
  const Str& Caption() const { return label_caption->Text; }

  void UpdateQuestInfo(Ref<UI::QuestInfo> quest) {
    constexpr int32_t kFirstToLearn = 10000;
    // Has to stand before quest_ is replaced below, since Shows compares with the quest that was
    // there until now.
    if (!Shows(*quest->baseClass) && quest->baseClass->ClassId() == kFirstToLearn) OpenUI::Tutorial("Quest");
    // The hero may be at a step of its own, or the quest goes on in another one.
    const Str name = quest->baseClass->ClassName();
    // A step that names this quest as its ParentQuest lends it its count, icon and reservation,
    // while the texts stay those of the quest.
    const auto step = ClientLib::First(client().Quests->Steps(),
                                       [&](const ProgressChecker& each) { return each.GetStringOrDefault("ParentQuest") == name; });
    const Ref<ProgressChecker> progress = step ? Ref<ProgressChecker>(step.get()) : quest->checker;
    // From here on title, caption, colour and target zone are those of the child, if there is one.
    if (const auto child = GetChildQuest(quest->baseClass->GetStringOrDefault("QuestExtend"))) quest = child;
    quest_ = quest;
    SetLabelText(label_caption, quest->caption);
    const int32_t done = progress->GetIntOrDefault("Value"), goal = progress->GetIntOrDefault("trigger_count");
    // The count is shown only where more than one is needed: 3 of 5 gives "3/5" in white, 5 of 5
    // gives "5/5" in green, and a goal of 1 gives nothing, nor a gauge.
    SetLabelText(label_state, goal > 1 ? Str(Format("[{0}]{1}/{2}[-]", done < goal ? "ffffff" : "bcf4a9", done, goal)) : Str(""));
    SetActive(Gauge, goal > 1);
    if (sprite_gauge) sprite_gauge->Fill = Share(done, goal);
    SetQuestIcon(sprite_action, progress->BaseClass->GetStringOrDefault("QuestType"));
    // Looked up when the quest is updated, not in every frame; Update only combines it with what
    // changes faster.
    canWarp_ = !!FindFoundStatue(client(), quest->targetZone);
    UpdateDist();
    const bool isReserved = IsReserved(*progress->BaseClass);
    // Taken back before the tap, so that an update which the tap brings about doesn't tap once
    // more.
    if (isReserved) questState().ReservedAutoPlayId = 0;
    if (isReserved) OnClick_Slot();
  }

  void OnClick_Slot() {
    using enum ClientLib::PlayerAutoMode;
    SOUND::PlayPelbrinSound("quest_ui_alarm_1");
    auto& play = *client().AutoPlay;
    // In a dungeon a tap switches: it stops a hero who is following and otherwise sets him to
    // AutoDungeon.
    if (quest_->baseClass->Idspace() == kDungeon) return play.Mode(play.IsFollowing() ? None : AutoDungeon);
    // The callback may run later, so it keeps its own quest and caption, whatever the slot shows
    // by then. The data is made inside it, so its 15 seconds begin only when it runs.
    GoOnWith(*quest_, IfAlive([quest = quest_->baseClass, caption = Caption()] { CheckLabelAndPlayAuto({quest, 0}, caption, true); }));
  }
  void BeginByItself(const AutoStartQuestData& quest) { CheckLabelAndPlayAuto(quest, Caption(), true); }
  // Goes by what the hero is doing now, not by the quest in the slot; if he is doing nothing,
  // there is no zone to ask about.
  void OnClick_QuestWarp() {
    if (const auto status = client().AutoProgressManager->CurrentAutoProgressStatus()) AskWarpToQuestZone(*status);
  }
  ACTIONS(OnClick_Slot, OnClick_QuestWarp)

 private:
  void Update() override {
    if (!quest_) return;
    const bool isPlayed = IsPlayed();
    SetActive(texture_actvie, isPlayed);
    const Str& zone = quest_->targetZone;
    const bool isElsewhere = !zone.empty() && zone != ZoneBuilder::ZoneClassName() && !client().IsDungeon();
    // The button is there only for a quest that is being played, whose zone is another one with a
    // found statue, and not inside dungeons.
    ShowWarp(isPlayed && canWarp_ && isElsewhere);
    // Title and colour are renewed only when the clock says so, unlike the marks above, which
    // follow in each frame.
    if (clock_.IsDue()) UpdateDist();
  }
  void UpdateDist() {
    const QuestColor& color = GetColor(quest_->baseClass.get());
    SetLabelText(label_title, GetQuestTitle(color, quest_->title, *quest_->baseClass));
    if (sprite_action) sprite_action->Tint = color.Tint;
  }

  // Three things must agree: the hero follows something, the selected quest is this one, and the
  // progress he is at is this one's. Ids are compared together with their idspace. The dungeon's
  // own aim has no selected quest, so there the mode of play is enough.
  bool IsPlayed() const {
    const IESClass& quest = *quest_->baseClass;
    if (quest.Idspace() == kDungeon)
      return client().AutoPlay->IsFollowing() || client().AutoPlay->Mode() == ClientLib::PlayerAutoMode::AutoDungeon;
    const auto& selected = questState().selectedQuest;
    if (!client().AutoPlay->IsFollowing() || !selected || selected->ClassId() != quest.ClassId() || selected->Idspace() != quest.Idspace())
      return false;
    const auto status = client().AutoProgressManager->CurrentAutoProgressStatus();
    return status && status->ProgressData->ProgressInfo == std::pair(quest.Idspace(), quest.ClassId());
  }
  void ShowWarp(bool isShown) {
    // Nothing is done unless the state changes, or the tutorial would be opened in every frame in
    // which the button is shown.
    if (!btn_warp || btn_warp->Active() == isShown) return;
    btn_warp->Active(isShown);
    if (isShown) OpenUI::Tutorial("QuestWarp");
  }

  Ref<UI::QuestInfo> quest_;
  DistanceClock clock_;
  bool canWarp_ = false;
};

// Chooses the quest for the slot whenever it's shown or quests change: in a dungeon that of the
// dungeon, elsewhere the current one. Meanwhile Update waits for a quest that is to start by
// itself and begins it once it can.
struct UIElement_Quest final : UIElement, Hears<UIEvent_UpdateQuests> {
  Use<Slot_Quest> SeletedQuest;
  FIELDS(SeletedQuest)

  void On(const UIEvent_UpdateQuests&) override { UpdateQuest(); }

 private:
  void OnShown() override {
    UpdateQuest();
    // Once the player is gone, the selected quest and the hints, which were his, are cleared. The
    // callback holds this, so OnHidden gives the subscription up.
    player_ = client().OnChangePlayer([this](const Ref<ClientLib::FieldObject>& player) {
      if (player) return;
      SetActive(SeletedQuest, false);
      questState().selectedQuest = nullptr;
      questState().QuestHint = {};
    });
  }
  void OnHidden() override { player_ = {}; }

  // A quest that is to start by itself (AutoStartQuest) is shown first. It may have yet to come, or have ended already.
  void Update() override {
    const AutoStartQuestData pending = questState().AutoStartQuest;
    // Not while a dialogue is open or in a dungeon. HasData also makes sure that there is a row,
    // so BaseClass has one to give below.
    if (questState().OpenDialogText || client().IsDungeon() || !pending.HasData()) return;
    const auto quest = pending.BaseClass();
    // Without a checker it is tried again in the next frame, until the time is up.
    if (!FindProgressChecker(client(), quest->Idspace(), quest->ClassId())) return;
    if (client().AutoPlay->IsFollowing()) {
      // Compared without the sign, as a step may have a negative id. If the hero is already at
      // this quest, there is nothing to start.
      if (std::abs(client().Quests->CurrentId()) == std::abs(quest->ClassId())) return;
      const auto& selected = questState().selectedQuest;  // playing that once more would end it
      if (!selected || selected->ClassId() != quest->ClassId()) CheckLabelAndPlayAuto(pending, SeletedQuest->Caption(), false);
    } else if (SeletedQuest->Shows(*quest)) {
      // The slot already shows the quest and the hero is free, so it begins without the list being
      // drawn again.
      return SeletedQuest->BeginByItself(pending);
    }
    // Asks for the list to be drawn anew: either the quest has just been started over another one,
    // or the slot doesn't show it yet. In the second case a later frame begins it.
    questState().IsUpdateQuestMsgList = {"Slot_Quest-Update", true, quest->ClassId(), quest->Idspace()};
  }

  void UpdateQuest() {
    if (!client().Player) return;
    const auto quest = client().IsDungeon() ? DungeonQuest() : CurrentQuest();
    if (quest && quest->baseClass) {
      SetActive(SeletedQuest, true);
      SeletedQuest->UpdateQuestInfo(quest);
      // This is the id of the quest that was found, even if the slot went on to show its child.
      questState().CurrentSelectedQuest = quest->baseClass->ClassId();
    } else if (client().IsDungeon() || (client().Quests->CurrentIdspace().empty() && client().Quests->Attached().empty())) {
      // Outside dungeons the slot is hidden only if there is no current quest and none attached.
      // Otherwise it keeps what it showed, for instance while the current quest can't be found in
      // the list.
      SetActive(SeletedQuest, false);
    }
    QueueHints();
  }

  static Ref<UI::QuestInfo> CurrentQuest() {
    const int32_t id = client().Quests->Current().classId;
    const Str idspace = client().Quests->CurrentIdspace();
    if (idspace.empty()) return nullptr;
    // Steps with a negative id are looked up by their checker and not in the list of quests.
    if (id < 0) {
      const auto step = GetProgressChecker(client(), idspace, id);
      return step ? QuestInfoOf(step.get()) : nullptr;
    }
    const auto quest = GetQuestInfoFromPlayQuestList(idspace, id);
    // If the quest has a local checker, the line is made from that, else the one from the list is
    // used.
    const auto step = quest ? TryGetLocalProgressChecker(*quest->baseClass) : nullptr;
    return step ? QuestInfoOf(step.get()) : quest;
  }

  // The player's quest there, else what the dungeon is about.
  static Ref<UI::QuestInfo> DungeonQuest() {
    // Only a quest of the category "Dungeon" whose zone is this very one counts.
    const auto quest = ClientLib::First(client().Quests->Attached(), [](const ProgressChecker& each) {
      return each.IdSpace() == "Quest" && Contains(each.Category(), "Dungeon") &&
             each.GetStringOrDefault("Zone") == ZoneBuilder::ZoneClassName();
    });
    if (!quest) return CreateDungeonAutoPlayQuestInfo();
    // QueueHints runs right after this and looks for the current quest, so it has to be set by
    // then.
    SetCurrQuest(client(), quest->ClassId(), quest->IdSpace());
    return GetQuestInfoFromPlayQuestList(quest->IdSpace(), quest->ClassId());
  }
  static Ref<UI::QuestInfo> CreateDungeonAutoPlayQuestInfo() {
    const int32_t id = client().CurrentFieldMap ? client().CurrentFieldMap->DungeonClassId : 0;
    const auto dungeon = GetClass("Dungeon", id), entrance = GetClass("DungeonEntranceInfo", id);
    if (!dungeon) return nullptr;
    // This row is in no table; it's made here so that the slot can show a dungeon like a quest.
    // Its id is the dungeon's with a minus, -12 for dungeon 12, and its idspace is how the slot
    // tells it apart.
    const auto row = Ref<IESClass>::New("Quest_Dungeon", dungeon->ClassName(), -id);
    row->CustomTableId = kDungeon;
    row->SetProperty("Name", entrance ? TextIn("DungeonCategory", dungeon->Category(), "Name") : IES::GetName(*dungeon));
    row->SetProperty("caption", entrance ? Text(1548, IES::GetName(*entrance), "") : dungeon->GetStringOrDefault("Description"));
    row->SetProperty("QuestType", "Kill");
    row->SetProperty("trigger", entrance ? entrance->GetStringOrDefault("BossInfo") : Str(""));
    // With a goal of 1 the slot shows neither count nor gauge.
    row->SetProperty("trigger_count", 1);
    return QuestInfoOf(Ref<ProgressChecker>::New(row, -1, Seq<Packet::Message::PKS_ZC_PROPERTY>{empty}, client()));
  }

  // A player who is at a quest for a while gets hints: "Wolves_Hint:60".
  static void QueueHints() {
    const auto quest = ClientLib::First(client().Quests->Attached(), [](const ProgressChecker& each) {
      return each.ClassId() == client().Quests->CurrentId() && each.IdSpace() == client().Quests->CurrentIdspace();
    });
    // This runs at each update, so a quest whose hints are queued already is passed over, or its
    // list would be made again each time.
    if (!quest || !quest->ContainsKey("Hint") || questState().QuestHint.lastQuest == quest->ClassName()) return;
    questState().QuestHint = {quest->ClassName(), quest->ClassName(), {}};
    for (const Str& hint : IES::GetStringArray(*quest, "Hint")) {
      // The example above gives the dialogue "Wolves_Hint" and 60 seconds.
      const auto [dialog, seconds] = Util::StringParserNew::ToStringInt(hint);
      questState().QuestHint.hintList.push_back({dialog, seconds});
    }
  }

  Subscription player_;
};
LAYOUT_CLASS(UIElement_Quest);

}  // namespace

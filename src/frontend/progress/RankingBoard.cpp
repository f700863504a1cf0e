// All rankings, and the board of each, with the places of its season.
#include <algorithm>

#include "client/Account/Achievements.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "frontend/assets/Icons.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Wait.h"
#include "frontend/progress/Rankings.h"
#include "frontend/rules/Seasons.h"
#include "frontend/windows/OpenMessages.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"

using IES::IESClass, IES::IESTableManager::GetByCategory;

namespace {

// Show sets every part of the row, on or off, so nothing stays from a family that the same row
// showed before.
struct Slot_Ranking final : Slot {
  Use<Sprite> sprite_rank;
  Use<GameObject> obj_myRank;
  Use<engine::Texture> tex_job;
  Use<Label> label_rank, label_familyName, label_charName, label_jobName, label_value;
  FIELDS(sprite_rank, obj_myRank, tex_job, label_rank, label_familyName, label_charName, label_jobName, label_value)

  void Show(const ViewModel::RankingInfoViewModel::RankInfo& rank, bool isMine) {
    constexpr const char* kMedals[] = {"icon_rank_1st", "icon_rank_2nd", "icon_rank_3rd"};
    // Places 1 to 3 get a picture instead of the number: place 2 takes kMedals[1] and an empty
    // label, while place 4 hides the sprite and writes 4. The lower bound also keeps a place of 0
    // from reading before the array.
    const bool hasMedal = rank.Rank >= 1 && rank.Rank <= 3;
    SetActive(sprite_rank, hasMedal);
    if (hasMedal && sprite_rank) sprite_rank->Name = kMedals[rank.Rank - 1];
    SetLabelText(label_rank, hasMedal ? Str("") : Format("{0}", rank.Rank));
    SetActive(obj_myRank, isMine);
    SetLabelText(label_familyName, rank.FamilyName);
    SetLabelText(label_charName, rank.CharName);
    SetLabelText(label_value, Grouped(rank.Point));
    // A job that the tables lack leaves the name blank and the icon hidden.
    const auto job = IES::IESTableManager::GetClass("Job", rank.JobId);
    SetLabelText(label_jobName, job ? IES::GetName(*job) : Str(""));
    SetActive(tex_job, !!job);
    if (job) SetJobIcon(tex_job, rank.JobId);
    // Kept for OnClick_UserInfo, which is called without arguments.
    family_ = rank.FamilyName;
  }
  void OnClick_UserInfo() { FamilyPopup(family_); }
  ACTIONS(OnClick_UserInfo)

 private:
  Str family_;
};

// The message brings the ranking's id, and OnShown finds its season and fills the classes and
// tabs. A chosen tab sets CurEventType, a chosen class CurSubKey, and both then ask for the
// player's own place. The answers come back as changes of MyRank, MyRankPoint and RankingSlots,
// which are drawn under CHANGES. Jump only notes where to scroll; DrawRanks does it once there are
// places.
struct UIElement_RankingInfo final : Follows<UIElement, ViewModel::RankingInfoViewModel>, Hears<RankingViewOpenMessage> {
  Use<GameObject> tabRoot, obj_DirectUIButton, obj_RewardInfoButton, obj_MyRankOn, obj_MyRankOff, obj_TopRankOn, obj_TopRankOff;
  Tabs grid_Tab;
  Use<engine::DropDown> listView_SubKey;
  Use<engine::Table> table_leftTop, table_rightDown;
  Use<Label> label_EndTime, label_Notice, label_myRank, label_myRankPoint, UILabel_RankingSlotEmpty;
  Rows<Slot_Ranking> Grid_RankingInfoSlot;
  Use<engine::ScrollView> scrollView_RankingInfo;
  FIELDS(tabRoot, obj_DirectUIButton, obj_RewardInfoButton, obj_MyRankOn, obj_MyRankOff, obj_TopRankOn, obj_TopRankOff, grid_Tab,
         listView_SubKey, table_leftTop, table_rightDown, label_EndTime, label_Notice, label_myRank, label_myRankPoint,
         UILabel_RankingSlotEmpty, Grid_RankingInfoSlot, scrollView_RankingInfo)

  CHANGES {
    DRAW(MyRank) SetLabelText(label_myRank, Format("{0}", vm->MyRank()));
    DRAW(MyRankPoint) SetLabelText(label_myRankPoint, Grouped(vm->MyRankPoint()));
    DRAW(RankingSlots) DrawRanks();
  }
  // OnShown looks up the ranking by ContentsId, so this has to come before it.
  void On(const RankingViewOpenMessage& message) override {
    caller_ = message.ContentName;
    vm->ContentsId = message.ContentsId;
  }

  void OnClick_ReqMyRanking() {
    // Jump goes first, so that the scroll flags are set before the places arrive and are drawn.
    Jump(TextId(1904), true);
    vm->LoadMine();
  }
  void OnClick_ReqTopRanking() {
    Jump(TextId(1905), false);
    // Begins anew at place 1 and drops what was loaded, whereas a drag past an end adds to it.
    vm->Load(1, true);
  }
  void OnClick_ShowRewardInfo() {
    Open("RankingRewardInfoPopup", RankingViewOpenMessage{caller_, vm->ContentsId}, {.HidesPrevious = false});
  }
  // To what the ranking is about.
  void OnClick_DirectUI() {
    // OnShown sets season_ only from a ranking that it found, so this check covers ranking_ below
    // as well.
    if (!season_) return;
    const Str way = ranking_->GetStringOrDefault("UIconnectType");
    // Checked before the window is closed, so that an unknown way leaves the player where he is.
    if (way != "MasterAchievement" && way != "Dungeon") return;
    UIGlobal::CloseWindow("UIWindow_ContentView", {.WithHooks = false, .IsForced = true});
    if (way == "MasterAchievement") {
      Open("MasterAchievement");
    } else {
      // The dungeon is an optional third part; without it the path ends at "RankingDungeon".
      Seq<Str> parts{"Challenge", "RankingDungeon"};
      if (const Str dungeon = season_->GetStringOrDefault("DungeonName"); !dungeon.empty()) parts.Add(dungeon);
      OpenUI::ShowDungeonGateway(parts);
    }
  }
  ACTIONS(OnClick_ReqMyRanking, OnClick_ReqTopRanking, OnClick_ShowRewardInfo, OnClick_DirectUI)

 private:
  void OnShown() override {
    // Emptied before the early return below, so that a ranking without a season doesn't show the
    // places of the one opened before.
    vm->RankingSlots({});
    ranking_ = FindRow("RankingCategory", vm->ContentsId);
    const auto season = ranking_ ? CalcLastStartedSeason(vm->ContentsId) : std::nullopt;
    // Each lookup needs the one before it: no ranking gives no season, and no season ends the
    // set-up here.
    season_ = season ? FindSeason(*ranking_, season->seasonIdx) : nullptr;
    if (!season_) return;
    // A drag past an end asks for those beyond it.
    Listen(scrollView_RankingInfo->OnDropped, [this] {
      const float past = scrollView_RankingInfo->PastEdge().y;
      const auto& ranks = vm->RankingSlots();
      // Dragged past with a positive value, it loads around the lowest place held, otherwise
      // around the highest. With places 11 to 20 that is a request for 11 or for 20. The false
      // keeps those already there, and an empty list has no end to go on from.
      if (past != 0 && !ranks.empty()) vm->Load(past > 0 ? ranks.begin()->first : ranks.rbegin()->first, false);
    });

    Broadcast(UIEvent_SetTopbarTitle{NameOfSeason(*season_)});
    const DateTime end = season->EndDateTime;
    SetLabelText(label_EndTime, ranking_->GetBoolOrDefault("EndDateVisible")
                                    ? Text(1958, end.Year(), end.Month(), end.Day(), end.Hour(), end.Minute())
                                    : Str(""));
    SetActive(label_Notice, ranking_->ClassName() == "OverAllPoint");
    SetActive(obj_RewardInfoButton, ranking_->GetBoolOrDefault("RewardPreviewVisible"));
    SetActive(obj_DirectUIButton, !ranking_->GetStringOrDefault("UIconnectType").empty());
    // Before the tabs, because a chosen tab loads at once with the CurSubKey that is set in here.
    FillClasses();
    table_leftTop->Reposition();
    table_rightDown->Reposition();

    const auto lists = ListsOf(*ranking_);
    // A single list needs no tabs to choose from, but it is still filled and chosen below, which
    // sets CurEventType.
    SetActive(tabRoot, lists.size() > 1);
    grid_Tab.Fill(lists, IfAlive([this](const Str& tab) {
                    vm->CurEventType = ListOf(tab);
                    OnClick_ReqMyRanking();
                  }));
    if (!lists.empty()) grid_Tab.Choose(lists[0].Key);
  }

  // Some rankings have a list for each class of heroes: the player's own comes first.
  void FillClasses() {
    const bool hasClasses = ranking_->GetBoolOrDefault("JobSortingVisible");
    SetActive(listView_SubKey, hasClasses);
    // Set back first, or a ranking without classes would be asked for with the class id of the
    // ranking shown before.
    vm->CurSubKey = "Default";
    if (!hasClasses) return;
    const IES::RowList classes = IES::IESTableManager::GetTable("PC")->Rows();
    listView_SubKey->Items.clear();
    for (const auto& row : classes) listView_SubKey->Items.push_back(NameOfClass(*row));
    for (const auto& row : classes) {
      const bool isOwn = client().Player && client().Player->ClassId() == row->ClassId();
      // The first row is always taken, as the choice for when there is no player or his class
      // isn't in the table. The player's own row, if it comes later, then overwrites it.
      if (!isOwn && row != classes[0]) continue;
      listView_SubKey->Value = NameOfClass(*row);
      vm->CurSubKey = Format("{0}", row->ClassId());
    }
    // The list gives back only the text chosen, so the row is found again by its name. Two classes
    // with the same name would both match, and the later one would count. The lambda holds its own
    // copy of the rows, since it runs long after this method has ended.
    Listen(listView_SubKey->OnChange, [this, classes] {
      for (const auto& row : classes)
        if (NameOfClass(*row) == listView_SubKey->Value) vm->CurSubKey = Format("{0}", row->ClassId());
      OnClick_ReqMyRanking();
    });
  }

  // Not again within two seconds.
  void Jump(int32_t text, bool isToMe) {
    // Stays set until DrawRanks has places to scroll through. Places added by a drag come without
    // it, so they don't move the view.
    hasToScroll_ = true;
    isToMe_ = isToMe;
    Toast(Text(text));
    AllowJumps(false);
    // IfAlive, because the screen may be gone before the two seconds are over.
    WaitFor(2).Then(IfAlive([this] { AllowJumps(true); }));
  }
  void AllowJumps(bool areAllowed) {
    // Index 0 shows the buttons that can be pressed, index 1 those that stand in for them during
    // the wait.
    ShowOnly(areAllowed ? 0 : 1, obj_MyRankOn, obj_MyRankOff);
    ShowOnly(areAllowed ? 0 : 1, obj_TopRankOn, obj_TopRankOff);
  }

  void DrawRanks() {
    const auto& ranks = vm->RankingSlots();
    // The map is ordered by place, so the rows come out in that order. A row is the player's own
    // if its key equals MyRank, which LoadMine sets before it asks for the list.
    Grid_RankingInfoSlot.Fill(ranks,
                              [this](Slot_Ranking& slot, const auto& place) { slot.Show(place.second, place.first == vm->MyRank()); });
    SetActive(UILabel_RankingSlotEmpty, ranks.empty());
    // The order of the two tests matters: an empty list returns before the exchange, so the wish
    // to scroll outlives the emptying in OnShown and is used up only by the first list with places
    // in it.
    if (ranks.empty() || !std::exchange(hasToScroll_, false)) return;
    scrollView_RankingInfo->ToStart();
    const int32_t first = ranks.begin()->first, last = ranks.rbegin()->first;
    // Down to the player's share of the way: with places 11 to 21 and his at 16, that is 5 of 10,
    // the middle. Shorter lists stay at the start, and the limit of 5 also rules out a division by
    // zero when there is one place.
    if (isToMe_ && last - first >= 5) scrollView_RankingInfo->Share(Share(vm->MyRank() - first, last - first));
  }

  ViewModel::UIContentName caller_{};
  Ptr<IESClass> ranking_, season_;
  bool hasToScroll_ = false, isToMe_ = false;
};
SCREEN(UIElement_RankingInfo, "Ranking_Info");

// Of its last season, to be taken.
bool HasRewards(int32_t ranking) {
  // One result not yet taken is enough; with no results at all the answer is false.
  return std::ranges::any_of(client().Achievements->ResultsOf(ranking), [](const auto& result) { return !result.isRewarded; });
}

struct Slot_RankingCategory final : Slot {
  Use<Label> label_CategoryName, label_Desc;
  Use<engine::Texture> texture_Character;
  FIELDS(label_CategoryName, label_Desc, texture_Character)

  Func<void()> Choose;
  // Choose has to be set as well before the row can be clicked, which the screen does as it fills
  // the grid.
  void Show(const IESClass& ranking) {
    SetLabelText(label_CategoryName, IES::GetName(ranking));
    SetLabelText(label_Desc, ranking.GetStringOrDefault("Description"));
    const Str picture = ranking.GetStringOrDefault("TextureName");
    SetActive(texture_Character, !picture.empty());
    if (!picture.empty()) RequestTexture("ui/ranking/", picture, texture_Character);
  }
  void OnClick_Category() { Choose(); }
  ACTIONS(OnClick_Category)
};

// A ranking is reached by a click on its row, or by a message or shortcut that leaves its id in
// wanted_ for Update to take up. Both ways end in Select.
struct UIElement_RankingView final : UIElement, Hears<RankingViewOpenMessage>, Hears<UIEvent_Shortcut> {
  Rows<Slot_RankingCategory> grid_Category;
  Use<engine::ScrollView> scrollView_Category;
  FIELDS(grid_Category, scrollView_Category)

  UIElement_RankingView() {
    UIContentName = ViewModel::UIContentName::Ranking;
    ContentManager = "Rank";
    tutorialType = Tutorial::Rank;
    OpenBannerKey = "21";
  }
  void On(const RankingViewOpenMessage& message) override { wanted_ = message.ContentsId; }
  void On(const UIEvent_Shortcut& event) override {
    // Shortcuts are broadcast with the name of the element they are for, so those for others are
    // passed over. An empty one has no last part to read below.
    if (event.TargetElementName != Object().Name || event.Shortcut.empty()) return;
    // The last part names the ranking; one that isn't in the table leaves wanted_ as it was.
    if (const auto ranking = FindRow("RankingCategory", event.Shortcut[event.Shortcut.size() - 1])) wanted_ = ranking->ClassId();
  }

 private:
  void OnShown() override {
    grid_Category.Fill(GetByCategory("RankingCategory", "RankingCategory"), [this](Slot_RankingCategory& slot, const auto& ranking) {
      // The id is copied into the lambda, which runs only at a click, when the loop's reference is
      // gone.
      slot.Choose = IfAlive([this, id = ranking->ClassId()] { Select(id); });
      slot.Show(*ranking);
    });
    scrollView_Category->ToStart();
  }
  // Only now is this screen open itself.
  void Update() override {
    // Taken out and set to 0 in one step, so that a wish is tried once and not again at each
    // Update. An id that matches no row is dropped without a word.
    const int32_t wanted = std::exchange(wanted_, 0);
    for (const auto& ranking : GetByCategory("RankingCategory", "RankingCategory"))
      if (ranking->ClassId() == wanted) return Select(wanted);
  }

  void Select(int32_t id) {
    const auto season = CalcLastStartedSeason(id);
    // With no season started there is neither a board nor a reward to show, so nothing opens.
    if (!season) return Logger::Log::Warn("RankingView", "Current Season Ranking Not Found!");
    const RankingViewOpenMessage message{ViewModel::UIContentName::Ranking, id};
    if (season->IsCurrentSeason) Open("Ranking_Info", message);
    // Asked whether the season is running or not: what was won can still be taken when the board
    // itself stays shut. It comes after the board, which it leaves in view.
    if (HasRewards(id)) Open("RankingRewardPopup", message, {.HidesPrevious = false});
    if (!season->IsCurrentSeason) Warn(Text(2159));
  }

  // 0 if nothing is wanted.
  int32_t wanted_ = 0;
};
SCREEN(UIElement_RankingView, "Ranking");

}  // namespace

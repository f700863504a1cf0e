// The list of all quests: those that the player has, and those that he could begin.
#pragma once

#include "frontend/kit/ViewModelBase.h"
#include "frontend/quests/QuestRewards.h"

namespace ClientLib {
class ProgressChecker;
struct QuestRecord;
}  // namespace ClientLib

namespace ViewModel {

struct QuestListSlotViewModel final : ViewModelBase {
  QuestListSlotViewModel(const Ref<IES::IESClass>& quest, const Str& pin, bool isPinned);

  const Ref<IES::IESClass> baseClass;
  const Str Pin;  // the name under which it is pinned: all quests of a group have that of their first one
  Str Title, QuestType;
  bool Started = false;
  PROP(bool, Bookmark, IfChanged)
  PROP(bool, Selected, IfChanged)

  Func<void()> OnClicked_Select;
  void OnBookMarkChanged();
  void SetBookmark(bool isPinned);  // also for the field
};

struct QuestListViewModel final : ViewModelBase {
  PROP(Seq<Ref<QuestListSlotViewModel>>, QuestSlotVMs, Always)
  PROP(Ref<QuestListSlotViewModel>, SelectedQuest, Always)
  PROP(Str, BookmarkTip, IfChanged)

  // Of the selected one.
  struct {
    Str Title, Description, Difficulty, RecommendLv, Zone, Tip;
    bool ShowCancelButton = false;
    Rewards rewards;
  } Detail;

  // "Main", "Sub", "Craft" or "Job"; side quests are listed by their episode.
  Str CurrentCategory;
  int32_t CurSubTabValue = 1;
  void ChangeCategory(const Str& category);
  void ChangeEpisode(int32_t episode);
  int32_t GetSubTabFilterValue() const;  // the one to begin with
  void Forget() { LastSelectedSubTabValue = CurSubTabValue = 1; }

  static Str CategoryOf(const IES::IESClass& quest);
  void UpdateQuests();
  bool SelectQuest(const Str& name);  // false: it isn't listed
  void ReqStartQuest();
  void AutoPlayQuest();
  void RemoveQuest();
  void QuestZone();

 private:
  using IsListed = bool (*)(const QuestListViewModel& list, const ClientLib::ProgressChecker& quest);
  using IsOpen = bool (*)(const QuestListViewModel& list, const IES::IESClass& quest);
  struct Tab {
    const char* Category;
    IsListed Has;   // of the quests that the player has
    IsOpen Offers;  // of the others; null: none
    bool IsOneOfGroup;
  };
  static const Tab kTabs[];

  void InitBookmarkTip();
  void Select(const Ref<QuestListSlotViewModel>& slot);
  void UpdateQuestInfo();

  int32_t LastSelectedSubTabValue = 1;
};

}  // namespace ViewModel

// The end of an episode: its chapters light up one after the other, with what each has brought. Rows of "Episode".
#include "frontend/quests/EpisodePopup.h"

#include <algorithm>

#include "client/Quests/QuestLog.h"
#include "client/Session/Client.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Tween.h"
#include "engine/Ui/Effects.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Tables.h"
#include "frontend/shop/RewardSlots.h"

using engine::Tween;

namespace {

struct ChapterSlot final : Slot {
  Use<Label> Label_Chapter, Label_Title;
  Use<GameObject> BGLine, ChapterOn;
  Use<engine::Bar> AchieveLine;
  Use<engine::Clip> SpriteComplete;
  Rows<Slot_EpisodeReward> SpriteTable;
  FIELDS(Label_Chapter, Label_Title, BGLine, ChapterOn, AchieveLine, SpriteComplete, SpriteTable)

  void Init(const IES::IESClass& chapter, int32_t place, bool isLast) {
    const bool isCleared = client().Quests->IsCompleted(chapter.GetStringOrDefault("ClearQuest"));
    SetLabelText(Label_Chapter, Format("{0}{1}", Text(1732), chapter.GetStringOrDefault("Chapter")));
    SetLabelText(Label_Title, chapter.GetStringOrDefault("ChapterName"));
    SetActive(ChapterOn, isCleared);
    SetActive(BGLine, !isLast);
    SetActive(AchieveLine, place > 0);
    IES::RowList items{empty};
    for (const Str& name : IES::GetStringArray(chapter, "RewardItem"))
      if (const auto item = FindRow("Item", name)) items.Add(item);
    SpriteTable.Fill(items, [&](Slot_EpisodeReward& slot, const Ptr<IES::IESClass>& item) { slot.Init(item->ClassName(), isCleared); });
    left_ = kFill * static_cast<float>(place + 1);
    SetActive(SpriteComplete, place == 0);
    Update();
  }

 private:
  static constexpr float kFill = 0.4f;  // seconds that a line takes
  void Update() override {
    AchieveLine->Fill = std::clamp(1 - left_ / kFill, 0.f, 1.f);
    if (left_ <= 0) return;
    left_ -= engine::Time::deltaTime();
    if (left_ > 0 || SpriteComplete->Object().Active()) return;
    SetActive(SpriteComplete, true);
    SpriteComplete->Play();
  }
  float left_ = 0;
};

struct UIElement_EpisodePopup final : SystemPopup {
  static constexpr Place kPlace{.Name = "EpisodePopup", .Depth = 2005};
  Use<Label> Label_EpisodeName1, Label_EpisodeName2;
  Rows<ChapterSlot> Grid_Chapter;
  FIELDS(Label_EpisodeName1, Label_EpisodeName2, Grid_Chapter)

  void Init(const IES::RowList& chapters) {
    SetLabelText(Label_EpisodeName1, Format("{0} {1}", Text(917), chapters[0]->GetStringOrDefault("Episode")));
    SetLabelText(Label_EpisodeName2, chapters[0]->GetStringOrDefault("EpisodeName"));
    Show();
    int32_t place = 0;
    Grid_Chapter.Fill(chapters, [&](ChapterSlot& slot, const Ptr<IES::IESClass>& chapter) {
      slot.Init(*chapter, place, place + 1 == std::ssize(chapters));
      ++place;
    });
  }
  void OnClick_Exit() { Close(); }
  ACTIONS(OnClick_Exit)
};

engine::Live<UIElement_EpisodePopup> current;

}  // namespace

void kit::EpisodePopup(const Str& episode) {
  const IES::RowList chapters = IES::IESTableManager::GetByCategory("Episode", episode);
  if (chapters.empty()) return;
  current = &Popup<UIElement_EpisodePopup>();
  current->Init(chapters);
}
bool IsEpisodePopupOpen() { return current && current->IsActive(); }

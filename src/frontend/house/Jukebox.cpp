// The music of the house: that of the places where the family has been, and some more.
#include <algorithm>

#include "client/Account/ClientPlayWikiMgr.h"
#include "client/Session/Client.h"
#include "data/IES/IESTable.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Tabs.h"
#include "frontend/quests/HudQuests.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"

using IES::IESTableManager::GetByCategory, IES::IESTableManager::GetClass;

namespace {

// Lets the player choose the music of the house from tabs that are unlocked by quests. Choosing a
// tab gathers its tracks from the tables and draws them; a confirmed track goes as an event to the
// house's window, which stores and plays it. The screen keeps the chosen tab, its tracks and the
// name of the track that plays, and redraws its rows when one of them changes.
constexpr char kLogger[] = "BarrackJukeboxViewModelExtension";

struct Track {
  Str Name, Title;
  float Volume = 1;
};

// A track without a title goes by its name. Volumes are percentages in the table: 45 becomes .45,
// and without a row or a value it is 90, thus .9.
Track TrackOf(const Str& name, Ptr<const IES::IESClass> played) {
  const auto row = GetClass("Music", name);
  const Str title = row ? IES::GetName(*row, "Title") : Str("");
  return {name, title.empty() ? name : title, static_cast<float>(played ? played->GetIntOrDefault("Volume", 90) : 90) / 100};
}

// The music of an episode's zones.
std::vector<Track> TracksOfEpisode(const Str& episode) {
  std::vector<Track> tracks;
  for (const auto& part : GetByCategory("Episode", episode)) {
    const auto zone = GetClass("Zone", part->ClassName());
    if (!zone) continue;
    const Str list = zone->GetStringOrDefault("BgmPlayList");
    // The missing list is only logged; the other zones of the episode still add their tracks.
    if (list.empty()) Logger::Log::Error(kLogger, "Not Found BgmPlayList _ {0}", zone->ClassName());
    for (const auto& played : GetByCategory("MusicPlayList", list)) {
      const Str name = played->GetStringOrDefault("MusicName");
      // Zones may share music. The first row with a name decides the volume, and later ones are
      // skipped.
      if (!name.empty() && std::ranges::find(tracks, name, &Track::Name) == tracks.end()) tracks.push_back(TrackOf(name, played));
    }
  }
  return tracks;
}
std::vector<Track> TracksOf(const IES::IESClass& tab) {
  if (tab.GetStringOrDefault("Type") == "Episode") return TracksOfEpisode(tab.ClassName());
  std::vector<Track> tracks;
  for (const Str& name : IES::GetStringArray(tab, "PlayList")) {
    Ptr<const IES::IESClass> played;
    // Takes the first row with this name, for its volume alone; if there is none, TrackOf uses the
    // default.
    for (const auto& row : IES::IESTableManager::GetTable("MusicPlayList")->Rows())
      if (!played && row->GetStringOrDefault("MusicName") == name) played = row.get();
    // Unlike the music of an episode, a name must have a row in "Music" here to be listed.
    if (GetClass("Music", name) && std::ranges::find(tracks, name, &Track::Name) == tracks.end()) tracks.push_back(TrackOf(name, played));
  }
  return tracks;
}

// "name:volume" of the one that plays; nothing for the usual music.
Str PlayedNow() {
  const Str stored = ClientLib::Globals::Stowlet().GetString(Stowlet::EKeyType::Account, "BarrackJukeBox");
  // "abc:0.900" gives "abc". Without a colon, find returns a huge number, and min brings it down
  // to the whole length.
  return stored.view().substr(0, std::min(stored.view().find(':'), stored.size()));
}

struct UISlot_BarrackJukebox final : Slot {
  Use<GameObject> Obj_Selected;
  Use<Label> Label_MusicName;
  FIELDS(Obj_Selected, Label_MusicName)

  Func<void()> Play;
  void OnClick_BGMPlay() { Play(); }
  ACTIONS(OnClick_BGMPlay)
};

}  // namespace

struct UIElement_BarrackJukebox final : UIElement {
  Rows<UISlot_ContentTabView> TabGrid;
  Rows<UISlot_BarrackJukebox> SlotGrid;
  Use<engine::ScrollView> TabScrollView, SlotScrollView;
  Use<Label> UILabel_SelectedEpisodeName;
  FIELDS(TabGrid, SlotGrid, TabScrollView, SlotScrollView, UILabel_SelectedEpisodeName)

  void OnShown() override {
    // Forgotten on each opening, so that the loop below chooses the first unlocked tab again.
    tab_ = nullptr;
    played_ = PlayedNow();
    for (const auto& tab : Tabs())
      if (!tab_ && IsUnlocked(*tab)) Choose(tab);
    DrawTabs();
  }
  void OnClick_ResetMusic() {
    // An empty track has an empty name, which the house's window takes as the wish for its usual
    // music.
    Ask(Text(1990), Text(311), [this] { Play({}); });
  }
  void OnClick_CloseSelf() { Close(); }
  ACTIONS(OnClick_ResetMusic, OnClick_CloseSelf)

 private:
  static IES::RowList Tabs() {
    const auto table = IES::IESTableManager::GetTable("Jukebox");
    IES::RowList tabs{empty};
    if (table)
      for (const auto& row : table->Rows()) tabs.Add(row.get());
    return tabs;
  }
  // One of the quests in "UnlockQuest" is enough.
  static bool IsUnlocked(const IES::IESClass& tab) {
    const Seq<Str> quests = IES::GetStringArray(tab, "UnlockQuest");
    // A tab that names no quests is open to everyone.
    return quests.empty() || std::ranges::any_of(quests, [](const Str& quest) { return client().PlayWikiMgr->IsFind("QuestWiki", quest); });
  }
  static Str WhyLocked(const IES::IESClass& tab) {
    std::string captions;
    for (const Str& name : IES::GetStringArray(tab, "UnlockQuest"))
      if (const auto quest = GetClass("Quest", name)) {
        // Puts a comma between captions but not before the first; names without a row in "Quest"
        // are left out.
        if (!captions.empty()) captions += ',';
        captions += GetQuestFormattedCaption(*quest).Caption;
      }
    return Format("{0}\n{1} : {2}", Text(691), Text(771), captions);
  }

  void DrawTabs() {
    TabGrid.Fill(Tabs(), [this](UISlot_ContentTabView& slot, Ptr<IES::IESClass> tab) {
      for (const auto* label : {&slot.ActiveTabName, &slot.DeActiveTabName, &slot.LockTabName}) SetLabelText(*label, IES::GetName(*tab));
      // Shows one of three looks: 0 the chosen tab, 1 one that can be chosen, 2 a locked one.
      ShowOnly(tab == tab_ ? 0 : IsUnlocked(*tab) ? 1 : 2, slot.ActiveObj, slot.DeActiveObj, slot.LockObj);
      slot.Choose = [this, tab] {
        if (tab == tab_) return;
        // A locked tab can still be clicked, but it only explains which quests open it.
        if (!IsUnlocked(*tab)) return Confirm(WhyLocked(*tab));
        Choose(tab);
        DrawTabs();
      };
    });
  }
  void Choose(Ptr<IES::IESClass> tab) {
    tab_ = tab;
    // The "Etc" tab carries its own name, the others take theirs from the "EpisodeId" row of the
    // same class name.
    const auto row = tab->ClassName() == "Etc" ? tab : GetClass("EpisodeId", tab->ClassName());
    SetLabelText(UILabel_SelectedEpisodeName, row ? IES::GetName(*row) : Str(""));
    tracks_ = TracksOf(*tab);
    DrawTracks();
    // The new list may be shorter, so the old scroll position isn't kept.
    SlotScrollView->ToStart();
  }
  void DrawTracks() {
    SlotGrid.Fill(tracks_, [this](UISlot_BarrackJukebox& slot, const Track& track) {
      SetLabelText(slot.Label_MusicName, track.Title);
      SetActive(slot.Obj_Selected, track.Name == played_);
      // The track is copied into both functions, as the answer comes later and tracks_ may have
      // been replaced by then.
      slot.Play = [this, track] { Ask(Format("{0}\n\n{1}", track.Title, Text(1935)), Text(311), [this, track] { Play(track); }); };
    });
  }
  void Play(const Track& track) {
    SendTo("UIWindow_BarrackMain", UIEvent_PlayMusic{track.Name, track.Volume});
    // Noted here as well, so that the mark moves to the new track at once without reading the
    // stored choice again.
    played_ = track.Name;
    DrawTracks();
  }

  Ptr<IES::IESClass> tab_;
  std::vector<Track> tracks_;
  Str played_;
};
SCREEN(UIElement_BarrackJukebox, "BarrackJukeBox", "UIWindow_BarrackMain");

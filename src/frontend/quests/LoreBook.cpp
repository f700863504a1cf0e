#include "frontend/quests/LoreBook.h"

#include <algorithm>

#include "base/Text.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/Client.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Device/Device.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Text.h"
#include "frontend/tools/DebugOverlays.h"

namespace ViewModel {

using IES::IESClass, IES::IESTableManager::GetByCategory, IES::IESTableManager::GetClass, IES::IESTableManager::GetTable;

namespace {

constexpr const char* kTable = "Revelation";
constexpr char kInk[] = "[4a4a4a]", kKnown[] = "[009c2a]", kFaded[] = "[978B7D]", kBrown[] = "[68563D]";

bool IsDone(const Str& quest) { return GameManager::DebugModeRevelationCheat || client().Quests->IsCompleted(quest); }

// The first slot is chosen at once. A slot that is clicked stays marked.
template <class Select>
LoreSlots SlotsOf(const IES::RowList& rows, Select select) {
  LoreSlots slots{empty};
  for (const auto& row : rows) {
    const auto& slot = slots.Add(Ref<LoreSlotViewModel>::New());
    slot->ClassName = row->ClassName();
    slot->TitleName = IES::GetName(*row);
  }
  // The slots are shown together, and go together.
  std::vector<LoreSlotViewModel*> all;
  for (const auto& slot : slots) all.push_back(slot.get());
  for (LoreSlotViewModel* chosen : all)
    chosen->Select = [=]() mutable {
      for (LoreSlotViewModel* each : all) each->Click(each == chosen);
      select(chosen->ClassName);
    };
  return slots;
}

// Some words of it are only known once a quest is done: "{0} lived here."
Str StoryOf(const IESClass& row) {
  const Str story = row.GetStringOrDefault("Story");
  const bool isOfEpisode = Contains(row.ClassName(), "EpisodeStory");
  Seq<Str> words = isOfEpisode ? Seq<Str>{row.GetStringOrDefault("Keyword")} : IES::GetStringArray(row, "Keywords");
  const Seq<Str> quests = isOfEpisode ? Seq<Str>{row.GetStringOrDefault("UnlockKey")} : IES::GetStringArray(row, "UnlockKeys");
  std::string text(story);
  for (int32_t i = 0; words.size() == quests.size() && i < std::ssize(words); ++i) {
    const bool isKnown = IsDone(quests[i]);
    const Str word = isKnown ? words[i] : Text(isOfEpisode ? 1768 : 1767);
    text = Replace(text, Format("{{{0}}}", i), Format("{0}{1}{2}", isOfEpisode ? (isKnown ? "" : kFaded) : kKnown, word, kInk));
  }
  return Format("{0}{1}", kInk, text);
}

}  // namespace

LoreSlots Revelations(const Func<void(const Str& revelation)>& show) {
  IES::RowList rows{empty};
  for (const auto& row : GetByCategory(kTable, "Revelation"))
    if (GetClass("jq4DialogData", row->ClassName())) rows.Add(row);
  const LoreSlots slots = SlotsOf(rows, show);
  for (int32_t i = 0; i < std::ssize(slots); ++i) {
    const Str quest = rows[i]->GetStringOrDefault("UnlockKey");
    slots[i]->IsLock = !quest.empty() && !IsDone(quest);
    slots[i]->TexturePath = rows[i]->GetStringOrDefault("TexturePath");
  }
  return slots;
}

// Episodes, their lands, and what happened there.

void EpisodeBookViewModel::Init() {
  IES::RowList rows{empty};
  for (const auto& row : GetByCategory(kTable, "EpisodeTab"))
    if (IsDone(row->GetStringOrDefault("UnlockKey")) && !GetByCategory(kTable, row->ClassName()).empty()) rows.Add(row);
  ZoneSlotVmList(LoreSlots{empty});
  ZoneStory("");
  EpisodeTabVmList(SlotsOf(rows, IfAlive([this](const Str& episode) { SelectEpisode(episode); })));
  if (!rows.empty()) EpisodeTabVmList()[0]->Select();
}
void EpisodeBookViewModel::SelectEpisode(const Str& episode) {
  const LoreSlots zones =
      SlotsOf(GetByCategory(kTable, episode), IfAlive([this](const Str& zone) { ZoneStory(StoryOf(*GetClass(kTable, zone))); }));
  ZoneSlotVmList(zones);
  if (!zones.empty()) zones[0]->Select();
}

// Words, by what they are about.

void GlossaryBookViewModel::Init() {
  IES::RowList rows{empty};
  const auto tags = GetTable("GlossaryTag");
  for (const auto& row : tags ? tags->Rows() : IES::RowList())
    if (row->GetBoolOrDefault("Enable")) rows.Add(row);
  WordVmList(LoreSlots{empty});
  TagTabVmList(SlotsOf(rows, IfAlive([this](const Str& tag) { SelectTag(tag); })));
  if (!rows.empty()) TagTabVmList()[0]->Select();
}
void GlossaryBookViewModel::SelectTag(const Str& tag) {
  std::vector<Ref<LoreSlotViewModel>> words;
  const auto glossary = GetTable("Glossary");
  for (const auto& row : glossary ? glossary->Rows() : IES::RowList()) {
    const Seq<Str> tags = IES::GetStringArray(*row, "Tag");
    if (!row->GetBoolOrDefault("Enable") || tags.empty() || !(tag == "tag_All" || tags.Contains(tag))) continue;
    auto& word = *words.emplace_back(Ref<LoreSlotViewModel>::New());
    word.TitleName = IES::GetName(*row);
    word.Description = Format("{0}{1}", kBrown, Replace(row->GetStringOrDefault("Description"), "{0}", word.TitleName));
    word.Select = [&word] { word.Click(!word.Click()); };
  }
  std::ranges::stable_sort(words,
                           [](const auto& a, const auto& b) { return engine::Device::CompareTexts(a->TitleName, b->TitleName) < 0; });
  LoreSlots sorted{empty};
  for (const auto& word : words) sorted.Add(word);
  WordVmList(sorted);
}

}  // namespace ViewModel

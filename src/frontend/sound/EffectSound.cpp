/*
 * Keeps a list of sounds for each effect, read from a table, and plays them in time with the
 * effect. GetSoundList fills the lists from the table, AddSoundInfo, RemoveSoundInfo and Delete
 * change them in memory, and Save replaces the table's rows with them. Save writes nothing but
 * these lists, so they have to be read before it is called. An EffectSound fetches its list in its
 * first Update and from then on compares how many plays were due before and are due now.
 */
#include "frontend/sound/EffectSound.h"

#include <filesystem>

#include "base/Format.h"
#include "base/ProjectDir.h"
#include "data/IES/IESTableManager.h"
#include "frontend/sound/RuntimeManager.h"
#include "frontend/tools/EffectStudio.h"

using IES::IESClass, IES::IESTable;
namespace Tables = IES::IESTableManager;
namespace RuntimeManager = PELBRINZelkor::RuntimeManager;

namespace ovkEffect {
namespace SoundManager {

Str EffectSoundFilePath = Format("{0}/content/clientlib/load_when_boot/ies/EffectSound.xml", ProjectDir);

namespace {

constexpr const char* kTable = "EffectSound";
OrderedMap<Str, Ref<SoundList>> lists;
// Tells whether the lists still belong to the current table. The reference keeps the old table
// alive, so a new one can't turn up at the same address and pass for it.
Ref<IESTable> source;  // of the lists

Ptr<IESTable> MakeTable() {
  const auto table = Tables::CreateTable(kTable);
  table->FileName = EffectSoundFilePath;
  Tables::AddTable(table);
  return Tables::GetTable(kTable);
}

// Null without one. Only the developers' tool reads it by itself.
Ptr<IESTable> FindTable() {
  if (Tables::Contains(kTable)) return Tables::GetTable(kTable);
  if (!EffectStudio::Globals::enabled) return nullptr;
  // A file that is missing or can't be parsed gives an empty table, so the tool has one to fill
  // either way.
  return std::filesystem::exists(std::string(EffectSoundFilePath)) && Tables::Parse(EffectSoundFilePath) ? Tables::GetTable(kTable)
                                                                                                         : MakeTable();
}

void Read(const IESTable& table, const Str& effect) {
  // Returns before lists gets an entry, so that GetSoundList gives null for an effect without
  // rows.
  if (!table.HasCategory(effect)) return;
  Ref<SoundList>& list = lists[effect];
  if (!list) list = Ref<SoundList>::New();
  // The list object stays and only its content is replaced, so each EffectSound that holds it gets
  // the new rows.
  list->infoList.clear();
  for (const Ptr<IESClass> row : table.GetByCategory(effect))
    list->infoList.push_back({.time = static_cast<float>(row->GetOrDefault("Time")),
                              .name = row->GetStringOrDefault("Sound"),
                              .volume = static_cast<float>(row->GetOrDefault("Volume")),
                              .loop = row->GetIntOrDefault("Loop", 1),
                              .interval = static_cast<float>(row->GetOrDefault("Interval", 1))});
}

void Load(const Str& effect) {
  const auto table = FindTable();
  if (table.get() != source.get()) lists.clear(), source = table;
  if (!table) return;
  // The first call reads all effects, not just the one asked for, because Save writes out the
  // lists as a whole. Later calls read only this effect anew, and its rows in the table replace
  // changes that aren't saved yet.
  if (!lists.empty()) return Read(*table, effect);
  for (const Str& each : table->GetCategoryList()) Read(*table, each);
}

}  // namespace

Ref<SoundList> GetSoundList(const Str& effect) {
  if (effect.empty()) return {};
  Load(effect);
  const auto* list = lists.Find(effect);
  return list ? *list : Ref<SoundList>();
}

Ref<SoundList> AddSoundInfo(const Str& effect) {
  if (effect.empty()) return {};
  // Loads only if there are no lists at all: otherwise Load would read this effect's rows again
  // and drop entries added since the last Save.
  if (lists.empty()) Load(effect);
  Ref<SoundList>& list = lists[effect];
  if (!list) list = Ref<SoundList>::New();
  list->infoList.push_back({});
  return list;
}
void RemoveSoundInfo(const Str& effect, int32_t index) {
  const auto* list = lists.Find(effect);
  if (list && index >= 0 && static_cast<size_t>(index) < (*list)->infoList.size())
    (*list)->infoList.erase((*list)->infoList.begin() + index);
}
// The table keeps its rows until Save; a GetSoundList for this effect before that brings the list
// back.
void Delete(const Str& effect) { lists.Remove(effect); }

bool Save() {
  if (!EffectStudio::Globals::enabled) return false;
  const auto table = Tables::Contains(kTable) ? Tables::GetTable(kTable) : MakeTable();
  // Goes over a row list of its own, since RemoveClass changes the table's while the loop runs.
  for (const Ptr<IESClass> row : IES::RowList(table->Rows())) table->RemoveClass(row->ClassId());
  for (const auto& [effect, list] : lists)
    for (const SoundInfo& sound : list->infoList) {
      const auto row = Ref<IESClass>::New(effect, Str(), table->LastClassId + 1);
      row->SetProperty("Time", static_cast<double>(sound.time));
      row->SetProperty("Sound", sound.name);
      row->SetProperty("Volume", static_cast<double>(sound.volume));
      row->SetProperty("Loop", static_cast<double>(sound.loop));
      row->SetProperty("Interval", static_cast<double>(sound.interval));
      if (!table->AddClass(row)) return false;
    }
  return table->Save(IESTable::SaveSettings{});
}

}  // namespace SoundManager

namespace {

// By then.
int32_t Plays(const SoundInfo& sound, float time) {
  // Counts the starts due up to this time. With a start at 2, an interval of 0.5 and loop 0, at
  // 3.2 there are 2.4 rounds and so 3 plays: at 2, 2.5 and 3. With loop 2 it stays at 2.
  if (time < sound.time) return 0;
  // Also keeps an interval of 0 out of the division below.
  if (sound.loop < 0 || sound.loop == 1 || sound.interval <= 0) return 1;
  const float rounds = (time - sound.time) / sound.interval;
  // A float too large for int32_t has no defined conversion, hence the bound.
  const int32_t plays = rounds < 1e6f ? 1 + static_cast<int32_t>(rounds) : 1;
  return sound.loop == 0 ? plays : std::min(plays, sound.loop);
}

}  // namespace

void EffectSound::OnEnable() {
  // With -1 nothing was due before, so a sound at time 0 is started by the first Update.
  now_ = 0, before_ = -1;
  // A list found earlier is kept; if there was none, the next Update asks once more.
  isStopped_ = false, hasAsked_ = soundList_ != nullptr;
}

void EffectSound::Stop(bool immediate) {
  isStopped_ |= !sounds_.empty();
  for (const int32_t sound : sounds_) RuntimeManager::Stop(sound, immediate);
  sounds_.clear();
}

void EffectSound::Update() {
  if (isStopped_ || effectName.empty()) return;
  if (!hasAsked_) soundList_ = SoundManager::GetSoundList(effectName), hasAsked_ = true;
  if (!soundList_) return;
  now_ += engine::Time::deltaTime();
  const engine::Vector3 place = Object().Position();
  for (const SoundInfo& sound : soundList_->infoList) {
    // If a long frame passes several starts of one sound, it is still played only once.
    if (sound.name.empty() || Plays(sound, now_) <= Plays(sound, before_)) continue;
    // Drops the handles that have ended, so a sound that repeats doesn't make the list grow
    // without end.
    std::erase_if(sounds_, [](int32_t old) { return !RuntimeManager::IsPlaying(old); });
    const int32_t handle = RuntimeManager::PlayOneShot(sound.name, RuntimeManager::kAllListeners, place, sound.volume);
    if (handle >= 0) sounds_.push_back(handle);
  }
  before_ = now_;
  for (const int32_t sound : sounds_) RuntimeManager::SetSoundLocation(sound, place);
}

}  // namespace ovkEffect

/*
 * Plays groups of music tracks on numbered layers, where a layer that starts pauses those below
 * it. The public functions pick a MusicLayer; its PlayMusicGroup chooses the track and PlayMusic
 * starts it, or puts it into loading until its bank is there. UpdateMusic has to be called
 * regularly, since it starts such waiting tracks, goes on to the next one when a track ends and
 * unloads banks no longer used. All layers share musicGroups and the queue of banks to unload.
 */
#include "frontend/sound/Music.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numeric>
#include <utility>

#include "base/Format.h"
#include "base/OrderedMap.h"
#include "data/IES/IESClass.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Util/RAND.h"
#include "frontend/sound/BankLoader.h"
#include "frontend/sound/RuntimeManager.h"
#include "frontend/sound/SoundManager.h"

namespace SOUND {
namespace {

namespace RuntimeManager = PELBRINZelkor::RuntimeManager;

constexpr float kSecondsPerUnload = 5, kSecondsAfterFailure = 1;

OrderedMap<Str, MusicGroupInfo> musicGroups;
std::vector<Str> unloadBankNames;
float removeTime = 0;

// Whole hours drop out: 3725042 milliseconds give "02:05:042".
std::string TimeText(int32_t milliseconds) {
  return Format("{0:00}:{1:00}:{2:000}", milliseconds / 60000 % 60, milliseconds / 1000 % 60, milliseconds % 1000);
}
// Only puts the bank in the queue, once; UnloadBanks decides later whether it really goes.
void UnloadSoundBank(const Str& bank) {
  if (!bank.empty() && std::find(unloadBankNames.begin(), unloadBankNames.end(), bank) == unloadBankNames.end())
    unloadBankNames.push_back(bank);
}

// The index counts in playing order: with randomIndices {2, 0, 1}, index 0 means the list's third
// track.
struct MusicGroup {
  Str name = {};
  int32_t index = 0, timeline = 0;          // which track, and how many milliseconds into it
  std::vector<int32_t> randomIndices = {};  // the tracks' shuffled order; empty: as they stand
};

// playing has a name as soon as a group is chosen, even while its track still waits in loading for
// the bank. A handle of -1 means that no sound was started.
struct MusicLayer {
  int32_t handle = -1;
  MusicGroup playing, recover;  // the latter is paused, or waits for a higher layer
  MusicInfo track, loading;
  int32_t loadingTimeline = 0;
  float rest = 0;  // seconds until the next track is tried, after one that can't be played
  std::map<Str, std::map<Str, float>> parameterGroup;

  bool IsPlaying() const { return !playing.name.empty(); }
  bool IsPausing() const { return !recover.name.empty(); }

  void PlayMusicGroup(const Str& group, int32_t position, int32_t timeline, bool continueCheck) {
    const MusicGroupInfo* info = musicGroups.Find(group);
    if (!info || info->musicList.empty()) return StopMusicGroup(false);
    const auto count = static_cast<int32_t>(info->musicList.size());
    // A new group starts at position, or at 0 if that is negative. For the group already playing,
    // a negative position keeps the current index.
    if (playing.name != group) {
      playing = {group, std::max(position, 0)};
      // A group that resumes takes back its old order, since recover.index counts in that one.
      if (info->random) playing.randomIndices = recover.name == group ? recover.randomIndices : std::vector<int32_t>();
    } else if (position >= 0) {
      playing.index = position;
    }
    // A list that was replaced in the meantime has another length.
    if (info->random && std::ssize(playing.randomIndices) != count) playing.randomIndices = Shuffled(count);
    // Wraps around: in a list of 3, the index 3 that follows the last track becomes 0. The
    // shuffled order stays the same for the next round.
    if (playing.index >= count) playing.index = 0;
    const MusicInfo next = info->musicList[info->random ? playing.randomIndices[playing.index] : playing.index];
    // The same track simply runs on, and timeline is ignored.
    if (continueCheck && next.musicName == track.musicName)
      Log(Format("[Music][Continue] {0} (Group: {1})", next.musicName, group));
    else
      PlayMusic(next, timeline);
  }
  static std::vector<int32_t> Shuffled(int32_t count) {
    std::vector<int32_t> order(count);
    std::iota(order.begin(), order.end(), 0);
    // Each round swaps one of the first left entries to the end of that range and then leaves it
    // there. RangeInt has to leave out its upper bound: with 3 tracks the first pick is 0 to 2,
    // and 3 would be past the end.
    for (int32_t left = count; left > 1; --left) std::swap(order[Util::RAND::RangeInt(0, left)], order[left - 1]);
    return order;
  }

  // next is a copy because Update passes loading itself, which is emptied below before next is
  // used for the last time.
  void PlayMusic(MusicInfo next, int32_t timeline) {
    const auto loader = PELBRINStudioBankAssetBundleLoader::instance();
    if (next.musicName.empty() || !loader) return;
    loader->LoadSoundBank(next.bankName);
    // Until the bank is there, the former track plays on; Update calls again with what is kept
    // here.
    if (loader->IsLoadingSoundBank(next.bankName)) {
      loading = next;
      loadingTimeline = timeline;
      return;
    }
    loading = {};
    // If the same track starts over, its bank is still needed and isn't queued for unloading.
    if (handle >= 0) StopMusic(track.musicName != next.musicName, false);
    handle = RuntimeManager::PlayOneShot(next.musicName, RuntimeManager::kAllListeners, {}, next.volume);
    track = next;
    if (handle < 0) {
      // Makes Update wait before it tries the next track; otherwise a group in which nothing can
      // be played would try one at each call.
      rest = kSecondsAfterFailure;
      return Log(Format("[Music][Failed] {0} (Bank: {1} / Group: {2})", next.musicName, next.bankName, playing.name));
    }
    Log(Format("[Music][Play] {0} (Group: {1} / {2} / {3})", next.musicName, playing.name, playing.index, TimeText(timeline)));
    // The values belong to a single sound, so each new handle gets the group's stored ones again.
    for (const auto& [name, value] : parameterGroup[playing.name]) SetParameter(name, value, playing.name);
    if (timeline > 0) RuntimeManager::SetTimelinePosition(handle, timeline);
  }
  void StopMusic(bool unloadsBank, bool immediate) {
    RuntimeManager::Stop(handle, immediate);
    handle = -1;
    if (unloadsBank) UnloadSoundBank(track.bankName);
    track = {};
  }
  void StopMusicGroup(bool immediate) {
    StopMusic(true, immediate);
    // recover goes too, so that a stopped layer isn't resumed when one above it ends.
    playing = recover = {};
    loading = {};
  }

  void Pause() {
    if (!IsPlaying() || IsPausing()) return;
    recover = playing;
    // Read before StopMusic, which gives up the handle.
    recover.timeline = RuntimeManager::GetTimelinePosition(handle);
    Log(Format("[Music][Pause] {0} (Group: {1} / {2})", track.musicName, playing.name, TimeText(recover.timeline)));
    // The bank isn't queued, as Resume will need it again.
    StopMusic(false, false);
    playing = {};
    loading = {};
  }
  void Resume() {
    if (!IsPausing()) return;
    const MusicGroup group = recover;
    PlayMusicGroup(group.name, group.index, group.timeline, true);
    // Cleared only now, because PlayMusicGroup takes the shuffled order from it.
    recover = {};
  }
  void Next() {
    // In a group with a single track the index wraps to the same one, and continueCheck lets it
    // run on.
    if (IsPlaying()) return PlayMusicGroup(playing.name, playing.index + 1, 0, true);
    if (!IsPausing()) return;
    // An index past the end becomes 0 in PlayMusicGroup when the layer resumes.
    ++recover.index;
    recover.timeline = 0;
  }

  void SetParameter(const Str& name, float value, const Str& group) {
    if (RuntimeManager::SetParameterValue(handle, name, value)) Log(Format("[Music][Parameter] {0}: {1} (Group: {2})", name, value, group));
  }
  void Update(float seconds) {
    if (!IsPlaying() || (rest -= seconds) > 0) return;
    if (loading.musicName.empty()) {
      // No continueCheck here: the track has ended, so even the same one has to be started again.
      if (!RuntimeManager::IsPlaying(handle)) PlayMusicGroup(playing.name, playing.index + 1, 0, false);
    } else if (const auto loader = PELBRINStudioBankAssetBundleLoader::instance();
               !loader || !loader->IsLoadingSoundBank(loading.bankName)) {
      PlayMusic(loading, loadingTimeline);
    }
  }
};

std::map<int32_t, MusicLayer> musicLayers;  // the highest one that plays is heard

MusicLayer* FindLayer(int32_t layer) {
  const auto found = musicLayers.find(layer);
  return found == musicLayers.end() ? nullptr : &found->second;
}
bool IsHigherPlaying(int32_t layer) {
  return std::any_of(musicLayers.upper_bound(layer), musicLayers.end(), [](const auto& each) { return each.second.IsPlaying(); });
}
bool IsUsingSoundBank(const Str& bank) {
  return std::any_of(musicLayers.begin(), musicLayers.end(),
                     [&](const auto& each) { return each.second.track.bankName == bank || each.second.loading.bankName == bank; });
}

// The track "Town" belongs to the bank "bgm_Town". By default the loader leaves out such names at
// the start, so PlayMusic asks for them.
MusicInfo MakeMusic(const Str& track, float volume) { return {track, Format("bgm_{0}", track), volume}; }
Str SingleGroup(const Str& track) { return Format("SINGLE_{0}", track); }

// Unloads one bank after another, so that a player who comes back soon still finds his music loaded.
void UnloadBanks(float seconds) {
  if (unloadBankNames.empty()) return;
  removeTime += seconds;
  if (removeTime < kSecondsPerUnload) return;
  // Keeps what is left over: 12 seconds at once unload one bank and leave 2 towards the next.
  removeTime = std::fmod(removeTime, kSecondsPerUnload);
  const Str bank = unloadBankNames.front();
  unloadBankNames.erase(unloadBankNames.begin());
  const auto loader = PELBRINStudioBankAssetBundleLoader::instance();
  // A bank in use again just leaves the queue; StopMusic puts it back when its track gives way to
  // another.
  if (loader && !IsUsingSoundBank(bank) && !loader->IsLoadingSoundBank(bank)) loader->UnloadSoundBank(bank);
  if (unloadBankNames.empty()) removeTime = 0;
}

}  // namespace

void ReadMusicPlayList() {
  musicGroups.clear();
  const auto table = IES::IESTableManager::GetTable("MusicPlayList");
  if (!table) return;
  for (const Str& group : table->GetCategoryList()) {
    MusicGroupInfo& info = musicGroups[group];
    for (const Ptr<IES::IESClass> row : table->GetByCategory(group)) {
      // A row named like its group holds the group's setting and no track. The other rows give
      // volumes in percent, so 80 becomes 0.8.
      if (row->ClassName() == group)
        info.random = row->GetBoolOrDefault("Random");
      else
        info.musicList.Add(MakeMusic(row->GetStringOrDefault("MusicName"), static_cast<float>(row->GetOrDefault("Volume", 100)) / 100));
    }
  }
}

void UpdateMusic(float seconds) {
  UnloadBanks(seconds);
  for (auto& [number, layer] : musicLayers) layer.Update(seconds);
}

void SetPelbrinMusicGroup(const Str& group, const Dict<Str, float>& volumes, bool random) {
  if (group.empty() || volumes.empty()) return;
  MusicGroupInfo info{random, Seq<MusicInfo>(empty)};
  for (const auto& [track, volume] : volumes)
    if (!track.empty()) info.musicList.Add(MakeMusic(track, volume));
  musicGroups[group] = info;
  // The index and order of a playing layer belong to the old list, so it is stopped and has to be
  // started again by the caller.
  for (auto& [number, layer] : musicLayers)
    if (layer.playing.name == group) layer.StopMusicGroup(false);
}

void PlayPelbrinMusicGroup(int32_t layer, const Str& group, int32_t position, int32_t timeline, bool continueCheck) {
  MusicLayer& own = musicLayers[layer];
  // Lower layers are paused even if this one has to wait itself; those that are idle or already
  // paused stay as they are.
  for (auto& [number, other] : musicLayers)
    if (number < layer) other.Pause();
  if (!IsHigherPlaying(layer)) {
    own.PlayMusicGroup(group, position, timeline, continueCheck);
  } else if (!own.IsPlaying()) {
    // Waits in recover until the layers above have stopped and StopPelbrinMusicGroup or
    // PausePelbrinMusicGroup resumes it.
    own.recover = {group, position, timeline, own.recover.randomIndices};
  }
}
void PlayPelbrinMusicGroup(int32_t layer, const Str& group, const Str& parameter, float value) {
  // Comes first, so that the value is already stored when PlayMusic starts the track and applies
  // it.
  SetPelbrinMusicGroupParameter(layer, group, parameter, value);
  PlayPelbrinMusicGroup(layer, group);
}
void SetPelbrinMusicGroupParameter(int32_t layer, const Str& group, const Str& parameter, float value) {
  if (group.empty() || parameter.empty()) return;
  MusicLayer& own = musicLayers[layer];
  // Stored even if the layer is silent, for the group's next start.
  own.parameterGroup[group][parameter] = value;
  if (own.IsPlaying()) own.SetParameter(parameter, value, group);
}
void PlayPelbrinMusicGroupNext(int32_t layer) {
  if (MusicLayer* own = FindLayer(layer)) own->Next();
}
void PausePelbrinMusicGroup(int32_t layer, bool paused) {
  MusicLayer* own = FindLayer(layer);
  if (!own) return;
  if (paused)
    own->Pause();
  else if (!IsHigherPlaying(layer))
    own->Resume();
}
void StopPelbrinMusicGroup(int32_t layer, bool immediate) {
  if (MusicLayer* own = FindLayer(layer)) own->StopMusicGroup(immediate);
  if (IsHigherPlaying(layer)) return;
  // Goes down from the layer and resumes only the nearest paused one: if 0 and 1 are paused when 3
  // stops, 1 resumes and 0 stays paused.
  for (auto below = musicLayers.lower_bound(layer); below != musicLayers.begin();)
    if ((--below)->second.IsPausing()) return below->second.Resume();
}

void PlayPelbrinMusicSingle(int32_t layer, const Str& track, float volume, int32_t timeline, bool continueCheck) {
  // A group of one, so the track starts over whenever it ends. It is written anew at each call to
  // take up the volume.
  musicGroups[SingleGroup(track)].musicList = {MakeMusic(track, volume)};
  PlayPelbrinMusicGroup(layer, SingleGroup(track), 0, timeline, continueCheck);
}
void SetPelbrinMusicSingleParameter(int32_t layer, const Str& track, const Str& parameter, float value) {
  SetPelbrinMusicGroupParameter(layer, SingleGroup(track), parameter, value);
}
MusicGroupInfo GetMusicGroupInfo(const Str& group) {
  const MusicGroupInfo* info = musicGroups.Find(group);
  return info ? *info : MusicGroupInfo();
}
void ClearMusicLayers() {
  // Stopping first queues the banks in use, so UnloadBanks can still release them once the layers
  // are gone.
  for (auto& [number, layer] : musicLayers) layer.StopMusicGroup(false);
  musicLayers.clear();
}

}  // namespace SOUND

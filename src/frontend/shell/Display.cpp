/*
 * Works out how much of the field is drawn and heard, from the stored options and the number of
 * others in it. LoadGameOption applies the options together; AutoLimitOtherUsers and
 * OtherUsersCount reach UpdateCharacterSetting through CheckActorQuality, which keeps the level of
 * the crowd. The results go into the exception lists of Actor. It also hides the field's camera
 * during loot boxes and measures memory.
 */
#include "frontend/shell/Display.h"

#include <algorithm>

#include "client/Quests/QuestAutoPlayScript.h"
#include "client/Session/Client.h"
#include "engine/Application.h"
#include "engine/Device/Device.h"
#include "engine/Device/Screen.h"
#include "engine/Drawing/Camera.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/kit/Client.h"
#include "frontend/session/Options.h"
#include "frontend/shell/GameManager.h"
#include "frontend/tools/HUDFPS.h"

namespace GameManager {

using QualityMode = Actor::QualityMode;
using enum Actor::QualityMode;

namespace {

constexpr int32_t kOthersPC = 30, kOthersPartner = 20;  // priorities of actors
// So many others make a crowd. It takes fewer than that for it to end.
constexpr int32_t kFew = 10, kMany = 20, kCrowd = 30;

UIState state{};
engine::Live<engine::Camera> hidden;  // the field's, while nobody sees it
uint32_t hiddenLayers;

bool isLimited;
int32_t others;
QualityMode crowd = High, qualityPC = High, qualityPartner = High;
float sinceCount = 1;
int64_t usedMemory;

void Except(std::vector<int32_t>& exceptions, int32_t priority, bool isExcepted) {
  // Removed first, so a priority stands in the list once at most, however often the settings are
  // applied.
  std::erase(exceptions, priority);
  if (isExcepted) exceptions.push_back(priority);
}
// Other values than 0 and 1 leave it as it is.
void ExceptOthers(std::vector<int32_t>& exceptions, int32_t option) {
  if (option != 0 && option != 1) return;
  for (const int32_t priority : {kOthersPC, kOthersPartner}) Except(exceptions, priority, option == 0);
}

// The level depends on the one before, so that a number near a limit doesn't make it flicker. From
// High, 20 others stay High, 21 give Medium and 31 Low. Going down, Low holds at 20, 19 give
// Medium, which then holds even at 25, and 9 give High.
QualityMode NextQuality() {
  if (!isLimited) return High;
  if (others > kCrowd) return Low;
  if (others < kFew) return High;
  if (crowd == High) return others > kMany ? Medium : High;
  return crowd == Low && others >= kMany ? Low : Medium;
}
void CheckActorQuality(bool checkDifference) {
  const QualityMode before = crowd;
  crowd = NextQuality();
  if (!checkDifference) return UpdateCharacterSetting(true);
  // ApplyActorQuality is asked for just when the level sinks; on a rise the new values are merely
  // stored.
  if (crowd != before) UpdateCharacterSetting(crowd < before);
}

}  // namespace

// Cameras.

UIState uiState() { return state; }
void uiState(UIState value) {
  state = value;
  ApplyCamera();
}
// Behind screens the field stays in sight, darkened; loot boxes have a place of their own.
void ApplyCamera() {
  // ApplyCamera runs in each frame: without the look at hidden, the second run would save 0 as the
  // layers to give back.
  if (state == UIState::Gacha && !hidden) {
    const auto camera = engine::Camera::Main();
    if (!camera) return;
    hidden = &*camera;
    hiddenLayers = std::exchange(camera->Layers, 0);
  } else if (state != UIState::Gacha && hidden) {
    hidden->Layers = hiddenLayers;
    hidden = nullptr;
  }
}

// Settings.

int32_t ChosenFrameRate() { return OptionFrameRate() != 0 ? 60 : 30; }

void Sharpness(int32_t level) {
  constexpr int32_t kWidths[]{320, 640, 960, 1280};
  // Level -1 gives 320, 0 gives 640 and 2 gives 1280; from 3 on the width passed is 0, and levels
  // below -1 count as -1.
  engine::Device::SceneWidth(level < 3 ? kWidths[std::max(level, -1) + 1] : 0);
}

void LoadGameOption() {
  Sharpness(OptionResolution());
  engine::Device::FrameRate(ChosenFrameRate());
  UpdateSoundSetting();
  UpdateEffectSetting();
  AutoLimitOtherUsers(OptionOthersAutoLimit() == 1);
  // Needed even after the line above, which does nothing when the limit stays as it was.
  UpdateCharacterSetting(true);
  SyncIgnoreMovie();
  HUDFPS::Sync();
  if (engine::Application::Platform == engine::Application::PlatformKind::Phone) engine::Device::StaysAwake(OptionAutoSleep() != 0);
}

void UpdateSoundSetting() { ExceptOthers(Actor::SoundExceptions, OptionSound()); }
void UpdateEffectSetting() { ExceptOthers(Actor::EffectExceptions, OptionEffect()); }

QualityMode QualityOthersPC() { return qualityPC; }
QualityMode QualityOthersPartner() { return qualityPartner; }

void UpdateCharacterSetting(bool reload) {
  const auto wanted = [](int32_t option) { return static_cast<QualityMode>(std::clamp(option, 0, 2)); };
  qualityPC = wanted(OptionOthersPC());
  // A crowd costs partners first: at Medium they are already Low, while players keep what was
  // chosen; at Low, players are held to Medium at best.
  qualityPartner = crowd == High ? wanted(OptionOthersPartner()) : Low;
  if (crowd == Low) qualityPC = std::min(qualityPC, Medium);
  for (const auto& [priority, quality] : {std::pair{kOthersPC, qualityPC}, {kOthersPartner, qualityPartner}}) {
    // Low enters both lists, Medium the second one, High neither.
    Except(Actor::ShowExceptions, priority, quality == Low);
    Except(Actor::CustomizeExceptions, priority, quality != High);
  }
  if (reload) FieldObjectGenerator::ApplyActorQuality();
}

void AutoLimitOtherUsers(bool limited) {
  if (std::exchange(isLimited, limited) != limited) CheckActorQuality(false);
}
void OtherUsersCount(int32_t count) {
  if (std::exchange(others, count) != count) CheckActorQuality(true);
}

void SyncIgnoreMovie() { client().QuestAutoPlay->IsQuestAutoPlaySkipMovie = OptionIgnoreMovie() != 0; }

// Memory.

int64_t MemoryCurrentMB() { return usedMemory; }
int64_t MemoryTotalMB() { return engine::Device::MemoryMegabytes(); }
void CheckMemory() {
  if (!showMemory) return;
  // No time is counted while the display is off, and what goes beyond the second is dropped.
  sinceCount += engine::Time::unscaledDeltaTime();
  if (sinceCount < 1) return;
  sinceCount = 0;
  usedMemory = engine::Device::UsedMemoryMegabytes();
}

}  // namespace GameManager

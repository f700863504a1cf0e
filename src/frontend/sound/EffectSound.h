// What effects sound like: the table "EffectSound" has a category for each, with a row for each sound and its time.
#pragma once

#include <vector>

#include "base/Str.h"
#include "engine/Scene.h"

namespace ovkEffect {

struct SoundInfo {
  float time = 0;  // seconds after the effect's start
  Str name;
  float volume = 1;
  int32_t loop = 1;    // how often; 0: as long as the effect is shown
  float interval = 1;  // seconds
};
struct SoundList : Counted {
  std::vector<SoundInfo> infoList;
};

namespace SoundManager {

// Null if it has none.
Ref<SoundList> GetSoundList(const Str& effect);
// For the developers' tool, which writes the table's file.
Ref<SoundList> AddSoundInfo(const Str& effect);  // one more, to be filled
void RemoveSoundInfo(const Str& effect, int32_t index);
void Delete(const Str& effect);
bool Save();
extern Str EffectSoundFilePath;

}  // namespace SoundManager

// Plays them whenever its object is shown, where that is.
class EffectSound final : public engine::Component {
 public:
  Str effectName;
  void Stop(bool immediate);  // until it's shown anew

 private:
  void OnEnable() override;
  void OnDisable() override { Stop(false); }
  void Update() override;

  Ref<SoundList> soundList_;
  bool hasAsked_ = false, isStopped_ = false;
  float now_ = 0, before_ = -1;
  std::vector<int32_t> sounds_;
};

}  // namespace ovkEffect

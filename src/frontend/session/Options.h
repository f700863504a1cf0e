// What the player has chosen on this device. Unless said otherwise, 1 is on and 0 is off; volumes go from 0 to 1.
#pragma once

#include "frontend/kit/Option.h"

namespace UI {

inline Option<int32_t> OptionResolution{"OptionResolution", 2};
inline Option<int32_t> OptionFrameRate{"OptionFrameRate", 1};   // 30 or 60 frames a second
inline Option<int32_t> OptionFPS{"OptionFPS", 0};               // shows the frame rate
inline Option<int32_t> OptionAutoSleep{"OptionAutoSleep", 1};   // keeps a phone awake
inline Option<float> OptionHibernate{"OptionHibernate", 0.5f};  // saves power after this share of 10 minutes; 0 never

// Of other players' characters and partners. Qualities: low, medium, high.
inline Option<int32_t> OptionSound{"OptionSound", 1};
inline Option<int32_t> OptionEffect{"OptionEffect", 1};
inline Option<int32_t> OptionOthersPC{"OptionOthersPC", 2};
inline Option<int32_t> OptionOthersPartner{"OptionOthersPartner", 2};
inline Option<int32_t> OptionOthersAutoLimit{"OptionOthersAutoLimit", 0};

inline Option<int32_t> OptionUseSoundMain{"OptionUseSoundMain", 1};
inline Option<int32_t> OptionUseSoundNormal{"OptionUseSoundNormal", 1};
inline Option<int32_t> OptionUseSoundVoice{"OptionUseSoundVoice", 1};
inline Option<int32_t> OptionUseSoundUI{"OptionUseSoundUI", 1};
inline Option<int32_t> OptionUseSoundMusic{"OptionUseSoundMusic", 1};
inline Option<float> OptionVolumeMain{"OptionVolumeMain", 1};
inline Option<float> OptionVolumeSound{"OptionVolumeSound", 1};
inline Option<float> OptionVolumeUI{"OptionVolumeUI", 1};
inline Option<float> OptionVolumeVoice{"OptionVolumeVoice", 1};
inline Option<float> OptionVolumeMusic{"OptionVolumeMusic", 1};

inline Option<int32_t> OptionDialogAuto{"OptionDialogAuto", 0};    // dialogues go on by themselves
inline Option<int32_t> OptionIgnoreMovie{"OptionIgnoreMovie", 0};  // skips cutscenes
inline Option<int32_t> OptionUsePotion{"OptionUsePotion", 0};      // the next one, in place of one that is used up
inline Option<int32_t> OptionSkillCutIn{"OptionSkillCutIn", 0};    // whole, simple, none

// Notes that the device shows.
inline Option<int32_t> OptionAlarmNotice{"OptionSystemAlarm", 1};
inline Option<int32_t> OptionAlarmGame{"OptionGameAlarm", 1};
inline Option<int32_t> OptionAlarmAdvertisement{"OptionAdvertisementAlarm", 1};
// Advertisement at night: only for those who want any.
struct NightAlarmOption : Option<int32_t> {
  using Option::Option, Option::operator();
  void operator()(int32_t value) { Option::operator()(OptionAlarmAdvertisement() == 1 ? value : 0); }
};
inline NightAlarmOption OptionAlarmNight{"OptionNightAlarm", 1};

// Whether dropped items shine on the ground, as a whole and by grade.
inline Option<int32_t> OptionItemDropEffect{"ItemDropEffect", 1};
inline Option<int32_t> OptionItemDropEffect_S{"ItemDropEffect_S", 1};
inline Option<int32_t> OptionItemDropEffect_SR{"ItemDropEffect_SR", 1};
inline Option<int32_t> OptionItemDropEffect_SSR{"ItemDropEffect_SSR", 1};
inline Option<int32_t> OptionItemDropEffect_UR{"ItemDropEffect_UR", 1};

// Whose names are shown.
inline Option<int32_t> OptionShowNameMy{"OptionShowNameMy", 1};
inline Option<int32_t> OptionShowNameSummon{"OptionShowNameSummon", 1};
inline Option<int32_t> OptionShowNameMonster{"OptionShowNameMonster", 0};
inline Option<int32_t> OptionShowNamePlayer{"OptionShowNamePlayer", 1};

}  // namespace UI

using namespace UI;

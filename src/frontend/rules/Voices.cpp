#include "frontend/rules/Voices.h"

#include "base/Format.h"
#include "base/Text.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FellowInventory.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "frontend/kit/Client.h"
#include "frontend/sound/SoundManager.h"

using IES::IESTableManager::GetClass;

namespace {

// The row of a partner's voice bears the partner's name; its columns fill the braces in the sound's name.
int32_t PlayPartner(std::string_view table, int32_t classId, const Str& voice, float volume, std::initializer_list<const char*> columns) {
  const auto partner = classId ? GetClass(table, classId) : nullptr;
  const auto row = partner ? GetClass(Format("{0}Voice", table), partner->ClassName()) : nullptr;
  if (!row || voice.empty()) return -1;
  Seq<Str> arguments{empty};
  for (const char* column : columns) arguments.Add(row->GetStringOrDefault(column));
  return SOUND::PlaySystemVoice(voice, volume, arguments);
}

}  // namespace

int32_t PlayPCVoice(const Str& voice, float volume) {
  const auto& player = client().Player;
  return player ? PlayPCVoice(voice, player->JobCategory(), player->JobName(), player->Gender, volume) : -1;
}
int32_t PlayPCVoice(const Str& voice, std::string_view jobCategory, std::string_view jobName, int32_t gender, float volume) {
  if (jobCategory.empty() || voice.empty()) return -1;
  return SOUND::PlaySystemVoice(voice, volume, {ToLower(jobCategory), "default", gender == 1 ? "m" : "f", ToLower(jobName)});
}

int32_t PlayVidaruVoice(int32_t classId, const Str& voice, float volume) {
  return PlayPartner("Vidaru", classId, voice, volume, {"VidaruType", "VidaruSize"});
}
int32_t PlayFellowVoice(int32_t classId, const Str& voice, float volume) {
  return PlayPartner("Fellow", classId, voice, volume, {"VoiceCategory", "VoiceType", "VoiceGender"});
}
int32_t PlayMyVidaruVoice(const Str& voice, float volume) {
  const auto& player = client().Player;
  return player ? PlayVidaruVoice(player->EquipVidaruId, voice, volume) : -1;
}
int32_t PlayMyFellowVoice(const Str& voice, float volume) {
  return PlayFellowVoice(client().FamilyData->Fellows->EquipFellowId(), voice, volume);
}

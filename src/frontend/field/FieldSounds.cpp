/*
 * Watches the current map's class name and, when it differs from the last one seen, drops the old
 * zone's music subscription and ambient sounds and sets up the new zone's. In each frame it also
 * moves its own object to the player and hands that object to the sound runtime as the listener.
 * Nothing happens before the runtime is initialized, so a zone that is already loaded by then is
 * entered on the first frame after.
 */
#include "frontend/field/FieldSounds.h"

#include "base/Format.h"
#include "base/Text.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "engine/Ui/Layout.h"
#include "frontend/shell/ZelkorUtil.h"
#include "frontend/sound/EnvironmentSounds.h"
#include "frontend/sound/RuntimeManager.h"
#include "frontend/sound/SoundManager.h"

LAYOUT_CLASS(FieldSounds);

namespace {

constexpr int32_t kEars = 1, kLayer = 0;

}  // namespace

void FieldSounds::Update() {
  if (!PELBRINZelkor::RuntimeManager::IsInitialized()) return;
  const ClientLib::Client& client = ClientLib::Globals::Client();
  const Str zone = client.CurrentFieldMap ? client.CurrentFieldMap->ClassName() : Str("");
  if (zone != zone_) {
    zone_ = zone;
    Enter();
  }
  if (client.Player) Object().Position(ZelkorUtil::ToVector3(client.Player->Position(), 0));
  PELBRINZelkor::RuntimeManager::SetListenerLocation(kEars, Object());
}

void FieldSounds::Enter() {
  music_ = {};
  EnvironmentSoundManager::instance().Clear();
  if (zone_.empty()) return;  // the tune goes on until another begins
  ClientLib::FieldMap& map = *ClientLib::Globals::Client().CurrentFieldMap;
  const auto play = [](const Str& group) {
    if (!group.empty()) SOUND::PlayPelbrinMusicGroup(kLayer, group);
  };
  // The subscription only catches later requests, so the map's own playlist is started by hand on
  // the next line.
  music_ = map.PlayBGM.Subscribe(play);
  play(map.GetStringOrDefault("BgmPlayList"));
  // Named like the scene, unless the zone has sounds of its own.
  const Str sounds = map.GetStringOrDefault("MapSound", Format("mapsound_{0}", ToLower(map.GetStringOrDefault("Scene"))));
  if (IES::IESTableManager::Contains(sounds)) EnvironmentSoundManager::instance().Load(sounds);
}

void FieldSounds::OnDisable() {
  // With the name empty, Enter stops after its clean-up, and the next Update sees a different name
  // and enters the zone afresh.
  zone_ = "";
  Enter();
  engine::Mixer::Forget(kEars);
}

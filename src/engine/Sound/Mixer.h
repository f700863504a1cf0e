// Plays sounds at places in the scene. All of it works without a device too: a sound lasts as long as its event, in the time of the
// frames, and is then gone.
#pragma once

#include <vector>

#include "base/Ref.h"
#include "base/Str.h"
#include "engine/Scene.h"
#include "engine/Sound/Sounds.h"

namespace engine {

// A sound as banks list it.
struct SoundEvent {
  Str Path;                 // "event:/se/coins"; after the last slash stands what it plays: a sound or tune of the game's art
  Str Bus = "bus:/se";      // below "bus:/", which all pass
  float Seconds = 1;        // 0: until it is stopped
  float Near = 0, Far = 0;  // heard fully up to here, and not at all from there on; 0: everywhere alike
  sound::Role What = sound::Role::Effect;
};

// While it lasts, buses are so much louder or softer.
struct SoundSnapshot {
  Str Path;  // "snapshot:/pause"
  struct Change {
    Str Bus;
    float Volume = 1;
  };
  std::vector<Change> Changes;
};

namespace Mixer {

// Sounds and snapshots are numbered from 1 on; no number comes twice. Numbers of ended ones are ignored.
struct Start {
  Vector3 Place;
  Live<GameObject> On = nullptr;  // it follows the object; once that is gone, it stays where it was
  float Volume = 1;
  uint32_t Listeners = ~0u;  // a bit for each listener that hears it
};
int32_t Play(const SoundEvent& event, const Start& start = {});
void Stop(int32_t sound, bool isImmediate = false);  // else it fades out
bool IsPlaying(int32_t sound);                       // not while it fades out
void Place(int32_t sound, Vector3 place);
void Volume(int32_t sound, float volume);
// "Volume" in a parameter's name makes it one; others are kept. False if the sound has ended, or the value is no number.
bool Parameter(int32_t sound, std::string_view name, float value);
int32_t Milliseconds(int32_t sound);  // since its beginning; 0 if it has ended
void Milliseconds(int32_t sound, int32_t place);

int32_t PlaySnapshot(const SoundSnapshot& snapshot);

// "bus:/bgm", in any case: 0 is silence, 1 as loud as it was made.
void Bus(std::string_view path, float volume);
float Bus(std::string_view path);

// Ears, up to 8. Without any, all is heard as if beside it.
void Listen(int32_t listener, const GameObject& from);
void Forget(int32_t listener);
bool IsListening(int32_t listener);
Vector3 PlaceOf(int32_t listener);

// The frame's time passes: sounds go on, fade, end.
void Step(float seconds);
void StopAll();

// Opens the device. False, with a line in the log, if there is none: then all goes on in silence.
bool Open();
void Close();
void Pause(bool isPaused);  // while the program is in the background

// The last 200 sounds that were played, for tests and panels.
struct Played {
  Str Name;  // without the path before it
  Vector3 Place;
  float Volume;
  double Time;  // of the mixer's steps
};
const std::vector<Played>& History();
void ForgetHistory();

}  // namespace Mixer
}  // namespace engine

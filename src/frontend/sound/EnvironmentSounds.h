// What is heard at places of a map for as long as one is there: streams, wind, crowds. The table "mapsound_" + the scene's name lists it.
#pragma once

#include <vector>

#include "base/Str.h"
#include "engine/Scene.h"

// Sounds while its object is active, where that stands.
class EnvironmentSound final : public engine::Component {
 public:
  EnvironmentSound(int32_t handle, float volume, uint32_t listeners) : handle_(handle), volume_(volume), listeners_(listeners) {}
  int32_t Handle() const { return handle_; }
  void SoundName(const Str& name);  // plays it
  void Play();
  void Stop();

 private:
  void OnEnable() override { Play(); }
  void OnDisable() override { Stop(); }
  void Update() override;

  const int32_t handle_;
  const float volume_;
  const uint32_t listeners_;
  Str soundName_;
  int32_t soundHandle_ = -1;
  engine::Vector3 place_;
};

class EnvironmentSoundManager final : public engine::Component {
 public:
  static EnvironmentSoundManager& instance();

  // In place of those of the last map.
  void Load(const Str& table);
  EnvironmentSound& Add(const Str& name, engine::Vector3 place, float volume);
  Ptr<EnvironmentSound> Find(int32_t handle) const;
  void Remove(int32_t handle);
  void Clear();

  bool useListenerMask = true;  // only the field's ears hear them

 private:
  std::vector<engine::Live<EnvironmentSound>> sounds_;
  int32_t lastHandle_ = 0;
};

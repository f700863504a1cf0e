// Arrows around the player that point to where a dungeon's steps are to be done.
#pragma once

#include <vector>

#include "client/World/FieldMap.h"
#include "engine/Scene.h"

class DungeonHelper final : public engine::Component {
 public:
  static inline engine::Live<DungeonHelper> Inst;

  void AddDrawAction() { isOn_ = true; }
  void RemoveDrawAction();
  // The last sequence gets the first arrow.
  void RefreshArrow(const std::vector<Ref<ClientLib::FieldMap::Sequence>>& sequences);

 private:
  struct HelperInfo {
    engine::Live<engine::GameObject> go;
    Ref<ClientLib::FieldMap::Sequence> sequence;
  };
  void Awake() override { Inst = this; }
  void Update() override;

  std::vector<HelperInfo> infos_;
  bool isOn_ = false;
};

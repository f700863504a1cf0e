// Arrows on the ground, which show the player the way that automatic play takes, or that a dungeon wants.
#pragma once

#include <deque>
#include <vector>

#include "client/Session/Client.h"
#include "engine/Scene.h"
#include "foundation/Util/Vec2.h"

class MovePathManager final : public engine::Component {
 public:
  static inline engine::Live<MovePathManager> Inst;

  // What the map that was entered asks for from now on: ways outside dungeons, music in those of quests, both in all others.
  void FollowMap();

  // From the player to that place, if one can get there.
  void DestPathFind(Util::Vec2 dest);
  void Clear();

  base::Event<engine::Vector3> onRemoveArrow;  // the player has come that far
  // Of those that are to be seen now.
  std::vector<engine::Vector3> Arrows() const;

 private:
  struct ArrowInfo {
    engine::Vector3 pos, dir;
  };

  void Awake() override;
  void Update() override;
  void OnDisable() override { path_ = {}, music_ = {}; }
  bool FindMovePath(Util::Vec2 dest);
  void CreateMovePath(const PathFinder::FindStraightPathParam& path);
  void CreateArrows();
  void UpdateMovePath();

  std::vector<ArrowInfo> infos_;  // of the whole way
  size_t next_ = 0;               // the first one that is too far off yet
  std::deque<engine::Live<engine::GameObject>> shown_;
  std::vector<engine::Live<engine::GameObject>> idle_;
  std::optional<Util::Vec2> dest_;
  Ref<PathFinder::FindStraightPathParam> buffer_;
  base::Subscription path_, music_;
};

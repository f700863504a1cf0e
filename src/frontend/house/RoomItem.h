// A piece of furniture that stands in the room, and what one can do with it.
#pragma once

#include <vector>

#include "base/OrderedMap.h"
#include "base/Seq.h"
#include "engine/Scene.h"
#include "frontend/house/RoomGrid.h"

class RoomAnimator;
namespace EffectSystem {
struct EffectInstance;
}

// An effect, a sound or an attached thing at some time of an interaction.
struct InteractEvent {
  Str Type;  // "Effect", "Sound", "BGM", "Voice", "Attach", "Detach", "Clear"
  float Time = 0;
  Str Name, Target;
  engine::Vector3 Position, Rotation, Scale{1, 1, 1};
  float Volume = 1;
  int32_t Id = -1;  // of what is attached, or detached
};

// A way to use the piece, for one actor at a time.
struct Interaction {
  Seq<int32_t> Ranges[4];  // where on its sides one begins, in tiles along them
  int32_t Angle = 0;       // how one looks, compared with that side
  bool Move = false;       // one goes to the point, and back in the end
  engine::Vector2 Point;   // in tiles
  float Height = 0;
  float Time = 0;
  Str Animation;  // of the actor who uses it
  int32_t Loop = 1, LoopActor = 1;
  Str Target, Attach;  // parts of the piece: where one is, and what carries one
  // Groups take turns, one for each use; the events of a group are in order of time.
  std::vector<std::vector<InteractEvent>> EventGroups;

  // The actor takes the place and the turn of the piece.
  bool IsSync() const { return Animation.view().find("_int") != std::string_view::npos; }

  int32_t actorHandle = -1;
  size_t eventGroup = 0, eventIndex = 0;
  std::vector<Ref<EffectSystem::EffectInstance>> effectInstances;
  std::vector<int32_t> soundHandles;
  void StopEvents();
  void Reset();
};

struct RoomItem : Counted, Placement {
  int32_t handle = -1;
  Str name;                  // in "CustomizeRoomItem"
  bool isTemporary = false;  // until it is deployed it is in nobody's way

  engine::Live<engine::GameObject> go, rotation;  // the second one is turned inside out to show it in a mirror
  engine::Live<engine::GameObject> child;         // its model
  engine::Vector3 childScale;
  engine::Live<RoomAnimator> animator;
  engine::Live<engine::GameObject> tiles[3];  // what it takes of the floor and the walls
  float pulse = -1;                           // seconds since it was selected; -1: it is over

  OrderedMap<int32_t, Interaction> interactions;
  bool Interactable() const { return !interactions.empty(); }
  bool IsInteracting() const;
  // The first one of that name below it.
  Ptr<engine::GameObject> FindTransform(std::string_view part) const;
  // -1: for all actors that use it.
  void StopInteraction(int32_t actorHandle = -1);
};

// Where one stands to use it, and how one looks from there.
struct InteractSide {
  AStar::Coordinate Tile;
  float Facing = 0;
};
// `range`: 0 to 3. None for what was turned clockwise.
std::optional<InteractSide> SideOf(const Placement& item, int32_t range, int32_t along);
// The interaction's point in the room, in tiles.
engine::Vector2 PointOf(const Placement& item, engine::Vector2 point);

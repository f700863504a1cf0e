// Where the player wants to go, and what the zone knows of it.
#pragma once

#include <optional>
#include <vector>

#include "client/Session/Client.h"
#include "client/Session/Subject.h"
#include "navigation/PathFinder/NavigationPoint.h"

namespace ClientLib {

using PathFinder::NavigationPoint;

// A place that the player is to walk to.
struct DestRequest {
  NavigationPoint DestPos;
  bool UseRoundabout = false;  // along the mesh, not straight
  int32_t ReqHandle = NextHandle();

  DestRequest(const NavigationPoint& destPos, bool useRoundabout) : DestPos(destPos), UseRoundabout(useRoundabout) {}
  // The same place; the handle may differ.
  friend bool operator==(const DestRequest& a, const DestRequest& b) {
    return a.DestPos == b.DestPos && a.UseRoundabout == b.UseRoundabout;
  }

 private:
  static int32_t NextHandle();  // never 0
};

class Movement final : public Subject {
 public:
  explicit Movement(Client& client);

  // The player's wishes. Each frame sends the changes since the last one.

  // False if the last one was less than 0.1 seconds ago, or if the place can't be reached. A point without a polygon is
  // moved onto the mesh.
  bool GoTo(const NavigationPoint& point, bool useRoundabout) { return GoTo(DestRequest(point, useRoundabout)); }
  bool GoTo(DestRequest request);
  // By the stick; zero lets go of it.
  void Steer(Util::Vec2 direction);
  void Stop();
  // Stops only a walk to a place.
  void DropDestination() { Destination(std::nullopt); }
  // The same, if the zone knows already that the walk is over.
  void CallOff();

  const std::optional<DestRequest>& Destination() const { return destination_; }
  // The player's own hand chose it a moment ago.
  bool IsDestinationByHand() const { return isByHand_; }
  // The rest of the way: its next corner first, the destination last.
  const std::vector<NavigationPoint>& Corners() const { return corners_; }
  // The whole way of the last destination that led along the mesh.
  const PathFinder::FindStraightPathParam& Way() const { return *way_; }
  Util::Vec2 Stick() const { return stick_; }

  // Sends how the player wants to move if that has changed, and shows the move at once.
  void Synchronise();
  // The request for the place that the player was last sent to; 0 if the zone knows of no move, -9999 if the player isn't on
  // its way.
  int32_t SentRequest() const;
  // The zone has sent the player's object, so it knows how it stands.
  void Begin(const FieldObject& player);

  // Jumps, by the zone's clock as it is shown.

  void NoteJump();
  double LastJump() const { return lastJump_; }
  double NextJump() const { return nextJump_; }

  void Forget(Ended what) override;

 private:
  // The movement that was last sent to the zone.
  struct Sent {
    Util::Vec2 look, stick;
    std::optional<DestRequest> destination;
  };
  void Destination(const std::optional<DestRequest>& value);
  void FindWay(const DestRequest& request);
  NavigationPoint NextPoint() const;
  bool Advance(FieldObject& player);

  std::optional<DestRequest> destination_;
  bool isByHand_ = false;
  std::vector<NavigationPoint> corners_;
  const Ref<PathFinder::FindStraightPathParam> way_;
  Util::Vec2 stick_;
  bool isDestinationAsked_ = false, isStickAsked_ = false;  // since the last synchronisation
  double lastGoTo_ = 0, lastJump_ = 0, nextJump_ = 0;
  std::optional<Sent> sent_;
};

}  // namespace ClientLib

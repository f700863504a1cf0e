// The zone's objects as figures on their ground: they go where the client's model says and do what it does. Names and life stand over their
// heads, blows are seen and heard, and the camera follows the hero.
#pragma once

#include "client/Session/Client.h"
#include "engine/Scene.h"
#include "wire/Packet/Message/Combat.h"

namespace engine {
class Figure;
}

class FieldFigures final : public engine::Component {
 public:
  // At the top of the scene, with the ground of the map that the player is in, until the object is destroyed.
  static FieldFigures& Make(ClientLib::Client& client);
  explicit FieldFigures(ClientLib::Client& client);

  // Null while the zone doesn't show the object.
  Ptr<engine::Figure> Find(int32_t handle) const;
  void OnPacketReceive(const Packet::Message::PKS_ZC_FIELDOBJECT_DAMAGE& blow);

 private:
  struct Plate;
  struct Shown {
    engine::Live<engine::Figure> Figure;
    engine::Live<Plate> Name;
    const void* Attack = nullptr;  // the one that it was seen to begin; only compared
  };

  void OnDestroy() override;
  void Update() override;
  void LateUpdate() override;
  void Show(const ClientLib::FieldObject& fo, Shown& shown);
  void Follow(const engine::GameObject& hero);

  ClientLib::Client& client_;
  OrderedMap<int32_t, Shown> all_;  // by handle
  engine::Live<engine::GameObject> plates_;
  float zoom_ = -19;
};

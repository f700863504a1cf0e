// Where the family's heroes stand side by side, as they are dressed, as long as the family has no house.
#pragma once

#include "base/Func.h"
#include "base/OrderedMap.h"
#include "engine/Scene.h"

class Actor;
namespace WebGameService::Contracts::Models::Persistency {
struct SimplePcLoadInfo;
}

class HeroRoom final : public engine::Component {
 public:
  using Hero = WebGameService::Contracts::Models::Persistency::SimplePcLoadInfo;

  Func<void(int32_t slot)> OnTouched;

  void Put(const Hero& hero);
  void Remove(int32_t slot);
  // He steps forward, and the one before goes back into the row.
  void Select(int32_t slot);
  const OrderedMap<int32_t, engine::Live<engine::GameObject>>& Figures() const { return figures_; }  // by slot
  Ptr<Actor> Find(int32_t slot) const;
  bool IsLoading() const;
  void Tilt(bool isTilted);  // he is looked at from further above

 private:
  void Awake() override;
  void OnEnable() override;
  void Update() override;
  void Arrange();
  void Touched(engine::Vector2 place);

  OrderedMap<int32_t, engine::Live<engine::GameObject>> figures_;
  int32_t selected_ = -1;
  bool isOnRoom_ = false;  // the touch
};

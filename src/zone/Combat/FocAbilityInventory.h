// A player's abilities: learned from the service for money and materials, and active or
// not with the player's job, equipment and state.
#pragma once

#include <memory>
#include <vector>

#include "base/Dict.h"
#include "base/Event.h"
#include "zone/Fwd.h"
#include "zone/Items/Confirming.h"

namespace WebGameService::Contracts::Models::Persistency {
struct DbAbility;
}

namespace ZoneServerLib::Components::Basic {

class FocAbilityInventory : public Confirming<FocAbilityInventory> {
 public:
  using DbAbility = WebGameService::Contracts::Models::Persistency::DbAbility;
  static constexpr std::string_view kLogger = "FocAbilityInventory";

  FocAbilityInventory();
  ~FocAbilityInventory();

  void LoadAbilities(const Dict<int32_t, DbAbility>& abilities);
  const std::vector<std::shared_ptr<AbilityInstance>>& Abilities() const { return _abilities; }
  // Null if there is no such ability. `sync` tells the client.
  Ptr<AbilityInstance> AddAbility(const DbAbility& ability, bool sync);
  void RemoveAbility(int32_t classId);
  // Sets the level, and learns the ability if the player hasn't got it.
  void UpdateAbility(int32_t classId, int32_t level);
  // A player's request. The materials are counts by the handles of items.
  void Learn(int32_t classId, const Dict<int32_t, int32_t>& materials);
  // Checks anew which abilities are active.
  void Refresh();

  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;
  void OnUpdate(double deltaTime) override;
  void OnAdded() override;
  void OnRemoved() override;
  void OnDispose() override;

 private:
  enum class Kind { Learn };

  Ptr<AbilityInstance> Find(int32_t classId) const;

  std::vector<std::shared_ptr<AbilityInstance>> _abilities;
  Subscription propertyChanges_;
  bool needRefresh_ = false;
};

}  // namespace ZoneServerLib::Components::Basic

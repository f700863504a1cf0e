// A card in a piece of equipment, with its script.
#pragma once

#include <memory>

#include "zone/Contracts/Scripting/BattleEvent.h"
#include "zone/Fwd.h"
#include "zone/Items/ChildLink.h"

namespace ZoneServerLib {

class CardInstance final {
 public:
  CardInstance(GameEngine& engine, ItemInstance& item, IESClass& row, uint64_t guid, int32_t level);
  CardInstance(const CardInstance&) = delete;
  ~CardInstance();

  ChildLink Worn;
  const Ref<IESObject>& IESObj() const { return iesObject_; }
  int32_t ClassId() const { return iesObject_->ClassId(); }
  int32_t Level() const { return level_; }
  uint64_t Guid() const { return guid_; }

  // The cooldown, in seconds.
  double CoolTime() const;
  void CoolTime(double seconds);
  bool IsCoolingDown() const { return CoolTime() > 0; }
  // Takes over the other card's remaining cooldown.
  void TakeCoolTime(const CardInstance& other);

  void OnEquip();
  void OnUnequip();
  void OnUpdate(double dt);
  void OnEnteredMap();
  // The battle events that the script handles.
  Scripting::BattleEvents Events() const { return events_; }
  void Apply(Ptr<FieldObject> relation, std::string_view msgId, Ptr<MessageBase> msgBody);

 private:
  const Ref<IESObject> iesObject_;
  const uint64_t guid_;
  const int32_t level_;
  Scripting::BattleEvents events_ = 0;
  std::unique_ptr<Scripting::ICardScript> script_;
};

}  // namespace ZoneServerLib

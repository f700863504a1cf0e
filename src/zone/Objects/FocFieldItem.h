// An item that lies on the ground until a player takes it.
#pragma once

#include <memory>

#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib {

class ItemInstance;

class FocFieldItem : public FOComponent {
 public:
  // The item's row.
  void Init(Ptr<IESClass> baseClass);
  // Null once it is taken.
  Ptr<ItemInstance> ItemInst() const;
  // Calls the item's script with the taker, and removes the item.
  void Click(FieldObject& taker);

  void OnUpdate(double elapsedTime) override;
  void OnDispose() override;

 private:
  std::shared_ptr<ItemInstance> item_;
};

}  // namespace ZoneServerLib

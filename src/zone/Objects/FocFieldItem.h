// An item that lies on the ground until somebody takes it.
#pragma once

#include <memory>

#include "zone/Contracts/IFieldItem.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib {

class ItemInstance;

class FocFieldItem : public FOComponent, public Contracts::Component::IFieldItem {
 public:
  FocFieldItem();
  ~FocFieldItem();

  // The item's row.
  void Init(Ptr<IESClass> baseClass) override;
  // Null once it is taken.
  Ptr<ItemInstance> ItemInst() const;
  void Click(FieldObject& taker);

  void OnUpdate(double elapsedTime) override;
  void OnDispose() override;
};

}  // namespace ZoneServerLib

// A buff on all characters of a family.
#pragma once

#include "data/IES/MessageTarget.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IFamilyBuffInstance : public IMessageTarget {
 public:
  virtual Ptr<IFieldObject> Owner() { return {}; }
  virtual void OnInitialize(Ptr<IFieldObject> owner) {}
  virtual void OnRemove() {}
  // False once its time is over.
  virtual bool OnUpdate(double elapsedTime) { return {}; }
};

}  // namespace ZoneServerLib::Contracts

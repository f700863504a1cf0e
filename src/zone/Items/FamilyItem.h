// A kind of item that belongs to the whole family, with its count and the script for its use.
#pragma once

#include <memory>

#include "data/IES/MessageTarget.h"
#include "zone/Fwd.h"

namespace ZoneServerLib {

class FamilyItem final : public IMessageTarget {
 public:
  FamilyItem(FieldObject& owner, IESClass& row, int32_t stackCount);
  ~FamilyItem();

  Ptr<FieldObject> Owner() const { return &owner_; }
  int32_t StackCount() const { return stackCount_; }
  void StackCount(int32_t value) { stackCount_ = value; }
  bool OnPreUse();
  void Use();

 private:
  FieldObject& owner_;
  int32_t stackCount_;
  std::unique_ptr<Scripting::IFamilyItemScript> script_;
};

}  // namespace ZoneServerLib

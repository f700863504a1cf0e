// Makes a live object a child of another one, whose formulas then sum the child's
// properties, until the link ends.
#pragma once

#include "data/IES/IESObject.h"

namespace ZoneServerLib {

class ChildLink {
 public:
  ChildLink() = default;
  ChildLink(const ChildLink&) = delete;
  ~ChildLink() { Detach(); }

  void Attach(Ptr<IES::IESObject> parent, const Ref<IES::IESObject>& child) {
    if (parent_ == parent && child_ == child) return;
    Detach();
    parent_ = parent;
    child_ = child;
    parent_->AddChild(child_);
  }
  void Detach() {
    if (parent_) parent_->RemoveChild(child_);
    parent_ = child_ = nullptr;
  }

 private:
  Ref<IES::IESObject> parent_, child_;
};

}  // namespace ZoneServerLib

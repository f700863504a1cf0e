#include "data/IES/IESWatch.h"

namespace IES {

IESWatch::IESWatch(IIESWatchTarget& target, const OnSet& onSet) : subscription_(target.PropertyValueChanged().Subscribe(onSet)) {
  for (const auto& [name, value] : target.InstanceProperties()) onSet(name, IESProperty::Empty, value);
}

IESPropertyWatch::IESPropertyWatch(IIESWatchTarget& target, Key key) : target_(target), key_(key.Intern()) {
  subscription_ = target.PropertyValueChanged().Subscribe([this](Sym name, const IESProperty&, const IESProperty& to) {
    if (name == key_) value_ = to;
  });
}

const IESProperty& IESPropertyWatch::Value() {
  if (IESProperty::IsEmpty(value_)) value_ = target_.GetPropertyOrEmpty(key_);
  return value_;
}

}  // namespace IES

// Something whose property changes can be watched: see IESWatch.h.
#pragma once

#include "data/IES/IPropertyView.h"

namespace base {
template <class... Args>
class Event;
}

namespace IES {

// Name, old value, new value.
using PropertyValueChangedEvent = base::Event<Sym, IESProperty, IESProperty>;

class IIESWatchTarget {
 public:
  virtual PropertyValueChangedEvent& PropertyValueChanged() = 0;
  // The values that the target holds itself.
  virtual PropertyList InstanceProperties() const = 0;
  virtual IESProperty GetPropertyOrEmpty(Key key) const = 0;

 protected:
  ~IIESWatchTarget() = default;
};

}  // namespace IES

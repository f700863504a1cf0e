// The base of models and view models that tell by name what changed.
#pragma once

#include <string_view>

#include "base/Event.h"

namespace ClientLib {

class PropertyChanged {
 public:
  base::Event<std::string_view> OnChanged;

  void OnPropertyChanged(std::string_view name) { OnChanged(name); }

 protected:
  // Tells only of a value that differs.
  template <class T>
  bool SetField(T& field, const std::type_identity_t<T>& value, std::string_view name) {
    if (field == value) return false;
    field = value;
    OnChanged(name);
    return true;
  }
};

}  // namespace ClientLib

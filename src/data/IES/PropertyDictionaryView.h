// A view over a map of properties, for values that belong to no row or object.
#pragma once

#include "data/IES/IPropertyView.h"

namespace IES {

class PropertyDictionaryView final : public IPropertyView {
 public:
  PropertyDictionaryView() = default;
  // ArgumentError for a name that stands twice.
  PropertyDictionaryView(std::initializer_list<std::pair<Key, IESProperty>> pairs);
  explicit PropertyDictionaryView(const PropertyList& pairs);
  // A shared map stays shared.
  explicit PropertyDictionaryView(const Dict<Sym, IESProperty>& dict) : dict_(dict) {}

  // ArgumentError if the name is there.
  void Add(Key key, const IESProperty& value) { dict_.Add(key.Intern(), value); }

  // Strict reads throw KeyNotFoundError for a missing key. A value that is no number reads as 0, whatever the default.
  IESProperty GetProperty(Key key) const override { return dict_[key.Name()]; }
  IESProperty GetPropertyOrEmpty(Key key) const override;
  double Get(Key key) const override { return dict_[key.Name()].Get(); }
  double GetOrDefault(Key key, double defaultValue = 0) const override;
  int32_t GetInt(Key key) const override { return GetIntOf(dict_[key.Name()]); }
  int32_t GetIntOrDefault(Key key, int32_t defaultValue = 0) const override;
  Str GetString(Key key) const override { return dict_[key.Name()].GetString(); }
  Str GetStringOrDefault(Key key, std::string_view defaultValue = "") const override;
  bool GetBool(Key key) const override { return ToBool(dict_[key.Name()]); }
  bool GetBoolOrDefault(Key key, bool defaultValue = false) const override;
  bool ContainsKey(Key key) const override { return dict_.contains(key.Name()); }
  bool ReplaceProperty(Key key, const IESProperty& value) const override;
  PropertyList GetEnumerator() const override;
  Str ToString() const override { return "IES.PropertyDictionaryView"; }

 private:
  static int32_t GetIntOf(const IESProperty& value);

  mutable Dict<Sym, IESProperty> dict_{empty};
};

}  // namespace IES

#include "data/IES/PropertyDictionaryView.h"

#include "base/Numbers.h"

namespace IES {

PropertyDictionaryView::PropertyDictionaryView(std::initializer_list<std::pair<Key, IESProperty>> pairs) {
  for (const auto& [key, value] : pairs) Add(key, value);
}
PropertyDictionaryView::PropertyDictionaryView(const PropertyList& pairs) {
  for (const auto& [name, value] : pairs) Add(name, value);
}

IESProperty PropertyDictionaryView::GetPropertyOrEmpty(Key key) const {
  const IESProperty* value = dict_.Find(key.Name());
  return value ? *value : IESProperty();
}
double PropertyDictionaryView::GetOrDefault(Key key, double defaultValue) const {
  const IESProperty* value = dict_.Find(key.Name());
  return value ? value->Get() : defaultValue;
}
int32_t PropertyDictionaryView::GetIntOf(const IESProperty& value) { return ToInt(value.Get()); }
int32_t PropertyDictionaryView::GetIntOrDefault(Key key, int32_t defaultValue) const {
  const IESProperty* value = dict_.Find(key.Name());
  return value ? GetIntOf(*value) : defaultValue;
}
Str PropertyDictionaryView::GetStringOrDefault(Key key, std::string_view defaultValue) const {
  const IESProperty* value = dict_.Find(key.Name());
  return value ? value->GetString() : Str(defaultValue);
}
bool PropertyDictionaryView::GetBoolOrDefault(Key key, bool defaultValue) const {
  const IESProperty* value = dict_.Find(key.Name());
  return value ? ToBoolOrDefault(*value, defaultValue) : defaultValue && !key.IsNullOrEmpty();
}

bool PropertyDictionaryView::ReplaceProperty(Key key, const IESProperty& value) const {
  if (!dict_.contains(key.Name())) return false;
  dict_.Set(key.Name(), value);
  return true;
}
PropertyList PropertyDictionaryView::GetEnumerator() const {
  PropertyList list{empty};
  for (const auto& [name, value] : dict_) list.Add({name, value});
  return list;
}

}  // namespace IES

#include "data/IES/IPropertyView.h"

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Numbers.h"
#include "foundation/Util/StringParserNew.h"

namespace IES {

bool ToBool(const IESProperty& value) {
  if (value.IsNumber()) return ToInt(value.Get()) == 1;
  if (value.Type() != ValueType::String && value.Type() != ValueType::Boolean) return false;
  return Util::StringParserNew::ToBool(value.GetString());
}

bool ToBoolOrDefault(const IESProperty& value, bool defaultValue) {
  if (value.IsNumber()) return ToInt(value.Get()) == 1;
  if (value.Type() != ValueType::String && value.Type() != ValueType::Boolean) return defaultValue;
  return Util::StringParserNew::ToBoolOrDefault(value.GetString(), defaultValue);
}

void IPropertyView::ThrowNoMember(Key key, const EnumInfo& info) const {
  throw FormatError(Format("{0}: {1} is no {2}", key.Text(), GetString(key), info.Name()));
}

}  // namespace IES

#include "data/IES/IESValidator.h"

#include "base/EnumInfo.h"
#include "base/Format.h"
#include "data/IES/IESClass.h"
#include "foundation/Util/StringParserNew.h"

namespace IES {

Str IESValidator::ToString() const { return Format("[{0}]", Type); }
Str IESValidator::DeclaredType() const { return EnumName(Type); }
Str IESValidator::Describe(std::string_view detail) const { return Format("[{0}] - {1}", Type, detail); }

void IESValidator::AppendItem(std::string& error, std::string_view item) {
  if (!error.empty()) error += ", ";
  error += item;
}

bool IESValidator::IsValid(std::string_view) { return true; }
bool IESValidator::IsValid(const IESProperty&) { return true; }
bool IESValidator::IsValid(const IESClass&, const IESProperty&, std::string&) { return true; }
bool IESValidator::IsValidTable(const IESTable&, std::string&) { return true; }

StringPair ReadCondition(std::string_view text) { return Util::StringParserNew::ToStringString(text); }
Str WriteCondition(const StringPair& condition) {
  return condition.first.empty() ? Str() : Str(Format("{0}:{1}", condition.first, condition.second));
}
bool MeetsCondition(const IESClass& cls, const StringPair& condition) {
  return condition.first.empty() || cls.GetStringOrDefault(condition.first) == condition.second;
}

}  // namespace IES

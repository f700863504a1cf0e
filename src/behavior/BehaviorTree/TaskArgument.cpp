#include "behavior/BehaviorTree/TaskArgument.h"

#include "base/Format.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "data/IES/IESObject.h"
#include "foundation/Util/StringParserNew.h"

namespace BehaviorTree {
namespace {

// The text between the parentheses of a vector.
std::string_view Inside(std::string_view vector) { return vector.size() < 2 ? std::string_view() : vector.substr(1, vector.size() - 2); }

template <class T>
bool Reads(std::string_view text) {
  T value;
  return TryParse(text, value);
}

bool IsVector(std::string_view text, size_t size) {
  text = Trim(text);
  if (!text.starts_with('(') || !text.ends_with(')')) return false;
  const auto parts = Split(Inside(text), TaskArgument::ArgumentSeparator);
  for (const std::string_view part : parts) {
    if (!Trim(part).starts_with(TaskArgument::KeyIndicator) && !Reads<float>(part)) return false;
  }
  return parts.size() >= size;
}

template <class Vec>
Vec GetVec(const TaskArgument& arg, Vec (*parse)(std::string_view)) {
  if (arg.IsValue()) return parse(arg.Content());
  if (arg.IsKey()) return parse(arg.Table->GetString(arg.Key()));
  Vec result;
  int index = 0;
  for (std::string_view part : Split(Inside(arg.Content()), TaskArgument::ArgumentSeparator)) {
    part = Trim(part);
    if (part.starts_with(TaskArgument::KeyIndicator)) result = result.Set(index, arg.Table->Get(part.substr(1)));
    ++index;
  }
  return result;
}

}  // namespace

TaskArgument::TaskArgument(std::string_view text) : content_(Trim(text)) {
  text = content_;
  isValue_ = text.find(KeyIndicator) == std::string_view::npos;
  if (text.size() > 1 && text[0] == KeyIndicator) key_ = Sym(text.substr(1));
  TryParse(text, number_);
}

std::vector<TaskArgument> TaskArgument::SplitArgumentList(std::string_view args) {
  std::vector<TaskArgument> result;
  args = Trim(args);
  size_t begin = 0;
  for (size_t at = 0; at < args.size(); ++at) {
    if (args[at] == '(' || args[at] == '{') {
      at = args.find(args[at] == '(' ? ')' : '}', at);
      if (at == std::string_view::npos) break;
    } else if (args[at] == ArgumentSeparator) {
      result.emplace_back(args.substr(begin, at - begin));
      begin = at + 1;
    }
  }
  if (!IsNullOrWhiteSpace(args.substr(begin))) result.emplace_back(args.substr(begin));
  return result;
}

std::vector<Sym> TaskArgument::Keys() const {
  if (IsKey()) return {key_};
  std::vector<Sym> keys;
  const std::string_view text = content_;
  const auto isPartOfKey = [](char c) { return c < 0 || std::isalnum(c); };  // letters beyond ASCII too
  for (size_t at = 0; at < text.size(); ++at) {
    if (text[at] != KeyIndicator) continue;
    const size_t begin = ++at;
    while (at < text.size() && isPartOfKey(text[at])) ++at;
    keys.emplace_back(text.substr(begin, at - begin));
  }
  return keys;
}

bool TaskArgument::GetBool() const {
  if (isValue_) return Util::StringParserNew::ToBoolOrDefault(Content());
  return Table && Table->GetBoolOrDefault(key_);
}

Str TaskArgument::GetString() const {
  if (isValue_) return Content();
  return Table ? Table->GetStringOrDefault(key_) : "";
}

int32_t TaskArgument::GetInt() const {
  if (isValue_) return ToInt(number_);
  return Table ? Table->GetIntOrDefault(key_) : 0;
}

double TaskArgument::Get() const {
  if (isValue_) return number_;
  return Table ? Table->GetOrDefault(key_) : 0;
}

Util::Vec2 TaskArgument::GetVec2() const { return GetVec(*this, Util::StringParserNew::ToVec2); }
Util::Vec3 TaskArgument::GetVec3() const { return GetVec(*this, Util::StringParserNew::ToVec3); }

void TaskArgument::Write(const IES::IESProperty& value) const {
  if (!IsKey()) throw TaskArgumentInvalidOperationException();
  Table->Set(key_, value);
}

void TaskArgument::Set(double value) const { Write(value); }
void TaskArgument::Set(std::string_view value) const { Write(value); }
void TaskArgument::Set(Util::Vec2 value) const { Set(Format("({0})", value)); }
void TaskArgument::Set(Util::Vec3 value) const { Set(Format("({0})", value)); }

bool TaskArgument::ValidateArgument(std::string_view content, ArgumentType argumentType) {
  if (TrimStart(content).starts_with(KeyIndicator)) return true;
  switch (argumentType) {
    case ArgumentType::Int:
      return Reads<int32_t>(content);
    case ArgumentType::Float:
      return Reads<float>(content);
    case ArgumentType::Double:
      return Reads<double>(content);
    case ArgumentType::Vec2:
      return IsVector(content, 2);
    case ArgumentType::Vec3:
      return IsVector(content, 3);
    default:
      return true;
  }
}

}  // namespace BehaviorTree

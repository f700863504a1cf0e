// One argument of a task, as a tree's text gives it: a literal (3, abc), a key of the
// blackboard ($speed), or a vector that names keys (($x, $y)).
#pragma once

#include <vector>

#include "base/Enum.h"
#include "base/Errors.h"
#include "base/Ptr.h"
#include "base/Sym.h"

namespace IES {
class IESObject;
class IESProperty;
}  // namespace IES
namespace Util {
struct Vec2;
struct Vec3;
}  // namespace Util

namespace BehaviorTree {

ENUM(ArgumentType, uint8_t, Int, Float, Double, Vec2, Vec3, String, Bool);

class TaskArgumentInvalidOperationException : public Error {
 public:
  TaskArgumentInvalidOperationException()
      : Error("IsValue가 참인 TaskArgument에는 값을 새로 쓸 수 없습니다. The argument is a value, not a variable.") {}
};

class TaskArgument {
 public:
  static constexpr char ArgumentSeparator = ',', KeyIndicator = '$';

  // The blackboard; the task's leaf sets it before each call.
  Ptr<IES::IESObject> Table;

  explicit TaskArgument(std::string_view text);
  // Separated by commas outside of parentheses and braces, which don't nest.
  static std::vector<TaskArgument> SplitArgumentList(std::string_view args);

  const Str& Content() const noexcept { return content_.Text(); }
  // The name behind a leading $, or the null name.
  Sym Key() const noexcept { return key_; }
  bool IsKey() const noexcept { return static_cast<bool>(key_); }
  bool IsValue() const noexcept { return isValue_; }
  bool IsMixed() const noexcept { return !IsKey() && !IsValue(); }
  // Every key that the text names.
  std::vector<Sym> Keys() const;

  // The literal, or the value on the blackboard. Without one it is false, the empty text or 0.
  bool GetBool() const;
  Str GetString() const;
  int32_t GetInt() const;  // cut towards 0
  float GetFloat() const { return static_cast<float>(Get()); }
  double Get() const;
  // These throw if there is no such vector. Literal components beside keys read as 0.
  Util::Vec2 GetVec2() const;
  Util::Vec3 GetVec3() const;

  // Write to the blackboard. TaskArgumentInvalidOperationException if the argument is no key.
  void Set(int32_t value) const { Set(static_cast<double>(value)); }
  void Set(double value) const;
  void Set(std::string_view value) const;  // an absent text as the empty one
  void Set(Util::Vec2 value) const;        // as the text (x, y)
  void Set(Util::Vec3 value) const;

  // Whether a text will do for an argument of that type.
  static bool ValidateArgument(std::string_view content, ArgumentType argumentType);

 private:
  void Write(const IES::IESProperty& value) const;

  Sym content_, key_;
  double number_;
  bool isValue_;
};

// The arguments of one call. Asking for one that the tree's text doesn't give throws IndexError.
class TaskArguments {
 public:
  constexpr TaskArguments() noexcept = default;
  constexpr TaskArguments(const TaskArgument* first, size_t size) noexcept : first_(first), size_(size) {}

  constexpr size_t size() const noexcept { return size_; }
  constexpr bool empty() const noexcept { return size_ == 0; }
  const TaskArgument& operator[](size_t index) const {
    if (index >= size_) ThrowIndex();
    return first_[index];
  }
  const TaskArgument* begin() const noexcept { return first_; }
  const TaskArgument* end() const noexcept { return first_ + size_; }

 private:
  const TaskArgument* first_ = nullptr;
  size_t size_ = 0;
};

}  // namespace BehaviorTree

// A running tree as its host holds it: Ref<IBehavior>.
#pragma once

#include "base/Ptr.h"
#include "base/Str.h"

namespace IES {
class IESObject;
}

namespace BehaviorTree {

// The object that a tree acts for. The engine hands it through to the tasks, which get it
// back by the type under which the host passed it in.
class BehaviorOwner {
 public:
  constexpr BehaviorOwner() noexcept = default;
  template <class T>
  constexpr BehaviorOwner(Ptr<T> owner) noexcept : owner_(owner.get()), type_(&kType<T>) {}
  template <class T>
  constexpr BehaviorOwner(T* owner) noexcept : BehaviorOwner(Ptr<T>(owner)) {}

  // Null if there is none, or one of another type.
  template <class T>
  constexpr Ptr<T> As() const noexcept {
    return type_ == &kType<T> ? static_cast<T*>(owner_) : nullptr;
  }
  constexpr explicit operator bool() const noexcept { return owner_; }

 private:
  template <class T>
  static constexpr char kType = 0;

  void* owner_ = nullptr;
  const char* type_ = nullptr;
};

class IBehavior {
 public:
  // One pass of the tree, deltaTime seconds after the one before. A task that throws ends it
  // with a TaskOperationFailureException. The host may replace the tree from inside the pass.
  virtual void Behave(BehaviorOwner behavior, double deltaTime) = 0;
  // The blackboard: the live object whose properties the tasks read and write. Not owned.
  virtual Ptr<IES::IESObject> DataTable() const = 0;
  virtual void DataTable(Ptr<IES::IESObject> value) = 0;
  // Empty for a tree that came as text.
  virtual const Str& FileName() const = 0;

 protected:
  ~IBehavior() = default;
};

}  // namespace BehaviorTree

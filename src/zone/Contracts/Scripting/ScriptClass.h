// How data rows find their scripts. Beside each script class stands
//
//   SCRIPT(Bleeding);
//
// which registers it by its name under the category of its interface. Classes of
// two categories may share a name, so each category has a namespace of its own.
//
// The common base of a category comes with a macro that does both:
//
//   #define SKILL(Name, ...) SCRIPT_CLASS(SkillBase, Name, __VA_ARGS__)
//   SKILL(Warp) { ... };                // derives from SkillBase
//   SKILL(LongWarp, Warp) { ... };      // from another one
#pragma once

#include <string_view>
#include <type_traits>
#include <typeinfo>

#include "base/Errors.h"

namespace ZoneServerLib::Scripting {

struct ScriptClass {
  const std::string_view Category, Name;
  const std::type_info& Type;
  // Whether the class overrides OnUpdate: others needn't be called in each frame.
  const bool HasOnUpdate;
  const ScriptClass* const Next;  // the class registered before this one

  template <class Class>
  ScriptClass(std::string_view name, Class*)
      : Category(Class::Category), Name(name), Type(typeid(Class)), HasOnUpdate(Updates<Class>()), Next(First()), create_([]() -> void* {
          auto* script = new Class;
          // Some bases have an OnMade, which is told the script's class.
          if constexpr (requires { script->template OnMade<Class>(); }) script->template OnMade<Class>();
          return static_cast<typename Class::Interface*>(script);
        }) {
    First() = this;
  }
  ScriptClass(const ScriptClass&) = delete;

  // A new script, which the caller owns. InvalidCastError if its interface is another one.
  template <class Interface>
  Interface* New() const {
    static_assert(std::is_same_v<Interface, typename Interface::Interface>, "the interface that names the category");
    if (Category != Interface::Category) throw InvalidCastError();
    return static_cast<Interface*>(create_());
  }

  // The head of the list of all classes.
  static const ScriptClass*& First() noexcept;

 private:
  template <class Class>
  static constexpr bool Updates() {
    if constexpr (requires { &Class::OnUpdate, &Class::Interface::OnUpdate; })
      return !std::is_same_v<decltype(&Class::OnUpdate), decltype(&Class::Interface::OnUpdate)>;
    return true;
  }

  void* (*const create_)();
};

// The last of one or two.
template <class Common, class Base = Common>
using ScriptBase = Base;

}  // namespace ZoneServerLib::Scripting

#define SCRIPT_CLASS(Common, Class, ...) \
  struct Class;                          \
  SCRIPT(Class);                         \
  struct Class : ::ZoneServerLib::Scripting::ScriptBase<Common __VA_OPT__(, ) __VA_ARGS__>
#define SCRIPT(Class) static const ::ZoneServerLib::Scripting::ScriptClass Class##_script(#Class, static_cast<Class*>(nullptr))

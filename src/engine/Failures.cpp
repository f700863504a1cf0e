#include "engine/Failures.h"

#include "base/Errors.h"
#include "base/Format.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "foundation/Util/TypeName.h"

namespace engine {

std::string PathOf(const GameObject& object) {
  const auto parent = object.Parent();
  return parent ? PathOf(*parent) + '/' + std::string(object.Name) : std::string(object.Name);
}

void LogFailure(const Component& component, std::string_view call, const std::exception& error) {
  std::string place = "an object that is gone";
  try {
    place = PathOf(component.Object());
  } catch (const NullError&) {
  }
  Log::Error(Format("{0}, {1}, at {2}: {3}", Util::TypeName(typeid(component)), call, place, error.what()));
}

}  // namespace engine

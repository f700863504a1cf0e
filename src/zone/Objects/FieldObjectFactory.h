// Makes complete field objects: the creator of the type gives the components and tags,
// the row gives properties and script.
#pragma once

#include <memory>

#include "base/OrderedMap.h"
#include "base/Str.h"
#include "zone/Fwd.h"

namespace ZoneServerLib {

class IFOCreator {
 public:
  virtual ~IFOCreator() = default;

  // Creates the object with its components and tags.
  virtual std::shared_ptr<FieldObject> Create(GameEngine& engine, const FOCreationSettings& settings) = 0;
  // Adds components that depend on the row.
  virtual void ConditionalComponent(FieldObject& fo) {}
  // Called once the script has begun.
  virtual void AfterInitialize(FieldObject& fo, const FOCreationSettings& settings) {}
};

class FieldObjectFactory final {
 public:
  // Registers the creators of the zone's own types: see ObjectCreators.cpp.
  explicit FieldObjectFactory(GameEngine& engine);

  // The table is also the category of the scripts. A creator of the same name is replaced, with a warning.
  void Register(const Str& name, const Str& tableName, std::unique_ptr<IFOCreator> creator);
  bool Unregister(std::string_view name);
  // An unknown type, or a creator that fails, gives an object without components.
  std::shared_ptr<FieldObject> Create(std::string_view typeName, int32_t handle, Ptr<IESClass> baseClass,
                                      Ptr<FOCreationSettings> settings = {});

 private:
  struct CreatorInfo {
    Str category;
    std::unique_ptr<IFOCreator> creator;
  };

  void RegisterCreators();
  void BindScript(FieldObject& fo, std::string_view category);

  GameEngine& engine_;
  OrderedMap<Str, CreatorInfo> registry_;
};

}  // namespace ZoneServerLib

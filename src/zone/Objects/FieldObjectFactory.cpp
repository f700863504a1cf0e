/*
 * Builds a field object in a fixed sequence around the creator registered for its type name.
 * Create takes a new object from the creator, or an empty one, gives it handle and base class, and
 * then lets conditional components, early properties, script, creator and late properties act on
 * it in turn. Later steps read or overwrite what earlier ones set, so moving one changes the
 * result. BindScript attaches the script between the two sets of properties.
 */
#include "zone/Objects/FieldObjectFactory.h"

#include "data/IES/IESObject.h"
#include "foundation/Logger/Log.h"
#include "zone/Contracts/FOCreationSettings.h"
#include "zone/Contracts/Scripting/IFieldObjectScript.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripting/ScriptProxy.h"

namespace ZoneServerLib {

static constexpr std::string_view kLogger = "ZoneServerLib";

FieldObjectFactory::FieldObjectFactory(GameEngine& engine) : engine_(engine) { RegisterCreators(); }

void FieldObjectFactory::Register(const Str& name, const Str& tableName, std::unique_ptr<IFOCreator> creator) {
  if (registry_.contains(name))
    Logger::Log::Warn("Register",
                      "{0} : {1}은 이미 등록되어 있으므로 새로 주어진 크리에이터로 교체합니다. The new creator takes the old one's place.",
                      "Register", name);
  registry_[name] = {tableName, std::move(creator)};
}

bool FieldObjectFactory::Unregister(std::string_view name) { return registry_.Remove(name); }

static void Override(FieldObject& fo, Ptr<IPropertyView> properties) {
  if (!properties) return;
  for (const auto& [name, value] : properties->GetEnumerator()) fo.Set(name, value);
}

std::shared_ptr<FieldObject> FieldObjectFactory::Create(std::string_view typeName, int32_t handle, Ptr<IESClass> baseClass,
                                                        Ptr<FOCreationSettings> given) {
  if (typeName.empty()) throw ArgumentNullError("typeName");
  if (!baseClass) throw ArgumentNullError("baseClass");
  const FOCreationSettings settings = given ? *given : FOCreationSettings();

  std::shared_ptr<FieldObject> fo;
  const auto* info = registry_.Find(typeName);
  if (info) {
    try {
      fo = info->creator->Create(engine_, settings);
    } catch (const std::exception& error) {
      Logger::Log::Error(kLogger, "{0}.{1} - Exception occured while invoking {2}. Exception : {3}.", "FieldObjectFactory", "Create",
                         typeName, error.what());
    }
  } else {
    Logger::Log::Error(kLogger, "{0}.{1} - Creator with typename key {2} was not found. Returning Empty Object", "FieldObjectFactory",
                       "Create", typeName);
  }
  if (!fo) {
    Logger::Log::Warn(kLogger, "IFOCreator create fail");
    fo = FieldObject::NewInstance(engine_);
  }

  fo->Handle(handle);
  fo->IES()->SetBaseClass(baseClass);
  // info is still set when the creator itself failed, so the empty fallback object also passes
  // through the creator's later steps and may get a script.
  if (info) info->creator->ConditionalComponent(*fo);
  fo->FOCreated();
  // These come before BindScript so that an overriding Script property decides which script is
  // made.
  Override(*fo, settings.OverridingPropertiesEarly);
  if (info) {
    BindScript(*fo, info->category);
    info->creator->AfterInitialize(*fo, settings);
  }
  // Set this late, the values win over what the script's OnInitialize and the creator's
  // AfterInitialize have set.
  Override(*fo, settings.OverridingProperties);
  fo->FOInitialized();
  return fo;
}

void FieldObjectFactory::BindScript(FieldObject& fo, std::string_view category) {
  const std::shared_ptr<Scripting::IFieldObjectScript> script = Scripting::NewScript(engine_, category, fo.GetStringOrDefault("Script"));
  if (!script) return;
  fo.ScriptClass(script);
  script->Owner(&fo);
  // Must come after ScriptClass, which clears the message handler; OnInitialize runs last so that
  // the script already has its owner and handler.
  fo.SetMessageHandler(script.get());
  script->OnInitialize();
}

}  // namespace ZoneServerLib

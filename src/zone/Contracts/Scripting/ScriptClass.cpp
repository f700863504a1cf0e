/*
 * Keeps the head of the list of script classes and lets data rows check a script's name by walking
 * that list.
 */
#include "zone/Contracts/Scripting/ScriptClass.h"

#include "data/IES/NameSource.h"

namespace ZoneServerLib::Scripting {
namespace {

// <Property Name="Script" Type="Reference" ForeignProperty="code.script.buff"/>
const IES::NameSource kScripts("script", [](std::string_view category, std::string_view name) {
  const ScriptClass* script = ScriptClass::First();
  while (script && (script->Category != category || script->Name != name)) script = script->Next;
  return script != nullptr;
});

}  // namespace

const ScriptClass*& ScriptClass::First() noexcept {
  // Local to the function, so it is ready for ScriptClass constructors that run during static
  // initialisation, in whatever order.
  static const ScriptClass* first = nullptr;
  return first;
}

}  // namespace ZoneServerLib::Scripting

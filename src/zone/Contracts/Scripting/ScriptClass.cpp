#include "zone/Contracts/Scripting/ScriptClass.h"

namespace ZoneServerLib::Scripting {

const ScriptClass*& ScriptClass::First() noexcept {
  static const ScriptClass* first = nullptr;
  return first;
}

}  // namespace ZoneServerLib::Scripting

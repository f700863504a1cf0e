// For commands whose values may change while they wait for their batch.
#pragma once

#include "foundation/Logger/Log.h"

namespace ZoneServerLib::Persistency {

// Sets the value to the newest one. True if that changes it.
template <class T>
bool Renew(T& value, T newest, const char* operation, const char* name) {
  if (value == newest) return false;
  Logger::Log::Debug("LocalPersistencyClient", "{0} - {1} Updated. {2} -> {3}", operation, name, value, newest);
  value = newest;
  return true;
}

}  // namespace ZoneServerLib::Persistency

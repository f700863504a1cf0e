#include "client/Session/PlaySeqLog.h"

#include "foundation/Logger/Log.h"

namespace ClientLib {

bool PlaySeqLog::Enable = false;
PlaySeqLog::IPlaySeqLogCollection* PlaySeqLog::Collection = nullptr;

void PlaySeqLog::Debug(const Str& msg, const Str& category) {
  if (!Enable) return;
  Logger::Log::Debug("PlaySeqLog", "{0}", msg);
  if (Collection) Collection->Debug(msg, category);
}

void PlaySeqLog::SetGlobalContent(const Str& key, const Str& value) {
  if (Enable && Collection) Collection->SetGlobalContent(key, value);
}

}  // namespace ClientLib

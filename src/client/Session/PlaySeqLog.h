// A trace of notable steps of play, which the client's model writes while it applies packets and answers. Off until Enable is set.
#pragma once

#include "base/Format.h"

namespace ClientLib::PlaySeqLog {

// Gets what is traced, beside the log.
class IPlaySeqLogCollection {
 public:
  virtual void Debug(const Str& msg, const Str& category) = 0;
  virtual void SetGlobalContent(const Str& key, const Str& value) = 0;

 protected:
  ~IPlaySeqLogCollection() = default;
};

extern bool Enable;
extern IPlaySeqLogCollection* Collection;

void Debug(const Str& msg, const Str& category = "");
// A value that is added to all later lines, such as the player's name.
void SetGlobalContent(const Str& key, const Str& value);

}  // namespace ClientLib::PlaySeqLog

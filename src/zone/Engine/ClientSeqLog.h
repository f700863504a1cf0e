// Log lines of one player's way through the zone, with the player's names so that a search finds them.
#pragma once

#include "base/Str.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::ClientSeqLog {

extern bool Enable;

void Info(Ptr<Client> client, std::string_view msg);
void Error(Ptr<Client> client, std::string_view msg);
void Warn(Ptr<Client> client, std::string_view msg);
// For players that may have left already.
void Info(int32_t seqIndex, const Str& connectionId, const Str& familyName, const Str& charName, int64_t tick, std::string_view msg);
void Error(int32_t seqIndex, const Str& connectionId, const Str& familyName, const Str& charName, int64_t tick, std::string_view msg);
Str Identify(Client& client);

}  // namespace ZoneServerLib::ClientSeqLog

/*
 * Writes log lines that carry a player's identity next to the message. The overloads that take a
 * client read the values from it, those for departed players receive them as arguments, and both
 * kinds share Line for the layout. Enable turns all the writing functions off at once; Identify
 * works regardless of it.
 */
#include "zone/Engine/ClientSeqLog.h"

#include "foundation/Logger/Log.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/GameEngine.h"

namespace ZoneServerLib::ClientSeqLog {

bool Enable = true;

namespace {

constexpr std::string_view kLogger = "ClientSeqLog";

Str Line(int32_t seqIndex, const Str& connectionId, const Str& familyName, const Str& charName, int64_t tick, std::string_view msg) {
  return Format("[TICK:{0}][{1}:{2}] {3} - [{4} : {5}]", tick, seqIndex, connectionId, msg, familyName, charName);
}

// Without a client the numbers become -1 and the names empty, so the message "text" gives
// "[TICK:-1][-1:] text - [ : ]".
Str Line(Ptr<Client> client, std::string_view msg) {
  if (!client) return Line(-1, "", "", "", -1, msg);
  return Line(client->SeqIndex, client->ConnectionId(), client->FamilyName(), client->CharacterName, client->Engine().UpdateCount, msg);
}

}  // namespace

void Info(Ptr<Client> client, std::string_view msg) {
  // The line is passed as an argument, not as the format, so braces in a message or a name aren't
  // taken for placeholders.
  if (Enable) Logger::Log::Info(kLogger, "{0}", Line(client, msg));
}

void Error(Ptr<Client> client, std::string_view msg) {
  if (Enable) Logger::Log::Error(kLogger, "{0}", Line(client, msg));
}

void Warn(Ptr<Client>, std::string_view msg) {
  if (Enable) Logger::Log::Warn(kLogger, "{0}", msg);
}

void Info(int32_t seqIndex, const Str& connectionId, const Str& familyName, const Str& charName, int64_t tick, std::string_view msg) {
  if (Enable) Logger::Log::Info(kLogger, "{0}", Line(seqIndex, connectionId, familyName, charName, tick, msg));
}

void Error(int32_t seqIndex, const Str& connectionId, const Str& familyName, const Str& charName, int64_t tick, std::string_view msg) {
  if (Enable) Logger::Log::Error(kLogger, "{0}", Line(seqIndex, connectionId, familyName, charName, tick, msg));
}

Str Identify(Client& client) { return Format("[{0}:{1}]", client.SeqIndex, client.ConnectionId()); }

}  // namespace ZoneServerLib::ClientSeqLog

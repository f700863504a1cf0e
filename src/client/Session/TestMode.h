// The client without the web game service, for developers that start a dungeon at once in the zone of this process.
#pragma once

#include "base/Str.h"
#include "client/Fwd.h"

namespace ClientLib {

// From now on requests to the service are accepted, but never answered.
void InitWebClient_TestMode(Client& client);

// The connection enters a zone without a character; once more to begin anew.
void ReqEnterTestMode(Client& client);
inline void ReqResetTestMode(Client& client) { ReqEnterTestMode(client); }

// Presets are rows that name their dungeon in "DungeonName". The first two throw InvalidCastError: no zone takes characters out of rows.
void SetTestCharacterPreset(Client& client, Ptr<IES::IESClass> preset);
void StartDungeonTest(Client& client, Ptr<IES::IESClass> preset);
void StartTestDungeonByDungeonPreset(Client& client, Ptr<IES::IESClass> preset);

// The numbers of packets that wait for the next frame, and of listeners besides the client itself (Connection.cpp).
struct PacketCounts {
  size_t Waiting = 0, Handlers = 0;
};
PacketCounts CountPackets(const Client& client);
// Counts of the objects that the client holds, to find those that grow without end.
Str FullDump(const Client& client);

}  // namespace ClientLib

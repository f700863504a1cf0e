// Objects that exist once in the program: the client, its view models, the settings, and what all sessions share. Made when
// it is first asked for, on the main thread.
#pragma once

#include "base/Func.h"
#include "base/Str.h"
#include "client/Fwd.h"

namespace Stowlet {
class Kv7InternalStorage;
}
namespace ServiceCommon {
class ZoneLinkGraph;
}

namespace ClientLib::Globals {

::Stowlet::Kv7InternalStorage& Stowlet();
ClientLib::Client& Client();
ViewModels::ViewModel& ViewModel();

// How far the display of moves lags behind each kind of server, in seconds.
extern float LocalServerBufferingTime, ZoneServerBufferingTime;
extern Str WebGameServiceUrl, WaitQueueServiceUrl, WorldName;
extern Func<void()> OnEnterWorldHandler;
// At the end of each zone entry. At first it tells the zone that the client is ready; with a front end, that does so once it shows the
// zone.
extern Func<void(ClientLib::Client&)> OnEnterZoneHandler;
void OnEnterZoneHandlerDefault(ClientLib::Client& client);

// Null until InitZoneLinkGraph.
Ptr<ServiceCommon::ZoneLinkGraph> ZoneLinkGraph();
void InitZoneLinkGraph();
// Makes the tables of where things are to be found; `save` also writes them.
void InitDropInfo(bool save);

void InitClient();
void Update(double elapsedSeconds);
void Exit(const Str& caller);

// The folder with the game's data. FileNotFoundError if there is none; an empty path changes nothing.
void SetDataRootPath(const Str& path);
const Str& GetDataRootPath();
Str GetDataPath(const Str& relative);
// Reads the tables and the client's behaviour trees.
void InitIES();
void InitTestIES(const Str& tcDataPath);

}  // namespace ClientLib::Globals

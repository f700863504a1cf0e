#include "frontend/movies/TimeLinePlayer.h"

#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/World/TaskManager.h"

namespace TimeLinePlayer {

bool IsPlay() { return false; }
void Stop() {}
void Pause() {}
void UnPause() {}

// None can be shown yet. The zone goes on once it hears of the end, and so does what waits behind it.
void Update() {
  const auto task = ClientLib::Globals::Client().TaskManager->First();
  if (task && task->type == ClientLib::TaskType::Movie) task->Finish();
}

}  // namespace TimeLinePlayer

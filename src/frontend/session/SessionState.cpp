#include "frontend/session/SessionState.h"

#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "frontend/kit/Client.h"
#include "frontend/session/Events.h"

namespace UI {

SessionState& session() {
  static SessionState state;
  return state;
}

void ResetSession() {
  SessionEnds();
  const LastingState lasting = session();
  session() = SessionState{lasting};
  client().TriggerUserInfo = true;
  PlayerQuestListChanged();
}

}  // namespace UI

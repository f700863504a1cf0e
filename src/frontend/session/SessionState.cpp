/*
 * Raises SessionEnds while the states still hold their values, then resets them but for their
 * lasting parts.
 */
#include "frontend/session/SessionState.h"

#include "client/Session/Client.h"
#include "frontend/kit/Client.h"
#include "frontend/session/Events.h"

namespace UI {

void ResetSession() {
  SessionEnds();
  SessionStatesEnd(false);
  client().TriggerUserInfo = true;
  PlayerQuestListChanged();
}

}  // namespace UI

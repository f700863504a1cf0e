#include "frontend/session/ServiceErrors.h"

#include "client/Session/Client.h"
#include "frontend/kit/Popups.h"
#include "frontend/kit/Text.h"
#include "frontend/shell/GameManager.h"
#include "frontend/system/ErrorPopup.h"

namespace {

// Maintenance passes: there is nothing to do but wait.
bool ReportUnavailable(const Str& status) {
  if (status != "ServiceUnavailable") return false;
  ReportError({.Message = Text(2113)});
  return true;
}

}  // namespace

ServiceErrors::ServiceErrors(ClientLib::Client& client)
    : web_(client.OnWebState.Subscribe([](const Str& status) {
        if (!ReportUnavailable(status)) OnForcedZoneServerDisconnect();
      })),
      // Nobody waits for the answer, but the zone inside the process can't store without the service.
      webNotice_(client.OnNoticeWebState.Subscribe([&client](const Str& status) {
        if (!ReportUnavailable(status) && client.IsConnectLocalServer()) OnForcedZoneServerDisconnect();
      })),
      state_(client.OnNoticeStateError.Subscribe([](const Str& message) { Ask(Question{.Message = message, .Buttons = {{"YES"}}}); })),
      version_(client.OnFailedPacketVersion.Subscribe([](bool hasAnswered) { Confirm(hasAnswered ? Text(1604) : Text(1156)); })) {}

void OnForcedZoneServerDisconnect() { ReportError({.Message = Text(444), .Press = GameManager::RestartGame}); }

// Requests to the service of the wait queue, which players meet before the web game service.
#pragma once

#include "base/Fields.h"
#include "base/Ref.h"
#include "rules/ServiceCommon/Services.h"
#include "rules/ServiceCommon/StringNames.h"
#include "services/WebGameService/Route.h"

namespace WebGameService::Contracts {

// The answer to enrolment and polls.
struct WaitQueueStatus {
  Str GameServiceUrl;
  int32_t WaitQueueLength{};
  ServiceCommon::StringNames::EWaitQueueState State{};
  Str Token;
  FIELDS(GameServiceUrl, WaitQueueLength, State, Token)
};
struct WaitQueueEnroll {
  NO_FIELDS
  WEB_ROUTE(POST, "/waitqueue/user", WaitQueueStatus)
};
struct WaitQueueUpdate {
  Str Token;
  FIELDS(Token)
  WEB_ROUTE(POST, "/waitqueue/status", WaitQueueStatus)
};

struct GetPacketVersion {
  struct Response {
    int32_t PacketVersion{};
    FIELDS(PacketVersion)
  };
  Str WorldName;
  FIELDS(WorldName)
  WEB_ROUTE(GET, "/packet/version", Response)
};

// Whether the publisher's account may log in.
struct WYQAValidation {
  struct Response {
    ENUM(ErrorCode, int32_t, None, AppVersionError, WyqTokenError, WyqTokenRequestFail, WyqTokenResponseException, WyqTokenRequestTimout);
    ErrorCode Error{};
    int32_t PacketVersion{};
    FIELDS(Error, PacketVersion)
  };
  Str WorldName;
  Ref<ServiceCommon::WYQAccountInfo> Wyqa;
  Str OsType;
  FIELDS(WorldName, Wyqa, OsType)
  WEB_ROUTE(POST, "/account/validate", Response)
};

}  // namespace WebGameService::Contracts

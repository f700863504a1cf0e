// Errors between the client and its servers.
#pragma once

#include "base/Errors.h"
#include "client/Fwd.h"
#include "rules/ServiceCommon/StringNames.h"
#include "services/WebGameService/Account.h"
#include "services/WebRequestHelper/Http.h"

namespace ClientLib::Exceptions {

// Thrown by a callback that has dealt with the failure itself: OnFailure isn't called.
struct ApplicationException : Error {
  using Error::Error;
};

// The connection to a zone.
struct ConnectFailException : Error {
  using Error::Error;
};

struct WebRequestException : Error {
  const WebRequestHelper::HttpStatusCode StatusCode;
  WebRequestException(const Str& message, WebRequestHelper::HttpStatusCode code) : Error(message), StatusCode(code) {}
};
struct UnAuthorizedException : Error {
  using Error::Error;
};
struct AccountLoginException : Error {
  using Code = WebGameService::Contracts::AccountLoginResponse::ErrorCode;
  const Code ErrorCode;
  AccountLoginException(const Str& message, Code code) : Error(message), ErrorCode(code) {}
};

struct WaitQRequestFailException : Error {
  const ServiceCommon::StringNames::EWaitQueueState State;
  WaitQRequestFailException(const Str& message, ServiceCommon::StringNames::EWaitQueueState state) : Error(message), State(state) {}
};
struct WaitQCancelException : Error {
  using Error::Error;
};
struct PacketVersionCheckException : Error {
  using Error::Error;
};

}  // namespace ClientLib::Exceptions

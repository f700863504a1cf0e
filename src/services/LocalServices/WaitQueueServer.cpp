#include "services/LocalServices/WaitQueueServer.h"

#include "base/Format.h"
#include "base/Json.h"
#include "base/Numbers.h"
#include "wire/Packet/PacketList.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using ServiceCommon::StringNames::EWaitQueueState;

namespace {

// It keeps no list of players: their places stand in what they are given for the next time.
constexpr std::string_view kPlace = "place-";

}  // namespace

WaitQueueServer::Manner::Manner() : PacketVersion(Packet::PacketList::PacketHashCode) {}

WaitQueueServer::WaitQueueServer(std::string gameServiceUrl)
    : gameServiceUrl_(std::move(gameServiceUrl)), server_([this](const HttpServer::Request& request) { return Handle(request); }) {}

void WaitQueueServer::Behave(const Manner& manner) {
  const std::lock_guard lock(mutex_);
  manner_ = manner;
}

HttpServer::Answer WaitQueueServer::Handle(const HttpServer::Request& request) {
  const std::lock_guard lock(mutex_);
  if (manner_.Status != 200) return {.Status = manner_.Status};
  const auto is = [&](const auto& route) { return request.Path == route.Url; };
  if (is(GetPacketVersion::Route)) return {.Body = Json::Encode(GetPacketVersion::Response{manner_.PacketVersion})};
  if (is(WYQAValidation::Route)) return {.Body = Json::Encode(WYQAValidation::Response{manner_.Account, manner_.PacketVersion})};

  const auto wait = [&](EWaitQueueState state, int32_t places) {
    return WaitQueueStatus{.WaitQueueLength = places, .State = state, .Token = Format("{0}{1}", kPlace, places)};
  };
  WaitQueueStatus answer;
  if (is(WaitQueueEnroll::Route)) {
    answer = manner_.Refusal == EWaitQueueState::None ? wait(EWaitQueueState::StartWait, manner_.Places)
                                                      : WaitQueueStatus{.State = manner_.Refusal};
  } else if (is(WaitQueueUpdate::Route)) {
    WaitQueueUpdate poll;
    Json::Decode(request.Body, poll);
    int32_t places = 0;
    if (!poll.Token.view().starts_with(kPlace) || !TryParse(poll.Token.view().substr(kPlace.size()), places)) {
      answer.State = EWaitQueueState::InvalidTokenError;
    } else if (places > 1) {
      answer = wait(EWaitQueueState::KeepWait, places - 1);
    } else {
      answer = {.GameServiceUrl = gameServiceUrl_, .State = EWaitQueueState::EndWait, .Token = "let-in"};
    }
  } else {
    return {.Status = 404};
  }
  return {.Body = Json::Encode(answer)};
}

}  // namespace LocalServices

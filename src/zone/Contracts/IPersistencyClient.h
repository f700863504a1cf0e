// The zone's connection to the web game service, for all that the zone stores about a player. Every
// request record of the service can be sent, and its answer comes as a promise:
//
//   service->Send(Web::CharItemSell{item->Guid(), count}).Then([](const Web::CharItemSell::Response& answer) { ... });
//
// A request goes out alone. A command, a record of Commands.h, changes the player's state and travels
// with the next batch.
#pragma once

#include "base/Func.h"
#include "base/Promise.h"
#include "services/WebGameService/Commands.h"
#include "services/WebGameService/Route.h"
#include "zone/Contracts/Enums.h"
#include "zone/Fwd.h"

namespace ClientLib::Market {
class MarketServiceClient;
}

namespace ZoneServerLib::Contracts {

namespace Web = WebGameService::Contracts;

template <class Record>
concept IsRequest = requires {
  Record::Route;
};
template <class Record>
concept IsCommand = !IsRequest<Record>;

class IPersistencyClient {
 public:
  // Sends waiting requests. True once the status is Closed and nothing waits any more.
  virtual bool Update(double elapsedTime = 0) = 0;
  virtual PersistencyStatus Status() = 0;
  virtual void Status(PersistencyStatus value) = 0;
  // For whoever leaves after the service has refused something: all else that he has won gets one more attempt.
  virtual void Reopen() {
    if (Status() == PersistencyStatus::Closed) Status(PersistencyStatus::Ready);
  }
  virtual ClientLib::Market::MarketServiceClient& Market() = 0;

  // Rejects with `none` if the service's answer is empty.
  template <IsRequest Request>
  Promise<typename Request::Answer> Send(const Request& request, const Str& none = {}) {
    const Promise<typename Request::Answer> promise;
    Post(Request::Route, &request, none, ReplyTo(promise));
    return promise;
  }
  // Rejects with the service's text if it refuses. While the command waits its numbers may change: `refresh` takes
  // the newest ones into it, just before it is written.
  template <IsCommand Command>
  Promise<typename Command::Response> Send(const Command& command, const Func<void(std::type_identity_t<Command>&)>& refresh = {}) {
    const Promise<typename Command::Response> promise;
    const auto waiting = Ref<Command>::New(command);
    Func<void()> renew;
    if (refresh) renew = [refresh, waiting] { refresh(*waiting); };
    Post(Web::CommandWrapper(waiting), renew, true, ReplyTo(promise));
    return promise;
  }
  // For a command whose refusal is an answer, too.
  template <IsCommand Command>
  Promise<typename Command::Response> SendUnchecked(const Command& command) {
    const Promise<typename Command::Response> promise;
    Post(Web::CommandWrapper(Ref<Command>::New(command)), {}, false, ReplyTo(promise));
    return promise;
  }

 protected:
  ~IPersistencyClient() = default;

  using Read = Func<void(void* answer)>;
  // Settles the sender's promise.
  struct Reply {
    Func<void(const Read& read)> Resolve;  // `read` fills the answer; its exceptions are thrown on
    Func<void(const std::exception_ptr& error)> Reject;
  };
  virtual void Post(const DTOAttribute::Kv7DTOAttribute& route, const void* request, const Str& none, const Reply& reply) = 0;
  virtual void Post(const Web::CommandWrapper& command, const Func<void()>& refresh, bool checked, const Reply& reply) = 0;

 private:
  template <class Answer>
  static Reply ReplyTo(const Promise<Answer>& promise) {
    return {[promise](const Read& read) {
              if constexpr (std::is_void_v<Answer>) {
                promise.Resolve();
              } else {
                Answer answer;
                read(&answer);
                promise.Resolve(static_cast<Answer&&>(answer));
              }
            },
            [promise](const std::exception_ptr& error) { promise.Reject(error); }};
  }
};

}  // namespace ZoneServerLib::Contracts

// Waiting for the zone's next packet of a class, or for a promise. Begin to wait before the request is sent.
//
//   const ZelkorEngine::WaitForPacket<PKS_ZC_GUILD_CREATE> reply(client);
//   ReqZoneCreateGuild(client, ...);
//   Wait wait = Wait::While([&reply] { return reply.keepWaiting(); });
//   co_yield wait;
#pragma once

#include <optional>

#include "base/Promise.h"
#include "client/Session/Client.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/Time.h"

namespace ZelkorEngine {

// For routines.
template <class P>
class WaitForPacket {
 public:
  explicit WaitForPacket(ClientLib::Client& client)
      : listening_(client.OnPacketReceived.Subscribe([this](const Packet::PacketHandler::PacketHandledEventArgs& args) {
          const auto* packet = dynamic_cast<const P*>(args.Packet.get());
          if (!packet) return;
          result_ = Ref<P>::New(*packet);
          listening_.End();
        })) {}
  WaitForPacket(const WaitForPacket&) = delete;

  bool keepWaiting() const { return !result_; }
  const Ref<P>& Result() const { return result_; }

 private:
  Ref<P> result_;
  Subscription listening_;
};

}  // namespace ZelkorEngine

namespace WaitFor {

// The packet as a promise. It is rejected when the wait goes, and when another packet comes more than 20 seconds later.
template <class P>
class PacketPromise {
 public:
  explicit PacketPromise(ClientLib::Client& client)
      : listening_(client.OnPacketReceived.Subscribe([promise = Promise, start = Util::Time::GetBootTime()](const auto& args) {
          if (!promise.IsPending()) return;
          if (const auto* packet = dynamic_cast<const P*>(args.Packet.get())) {
            promise.Resolve(Ref<P>::New(*packet));
          } else if (Util::Time::GetBootTime() - start > 20) {
            promise.Reject(NotReceived());
          }
        })) {}
  PacketPromise(PacketPromise&&) = default;
  PacketPromise& operator=(PacketPromise other) noexcept {
    std::swap(Promise, other.Promise);
    std::swap(listening_, other.listening_);
    return *this;
  }
  ~PacketPromise() {
    if (!Promise.IsNull() && Promise.IsPending()) Promise.Reject(NotReceived());
  }

  base::Promise<Ref<P>> Promise;

 private:
  static Error NotReceived() { return Error(Format("not received packet : {0}", P().ToString())); }

  Subscription listening_;
};

}  // namespace WaitFor

namespace PromiseWrapper {

// A promise for routines.
template <class T>
class WebReqOperation {
 public:
  explicit WebReqOperation(const Promise<T>& promise) {
    promise.Then([state = state_](const T& data) { state->data = data; }).Catch([state = state_](const std::exception_ptr& error) {
      state->exception = error;
      try {
        std::rethrow_exception(error);
      } catch (const std::exception& reason) {
        Logger::Log::Error("PromiseWrapper", "{0} : {1}", "WebReqOperation", reason.what());
      }
    });
  }

  bool IsDone() const { return state_->data || state_->exception; }
  const std::exception_ptr& Exception() const { return state_->exception; }
  const T& GetData() const { return state_->data.value(); }

 private:
  struct State {
    std::optional<T> data;
    std::exception_ptr exception;
  };
  const Ref<State> state_ = Ref<State>::New();
};

}  // namespace PromiseWrapper

// A persistence client with the answers of a test. `On` sets the answer to a record: a promise, the
// answer itself, or nothing, which is an empty answer. Requests without an `On` stay unanswered.
//
//   struct Service : StandInClient {
//     Promise<Web::CharItemSell::Response> Sold;
//     Service() { On([this](const Web::CharItemSell& sale) { return Sold = {}; }); }
//   };
#pragma once

#include <functional>
#include <map>

#include "base/Reflect.h"
#include "services/Market/MarketServiceClient.h"
#include "services/WebGameService/AllRecords.h"
#include "zone/Contracts/IPersistencyClient.h"

struct StandInClient : ZoneServerLib::IPersistencyClient {
  using PersistencyStatus = ZoneServerLib::PersistencyStatus;

  PersistencyStatus State = PersistencyStatus::Ready;
  ClientLib::Market::MarketServiceClient NoMarket;

  template <class F>
  void On(F answer) {
    Add(answer, &F::operator());
  }

  bool Update(double = 0) override { return false; }
  PersistencyStatus Status() override { return State; }
  void Status(PersistencyStatus value) override { State = value; }
  ClientLib::Market::MarketServiceClient& Market() override { return NoMarket; }

 private:
  template <class Record>
  static const void* Key() {
    if constexpr (ZoneServerLib::Contracts::IsRequest<Record>) {
      return &Record::Route;
    } else {
      return &TypeOf<Record>;
    }
  }
  template <class F, class Result, class Record>
  void Add(const F& answer, Result (F::*)(const Record&) const) {
    answers_[Key<Record>()] = [answer](const void* record, const Reply& reply) {
      const auto& asked = *static_cast<const Record*>(record);
      if constexpr (std::is_void_v<Result>) {
        answer(asked);
        reply.Resolve([](void*) {});
      } else if constexpr (std::is_same_v<Result, Promise<>>) {
        answer(asked).Then([reply] { reply.Resolve([](void*) {}); }, reply.Reject);
      } else if constexpr (std::is_base_of_v<PromiseBase, Result>) {
        answer(asked).Then([reply](const auto& value) { Give(reply, value); }, reply.Reject);
      } else {
        Give(reply, answer(asked));
      }
    };
  }
  template <class Answer>
  static void Give(const Reply& reply, const Answer& value) {
    reply.Resolve([&value](void* to) { *static_cast<Answer*>(to) = value; });
  }
  void Handle(const void* key, const void* record, const Reply& reply) {
    if (const auto found = answers_.find(key); found != answers_.end()) found->second(record, reply);
  }

  void Post(const DTOAttribute::Kv7DTOAttribute& route, const void* request, const Str&, const Reply& reply) override {
    Handle(&route, request, reply);
  }
  void Post(const ZoneServerLib::Web::CommandWrapper& command, const Func<void()>&, bool, const Reply& reply) override {
    const auto [type, record] = command.Get();
    Handle(type, record, reply);
  }

  std::map<const void*, std::function<void(const void* record, const Reply& reply)>> answers_;
};

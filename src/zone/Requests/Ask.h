// How handlers of requests wait for an answer of the service:
//
//   Ask(&ClientPacketDispatcher::_isVidaruRankUp, persistency->Send(Web::QueryVidaruRankUp{id}),
//       [](ClientPacketDispatcher& self, const Web::QueryVidaruRankUp::Response& answer) { ... },
//       [](ClientPacketDispatcher& self, const std::exception& error) { ... });
//
// The client may be gone by then, and so may all objects that the handler used: keep ids
// and handles and look them up again.
#pragma once

#include "base/Promise.h"
#include "zone/Engine/Client.h"
#include "zone/Requests/ClientPacketDispatcher.h"

namespace ZoneServerLib::ClientPacketDispatchers {

template <class F>
auto ClientPacketDispatcher::Continuation(Busy busy, F f) {
  return [busy, client = m_client.weak_from_this(), f = std::move(f)](const auto&... answer) {
    if (const auto self = Resume(client, busy)) f(*self, answer...);
  };
}

template <class Answer, class Ok, class Fail>
void ClientPacketDispatcher::Ask(Busy busy, const Answer& answer, Ok ok, Fail fail) {
  // A promise that is settled already is handled at once.
  if (busy) this->*busy = answer.IsPending();
  answer.Then(Continuation(busy, std::move(ok))).Catch(Continuation(busy, std::move(fail)));
}

template <class Answer, class Ok>
void ClientPacketDispatcher::Ask(const Answer& answer, Ok ok) {
  answer.Then(Continuation(nullptr, std::move(ok)));
}

}  // namespace ZoneServerLib::ClientPacketDispatchers

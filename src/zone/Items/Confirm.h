// The one way of all changes that the web game service confirms. An operation checks what
// the player asks for, and then:
//
//   Confirm(
//       Kind::Fusion, {item, target}, StorePayment({}, cost), "{0} FusionItemByWeb Error {1}", result(Code::FAILED_CREATE_ITEM),
//       [=](IPersistencyClient& to) { return to.Send(Web::CharItemFusion{item->Guid(), target->Guid()}); },
//       [=](FocItemInventory& self, const Response& answer) { ...; return result(Code::SUCCESS); });
//
// - Until the answer is in, the kind is busy and the things that the request names are held.
// - The request waits for the promise, which stores data that the service needs before.
// - A request that fails is logged, with the family's name and the error, and answered with the given reply.
// - The last function's return value is the reply; if it returns nothing, it has told the client itself.
// - Once the player has gone, nothing is applied and nobody is told.
//
// For .cpp files only.
#pragma once

#include "foundation/Logger/Log.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Engine/Client.h"
#include "zone/Items/Confirming.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components {

// The log text for an empty answer of the service.
inline constexpr char kNoResult[] = "WebService return null result";

// Holds the kind and the things for as long as a request is under way.
class WebHold {
 public:
  using Things = std::vector<std::shared_ptr<AwaitsWeb>>;

  WebHold(FOComponent& component, uint32_t& busy, uint32_t kind, Things things);
  WebHold(const WebHold&) = delete;
  ~WebHold() { End(); }

  // Throws if the player has gone.
  IPersistencyClient& Service() const;
  Str FamilyName() const;
  // Releases the kind and the things at the first call. Null if the player has gone.
  std::shared_ptr<FieldObject> End();

 private:
  const std::weak_ptr<FieldObject> player_;
  uint32_t& busy_;  // lives as long as the player
  const uint32_t kind_;
  Things things_;
  bool ended_ = false;
};

// Translates a code of the service into one of the reply: the codes differ in names and values, so each pair is listed.
template <class From, class To>
To Translate(std::initializer_list<std::pair<From, To>> codes, From code, To otherwise) {
  for (const auto& [from, to] : codes)
    if (from == code) return to;
  return otherwise;
}

template <class Self>
void Confirming<Self>::Reply(const Packet::PKS_BASE& reply) {
  Parent()->SendPacket(reply);
}

template <class Self>
std::shared_ptr<WebHold> Confirming<Self>::Hold(Things things) {
  return std::make_shared<WebHold>(*this, busy_, 0, std::move(things));
}

template <class Self>
template <class Kind, class Out, class Send, class Apply>
void Confirming<Self>::Confirm(Kind kind, Things things, const Promise<>& first, const char* logText, const Out& failed, Send send,
                               Apply apply) {
  const auto hold = std::make_shared<WebHold>(*this, busy_, 1u << static_cast<uint32_t>(kind), std::move(things));
  first.Then([hold, send] { return send(hold->Service()); })
      .Then([hold, apply](const auto& answer) {
        const auto player = hold->End();
        if (!player) return Logger::Log::Error(Self::kLogger, "Client Disposed");
        auto& self = *player->template GetComp<Self>();
        if constexpr (std::is_void_v<decltype(apply(self, answer))>) {
          apply(self, answer);
        } else {
          player->SendPacket(apply(self, answer));
        }
      })
      .Catch([hold, logText, failed](const std::exception& error) {
        Logger::Log::Error(Self::kLogger, logText, hold->FamilyName(), error.what());
        if (const auto player = hold->End()) player->SendPacket(failed);
      });
}

}  // namespace ZoneServerLib::Components

// The base of components whose changes the web game service confirms: see Confirm.h.
#pragma once

#include <memory>
#include <vector>

#include "zone/Items/AwaitsWeb.h"
#include "zone/Objects/FOComponent.h"

namespace Packet {
struct PKS_BASE;
}

namespace ZoneServerLib::Components {

class WebHold;

template <class Self>
class Confirming : public FOComponent {
 protected:
  // The things that a request names.
  using Things = std::vector<std::shared_ptr<AwaitsWeb>>;

  // Whether a request of that kind is under way. There is one at a time.
  template <class Kind>
  bool IsBusy(Kind kind) const noexcept {
    return busy_ >> static_cast<uint32_t>(kind) & 1;
  }
  void Reply(const Packet::PKS_BASE& reply);
  // For requests without a kind and a reply: holds the things until the hold is ended or destroyed.
  std::shared_ptr<WebHold> Hold(Things things);
  template <class Kind, class Out, class Send, class Apply>
  void Confirm(Kind kind, Things things, const Promise<>& first, const char* logText, const Out& failed, Send send, Apply apply);

 private:
  uint32_t busy_ = 0;
};

}  // namespace ZoneServerLib::Components

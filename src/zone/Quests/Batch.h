// Amounts that a component reports to the service now and then: they are sent in batches, one at
// a time, and the amounts of a failed batch wait for the next.
#pragma once

#include <utility>

#include "base/Dict.h"
#include "base/Promise.h"
#include "zone/Quests/QuestOwner.h"

namespace ZoneServerLib::Components::Quest {

// Increments by class id.
struct Counts : OrderedMap<int32_t, int32_t> {
  int32_t Of(int32_t id) const {
    const int32_t* count = Find(id);
    return count ? *count : 0;
  }
  void PutBack(const Counts& sent) {
    for (const auto& [id, count] : sent) (*this)[id] += count;
  }
};

// `Amounts` is a class like Counts.
template <class Comp, class Amounts>
class Batch {
 public:
  // Amounts that are still to be sent, and those of the batch under way.
  Amounts Waiting, Sent;

  bool IsSending() const { return sending_.IsPending(); }

  // Sends `Waiting` once the batch under way has ended, and settles when the service has answered. `ask(comp, sent)` may
  // move amounts to the next batch; `apply(comp, answer, sent)` follows with the answer.
  template <class Ask, class Apply>
  static Promise<> Send(Comp& comp, Batch Comp::*batch, Ask ask, Apply apply) {
    Batch& self = comp.*batch;
    const std::weak_ptr<Comp> later = Later(comp);
    if (self.IsSending()) {
      return self.sending_.Catch([] {}).Then([=] {
        const auto living = Living(later);
        return living ? Send(*living, batch, ask, apply) : Promise<>::Resolved();
      });
    }
    if (self.Waiting.empty()) return Promise<>::Resolved();
    self.Sent = std::exchange(self.Waiting, {});
    const Promise<> sending;
    self.sending_ = sending;
    Promise<>::Resolved()
        .Then([&] { return ask(comp, self.Sent); })
        .Then([=](const auto& answer) {
          const auto living = Living(later);
          if (!living) return;
          if (!answer.Success) throw base::Error(answer.Error);
          const Amounts sent = std::exchange((living.get()->*batch).Sent, {});
          apply(*living, answer, sent);
        })
        .Done([sending] { sending.Resolve(); },
              [=](const std::exception_ptr& error) {
                if (const auto living = Living(later)) {
                  Batch& failed = living.get()->*batch;
                  failed.Waiting.PutBack(std::exchange(failed.Sent, {}));
                }
                sending.Reject(error);
              });
    return sending;
  }

 private:
  Promise<> sending_ = Promise<>::Resolved();
};

}  // namespace ZoneServerLib::Components::Quest

// How much the zone and the client tell each other.
#include <algorithm>
#include <numeric>

#include "base/Format.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "frontend/field/Agent.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/kit/Client.h"
#include "frontend/tools/DebugText.h"
#include "frontend/tools/Overlays.h"
#include "wire/Packet/PacketClass.h"
#include "wire/Packet/PacketList.h"

namespace Overlays {
namespace {

using Packet::PacketHandler;

// The packets of one direction.
class Traffic {
 public:
  // Adds one packet to the kind it belongs to. Kinds are told apart by name, so ids that share a
  // name share one entry.
  void Count(const PacketHandler::PacketHandledEventArgs& args) {
    const auto* type = Packet::PacketList::Get(args.Id);
    // A packet whose id the list doesn't know is left out of the totals altogether, its bytes too.
    if (!type) return;
    const Str name = type->Name;
    auto kind = std::ranges::find(kinds_, name, &Kind::Name);
    if (kind == kinds_.end()) kind = kinds_.insert(kinds_.end(), {name});
    ++kind->Packets, kind->Bytes += args.Length;
  }
  // With what has changed since the last time.
  std::string Totals(std::string_view way) {
    int64_t packets = 0, bytes = 0;
    for (const Kind& kind : kinds_) packets += kind.Packets, bytes += kind.Bytes;
    // The exchange stores the new sums and hands back the old ones, so each call starts the next
    // difference. After totals of 40 and then 55 packets the second call gives 15, and a further
    // call at once would give 0.
    const int64_t newPackets = packets - std::exchange(packets_, packets), newBytes = bytes - std::exchange(bytes_, bytes);
    return Format("[{0}] Total Count: {1} [FF0000]({2} / sec)[-]\n[{0}] Total Size: {3} btyes [FF0000]({4} btyes / sec)[-]\n", way, packets,
                  newPackets, bytes, newBytes);
  }
  std::string Largest() const {
    std::vector<Kind> kinds = kinds_;
    // Sorts a copy, so that kinds_ keeps the order of first arrival. Kinds of equal size stay in
    // that order, which keeps their lines from changing places between refreshes.
    std::ranges::stable_sort(kinds, std::greater(), &Kind::Bytes);
    std::string text = "\n";
    for (size_t i = 0; i < std::min<size_t>(kinds.size(), 3); ++i)
      text += Format("[{0}] Count:{1} ({2} btyes)\n", kinds[i].Name, kinds[i].Packets, kinds[i].Bytes);
    return text;
  }

 private:
  struct Kind {
    Str Name;
    int64_t Packets = 0, Bytes = 0;
  };
  std::vector<Kind> kinds_;
  int64_t packets_ = 0, bytes_ = 0;
};

// Shows the traffic of the whole client, whatever the handle. The handle only names the agent that
// must be visible for the text to be refreshed.
class PacketInfoHUD_DEBUG final : public engine::Component {
 public:
  explicit PacketInfoHUD_DEBUG(int32_t handle) : agent_(FieldObjectGenerator::GetAgent(handle)) {}

 private:
  void Update() override {
    // Frame times add up until more than a second has gone by, so the differences cover roughly
    // one second as long as the agent stays visible.
    if ((seconds_ += engine::Time::deltaTime()) <= 1) return;
    seconds_ = 0;
    if (!agent_ || !agent_->isVisible) return;
    // Received first, so that each call's sums are those of this refresh.
    const std::string received = received_.Totals("Receive"), sent = sent_.Totals("Send");
    Object().GetComponent<engine::Label>()->Text = "[FFFF00]" + received + sent + "[-]" + received_.Largest() + sent_.Largest();
  }

  const engine::Live<Agent> agent_;
  float seconds_ = 0;
  Traffic received_, sent_;
  // Declared after the two counters, because members are built in order and destroyed in reverse:
  // the handlers capture this and must not run before the counters exist or after they are gone.
  const Subscription subscriptions_[2] = {client().OnPacketReceived.Subscribe([this](const auto& args) { received_.Count(args); }),
                                          client().OnPacketSent.Subscribe([this](const auto& args) { sent_.Count(args); })};
};

}  // namespace

GameObject& PacketInfo(int32_t handle) {
  engine::Label& label = MakeText("PacketInfo");
  label.Object().LocalPosition = {-620, 100, 0};
  label.Object().AddComponent<PacketInfoHUD_DEBUG>(handle);
  return label.Object();
}

}  // namespace Overlays

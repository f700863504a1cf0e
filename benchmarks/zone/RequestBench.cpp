/*
 * Times two things that happen often: calls into buff scripts, bare or wrapped by Guarded, and
 * client requests on their way through the validator and the packet handler to a listener. The
 * scripts and listeners do next to nothing, so that the time is that of the calls and the
 * dispatch. Messages, tables and handlers are made before the timed loops and used again in each
 * iteration.
 */
#include <benchmark/benchmark.h>

#include "data/IES/GUID.h"
#include "rules/GameCommon/Idspace.h"
#include "tests/support/Tables.h"
#include "wire/Packet/Message/Achievement.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/Combat.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/Dungeon.h"
#include "wire/Packet/Message/Family.h"
#include "wire/Packet/Message/Item.h"
#include "wire/Packet/Message/Movement.h"
#include "wire/Packet/Message/Partner.h"
#include "wire/Packet/Message/Quest.h"
#include "wire/Packet/Message/Reward.h"
#include "wire/Packet/Message/Shop.h"
#include "wire/Packet/Message/Social.h"
#include "wire/Packet/Message/World.h"
#include "wire/Packet/PacketList.h"
#include "wire/Packet/SetHandler.h"
#include "zone/Contracts/Scripting/IBuffScript.h"
#include "zone/Requests/IncomingPacketValidator.h"
#include "zone/Scripting/ScriptProxy.h"

using namespace ZoneServerLib;
using namespace Packet::Message;

namespace {

struct Burning : Scripting::IBuffScript {
  double total = 0;
  // The total starts at 0 and only grows, so this is true each time, yet the sum must be worked
  // out.
  bool OnUpdate(double timeElapsed) override { return (total += timeElapsed) >= 0; }
  void OnApply(Ptr<FieldObject>, std::string_view msgId, Ptr<MessageBase>) override { total += msgId.size(); }
};

// One overload for each kind of request below; the shared count tells whether all of them arrived.
struct Listener {
  int32_t count = 0;
  void OnPacketReceive(const PKS_CZ_FIELDOBJECT_MOVEDIR&) { ++count; }
  void OnPacketReceive(const PKS_CZ_FIELDOBJECT_ATTACKSTART_NOTIFY&) { ++count; }
  void OnPacketReceive(const PKS_CZ_ITEM_LEVEL_UP&) { ++count; }
  void OnPacketReceive(const PKS_CZ_QUEST_EVENT_CHECK&) { ++count; }
};

}  // namespace

// One update and one battle event for each of a character's buffs, with proxies or without.
static void ThirtyBuffScripts(benchmark::State& state) {
  std::vector<std::unique_ptr<Scripting::IBuffScript>> scripts;
  for (int i = 0; i < 30; ++i) {
    std::unique_ptr<Scripting::IBuffScript> script = std::make_unique<Burning>();
    // Guarded takes the script over and returns the same interface, so one loop serves both cases.
    scripts.push_back(state.range(0) ? Scripting::Guarded(std::move(script)) : std::move(script));
  }
  for (auto _ : state)
    for (const auto& script : scripts) {
      benchmark::DoNotOptimize(script->OnUpdate(0.1));
      script->OnApply({}, "hit", {});
    }
}
BENCHMARK(ThirtyBuffScripts)->ArgName("proxies")->Arg(0)->Arg(1);

static void HundredRequests(benchmark::State& state) {
  const Tests::Tables tables{R"(<idspace id="Quest"><class ClassId="7" ClassName="Start"/></idspace>)"};
  const Modules::IncomingPacketValidator validator;
  Packet::PacketHandler handler;
  Listener listener;
  handler.SetHandler<Listener>();

  const auto levelUp = Ref<PKS_CZ_ITEM_LEVEL_UP>::New();
  levelUp->itemHandle = IES::GUIDGroup::CreateHandle();
  for (int i = 0; i < 5; ++i) levelUp->materialHandleCounts.Set(IES::GUIDGroup::CreateHandle(), 1);
  const auto quest = Ref<PKS_CZ_QUEST_EVENT_CHECK>::New();
  quest->idspace = GameCommon::EIdspace::Quest;
  // The row that the tables above define.
  quest->classId = 7;
  const auto attack = Ref<PKS_CZ_FIELDOBJECT_ATTACKSTART_NOTIFY>::New();
  attack->skillHandle = 1;
  const Ref<Packet::PKS_BASE> requests[] = {Ref<PKS_CZ_FIELDOBJECT_MOVEDIR>::New(), attack, levelUp, quest};
  for (auto _ : state)
    for (int i = 0; i < 100; ++i) {
      // A hundred requests are 25 of each kind. typeid has to see the concrete message, because
      // the listener has no overload for the base.
      Packet::PKS_BASE& request = *requests[i % 4];
      if (validator.IsValidatePacket(request)) handler.DispatchPacket(listener, Packet::PacketList::Get(typeid(request)), request);
    }
  // A request that the validator refuses or the handler drops is cheap, so a short count must not
  // pass as a good time.
  if (listener.count != state.iterations() * 100) state.SkipWithError("a request got lost");
}
BENCHMARK(HundredRequests)->Unit(benchmark::kMicrosecond);

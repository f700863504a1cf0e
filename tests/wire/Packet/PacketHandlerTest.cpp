#include <gtest/gtest.h>

#include "base/Errors.h"
#include "tests/support/LogLines.h"
#include "wire/Packet/Message/Dungeon.h"
#include "wire/Packet/Message/World.h"
#include "wire/Packet/SetHandler.h"

using namespace Packet;
using namespace Packet::Message;

namespace {

class Dispatcher {
 public:
  std::string calls;

 private:
  friend Packet::PacketHandler;
  void OnPacketReceive(PKS_ZC_PING& pks) { calls += Format("ping {0};", pks.timestamp); }
  void OnPacketReceive(const PKS_ZC_KICKOUT& pks) { calls += Format("kick {0};", pks.reasonCode); }
  void OnPacketReceive(PKS_ZC_ENTER_ZONE&) { throw InvalidOperationError("no zone"); }
  void OnPacketReceive(PKS_ZC_PING&, int) { calls += "two;"; }
};

class Other {
 public:
  void OnPacketReceive(PKS_ZC_PING&) {}
};

}  // namespace

TEST(PacketHandler, CallsTheMethodForThePacket) {
  PacketHandler handler;
  EXPECT_TRUE(handler.SetHandler<Dispatcher>());
  EXPECT_FALSE(handler.SetHandler<Dispatcher>());
  EXPECT_THROW(handler.SetHandler<Other>(), ArgumentError);

  int handled = 0;
  const Subscription count = handler.PacketHandled.Subscribe([&](auto&, const auto& args) { handled += args.Packet != nullptr; });
  Dispatcher dispatcher;
  PKS_ZC_PING ping;
  ping.timestamp = 2;
  PKS_ZC_KICKOUT kick;
  kick.reasonCode = PKS_ZC_KICKOUT::REASON::GMBan;
  PKS_ZC_START_DUNGEON unknown;
  handler.DispatchPacket(dispatcher, 131, ping);
  handler.DispatchPacket(dispatcher, 195, kick);
  handler.DispatchPacket(dispatcher, 140, unknown);
  handler.DispatchPacket(dispatcher, 65535, unknown);
  EXPECT_EQ(dispatcher.calls, "ping 2;kick GMBan;");
  EXPECT_EQ(handled, 2);
}

TEST(PacketHandler, AFailureStaysInside) {
  LogLines log;
  PacketHandler handler;
  handler.SetHandler<Dispatcher>();
  std::string failures;
  const Subscription listen =
      handler.PacketHandlingFailed.Subscribe([&](auto&, const auto& args) { failures += std::string(args.Exception.what()) + ";"; });
  Dispatcher dispatcher;
  PKS_ZC_ENTER_ZONE zone;
  handler.DispatchPacket(dispatcher, 126, zone);
  EXPECT_EQ(failures, "no zone;");
  EXPECT_EQ(log.Take(), "E PacketParser: no zone, PKS_ZC_ENTER_ZONE = (0, SUCCESS, 0)\n");

  // A packet or an object of another class never reaches the method.
  Other other;
  PKS_ZC_PING ping;
  handler.DispatchPacket(dispatcher, 131, zone);
  handler.DispatchPacket(other, 131, ping);
  EXPECT_EQ(failures, "no zone;Specified cast is not valid.;Specified cast is not valid.;");
  EXPECT_EQ(dispatcher.calls, "");
}

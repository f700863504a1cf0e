#include <gtest/gtest.h>

#include <thread>

#include "base/Errors.h"
#include "base/Format.h"
#include "data/IES/GUID.h"
#include "data/IES/IESTableManager.h"
#include "rules/PureFormula/IESCache.h"
#include "tests/support/LogLines.h"
#include "tests/support/StandInModules.h"
#include "tests/support/Tables.h"
#include "wire/Packet/PacketList.h"
#include "zone/Contracts/IScriptProvider.h"
#include "zone/Engine/GameEngine.h"

using namespace ZoneServerLib;

namespace {

struct Persistency : IServerModule, Tests::StandInPersistency {
  std::string& trace;
  explicit Persistency(std::string& text) : trace(text) {}
  void PostUpdate() override { trace += "post "; }
  void UpdateQueue(double) override { trace += "queue "; }
  void Exit() override { trace += "exit "; }
};

struct Module : IServerModule {
  int number;
  explicit Module(int n) : number(n) {}
};

}  // namespace

TEST(GameEngine, FrameRunsItsStepsInOrder) {
  std::string trace;
  GameEngine engine(0, {std::make_shared<Persistency>(trace)});
  engine.BeforeUpdate.SubscribeForever([&](double) { trace += Format("before {0} ", engine.Timestamp()); });
  engine.PromiseTimer.WaitFor(0.5f).Then([&] { trace += Format("wait {0} ", engine.Timestamp()); });
  engine.MockMQ()->EnrollRoutingKey("key", [&](std::string_view message, const std::any&) { (trace += message) += ' '; });
  engine.MockMQ()->SendMessage("key", "message");
  engine.AfterUpdate.SubscribeForever([&](double elapsed) { trace += Format("after {0}", elapsed); });
  engine.UpdateFrame(0.5);
  EXPECT_EQ(trace, "before 0 wait 0.5 post queue message after 0.5");
  EXPECT_EQ(engine.UpdateCount, 1);
}

TEST(GameEngine, InitReadsTheTablesBetweenItsEvents) {
  Tests::EngineTables tables;
  std::string trace;
  GameEngine engine;
  const auto note = [&](const char* event) {
    return [&, event] { trace += Format("{0} {1} ", event, PureFormula::IESCache::Player().MaxLevel == 77); };
  };
  engine.BeforeInit.SubscribeForever([] {
    IES::IESTableManager::ParseFromString(
        R"(<idspace id="MaxLevelLimit"><category id="a"><class ClassId="1" ClassName="Player" MaxLimitValue="77"/></category></idspace>)");
    IES::IESTableManager::ParseFromString(R"(<idspace id="Exp"><category id="a"/></idspace>)");
  });
  engine.Initializing.SubscribeForever(note("before"));
  engine.AfterInit.SubscribeForever(note("after"));
  EXPECT_EQ(engine.PacketVersion, "0");
  engine.Init(3);
  EXPECT_EQ(trace, "before False after True ");
  EXPECT_EQ(IES::GUIDGen::CreateGUID().MachineId(), 3);
  EXPECT_EQ(engine.PacketVersion, Format("{0}", Packet::PacketList::PacketHashCode));
}

TEST(GameEngine, AnErrorEndsOneFrame) {
  LogLines log;
  GameEngine engine;
  bool isBroken = true;
  int ended = 0;
  engine.BeforeUpdate.SubscribeForever([&](double) {
    if (isBroken) throw InvalidOperationError("broken");
  });
  engine.AfterUpdate.SubscribeForever([&](double) { ++ended; });
  engine.UpdateFrame(1);
  EXPECT_EQ(log.Take(), "E GameEngine: UpdateFrame occur exception.\nbroken\n");
  isBroken = false;
  engine.UpdateFrame(1);
  EXPECT_EQ(engine.UpdateCount, 2);
  EXPECT_EQ(ended, 1);
  EXPECT_EQ(engine.Timestamp(), 1);
  EXPECT_EQ(log.Take(),
            "W GameEngine: ProcessDBPostUpdate - IPersistencyProvider를 제공하는 모듈이 없습니다. No module stores anything.\n"
            "W GameEngine: ProcessDBUpdate - IPersistencyProvider를 제공하는 모듈이 없습니다. No module stores anything.\n");
}

TEST(GameEngine, FindsModulesByWhatTheyImplement) {
  std::string trace;
  GameEngine engine(0, {std::make_shared<Module>(1), nullptr, std::make_shared<Module>(2), std::make_shared<Persistency>(trace)});
  EXPECT_EQ(engine.ProbeForModule<Module>()->number, 1);
  EXPECT_EQ(engine.CollectModules<Module>().size(), 2u);
  EXPECT_EQ(engine.PersistencyProvider(), engine.ProbeForModule<IPersistencyProvider>());
  EXPECT_FALSE(engine.ProbeForModule<IScriptProvider>());
  EXPECT_TRUE(engine.CollectModules<IScriptProvider>().empty());
}

TEST(GameEngine, ExitStopsTheProvidersAndLetsTheHandlersGo) {
  std::string trace;
  struct Connections : IServerModule, Tests::StandInDoor {
    std::string& trace;
    explicit Connections(std::string& text) : trace(text) {}
    void Exit() override { trace += "connections "; }
  };
  GameEngine engine(0, {std::make_shared<Persistency>(trace), std::make_shared<Connections>(trace)});
  const auto subscription = engine.AfterUpdate.Subscribe([&](double) { trace += "update "; });
  engine.BeforeExit.SubscribeForever([&] { trace += "before "; });
  engine.AfterExit.SubscribeForever([&] { trace += "after "; });
  engine.Closed.SubscribeForever([&] { trace += "closed"; });
  engine.Exit();
  EXPECT_EQ(std::exchange(trace, ""), "before exit connections after ");
  engine.UpdateFrame(1);
  engine.Dispose();
  EXPECT_EQ(trace, "post queue closed");
}

TEST(GameEngine, TellsWhatLeftAndCame) {
  GameEngine engine;
  Seq<int32_t> left, came;
  engine.OnFieldObjectListChanged.SubscribeForever([&](int32_t, int32_t, const Seq<int32_t>& removed, const Seq<int32_t>& added) {
    left = removed;
    came = added;
  });
  engine.InvokeOnFieldObjectListChanged(1001, 0, {}, {7});
  EXPECT_TRUE(left.IsNull());
  EXPECT_EQ(came, Seq<int32_t>{7});
}

TEST(MockMessageQueue, DeliversOneMessageInEachUpdate) {
  MockMessageQueue queue;
  std::string got;
  queue.EnrollRoutingKey("a", [&](std::string_view message, const std::any& obj) {
    got += message;
    if (const int* number = std::any_cast<int>(&obj)) got += std::to_string(*number);
  });
  queue.EnrollRoutingKey("a", [&](std::string_view, const std::any&) { got += "second callback"; });
  std::thread([&] { queue.SendMessage("a", "x", 5); }).join();
  queue.SendMessage("nobody", "lost");
  queue.SendMessage("a", "y");
  queue.Update();
  EXPECT_EQ(got, "x5");
  queue.Update();
  EXPECT_EQ(got, "x5");
  queue.Update();
  EXPECT_EQ(got, "x5y");

  queue.RemoveRoutingKey("a");
  EXPECT_FALSE(queue.ContainRoutingKey("a"));
}

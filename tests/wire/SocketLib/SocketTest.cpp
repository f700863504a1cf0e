// Client and server over real connections on this machine.
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <condition_variable>
#include <thread>

#include "base/Errors.h"
#include "tests/support/LogLines.h"
#include "wire/SocketLib/ClientSocket.h"
#include "wire/SocketLib/HostFinder.h"
#include "wire/SocketLib/ListenSocket.h"
#include "wire/SocketLib/PacketStatistics.h"

using namespace SocketLib;
using Socket = std::shared_ptr<StreamSocket::IStreamSocket>;

namespace {

// What the I/O thread reports, for the test to wait for.
class Mailbox {
 public:
  void Put(std::string text) {
    std::lock_guard guard(lock_);
    text_ += text + ';';
    changed_.notify_all();
  }
  // The whole text, once it is as long as the expected one; after seconds whatever there is.
  std::string Wait(std::string_view expected) {
    std::unique_lock guard(lock_);
    changed_.wait_for(guard, std::chrono::seconds(10), [&] { return text_.size() >= expected.size(); });
    return text_;
  }

 private:
  std::mutex lock_;
  std::condition_variable changed_;
  std::string text_;
};

#define EXPECT_MAIL(mailbox, expected) EXPECT_EQ((mailbox).Wait(expected), expected)

template <class T>
class Promised {
 public:
  void Set(T value) {
    std::lock_guard guard(lock_);
    value_ = std::move(value);
    set_.notify_all();
  }
  T Get() {
    std::unique_lock guard(lock_);
    set_.wait_for(guard, std::chrono::seconds(10), [&] { return value_ != T(); });
    return value_;
  }

 private:
  std::mutex lock_;
  std::condition_variable set_;
  T value_{};
};

SocketData Body(uint16_t msg, std::string_view text) {
  SocketData data(msg, text.size());
  std::copy(text.begin(), text.end(), data.data());
  return data;
}

void Listen(const Socket& socket, Mailbox& mailbox) {
  socket->OnReceive([&mailbox](SocketData data) { mailbox.Put(std::to_string(data.Msg()) + ':' + std::string(data.view())); });
  socket->OnDisconnect([&mailbox](SocketError error) { mailbox.Put(std::string(NameOf(error))); });
}

class Sockets : public testing::Test {
 protected:
  void SetUp() override {
    listener.OnAccept([this](Socket socket) { accepted.Set(std::move(socket)); });
    listener.Init(0);
  }
  void Connect() {
    ClientSocket::Connect(
        "127.0.0.1", listener.Port(), [this](Socket socket) { connected.Set(std::move(socket)); },
        [](SocketError error) { ADD_FAILURE() << NameOf(error); });
    client = connected.Get();
    server = accepted.Get();
    ASSERT_TRUE(client && server);
  }

  LogLines log;
  Mailbox atClient, atServer;
  Promised<Socket> accepted, connected;
  ListenSocket listener;
  Socket client, server;
};

}  // namespace

TEST_F(Sockets, MessagesWaitForTheirHandlersAndThenTheEndComes) {
  Connect();
  server->Send(Body(131, "first"), "A");
  server->Send(Body(131, ""), "A");
  server->Disconnect("test");
  std::this_thread::sleep_for(std::chrono::milliseconds(20));
  Listen(client, atClient);
  EXPECT_MAIL(atClient, "131:first;131:;Success;");
  EXPECT_FALSE(client->IsConnected());
  client->Disconnect("again");
  log.Take();
  client->Send(Body(8, ""), "PKS_CZ_PING");
  EXPECT_EQ(log.Take(), "E StreamSocket: socket disconnected. PKS_CZ_PING\n");
}

TEST_F(Sockets, FramesOfManyThreadsStayWhole) {
  Connect();
  std::atomic<int> count = 0, bad = 0;
  Mailbox done;
  constexpr int kThreads = 4, kEach = 500;
  server->OnReceive([&](SocketData data) {
    const std::string_view text = data.view();
    if (text.size() != data.Msg() || text.find_first_not_of(text.front()) != text.npos) ++bad;
    if (++count == kThreads * kEach) done.Put("all");
  });
  std::vector<std::thread> threads;
  for (int i = 0; i < kThreads; ++i)
    threads.emplace_back([&, i] {
      for (int n = 0; n < kEach; ++n) {
        const auto size = static_cast<uint16_t>(1 + (n * 37 + i) % 8190);
        client->Send(Body(size, std::string(size, static_cast<char>('a' + i))), "A");
      }
    });
  for (std::thread& thread : threads) thread.join();
  EXPECT_MAIL(done, "all;");
  EXPECT_EQ(bad, 0);
}

TEST_F(Sockets, SendersRefuseWhatTheOtherSideWould) {
  Connect();
  Listen(server, atServer);
  auto message = [](auto send) -> std::string {
    try {
      send();
    } catch (const ArgumentError& error) {
      return error.what();
    }
    return "sent";
  };
  EXPECT_THROW(client->Send(SocketData(), "A"), ArgumentNullError);
  EXPECT_EQ(message([&] { client->Send(Body(0, "x"), "A"); }), "Packet Message Id is 0. type name : A");
  EXPECT_EQ(message([&] { client->Send(SocketData(1, 8191), "A"); }), "Packet size exceed limit. A - 8197 > 8196");
  EXPECT_EQ(message([&] { server->Send(SocketData(1, 1000000), "B"); }), "Packet size exceeded 1MB. B");
  EXPECT_EQ(message([&] { client->Send(Body(5, std::string(8190, 'x')), "A"); }), "sent");
  EXPECT_MAIL(atServer, "5:" + std::string(8190, 'x') + ";");

  log.Take();
  Listen(client, atClient);
  EXPECT_EQ(message([&] { server->Send(Body(6, std::string(999999, 'x')), "Big"); }), "sent");
  EXPECT_EQ(log.Take(), "E StreamSocket: Packet Size Over SendBuffer size Big : 999999\n");
  EXPECT_MAIL(atClient, "6:" + std::string(999999, 'x') + ";");
  int64_t count = 0;
  for (const auto& stat : StreamSocket::PacketStatistics::PacketStats())
    if (stat.Name == "Big") {
      count = stat.Count;
      EXPECT_EQ(stat.TotalSize, 999999 * count);
    }
  EXPECT_GT(count, 0);
}

TEST_F(Sockets, AServerCannotRaiseTheClientsOwnMessages) {
  Connect();
  Listen(client, atClient);
  for (uint16_t id = 276; id <= 283; ++id) server->Send(Body(id, ""), "A");
  EXPECT_MAIL(atClient, "276:;283:;");
}

TEST_F(Sockets, AHandlerThatThrowsMissesOnlyItsMessage) {
  Connect();
  client->OnReceive([this](SocketData data) {
    if (data.Msg() == 1) throw InvalidOperationError("no");
    atClient.Put(std::to_string(data.Msg()));
  });
  server->Send(Body(1, ""), "A");
  server->Send(Body(2, ""), "A");
  EXPECT_MAIL(atClient, "2;");
  EXPECT_NE(log.Take().find("F StreamSocket: OnReceive Error no\n"), std::string::npos);
}

TEST_F(Sockets, ASocketMayGoWhileMessagesCome) {
  for (int i = 0; i < 20; ++i) {
    connected.Set(nullptr);
    accepted.Set(nullptr);
    Connect();
    client->OnReceive([](SocketData) {});
    for (int n = 0; n < 100; ++n) server->Send(Body(1, "x"), "A");
    client.reset();
    connected.Set(nullptr);  // the last to hold it
  }
}

TEST_F(Sockets, AHostileHeaderEndsItsConnectionAlone) {
  Connect();
  Listen(client, atClient);
  const int raw = socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(static_cast<uint16_t>(listener.Port()));
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  accepted.Set(nullptr);
  ASSERT_EQ(connect(raw, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
  const Socket victim = accepted.Get();
  Listen(victim, atServer);
  ASSERT_EQ(send(raw, "\xFF\xFF\xFF\xFF\x01\0", 6, MSG_NOSIGNAL), 6);
  EXPECT_MAIL(atServer, "EMSGSIZE;");
  close(raw);
  server->Send(Body(7, ""), "A");
  EXPECT_MAIL(atClient, "7:;");
}

TEST_F(Sockets, SmallBuffersGoBackToTheirPool) {
  Connect();
  std::vector<SocketData> taken;
  for (int i = 0; i < 6; ++i) taken.push_back(client->SocketDataPop());
  taken[0].Resize(65);
  const SocketData held = taken[1].Clone();
  taken[2].Resize(3);
  taken[2].data()[2] = 'x';
  for (SocketData& data : taken) client->SocketDataPush(std::move(data));
  client->SocketDataPush(Body(1, "x"));  // not made for it
  EXPECT_EQ(client->SocketDataPoolLength(), 4u);
  for (int i = 0; i < 4; ++i) {
    SocketData data = client->SocketDataPop();
    EXPECT_EQ(data.size(), 0u);
    data.Resize(64);
    EXPECT_EQ(data.view(), std::string_view(std::string(64, '\0')));
  }
}

TEST(ClientSocket, ReportsAFailedConnectOnce) {
  LogLines log;
  int port;
  {
    ListenSocket closed;
    closed.Init(0);
    port = closed.Port();
  }
  Mailbox outcome;
  ClientSocket::Connect(
      "127.0.0.1", port, [&](Socket) { outcome.Put("connected"); }, [&](SocketError error) { outcome.Put(std::string(NameOf(error))); });
  EXPECT_MAIL(outcome, "ECONNREFUSED;");
  EXPECT_EQ(log.Take(), "E Socket: Error - Not Connected : ECONNREFUSED\n");
  EXPECT_THROW(ClientSocket::Connect(
                   "no such host", 1, [](Socket) {}, [](SocketError) {}),
               Error);
  EXPECT_THROW(ClientSocket::Connect("127.0.0.1", 1, nullptr, [](SocketError) {}), ArgumentNullError);
}

TEST(HostFinder, TakesAddressesAndLocalhost) {
  LogLines log;
  EXPECT_EQ(HostFinder::GetValidHost("localhost", 7)->Address, "127.0.0.1");
  EXPECT_EQ(HostFinder::GetValidHost("10.0.0.1", 7)->Port, 7);
  EXPECT_FALSE(HostFinder::GetValidHost("example", 7));
  EXPECT_FALSE(log.Take().empty());
}

/*
 * Tests a line-based socket client against a server on this machine: cutting bytes into lines,
 * limits, sending order, and how a connection ends or fails. The client advances through Update,
 * which hands over complete lines and returns the state, so tests repeat it with Until. Where the
 * server could block on full buffers, Beside runs its side on a second thread while the test keeps
 * pumping.
 */
#include <future>

#include "base/Errors.h"
#include "services/Sockets/AddressSearch.h"
#include "services/Sockets/CustomSocket.h"
#include "tests/services/LineServer.h"

namespace {

using ClientLib::Sockets::CustomSocket;
using State = CustomSocket::State;

// Runs the server beside the test. It ends with the client's connection, also when the test has failed.
class Beside {
 public:
  Beside(CustomSocket& client, Func<void()> work)
      : client_(client), thread_([work = std::move(work)] {
          // An exception that left the thread's function would terminate the whole test program.
          try {
            work();
          } catch (const std::exception&) {  // the client has gone
          }
        }) {}
  ~Beside() {
    // Disconnecting makes a blocked server call fail, so the join in the jthread's destructor,
    // which runs after this body, can finish. After Wait the thread is no longer joinable and the
    // connection is left alone.
    if (thread_.joinable()) client_.Disconnect();
  }
  void Wait() { thread_.join(); }

 private:
  CustomSocket& client_;
  std::jthread thread_;
};

class CustomSocketTest : public testing::Test {
 protected:
  void SetUp() override {
    server.Accept();
    Until([this] { Update(); }, [this] { return socket.IsConnected(); });
  }
  State Update() {
    return state = socket.Update([this](std::string_view line) { lines.emplace_back(line); });
  }
  void UntilLines(size_t count) {
    Until([this] { Update(); }, [&] { return lines.size() >= count; });
  }

  // Must come before the socket, whose initializer asks for its port.
  LineServer server;
  CustomSocket socket{LineServer::Address, server.Port()};
  std::vector<std::string> lines;
  State state{};
};

TEST_F(CustomSocketTest, CutsWhatArrivesIntoLines) {
  const std::string longLine(200'000, 'x');
  // The three bytes of 안 are split over two writes, so decoding must wait for the whole line. The
  // \r is kept, and the invalid byte \xFF becomes U+FFFD.
  server.Write("one\n\n\xEC\x95");
  UntilLines(2);
  server.Write("\x88\r\nbad \xFF\n");
  UntilLines(4);
  Beside writer(socket, [&] { server.Write(longLine + "\nhalf"); });
  UntilLines(5);
  writer.Wait();
  EXPECT_EQ(lines, (std::vector<std::string>{"one", "", "안\r", "bad \uFFFD", longLine}));
  server.Close();
  Until([this] { Update(); }, [this] { return state == State::Disconnected; });
  // "half" never got its line end, so it is dropped when the connection closes.
  EXPECT_EQ(lines.size(), 5u);
  EXPECT_FALSE(socket.Error().empty());
}

TEST_F(CustomSocketTest, AnEndlessLineEndsTheConnection) {
  const Beside writer(socket, [&] {
    const std::string part(100'000, 'x');
    // Up to 100 MB without a line end. The limit of 1048576 bytes is passed within the eleventh
    // part.
    for (int i = 0; i < 1000; ++i) server.Write(part);
  });
  Until([this] { Update(); }, [this] { return state == State::Disconnected; });
  EXPECT_EQ(socket.Error(), "A line is longer than 1048576 bytes.");
}

// The peer's buffers fill up, so most lines wait and go out in pieces.
TEST_F(CustomSocketTest, LinesKeepTheirOrderHoweverSlowThePeer) {
  constexpr int kCount = 4000;
  const std::string filling(4000, '.');
  // About 16 MB are queued before the server reads anything.
  for (int i = 0; i < kCount; ++i) socket.Send(std::to_string(i) + filling);
  const Beside reader(socket, [&] {
    for (int i = 0; i < kCount; ++i) ASSERT_EQ(server.Read(), std::to_string(i) + filling);
    // A failed ASSERT_EQ returns from the lambda, so "all" is sent only if every line came in
    // order.
    server.Write("all\n");
  });
  UntilLines(1);
}

TEST_F(CustomSocketTest, EndsOnceAndThenDropsWhatIsSent) {
  // The refused line does not harm the connection: the next Send still arrives.
  EXPECT_THROW(socket.Send(std::string(CustomSocket::DefaultSendBufferSize, 'x')), ArgumentError);
  socket.Send("é");
  socket.Disconnect();
  socket.Disconnect();
  // What was sent before Disconnect is still delivered, ahead of the end.
  EXPECT_EQ(server.Read(), "\xC3\xA9");
  EXPECT_EQ(server.Read(), "<end>");
  Until([this] { Update(); }, [this] { return state == State::Disconnected; });
  socket.Send("lost");
}

TEST(CustomSocket, ReportsARefusedConnection) {
  CustomSocket socket(LineServer::Address, 1);
  State state{};
  // A refused connection shows up through Update, whereas a malformed address or a port above
  // 65535 throws from the constructor.
  Until([&] { state = socket.Update([](std::string_view) {}); }, [&] { return state == State::Disconnected; });
  EXPECT_FALSE(socket.Error().empty());
  EXPECT_THROW(CustomSocket("no address", 1), base::Error);
  EXPECT_THROW(CustomSocket(LineServer::Address, 70000), base::Error);
}

// Nobody waits for a slow network, neither who asks nor who has lost interest.
TEST(AddressSearch, TakesItsTimeElsewhere) {
  using ClientLib::Sockets::AddressSearch;
  std::promise<void> network;
  // The future is shared because several searches wait on it. Every lookup blocks until set_value.
  const auto slow = [answer = network.get_future().share()](std::string_view host) {
    answer.wait();
    return host == "chat.example" ? Str("10.0.0.1") : throw base::Error("no such host");
  };
  const AddressSearch known("chat.example", slow), unknown("nowhere.example", slow), numeric("127.0.0.1", slow);
  { const AddressSearch forgotten("chat.example", slow); }
  // Getting here shows that destroying the forgotten search did not wait for its lookup. The
  // numeric address is over already, so it needed no lookup.
  EXPECT_FALSE(known.IsOver());
  EXPECT_TRUE(numeric.IsOver());
  EXPECT_EQ(numeric.Address(), "127.0.0.1");
  network.set_value();
  Until([] {}, [&] { return known.IsOver() && unknown.IsOver(); });
  EXPECT_EQ(known.Address(), "10.0.0.1");
  // The lookup's error is kept and thrown to whoever asks for the address.
  EXPECT_THROW(unknown.Address(), base::Error);
}

}  // namespace

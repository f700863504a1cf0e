#include "base/Errors.h"
#include "services/Sockets/CustomSocket.h"
#include "tests/services/LineServer.h"

namespace {

using ClientLib::Sockets::CustomSocket;
using State = CustomSocket::State;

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

  LineServer server;
  CustomSocket socket{LineServer::Address, server.Port()};
  std::vector<std::string> lines;
  State state{};
};

TEST_F(CustomSocketTest, CutsWhatArrivesIntoLines) {
  const std::string longLine(200'000, 'x');
  server.Write("one\n\n\xEC\x95");
  UntilLines(2);
  server.Write("\x88\r\nbad \xFF\n");
  UntilLines(4);
  std::thread writer([&] { server.Write(longLine + "\nhalf"); });
  UntilLines(5);
  writer.join();
  EXPECT_EQ(lines, (std::vector<std::string>{"one", "", "안\r", "bad \uFFFD", longLine}));
  server.Close();
  Until([this] { Update(); }, [this] { return state == State::Disconnected; });
  EXPECT_EQ(lines.size(), 5u);
  EXPECT_FALSE(socket.Error().empty());
}

TEST_F(CustomSocketTest, AnEndlessLineEndsTheConnection) {
  std::thread writer([&] {
    const std::string part(100'000, 'x');
    try {
      for (int i = 0; i < 1000; ++i) server.Write(part);
    } catch (const std::exception&) {  // the client has gone
    }
  });
  Until([this] { Update(); }, [this] { return state == State::Disconnected; });
  writer.join();
  EXPECT_EQ(socket.Error(), "A line is longer than 1048576 bytes.");
}

// The peer's buffers fill up, so most lines wait and go out in pieces.
TEST_F(CustomSocketTest, LinesKeepTheirOrderHoweverSlowThePeer) {
  constexpr int kCount = 4000;
  const std::string filling(4000, '.');
  for (int i = 0; i < kCount; ++i) socket.Send(std::to_string(i) + filling);
  std::thread reader([&] {
    for (int i = 0; i < kCount; ++i) ASSERT_EQ(server.Read(), std::to_string(i) + filling);
    server.Write("all\n");
  });
  UntilLines(1);
  reader.join();
}

TEST_F(CustomSocketTest, EndsOnceAndThenDropsWhatIsSent) {
  EXPECT_THROW(socket.Send(std::string(CustomSocket::DefaultSendBufferSize, 'x')), ArgumentError);
  socket.Send("é");
  socket.Disconnect();
  socket.Disconnect();
  EXPECT_EQ(server.Read(), "\xC3\xA9");
  EXPECT_EQ(server.Read(), "<end>");
  Until([this] { Update(); }, [this] { return state == State::Disconnected; });
  socket.Send("lost");
}

TEST(CustomSocket, ReportsARefusedConnection) {
  CustomSocket socket(LineServer::Address, 1);
  State state{};
  Until([&] { state = socket.Update([](std::string_view) {}); }, [&] { return state == State::Disconnected; });
  EXPECT_FALSE(socket.Error().empty());
  EXPECT_THROW(CustomSocket("no address", 1), base::Error);
  EXPECT_THROW(CustomSocket(LineServer::Address, 70000), base::Error);
}

}  // namespace

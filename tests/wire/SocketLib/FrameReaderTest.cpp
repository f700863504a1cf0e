#include <gtest/gtest.h>

#include "wire/SocketLib/FrameReader.h"

using namespace SocketLib;

namespace {

std::string Frame(uint16_t msg, std::string_view body) {
  uint8_t header[SocketHeader::Size];
  SocketHeader::Serialize(header, static_cast<uint32_t>(body.size()), msg);
  return std::string(reinterpret_cast<char*>(header), sizeof header) + std::string(body);
}

struct Reader {
  FrameReader frames;
  std::string seen;
  bool Feed(std::string_view bytes) {
    return frames.Feed(
        bytes, [] { return SocketData(0); },
        [this](SocketData data) { seen += std::to_string(data.Msg()) + ':' + std::string(data.view()) + ';'; });
  }
};

}  // namespace

TEST(SocketHeader, IsLittleEndianAndCountsTheBodyAlone) {
  EXPECT_EQ(Frame(8, std::string(300, ' ')).substr(0, 6), std::string_view("\x2C\x01\0\0\x08\0", 6));
}

TEST(FrameReader, PutsFramesTogetherHoweverTheyAreCut) {
  const std::string stream = Frame(1, "one") + Frame(2, "") + Frame(700, std::string(100, 'x')) + Frame(3, "end");
  const std::string expected = "1:one;2:;700:" + std::string(100, 'x') + ";3:end;";
  for (size_t size = 1; size <= stream.size(); ++size) {
    Reader reader;
    for (size_t at = 0; at < stream.size(); at += size) ASSERT_TRUE(reader.Feed(std::string_view(stream).substr(at, size)));
    ASSERT_EQ(reader.seen, expected) << "pieces of " << size;
  }
}

TEST(FrameReader, RefusesALengthThatNobodyMaySend) {
  Reader reader;
  EXPECT_TRUE(reader.Feed(std::string_view("\x3F\x42\x0F\0\x01\0", 6)));  // 999,999
  Reader other;
  EXPECT_FALSE(other.Feed(std::string_view("\x40\x42\x0F\0\x01\0", 6)));
  EXPECT_FALSE(Reader().Feed(std::string_view("\xFF\xFF\xFF\xFF\x01\0", 6)));
}

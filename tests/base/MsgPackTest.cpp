// The codec against Debian's MessagePack library, and against bytes that lie.
#include <gtest/gtest.h>

#include <msgpack.hpp>

#include "base/DateTime.h"
#include "base/Errors.h"
#include "base/MsgPack.h"

namespace {

using MsgPack::Reader;
using MsgPack::Writer;
using Packer = msgpack::packer<msgpack::sbuffer>;

// Runs the callback on a packer of the msgpack library and returns what it wrote, as the reference
// for the tests below. The size goes along with the pointer because encoded data may contain zero
// bytes.
std::string Theirs(const std::function<void(Packer&)>& write) {
  msgpack::sbuffer buffer;
  Packer packer(buffer);
  write(packer);
  return {buffer.data(), buffer.size()};
}
// The counterpart of Theirs for the project's own Writer. The view is copied into a string because
// the writer ends with this function.
std::string Ours(const std::function<void(Writer&)>& write) {
  Writer writer;
  write(writer);
  return std::string(writer.view());
}

// Steps around the powers of two, where a number outgrows one form and needs the next: for bit 7
// that is 127, 128, 129 and -129, -128, -127. Writing has to match the library byte for byte, so a
// longer form than needed fails even if it would read back correctly.
TEST(MsgPack, NumbersTakeTheirSmallestFormAndEveryFormIsRead) {
  for (int bits = 0; bits < 64; ++bits) {
    for (int64_t near : {-1, 0, 1}) {
      for (int sign : {1, -1}) {
        const int64_t value = static_cast<int64_t>(uint64_t{1} << bits) * sign + near;
        const std::string bytes = Ours([&](Writer& w) { w.Int(value); });
        ASSERT_EQ(bytes, Theirs([&](Packer& p) { p.pack(value); })) << value;
        ASSERT_EQ(Reader(bytes).Int(), value);
        // pack_fix_int64 spends nine bytes even on a 1, so the reader has to take a small value
        // from a wide form as well.
        ASSERT_EQ(Reader(Theirs([&](Packer& p) { p.pack_fix_int64(value); })).Int(), value);
        // Negative values wrap to the top of the unsigned range, -1 to UINT64_MAX for example, so
        // UInt gets tested up there too.
        const auto positive = static_cast<uint64_t>(value);
        ASSERT_EQ(Ours([&](Writer& w) { w.UInt(positive); }), Theirs([&](Packer& p) { p.pack(positive); }));
        ASSERT_EQ(Reader(Theirs([&](Packer& p) { p.pack_fix_uint64(positive); })).UInt(), positive);
      }
    }
  }
  EXPECT_EQ(Ours([](Writer& w) { w.Float(1.1f), w.Double(-1.1); }), Theirs([](Packer& p) { p.pack(1.1f).pack(-1.1); }));
  // Either width of real can be read as the other. Widening gives exactly 1.1f, which differs from
  // the double 1.1; narrowing the double 1.1 rounds to 1.1f.
  EXPECT_EQ(Reader(Theirs([](Packer& p) { p.pack(1.1f); })).Double(), 1.1f);
  EXPECT_EQ(Reader(Theirs([](Packer& p) { p.pack(1.1); })).Float(), 1.1f);
  EXPECT_EQ(Reader(Theirs([](Packer& p) { p.pack(-300.0); })).Double(), -300);  // they write whole reals as integers
}

TEST(MsgPack, LengthsAndCountsAreWrittenReadAndSkippedAlike) {
  // The sizes sit on both sides of the limits where the header changes: 15/16 for arrays and maps,
  // 31/32 for text, 255/256 and 65535/65536 for the wider lengths. Extensions have short forms for
  // exactly 1, 2, 4, 8 and 16 bytes, so 3 and 17 check that their neighbours get an explicit
  // length.
  for (size_t size : {0, 1, 2, 3, 4, 8, 15, 16, 17, 31, 32, 255, 256, 65535, 65536}) {
    const std::string text(size, 'x');
    const auto length = static_cast<uint32_t>(size);
    const std::string bytes = Ours([&](Writer& w) {
      // The six elements are the text, the bytes, the extension, the array of size booleans, the
      // map and the closing nil.
      w.Array(6), w.Text(text), w.Bytes(text), w.Extension(5, text), w.Array(size);
      for (size_t i = 0; i < size; ++i) w.Bool(true);
      w.Map(size);
      // A map's header counts pairs, so size keys and size values follow it. The keys are all
      // equal, which matters neither to the writer nor to Skip.
      for (size_t i = 0; i < size; ++i) w.Int(-500), w.Double(1.5);
      w.Nil();
    });
    ASSERT_EQ(bytes, Theirs([&](Packer& p) {
                p.pack_array(6).pack_str(length).pack_str_body(text.data(), length).pack_bin(length).pack_bin_body(text.data(), length);
                p.pack_ext(length, 5).pack_ext_body(text.data(), length).pack_array(length);
                for (size_t i = 0; i < size; ++i) p.pack_true();
                p.pack_map(length);
                for (size_t i = 0; i < size; ++i) p.pack(-500).pack(1.5);
                p.pack_nil();
              }));
    Reader reader(bytes);
    int8_t type;
    EXPECT_EQ(reader.Array(), 6u);
    EXPECT_EQ(reader.Text(), text);
    EXPECT_EQ(reader.Bytes(), text);
    EXPECT_EQ(reader.Extension(type), text);
    EXPECT_EQ(type, 5);
    // Has to pass the array with all its elements; otherwise the Map call below would meet a
    // boolean instead of the map's header.
    reader.Skip();
    EXPECT_EQ(reader.Map(), size);
    Reader whole(bytes);
    whole.Skip();
    EXPECT_EQ(whole.Left(), 0u);
  }
}

// A timestamp is an extension of type -1, the 0xFF in these bytes, with 4, 8 or 12 bytes of data.
// One second and one tick is 1 s and 100 ns: the 8-byte form holds the nanoseconds above 34 bits
// of seconds, so its upper half is 100 * 4 = 0x190. One tick before 1970 is written as second -1
// plus 999,999,900 ns, because the nanoseconds can't be negative.
TEST(MsgPack, TimesAreTimestampsInTheirSmallestForm) {
  const struct {
    DateTime time;
    std::string bytes;
  } cases[] = {
      {DateTime(1970, 1, 1, 0, 0, 1, DateTimeKind::Utc), {"\xD6\xFF\0\0\0\1", 6}},
      {DateTime(DateTime::UnixEpochTicks + 10'000'001), {"\xD7\xFF\0\0\1\x90\0\0\0\1", 10}},
      {DateTime(2200, 1, 1), {"\xD7\xFF\0\0\0\1\xB0\x9E\x19\0", 10}},
      {DateTime(DateTime::UnixEpochTicks - 1), {"\xC7\x0C\xFF\x3B\x9A\xC9\x9C\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF", 15}},
      {DateTime::MaxValue, {"\xC7\x0C\xFF\x3B\x9A\xC9\x9C\0\0\0\x3A\xFF\xF4\x41\x7F", 15}},
  };
  for (auto& [time, bytes] : cases) {
    EXPECT_EQ(MsgPack::Encode(time), bytes) << time.ToString("o");
    DateTime read;
    MsgPack::Decode(bytes, read);
    EXPECT_EQ(read, time);
    // The kind isn't stored: whatever is read comes back as Utc, also for a time that was built
    // without a kind.
    EXPECT_EQ(read.Kind(), DateTimeKind::Utc);
  }
  const DateTime local = DateTime(2024, 7, 1, 12, 0, 0, DateTimeKind::Utc).ToLocalTime();
  // A local time is converted before it is written, so both spellings of the same moment give the
  // same bytes.
  EXPECT_EQ(MsgPack::Encode(local), MsgPack::Encode(local.ToUniversalTime()));
  DateTime read;
  // The first has more seconds than a DateTime can hold, the second is an extension of type 5, and
  // the third has all 30 nanosecond bits set, 1,073,741,823, which is more than a second. The
  // lengths are given because the literals contain zeros.
  for (std::string_view bad : {std::string_view("\xC7\x0C\xFF\0\0\0\0\x7F\xFF\xFF\xFF\xFF\xFF\xFF\xFF", 15),
                               std::string_view("\xD6\5\0\0\0\1", 6), std::string_view("\xD7\xFF\xFF\xFF\xFF\xFF\0\0\0\1", 10)})
    EXPECT_THROW(MsgPack::Decode(bad, read), FormatError);
}

// Written as an array of two, Id and then Name. The unusual defaults make an untouched Card
// recognisable: it appears as 3 and "?" in the expected bytes further down.
struct Card {
  int32_t Id = 3;
  Str Name = "?";
  FIELDS(Id, Name)
  bool operator==(const Card&) const = default;
};
// Has one field for each kind of thing a record can hold, including itself. Cards and Props start
// empty but Data and Inner start null, and None starts with a Card, so that decoding has something
// to clear.
struct Packet {
  virtual ~Packet() = default;
  ENUM(Mode, uint8_t, Off, On);
  Mode State = Mode::On;
  uint64_t Guid{};
  float X = 0.5f;
  base::Reserved Gap;
  Str Text = "unset", Absent = "unset";
  Seq<Card> Cards{empty};
  Dict<Str, int32_t> Props{empty};
  Ref<Card> First, None = Ref<Card>::New();
  std::optional<double> Price;
  Seq<uint8_t> Data;
  Seq<Packet> Inner;
  int32_t Count = 1;
  // The order in this list is the order of the bytes: State comes first and Count fourteenth. No
  // names are written, so moving an entry or inserting one in the middle shifts everything after
  // it, including the bytes spelled out in the tests.
  FIELDS(State, Guid, X, Gap, Text, Absent, Cards, Props, First, None, Price, Data, Inner, Count)
};

// Covers the cases that are easy to confuse: null against empty text, a null against a present
// reference, and one inner Packet left at its defaults.
Packet Sample() {
  Packet packet;
  packet.Guid = UINT64_MAX;
  packet.X = 1.1f;
  packet.Text = "\u30C6\u30B9\u30C8";
  packet.Absent = nullptr;
  packet.Cards = {{70000, "a"}, {-1, ""}};
  packet.Props = {{"HP", 300}, {"AP", 5}};
  packet.First = Ref<Card>::New(8, nullptr);
  packet.None = nullptr;
  packet.Price = 2.5;
  packet.Data = {1, 2, 255};
  packet.Inner.Resize(1);
  return packet;
}

TEST(MsgPack, RecordsTravelByPosition) {
  const std::string text = "\u30C6\u30B9\u30C8", bytes = MsgPack::Encode(Sample());
  auto theirs = [&](Packer& p) {
    // State On goes out as 1. Gap holds its place with a nil, and the null Absent is a nil too,
    // not an empty text.
    p.pack_array(14).pack(1).pack(UINT64_MAX).pack(1.1f).pack_nil().pack(text).pack_nil();
    p.pack_array(2).pack_array(2).pack(70000).pack("a").pack_array(2).pack(-1).pack("");
    p.pack_map(2).pack("HP").pack(300).pack("AP").pack(5);
    p.pack_array(2).pack(8).pack_nil().pack_nil().pack(2.5).pack_bin(3).pack_bin_body("\1\2\xFF", 3);
    // The inner Packet at its defaults: empty Cards and Props are counts of zero, while its null
    // Data and Inner become nil in the next line. The very last 1 there is the outer Count.
    p.pack_array(1).pack_array(14).pack(1).pack(0).pack(0.5f).pack_nil().pack("unset").pack("unset").pack_array(0).pack_map(0);
    p.pack_nil().pack_array(2).pack(3).pack("?").pack_nil().pack_nil().pack_nil().pack(1).pack(1);
  };
  ASSERT_EQ(bytes, Theirs(theirs));

  Packet read;
  MsgPack::Decode(bytes, read);
  // Packet has no comparison, so encoding the result again compares every field at once.
  EXPECT_EQ(MsgPack::Encode(read), bytes);
  EXPECT_EQ(read.Guid, UINT64_MAX);
  EXPECT_TRUE(read.Absent.IsNull() && !read.None && read.Inner[0].Cards.empty() && !read.Inner[0].Cards.IsNull());
  EXPECT_EQ(read.Cards, Sample().Cards);

  // An older peer's array is shorter, a newer one's longer.
  MsgPack::Decode(std::string_view("\x91\x00", 2), read);
  // read still held the sample. Fields beyond the end of the array are reset to zero or null,
  // neither left alone nor given their declared defaults: Count is 0, not 1.
  EXPECT_TRUE(read.State == Packet::Mode::Off && read.Count == 0 && read.Text.IsNull() && read.Cards.IsNull() && read.Data.IsNull());
  Card card;
  MsgPack::Decode(Theirs([](Packer& p) { p.pack_array(3).pack(1).pack("b").pack_map(1).pack("k").pack_array(1).pack("v"); }), card);
  EXPECT_EQ(card, (Card{1, "b"}));
}

// A wrong type or a value out of range must be refused, not cut to size. The literals contain no
// zero byte, so they need no explicit length.
TEST(MsgPack, WhatDoesNotFitFails) {
  Packet packet;
  Card card;
  EXPECT_THROW(MsgPack::Decode("\x91\xCD\x01\x01", packet), FormatError);        // 257 in 8 bits
  EXPECT_THROW(MsgPack::Decode("\x92\x01\xFF", packet), FormatError);            // -1 without a sign
  EXPECT_THROW(MsgPack::Decode("\x91\xCE\x80\x01\x01\x01", card), FormatError);  // beyond 31 bits
  EXPECT_THROW(MsgPack::Decode("\x91\xA1\x31", card), FormatError);              // text for a number
  EXPECT_THROW(MsgPack::Decode("\x91\xC0", card), FormatError);                  // nil for a number
  // A record can't be null itself, and this is a different error from the FormatError of its
  // fields.
  EXPECT_THROW(MsgPack::Decode("\xC0", card), InvalidOperationError);            // nil for a record
  EXPECT_THROW(MsgPack::Decode("\xC1", *&packet.Inner), FormatError);
  // 0xA3 announces three bytes of text. The literal is split because a hex escape would swallow
  // the letters behind it. A byte that isn't UTF-8 doesn't fail the decoding but turns into
  // U+FFFD.
  MsgPack::Decode(
      "\x92\x01\xA3"
      "a\xFF"
      "b",
      card);
  EXPECT_EQ(card.Name,
            "a\uFFFD"
            "b");
  Dict<int32_t, int32_t> map;
  MsgPack::Decode("\x82\x01\x02\x01\x03", map);  // the last of equal keys stays
  EXPECT_EQ(map, (Dict<int32_t, int32_t>{{1, 3}}));
}

TEST(MsgPack, HostileBytesFailWithoutHarm) {
  const std::string whole = MsgPack::Encode(Sample());
  for (size_t size = 0; size < whole.size(); ++size) {
    // A block of its own, so that a read beyond it is noticed.
    const std::vector<char> cut(whole.begin(), whole.begin() + static_cast<ptrdiff_t>(size));
    Packet packet;
    EXPECT_THROW(MsgPack::Decode({cut.data(), cut.size()}, packet), FormatError) << size;
    EXPECT_THROW(Reader(cut.data(), cut.size()).Skip(), FormatError) << size;
  }
  // Each byte changed to each value: whatever comes of it, it ends.
  for (size_t at = 0; at < whole.size(); ++at) {
    for (int value = 0; value < 256; ++value) {
      std::string changed = whole;
      changed[at] = static_cast<char>(value);
      Packet packet;
      // Many changes still give a valid packet, so success is fine here, as is any Error. Another
      // type of exception would escape and fail the test.
      try {
        MsgPack::Decode(changed, packet);
        Reader(changed).Skip();
      } catch (const Error&) {
      }
    }
  }
  // Announced lengths and counts that the data doesn't hold, for each of the codes that have one.
  for (std::string_view code : {"\xC6", "\xC9", "\xDB", "\xDD", "\xDF"}) {
    // Claims 0x7FFFFFFF bytes or elements and delivers five bytes.
    const std::string lie = std::string(code) + "\x7F\xFF\xFF\xFF\x01\x01\x01\x01\x01";
    EXPECT_THROW(Reader(lie).Skip(), FormatError);
    Seq<Packet> list;
    Dict<int32_t, Packet> map;
    Str text;
    Seq<uint8_t> bytes;
    // Just Error is expected, since a code may fail by its type before its length matters: 0xC6,
    // binary data, is no list of packets.
    EXPECT_THROW(MsgPack::Decode(lie, list), Error);
    EXPECT_THROW(MsgPack::Decode(lie, map), Error);
    EXPECT_THROW(MsgPack::Decode(lie, text), Error);
    EXPECT_THROW(MsgPack::Decode(lie, bytes), Error);
  }
  // A million levels are skipped, but not followed.
  std::string deep;
  // 0x9D opens an array of 13: twelve ones, then the next level as its last element. The 0x90
  // added below is an empty array that closes the innermost level.
  for (int i = 0; i < 1'000'000; ++i) deep += "\x9D\1\1\1\1\1\1\1\1\1\1\1\1";
  deep += std::string(1, '\x90');
  Reader reader(deep);
  reader.Skip();
  EXPECT_EQ(reader.Left(), 0u);
  std::string nested;
  // Each 18 bytes are a Packet without its Count: State, Guid, five bytes for X, nine nils, and
  // 0x91, an Inner with one element, which is the next Packet. Decoding has to give up at some
  // depth, since a call for each of a million levels would exhaust the stack.
  for (int i = 0; i < 1'000'000; ++i) nested += std::string("\x9D\1\1\xCA\0\0\0\0\xC0\xC0\xC0\xC0\xC0\xC0\xC0\xC0\xC0\x91", 18);
  Packet packet;
  EXPECT_THROW(MsgPack::Decode(nested, packet), FormatError);
}

}  // namespace

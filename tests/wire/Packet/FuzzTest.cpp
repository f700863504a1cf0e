// Whatever a peer sends, frames and bodies included, gives a packet or a log line. Runs for two seconds, or for
// FUZZ_SECONDS; FUZZ_SEED starts elsewhere.
#include <gtest/gtest.h>

#include <chrono>
#include <random>

#include "base/DateTime.h"
#include "base/MsgPack.h"
#include "wire/Packet/PacketClass.h"
#include "wire/Packet/PacketList.h"
#include "wire/Packet/PacketParser.h"
#include "wire/Packet/Serializer.h"
#include "wire/SocketLib/FrameReader.h"

using namespace Packet;

namespace {

// A variable that is set counts even if it holds no number: atoll then makes 0 of it.
int64_t Setting(const char* name, int64_t otherwise) {
  const char* value = getenv(name);
  return value ? atoll(value) : otherwise;
}

class Fuzzer {
 public:
  explicit Fuzzer(uint64_t seed) : random_(seed) {}

  // Gives 0 to limit - 1, so Below(4) is 0 about once in four times. The limit must not be 0, as
  // it divides.
  size_t Below(size_t limit) { return random_() % limit; }

  // Small and large numbers alike.
  uint64_t Number() { return random_() >> Below(64); }

  // Fills value in place and calls itself for fields, items and keys, so value must be the start
  // of a live object of just this type.
  void Fill(const base::Type& type, void* value) {
    switch (type.Kind) {
      case Kind::Record:
        for (const Field& field : type.Record().Fields) Fill(*field.Of, static_cast<char*>(value) + field.Offset);
        break;
      case Kind::List:
      case Kind::Nullable: {
        if (!Below(4)) return type.Reset(value);
        // A list gets up to three items and may thus be empty without Reset as well; a nullable
        // gets its one.
        const size_t size = type.Kind == Kind::List ? Below(4) : 1;
        auto* item = static_cast<char*>(type.Resize(value, size));
        for (size_t i = 0; i < size; ++i) Fill(*type.Item, item + i * type.ItemSize);
        break;
      }
      case Kind::Map:
        for (size_t i = Below(4); i; --i)
          Fill(*type.Item, type.Put(value, [this](const base::Type& key, void* place) { Fill(key, place); }));
        break;
      case Kind::Str:
        *static_cast<Str*>(value) = Below(4) ? Str(std::string(Below(40), static_cast<char>('a' + Below(26)))) : Str();
        break;
      case Kind::DateTime:
        *static_cast<DateTime*>(value) = DateTime(static_cast<int64_t>(Number() % 3155378975999999999u), DateTimeKind::Utc);
        break;
      case Kind::Bool:
        *static_cast<bool*>(value) = Below(2);
        break;
      case Kind::Float:
        *static_cast<float*>(value) = static_cast<float>(Number());
        break;
      case Kind::Double:
        *static_cast<double*>(value) = static_cast<double>(Number()) / 3;
        break;
      case Kind::Reserved:
        break;
      default: {
        // The width must be that of the kind, or memcpy writes over the neighbouring field.
        // Whatever isn't named here counts as 8 bytes, so a new kind of another width needs its
        // own case.
        const uint64_t number = Number();
        const size_t size = type.Kind == Kind::Int8 || type.Kind == Kind::UInt8     ? 1
                            : type.Kind == Kind::Int16 || type.Kind == Kind::UInt16 ? 2
                            : type.Kind == Kind::Int32 || type.Kind == Kind::UInt32 ? 4
                                                                                    : 8;
        memcpy(value, &number, size);
      }
    }
  }

  // Bytes that mean something to a reader are likelier than others.
  void Damage(std::string& bytes) {
    static constexpr unsigned char kCodes[] = {0xC0, 0xC1, 0xC7, 0xCB, 0xCF, 0xD3, 0xD7, 0xD9,
                                               0xDB, 0xDC, 0xDD, 0xDE, 0xDF, 0x90, 0xFF, 0x7F};
    for (size_t i = Below(4); i; --i) {
      // May be one past the last byte: insert, erase and substr still take that position and throw
      // only beyond it. Overwriting a byte has to check first.
      const size_t at = Below(bytes.size() + 1);
      switch (Below(5)) {
        case 0:
          bytes.resize(at);
          break;
        case 1:
          bytes.insert(at, 1, static_cast<char>(kCodes[Below(std::size(kCodes))]));
          break;
        case 2:
          bytes.insert(at, bytes.substr(Below(bytes.size() + 1), Below(20)));
          break;
        case 3:
          bytes.erase(at, Below(10));
          break;
        default:
          if (at < bytes.size()) bytes[at] = static_cast<char>(Below(2) ? kCodes[Below(std::size(kCodes))] : Number());
      }
    }
  }

 private:
  // With the same build, a seed gives the same packets and damage in the same order; more seconds
  // only go further along.
  std::mt19937_64 random_;
};

std::string Encoded(const PacketClass& type, PKS_BASE& packet) {
  MsgPack::Writer writer;
  MsgPack::Encode(writer, *type.Fields, dynamic_cast<void*>(&packet));
  return std::string(writer.view());
}

}  // namespace

TEST(Fuzz, NothingThatComesInDoesHarm) {
  Fuzzer fuzzer(static_cast<uint64_t>(Setting("FUZZ_SEED", 1)));
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(Setting("FUZZ_SECONDS", 2));
  const auto& types = PacketList::PacketTypes();
  size_t whole = 0, damaged = 0;
  do {
    const PacketClass& type = *types[fuzzer.Below(types.size())];
    const Ref<PKS_BASE> packet = type.Make();
    fuzzer.Fill(*type.Fields, dynamic_cast<void*>(packet.get()));
    std::string bytes = Encoded(type, *packet);
    const std::string sound = bytes;
    // Damage may also make no change at all, which is why parse compares the bytes with the sound
    // ones instead of relying on this choice.
    if (fuzzer.Below(4)) fuzzer.Damage(bytes);

    std::string scrambled(bytes.size(), '\0');
    Serializer::Scramble(bytes.data(), scrambled.data(), bytes.size());
    uint8_t header[SocketLib::SocketHeader::Size];
    // About one header in fifty states a length that has nothing to do with the body.
    SocketLib::SocketHeader::Serialize(header, static_cast<uint32_t>(fuzzer.Below(50) ? bytes.size() : fuzzer.Number()), type.Id);
    SocketLib::FrameReader frames;
    auto parse = [&](SocketLib::SocketData data) {
      const Ref<PKS_BASE> read = PacketParser::Parse(data);
      const bool isSound = bytes == sound && data.size() == bytes.size();
      // Only an unchanged body of full length has to be read; otherwise null is an answer too. A
      // failed ASSERT leaves just this lambda, so the loop asks HasFatalFailure afterwards.
      ASSERT_TRUE(read || !isSound) << type.Name;
      if (!read) return;
      ++(isSound ? whole : damaged);
      // What was read is a packet like any other.
      const std::string again = Encoded(type, *read);
      if (isSound) {
        // Damaged bytes may still give a packet, but that one needn't encode to what was sent. Its
        // copy, though, must encode as it does itself.
        ASSERT_EQ(again, sound) << type.Name;
      }
      ASSERT_EQ(Encoded(type, *read->Clone()), again) << type.Name;
      read->ToString();
    };
    const std::string stream = std::string(reinterpret_cast<char*>(header), sizeof header) + scrambled;
    for (size_t at = 0, size; at < stream.size(); at += size) {
      // Takes from one byte to all that are left, so pieces end anywhere, even within the header.
      size = 1 + fuzzer.Below(stream.size() - at);
      if (!frames.Feed(
              {stream.data() + at, size}, [] { return SocketLib::SocketData(0); }, parse))
        break;
    }
    if (HasFatalFailure()) return;
  } while (std::chrono::steady_clock::now() < end);
  // The checks in parse run only when a frame reaches it. Without these two counts, a run that
  // read hardly any packets would pass.
  EXPECT_GT(whole, 100u);
  EXPECT_GT(damaged, 100u);
  RecordProperty("whole", static_cast<int>(whole));
}

/*
 * Writes and reads values as MessagePack, led by their Type descriptions. Put and Get try the
 * number kinds first and hand all else to PutOther and GetOther, which come back to them for what
 * a value contains. Records go as arrays in field order without names, so both sides must agree on
 * that order; a shorter array resets the fields it lacks, a longer one has its rest skipped. The
 * record loops keep the position in a local, which must be handed back before other code uses the
 * writer or reader, and fetched again afterwards.
 */
#include "base/MsgPack.h"

#include <algorithm>
#include <bit>
#include <cstdlib>
#include <cstring>
#include <limits>
#include <new>
#include <span>

#include "base/DateTime.h"
#include "base/Errors.h"
#include "base/Text.h"

namespace base::MsgPack {
namespace {

// Numbers are big-endian.
template <class T>
T Swapped(T value) noexcept {
  // The swap assumes a little-endian machine. A single byte has no order and falls through.
  if constexpr (sizeof(T) == 2) return __builtin_bswap16(value);
  if constexpr (sizeof(T) == 4) return __builtin_bswap32(value);
  if constexpr (sizeof(T) == 8) return __builtin_bswap64(value);
  return value;
}

constexpr int8_t kTimestamp = -1;
constexpr uint32_t kNanosecondsPerTick = 100;

}  // namespace

Writer::~Writer() { std::free(begin_); }

// May move the buffer, so pointers into it are stale afterwards. It more than doubles what is
// used, which keeps the copying small overall: full at 256 and asked for 9 more, it becomes 521.
void Writer::Grow(size_t size) {
  const size_t used = this->size();
  const size_t capacity = std::max<size_t>(256, used * 2 + size);
  // With begin_ null this is a plain malloc. When it fails, begin_ still owns the old block, and
  // the destructor frees it.
  auto* larger = static_cast<uint8_t*>(std::realloc(begin_, capacity));
  if (!larger) throw std::bad_alloc();
  begin_ = larger;
  at_ = larger + used;
  end_ = larger + capacity;
}

namespace {

// These write a number to where there is room for the longest one, and give the
// place behind it.
constexpr size_t kLongestNumber = 9;

// Fixed widths behind branches, since a width worked out would make each number
// wait for the one before it.
template <class T>
inline uint8_t* PutCoded(uint8_t* at, int code, T value) {
  value = Swapped(value);
  *at = static_cast<uint8_t>(code);
  std::memcpy(at + 1, &value, sizeof value);
  return at + 1 + sizeof value;
}
// Takes the shortest form that holds the value: 100 is the single byte 0x64, 300 becomes CD 01 2C.
inline uint8_t* PutUInt(uint8_t* at, uint64_t value) {
  if (value < 0x80) return *at = static_cast<uint8_t>(value), at + 1;
  if (value <= UINT8_MAX) return PutCoded(at, 0xCC, static_cast<uint8_t>(value));
  if (value <= UINT16_MAX) return PutCoded(at, 0xCD, static_cast<uint16_t>(value));
  if (value <= UINT32_MAX) return PutCoded(at, 0xCE, static_cast<uint32_t>(value));
  return PutCoded(at, 0xCF, value);
}
inline uint8_t* PutInt(uint8_t* at, int64_t value) {
  if (value >= 0) return PutUInt(at, static_cast<uint64_t>(value));
  if (value >= -32) return *at = static_cast<uint8_t>(value), at + 1;
  // The casts keep the low bits of the two's complement: -33 becomes D0 DF. Down to -32 the byte
  // is its own code.
  if (value >= INT8_MIN) return PutCoded(at, 0xD0, static_cast<uint8_t>(value));
  if (value >= INT16_MIN) return PutCoded(at, 0xD1, static_cast<uint16_t>(value));
  if (value >= INT32_MIN) return PutCoded(at, 0xD2, static_cast<uint32_t>(value));
  return PutCoded(at, 0xD3, static_cast<uint64_t>(value));
}
// Below 16 a count stands in its code, `few`; `many` is the one for 2 bytes.
inline uint8_t* PutCount(uint8_t* at, size_t count, int few, int many) {
  if (count < 16) return *at = static_cast<uint8_t>(few | count), at + 1;
  if (count <= UINT16_MAX) return PutCoded(at, many, static_cast<uint16_t>(count));
  if (count > UINT32_MAX) throw OverflowError();
  // The code for 4 bytes follows the one for 2, as 0xDD follows 0xDC for arrays.
  return PutCoded(at, many + 1, static_cast<uint32_t>(count));
}
inline uint8_t* PutFloat(uint8_t* at, float value) { return PutCoded(at, 0xCA, std::bit_cast<uint32_t>(value)); }
inline uint8_t* PutDouble(uint8_t* at, double value) { return PutCoded(at, 0xCB, std::bit_cast<uint64_t>(value)); }

}  // namespace

inline void Writer::Byte(uint8_t value) {
  *Room(1) = value;
  ++at_;
}

// Lengths have a code for each width, the one for 2 bytes being `code`.
inline void Writer::Length(size_t length, int code) {
  // A text of 200 bytes comes with the code 0xDA and goes out as D9 C8, since its length fits one
  // byte.
  uint8_t* at = Room(kLongestNumber);
  if (length > UINT32_MAX) throw OverflowError();
  if (length <= UINT8_MAX) {
    at_ = PutCoded(at, code - 1, static_cast<uint8_t>(length));
  } else if (length <= UINT16_MAX) {
    at_ = PutCoded(at, code, static_cast<uint16_t>(length));
  } else {
    at_ = PutCoded(at, code + 1, static_cast<uint32_t>(length));
  }
}

inline void Writer::Raw(std::string_view bytes) {
  // An empty view may have a null pointer, which memcpy must not get.
  if (bytes.empty()) return;
  std::memcpy(Room(bytes.size()), bytes.data(), bytes.size());
  at_ += bytes.size();
}

void Writer::Nil() { Byte(0xC0); }
void Writer::Bool(bool value) { Byte(value ? 0xC3 : 0xC2); }

void Writer::UInt(uint64_t value) { at_ = PutUInt(Room(kLongestNumber), value); }
void Writer::Int(int64_t value) { at_ = PutInt(Room(kLongestNumber), value); }
void Writer::Float(float value) { at_ = PutFloat(Room(kLongestNumber), value); }
void Writer::Double(double value) { at_ = PutDouble(Room(kLongestNumber), value); }

void Writer::Text(std::string_view value) {
  if (value.size() < 32) {
    Byte(static_cast<uint8_t>(0xA0 | value.size()));
  } else {
    Length(value.size(), 0xDA);
  }
  Raw(value);
}

void Writer::Bytes(std::string_view value) {
  Length(value.size(), 0xC5);
  Raw(value);
}

void Writer::Array(size_t count) { at_ = PutCount(Room(kLongestNumber), count, 0x90, 0xDC); }
void Writer::Map(size_t count) { at_ = PutCount(Room(kLongestNumber), count, 0x80, 0xDE); }

void Writer::Extension(int8_t type, std::string_view value) {
  // Sizes 1, 2, 4, 8 and 16 have codes of their own, 0xD4 to 0xD8; 4 bytes give 0xD6. Zero has no
  // bit set and so takes the form with a length.
  if (value.size() <= 16 && std::has_single_bit(value.size())) {
    Byte(static_cast<uint8_t>(0xD4 + std::countr_zero(value.size())));
  } else {
    Length(value.size(), 0xC8);
  }
  Byte(static_cast<uint8_t>(type));
  Raw(value);
}

void Writer::Time(DateTime value) {
  // Local times are converted; any other kind is taken as UTC as it stands.
  if (value.Kind() == DateTimeKind::Local) value = value.ToUniversalTime();
  // Both parts are positive from year 1 on; the epoch falls on a whole second.
  const int64_t seconds = value.Ticks() / TimeSpan::TicksPerSecond - DateTime::UnixEpochTicks / TimeSpan::TicksPerSecond;
  const uint64_t nanoseconds = static_cast<uint64_t>(value.Ticks() % TimeSpan::TicksPerSecond) * kNanosecondsPerTick;
  char bytes[12];
  size_t size = 0;
  auto put = [&](auto number) {
    number = Swapped(number);
    std::memcpy(bytes + size, &number, sizeof number);
    size += sizeof number;
  };
  // The smallest of three forms that fits: 4 bytes for whole seconds below 2^32, 8 for seconds
  // below 2^34 with the nanoseconds in the upper 30 bits, 12 for the rest, including all before
  // 1970. Half a second after the epoch has 500,000,000 nanoseconds and so takes 8 bytes.
  if (seconds < 0 || seconds >> 34) {
    put(static_cast<uint32_t>(nanoseconds));
    put(static_cast<uint64_t>(seconds));
  } else if (nanoseconds || seconds >> 32) {
    put(nanoseconds << 34 | static_cast<uint64_t>(seconds));
  } else {
    put(static_cast<uint32_t>(seconds));
  }
  Extension(kTimestamp, {bytes, size});
}

void Reader::Fail(Reader at, const char* wanted) {
  throw FormatError("MessagePack: no " + std::string(wanted) + " before byte " + std::to_string(at.Position()));
}

inline uint8_t Reader::Take() {
  if (at_ == end_) Fail(*this, "more bytes");
  return *at_++;
}

inline std::string_view Reader::Take(size_t size) {
  // Compared with what is left, since at_ + size could overflow for a huge announced size. The
  // view points into the input and is valid as long as that is.
  if (size > Left()) Fail(*this, "more bytes");
  at_ += size;
  return {reinterpret_cast<const char*>(at_ - size), size};
}

// A big-endian number of 1 to 8 bytes.
inline uint64_t Reader::Number(size_t width) {
  uint64_t value = 0;
  // With 8 bytes left it loads them all and shifts the surplus out: for width 2 and the bytes 01
  // 2C the shift is 48 and gives 300. Nearer the end it goes byte by byte, so as not to read
  // beyond. Width 0 is not allowed, as a shift by 64 is undefined.
  if (Left() >= sizeof value) {
    std::memcpy(&value, at_, sizeof value);
    at_ += width;
    return Swapped(value) >> (64 - 8 * width);
  }
  for (const char byte : Take(width)) value = value << 8 | static_cast<uint8_t>(byte);
  return value;
}

bool Reader::Nil() {
  // Consumes the byte only when it is nil, so callers can ask first and then read the value as
  // usual. At the end it answers false and leaves the failing to the next read.
  if (at_ == end_ || *at_ != 0xC0) return false;
  ++at_;
  return true;
}

bool Reader::Bool() {
  const uint8_t code = Take();
  if ((code | 1) != 0xC3) Fail(*this, "boolean");
  return code & 1;
}

// The number's 64 bits, and whether it is below zero.
inline uint64_t Reader::Integer(bool& negative) {
  const uint8_t code = Take();
  negative = false;
  if (code < 0x80) return code;
  // For codes from 0xE0 on the byte itself is the number: 0xFF is -1, 0xE0 is -32.
  int64_t value = static_cast<int8_t>(code);
  if (code < 0xE0) {
    if (code < 0xCC || code > 0xD3) Fail(*this, "integer");
    // The last two bits give the width: 0xCC and 0xD0 have 1 byte, 0xCF and 0xD3 have 8.
    const size_t width = size_t{1} << (code & 3);
    const uint64_t bits = Number(width);
    if (code < 0xD0) return bits;
    const size_t unused = 64 - 8 * width;
    // Pushes the number up to the sign bit and back down, which spreads its sign: the DF of D0 DF
    // becomes -33.
    value = static_cast<int64_t>(bits << unused) >> unused;
  }
  negative = value < 0;
  return static_cast<uint64_t>(value);
}

int64_t Reader::Int(int64_t min, int64_t max) {
  bool negative;
  const auto value = static_cast<int64_t>(Integer(negative));
  // The signs differ when an unsigned number above INT64_MAX turned negative in the cast; without
  // this test 2^64 - 1 would pass as -1.
  if (negative != (value < 0) || value < min || value > max) Fail(*this, "integer that fits");
  return value;
}

uint64_t Reader::UInt(uint64_t max) {
  bool negative;
  const uint64_t value = Integer(negative);
  if (negative || value > max) Fail(*this, "integer that fits");
  return value;
}

double Reader::Double() {
  const uint8_t code = Take();
  if (code == 0xCA) return std::bit_cast<float>(static_cast<uint32_t>(Number(4)));
  if (code == 0xCB) return std::bit_cast<double>(Number(8));
  // Some writers send whole reals as integers.
  --at_;
  // Integer reads the code itself, hence the step back before it. Whole numbers beyond 2^53 may be
  // rounded in the double.
  bool negative;
  const uint64_t whole = Integer(negative);
  return negative ? static_cast<double>(static_cast<int64_t>(whole)) : static_cast<double>(whole);
}

float Reader::Float() { return static_cast<float>(Double()); }

// Lengths stand in 1, 2 or 4 bytes, by three codes in a row; counts in 2 or 4.
std::string_view Reader::Text() {
  const uint8_t code = Take();
  if ((code & 0xE0) == 0xA0) return Take(code & 0x1F);
  if (code < 0xD9 || code > 0xDB) Fail(*this, "text");
  return Take(Number(size_t{1} << (code - 0xD9)));
}

std::string_view Reader::Bytes() {
  const uint8_t code = Take();
  if (code < 0xC4 || code > 0xC6) Fail(*this, "bytes");
  return Take(Number(size_t{1} << (code - 0xC4)));
}

size_t Reader::Array() {
  const uint8_t code = Take();
  if ((code & 0xF0) != 0x90 && (code | 1) != 0xDD) Fail(*this, "array");
  const size_t count = code < 0xA0 ? code & 0x0F : Number(code == 0xDC ? 2 : 4);
  // An item takes at least one byte, so a larger count can't be true. This keeps a short input
  // from announcing billions of items.
  if (count > Left()) Fail(*this, "array as long as announced");
  return count;
}

size_t Reader::Map() {
  const uint8_t code = Take();
  if ((code & 0xF0) != 0x80 && (code | 1) != 0xDF) Fail(*this, "map");
  const size_t count = code < 0x90 ? code & 0x0F : Number(code == 0xDE ? 2 : 4);
  // A key and its value need at least two bytes together.
  if (count > Left() / 2) Fail(*this, "map as long as announced");
  return count;
}

std::string_view Reader::Extension(int8_t& type) {
  const uint8_t code = Take();
  const bool fixed = code >= 0xD4 && code <= 0xD8;
  if (!fixed && (code < 0xC7 || code > 0xC9)) Fail(*this, "extension");
  const size_t size = fixed ? size_t{1} << (code - 0xD4) : Number(size_t{1} << (code - 0xC7));
  type = static_cast<int8_t>(Take());
  return Take(size);
}

DateTime Reader::Time() {
  int8_t type;
  const std::string_view bytes = Extension(type);
  Reader parts(bytes);
  int64_t seconds = 0;
  uint64_t nanoseconds = 0;
  if (type == kTimestamp && bytes.size() == 4) {
    seconds = static_cast<int64_t>(parts.Number(4));
  } else if (type == kTimestamp && bytes.size() == 8) {
    const uint64_t both = parts.Number(8);
    // The upper 30 bits are nanoseconds, the lower 34 unsigned seconds, so this form can't reach
    // back before 1970.
    nanoseconds = both >> 34;
    seconds = static_cast<int64_t>(both & ((uint64_t{1} << 34) - 1));
  } else if (type == kTimestamp && bytes.size() == 12) {
    nanoseconds = parts.Number(4);
    seconds = static_cast<int64_t>(parts.Number(8));
  } else {
    Fail(*this, "timestamp");
  }
  int64_t ticks;
  // Twelve bytes can hold any int64_t of seconds, so the product and the sum are checked for
  // overflow before the range of DateTime is. Nanoseconds below a full tick of 100 are cut off.
  if (nanoseconds > 999'999'999 || __builtin_mul_overflow(seconds, TimeSpan::TicksPerSecond, &ticks) ||
      __builtin_add_overflow(ticks, DateTime::UnixEpochTicks + static_cast<int64_t>(nanoseconds / kNanosecondsPerTick), &ticks) ||
      ticks < 0 || ticks > DateTime::MaxTicks)
    Fail(*this, "timestamp that fits");
  return DateTime(ticks, DateTimeKind::Utc);
}

void Reader::Skip() {
  // For the codes from 0xC0 on: the bytes of the length or count that follows, and those of content beyond it.
  static constexpr uint8_t kLength[] = {0, 0, 0, 0, 1, 2, 4, 1, 2, 4, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 2, 4, 2, 4, 2, 4};
  static constexpr uint8_t kContent[] = {0, 0, 0, 0, 0, 0, 0, 1, 1, 1, 4, 8, 1, 2, 4, 8, 1, 2, 4, 8, 2, 3, 5, 9, 17, 0, 0, 0, 0, 0, 0, 0};
  // left counts the values still to be passed, and a container adds its contents to it. So nesting
  // needs no recursion, and deep input can't exhaust the stack.
  for (size_t left = 1; left > 0; --left) {
    const uint8_t code = Take();
    if (code < 0x80 || code >= 0xE0) continue;
    if (code == 0xC1) Fail(*this, "value");
    size_t bytes = 0, values = 0;
    if (code < 0xA0) {
      values = code & 0x0F;
    } else if (code < 0xC0) {
      bytes = code & 0x1F;
    } else {
      // Number must not get a width of 0, so codes without a length count as 0 here.
      const size_t length = kLength[code - 0xC0] ? Number(kLength[code - 0xC0]) : 0;
      (code < 0xDC ? bytes : values) = length + kContent[code - 0xC0];
    }
    // These are the maps, whose counts are of pairs: 0x82 announces 2 pairs and so 4 values.
    if (code < 0x90 || code >= 0xDE) values *= 2;
    Take(bytes);
    if (values > Left()) Fail(*this, "value as long as announced");
    left += values;
  }
}

namespace {

template <class T>
const T& As(const void* value) noexcept {
  return *static_cast<const T*>(value);
}

// Numbers are what records mostly hold. They go straight from field to buffer;
// null for any other kind.
inline uint8_t* PutNumber(uint8_t* at, Kind kind, const void* value) {
  switch (kind) {
    case Kind::Bool:
      return *at = As<bool>(value) ? 0xC3 : 0xC2, at + 1;
    case Kind::Int8:
      return PutInt(at, As<int8_t>(value));
    case Kind::Int16:
      return PutInt(at, As<int16_t>(value));
    case Kind::Int32:
      return PutInt(at, As<int32_t>(value));
    case Kind::Int64:
      return PutInt(at, As<int64_t>(value));
    case Kind::UInt8:
      return PutUInt(at, As<uint8_t>(value));
    case Kind::UInt16:
      return PutUInt(at, As<uint16_t>(value));
    case Kind::UInt32:
      return PutUInt(at, As<uint32_t>(value));
    case Kind::UInt64:
      return PutUInt(at, As<uint64_t>(value));
    case Kind::Float:
      return PutFloat(at, As<float>(value));
    case Kind::Double:
      return PutDouble(at, As<double>(value));
    default:
      return nullptr;
  }
}

void PutOther(Writer& writer, const Type& type, const void* value);

void Put(Writer& writer, const Type& type, const void* value) {
  // Room is made before it is known whether this is a number. On null nothing has been written,
  // and PutOther starts at the same place.
  if (uint8_t* end = PutNumber(writer.Room(kLongestNumber), type.Kind, value)) return writer.Used(end);
  PutOther(writer, type, value);
}

// One after the other, each `size` bytes behind the last. Their place in the buffer stays in a register.
[[gnu::flatten]] void PutRecords(Writer& writer, const RecordInfo& record, const void* first, size_t count = 1, size_t size = 0) {
  const std::span fields(record.Fields);
  uint8_t* at = writer.Room(0);
  for (const char* value = static_cast<const char*>(first); count > 0; --count, value += size) {
    size_t left = fields.size();
    // Room for the count and for all fields as if they were numbers, so numbers in a row need no
    // further check: 3 fields ask for 36 bytes.
    at = PutCount(writer.Room(at, (left + 1) * kLongestNumber), left, 0x90, 0xDC);
    for (const Field& field : fields) {
      const void* place = value + field.Offset;
      --left;
      if (uint8_t* end = PutNumber(at, field.Kind, place)) {
        at = end;
      } else {
        // PutOther writes through the writer, so the writer must know the place first.
        writer.Used(at);
        PutOther(writer, *field.Of, place);
        // The buffer may have moved, so the place is fetched anew, with room for the fields still
        // to come.
        at = writer.Room(left * kLongestNumber);
      }
    }
  }
  writer.Used(at);
}

void PutList(Writer& writer, const Type& type, const void* value) {
  const Type::Contents list = type.Get(value);
  if (list.IsNull) return writer.Nil();
  if (type.Kind == Kind::Bytes) return writer.Bytes({static_cast<const char*>(list.First), list.Size});
  // An empty list goes as an array of 0 and not as nil, so it reads back as empty, not as absent.
  writer.Array(list.Size);
  if (type.Item->Kind == Kind::Record) return PutRecords(writer, type.Item->Record(), list.First, list.Size, type.ItemSize);
  const char* item = static_cast<const char*>(list.First);
  const char* end = item + list.Size * type.ItemSize;
  for (; item != end; item += type.ItemSize) Put(writer, *type.Item, item);
}

[[gnu::noinline]] void PutOther(Writer& writer, const Type& type, const void* value) {
  auto put = [&writer](const Type& type, const void* value) { Put(writer, type, value); };
  switch (type.Kind) {
    case Kind::Str:
      return As<Str>(value).IsNull() ? writer.Nil() : writer.Text(As<Str>(value));
    case Kind::String:
      return writer.Text(As<std::string>(value));
    case Kind::DateTime:
      return writer.Time(As<DateTime>(value));
    case Kind::Bytes:
    case Kind::List:
      return PutList(writer, type, value);
    case Kind::Map: {
      const Type::Contents map = type.Get(value);
      if (map.IsNull) return writer.Nil();
      writer.Map(map.Size);
      // ForEach must give a key before its item, as both go out through the same lambda.
      return type.ForEach(value, put, put);
    }
    case Kind::Nullable: {
      const Type::Contents item = type.Get(value);
      return item.IsNull ? writer.Nil() : put(*type.Item, item.First);
    }
    case Kind::Record:
      return PutRecords(writer, type.Record(), value);
    case Kind::Computed:
      return type.Read(value, put);
    default:
      // A nil holds the place, so the fields behind it keep their positions.
      return writer.Nil();
  }
}

template <class T>
bool GetInt(Reader& reader, void* value) {
  using Limits = std::numeric_limits<T>;
  // The limits of T go to the reader, so 300 for an int8_t throws instead of being cut.
  if constexpr (std::is_signed_v<T>)
    *static_cast<T*>(value) = static_cast<T>(reader.Int(Limits::min(), Limits::max()));
  else
    *static_cast<T*>(value) = static_cast<T>(reader.UInt(Limits::max()));
  return true;
}

// False for a kind that is no number.
inline bool GetNumber(Reader& reader, Kind kind, void* value) {
  switch (kind) {
    case Kind::Bool:
      return *static_cast<bool*>(value) = reader.Bool(), true;
    case Kind::Int8:
      return GetInt<int8_t>(reader, value);
    case Kind::Int16:
      return GetInt<int16_t>(reader, value);
    case Kind::Int32:
      return GetInt<int32_t>(reader, value);
    case Kind::Int64:
      return GetInt<int64_t>(reader, value);
    case Kind::UInt8:
      return GetInt<uint8_t>(reader, value);
    case Kind::UInt16:
      return GetInt<uint16_t>(reader, value);
    case Kind::UInt32:
      return GetInt<uint32_t>(reader, value);
    case Kind::UInt64:
      return GetInt<uint64_t>(reader, value);
    case Kind::Float:
      return *static_cast<float*>(value) = reader.Float(), true;
    case Kind::Double:
      return *static_cast<double*>(value) = reader.Double(), true;
    default:
      return false;
  }
}

void GetOther(Reader& reader, const Type& type, void* value, int depth);

void Get(Reader& reader, const Type& type, void* value, int depth) {
  if (!GetNumber(reader, type.Kind, value)) GetOther(reader, type, value, depth);
}

// Flat, and on a copy of the reader, so that its place stays in a register.
[[gnu::flatten]] void GetRecord(Reader& from, const RecordInfo& record, void* value, int depth) {
  // A record itself can't be absent; one that may be is Nullable, which takes the nil before
  // coming here.
  if (from.Nil()) throw InvalidOperationError("typecode is null, struct not supported");
  Reader reader = from;
  size_t left = reader.Array();
  for (const Field& field : record.Fields) {
    void* place = static_cast<char*>(value) + field.Offset;
    if (left == 0) {
      field.Of->Reset(place);
      continue;
    }
    --left;
    if (GetNumber(reader, field.Kind, place)) continue;
    // GetOther has to go on from where the copy stands, and the copy must then catch up.
    from = reader;
    GetOther(from, *field.Of, place, depth);
    reader = from;
  }
  from = reader;
  for (; left > 0; --left) from.Skip();
}

template <class T>
void GetText(Reader& reader, void* value) {
  // WellFormed may return a view of mended, so it has to live until T is made.
  std::string mended;
  *static_cast<T*>(value) = reader.Nil() ? T() : T(WellFormed(reader.Text(), mended));
}

void GetList(Reader& reader, const Type& type, void* value, int depth) {
  // Done before the test for nil, so that nil leaves the list absent.
  type.Reset(value);
  if (reader.Nil()) return;
  if (type.Kind == Kind::Bytes) {
    const std::string_view bytes = reader.Bytes();
    void* place = type.Resize(value, bytes.size());
    if (!bytes.empty()) std::memcpy(place, bytes.data(), bytes.size());
    return;
  }
  // Room is made for what has arrived, not for what is announced: an item takes
  // far more memory than the one byte that it must at least have.
  const size_t count = reader.Array();
  size_t done = 0, room = 0;
  // Runs once even for a count of 0, so that Resize makes the list empty, not absent. A count of
  // 5000 gets room for 1024, 2048, 4096 and then 5000 items. Resize may move them, so their start
  // is fetched in each round.
  do {
    room = std::min(count, std::max<size_t>(1024, room * 2));
    char* items = static_cast<char*>(type.Resize(value, room));
    for (; done < room; ++done) Get(reader, *type.Item, items + done * type.ItemSize, depth);
  } while (room < count);
}

[[gnu::noinline]] void GetOther(Reader& reader, const Type& type, void* value, int depth) {
  // Each level of GetOther uses up one, texts and dates included, so that deep input ends in an
  // error and not in a stack overflow. The lambda below captures the lowered depth.
  if (depth-- == 0) throw FormatError("MessagePack: nested too deep");
  auto get = [&reader, depth](const Type& type, void* value) { Get(reader, type, value, depth); };
  switch (type.Kind) {
    case Kind::Str:
      return GetText<Str>(reader, value);
    case Kind::String:
      return GetText<std::string>(reader, value);
    case Kind::DateTime:
      *static_cast<DateTime*>(value) = reader.Time();
      return;
    case Kind::Bytes:
    case Kind::List:
      return GetList(reader, type, value, depth);
    case Kind::Map:
      type.Reset(value);
      if (reader.Nil()) return;
      type.Resize(value, 0);
      // Put is an argument of get and so runs first: it reads the key, then gives the place for
      // the item that follows.
      for (size_t left = reader.Map(); left > 0; --left) get(*type.Item, type.Put(value, get));
      return;
    case Kind::Nullable:
      if (reader.Nil()) return type.Reset(value);
      return get(*type.Item, type.Resize(value, 1));
    case Kind::Record:
      return GetRecord(reader, type.Record(), value, depth);
    case Kind::Computed:
      return type.Write(value, get);
    default:
      // The value is read past, so that the next field starts at its own.
      return reader.Skip();
  }
}

}  // namespace

void Encode(Writer& writer, const Type& type, const void* value) { Put(writer, type, value); }
void Decode(Reader& reader, const Type& type, void* value) { Get(reader, type, value, MaxDepth); }

}  // namespace base::MsgPack

// MessagePack: a streaming writer and reader, and records as arrays of their
// fields by position. The reader trusts nothing: a count or length is checked
// against the bytes that are left before anything is allocated for it.
#pragma once

#include "base/Reflect.h"

namespace base::MsgPack {

// How deep records and lists may nest in each other.
inline constexpr int MaxDepth = 100;

// Writes into a buffer of its own; Clear() empties it and keeps its memory.
class Writer {
 public:
  Writer() = default;
  Writer(const Writer&) = delete;
  Writer& operator=(const Writer&) = delete;
  ~Writer();

  const char* data() const noexcept { return reinterpret_cast<const char*>(begin_); }
  size_t size() const noexcept { return static_cast<size_t>(at_ - begin_); }
  std::string_view view() const noexcept { return {data(), size()}; }
  void Clear() noexcept { at_ = begin_; }

  // Integers, lengths and counts take their smallest form.
  void Nil();
  void Bool(bool value);
  void Int(int64_t value);
  void UInt(uint64_t value);
  void Float(float value);
  void Double(double value);
  void Text(std::string_view value);
  void Bytes(std::string_view value);
  // So many values follow, or pairs of a key and a value.
  void Array(size_t count);
  void Map(size_t count);
  void Extension(int8_t type, std::string_view value);
  // Local time is converted to UTC first.
  void Time(DateTime value);

  // The place behind what is written, or used since, with room for `size` bytes; and how far it was used.
  uint8_t* Room(size_t size) { return Room(at_, size); }
  uint8_t* Room(uint8_t* used, size_t size) {
    if (static_cast<size_t>(end_ - used) >= size) return used;
    at_ = used;
    Grow(size);
    return at_;
  }
  void Used(uint8_t* end) noexcept { at_ = end; }

 private:
  void Grow(size_t size);
  void Byte(uint8_t value);
  void Length(size_t length, int code);
  void Raw(std::string_view bytes);

  uint8_t *begin_ = nullptr, *at_ = nullptr, *end_ = nullptr;
};

// Reads from bytes that must outlive it. Throws FormatError if a value isn't of the wanted
// type, doesn't fit or is cut short.
class Reader {
 public:
  Reader(const void* data, size_t size) noexcept : begin_(static_cast<const uint8_t*>(data)), at_(begin_), end_(begin_ + size) {}
  explicit Reader(std::string_view bytes) noexcept : Reader(bytes.data(), bytes.size()) {}

  size_t Position() const noexcept { return static_cast<size_t>(at_ - begin_); }
  size_t Left() const noexcept { return static_cast<size_t>(end_ - at_); }

  // Whether a nil comes next; takes it if so.
  bool Nil();
  bool Bool();
  int64_t Int(int64_t min = INT64_MIN, int64_t max = INT64_MAX);
  uint64_t UInt(uint64_t max = UINT64_MAX);
  float Float();
  double Double();
  // These point into the bytes.
  std::string_view Text();
  std::string_view Bytes();
  // How many values, or pairs, follow; never more than the bytes left could hold.
  size_t Array();
  size_t Map();
  std::string_view Extension(int8_t& type);
  // As UTC.
  DateTime Time();
  // One whole value, however deep.
  void Skip();

 private:
  uint8_t Take();
  std::string_view Take(size_t size);
  uint64_t Number(size_t width);
  uint64_t Integer(bool& negative);
  [[noreturn]] static void Fail(Reader at, const char* wanted);

  const uint8_t *begin_, *at_, *end_;
};

// A record is an array of its fields, an absent value nil. Reading takes shorter
// arrays, whose missing fields become zero or absent, and skips what a longer one
// has too many. Nil for a value that can't be absent is an InvalidOperationError.
void Encode(Writer& writer, const Type& type, const void* value);
void Decode(Reader& reader, const Type& type, void* value);

template <class T>
void Encode(Writer& writer, const T& value) {
  Encode(writer, TypeOf<T>, &value);
}
template <class T>
std::string Encode(const T& value) {
  Writer writer;
  Encode(writer, TypeOf<T>, &value);
  return std::string(writer.view());
}
template <class T>
void Decode(Reader& reader, T& value) {
  Decode(reader, TypeOf<T>, &value);
}
// Bytes after the value are ignored.
template <class T>
void Decode(std::string_view bytes, T& value) {
  Reader reader(bytes);
  Decode(reader, TypeOf<T>, &value);
}

}  // namespace base::MsgPack

using namespace base;

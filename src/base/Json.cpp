/*
 * Turns values into JSON and back by walking their Type descriptions, and does the same for BSON
 * input and query strings. Writing recurses through Write, which appends to one string and tells
 * from its last character whether an object's next member needs a comma. Reading is driven by
 * nlohmann's SAX parser: Filler gets its events, keeps a stack of open lists and objects, and
 * stores values straight where they belong, so no document tree is built. A misfit throws
 * FormatError, unless Salvage gave Filler a list of faults. ToBson and Indented do build a tree,
 * as they know no Type.
 */
#include "base/Json.h"

#include <charconv>
#include <cmath>
#include <cstring>
#include <nlohmann/json.hpp>

#include "base/DateTime.h"
#include "base/Errors.h"
#include "base/Numbers.h"
#include "base/Text.h"

namespace base::Json {
namespace {

void WriteText(std::string& out, std::string_view text) {
  // The view from WellFormed may point into mended, so mended has to live as long as text is read.
  std::string mended;
  text = WellFormed(text, mended);
  out += '"';
  size_t done = 0;
  for (size_t i = 0; i < text.size(); ++i) {
    const auto c = static_cast<unsigned char>(text[i]);
    // Plain characters wait and are copied in one run when an escape or the end comes; done marks
    // where that run starts. Bytes from 0x80 on pass unchanged.
    if (c >= 0x20 && c != '"' && c != '\\') continue;
    out += text.substr(done, i - done);
    done = i + 1;
    out += '\\';
    if (c >= 0x20) {
      out += text[i];
    } else if (const size_t letter = std::string_view("\b\t\n\f\r").find(text[i]); letter != std::string_view::npos) {
      out += "btnfr"[letter];
    } else {
      out += "u00";
      // c is below 0x20 here, so the upper digit is 0 or 1: 0x1F ends up as u001F behind the
      // backslash.
      out += "01"[c >> 4];
      out += "0123456789ABCDEF"[c & 15];
    }
  }
  out += text.substr(done);
  out += '"';
}

void WriteWhole(std::string& out, Integer number) {
  char text[24];
  char* end = number.IsNegative ? std::to_chars(text, text + sizeof text, static_cast<int64_t>(number.Bits)).ptr
                                : std::to_chars(text, text + sizeof text, number.Bits).ptr;
  out.append(text, end);
}

// The shortest text that reads back as the same value, with a point in it.
template <class T>
void WriteReal(std::string& out, T value) {
  if (!std::isfinite(value)) return WriteText(out, value != value ? "NaN" : value > 0 ? "Infinity" : "-Infinity");
  const T size = std::abs(value);
  // Sizes from 0.00001 to below 1e15 are written out, others with an exponent, as in 1e+20. This
  // keeps the text well within 40 characters.
  const auto format = size == 0 || (size >= T(1e-5) && size < T(1e15)) ? std::chars_format::fixed : std::chars_format::scientific;
  char text[40];
  const std::string_view number(text, static_cast<size_t>(std::to_chars(text, text + sizeof text, value, format).ptr - text));
  out += number;
  // 1 becomes 1.0, while 0.5 and 1e+20 stay as they are.
  if (number.find_first_of(".e") == std::string_view::npos) out += ".0";
}

void Write(std::string& out, const Type& type, const void* value);

void WriteMembers(std::string& out, const std::vector<Field>& fields, const void* record) {
  for (const Field& field : fields) {
    // An opening brace at the end means that no member precedes this one. Values don't end with a
    // brace of that kind, so the same test joins the computed members to the fields.
    if (out.back() != '{') out += ',';
    out += '"';
    out += field.Name;
    out += "\":";
    Write(out, *field.Of, static_cast<const char*>(record) + field.Offset);
  }
}

void Write(std::string& out, const Type& type, const void* value) {
  if (IsInteger(type.Kind)) return WriteWhole(out, GetInteger(type.Kind, value));
  const Type::Contents contents = type.IsContainer() ? type.Get(value) : Type::Contents();
  if (contents.IsNull) {
    out += "null";
    return;
  }
  switch (type.Kind) {
    case Kind::Bool:
      out += *static_cast<const bool*>(value) ? "true" : "false";
      break;
    case Kind::Float:
      WriteReal(out, *static_cast<const float*>(value));
      break;
    case Kind::Double:
      WriteReal(out, *static_cast<const double*>(value));
      break;
    case Kind::Str:
      if (static_cast<const Str*>(value)->IsNull()) {
        out += "null";
      } else {
        WriteText(out, *static_cast<const Str*>(value));
      }
      break;
    case Kind::String:
      WriteText(out, *static_cast<const std::string*>(value));
      break;
    case Kind::DateTime:
      out += '"';
      AppendText(out, type, value);
      out += '"';
      break;
    case Kind::Nullable:
      Write(out, *type.Item, contents.First);
      break;
    case Kind::Bytes:
    case Kind::List:
      out += '[';
      for (size_t i = 0; i < contents.Size; ++i) {
        if (i > 0) out += ',';
        Write(out, *type.Item, static_cast<const char*>(contents.First) + i * type.ItemSize);
      }
      out += ']';
      break;
    case Kind::Map:
      out += '{';
      // ForEach has to give a key before its item, as the colon is written with the key. Names in
      // JSON must be texts, so a key of 5 becomes text first and is then quoted.
      type.ForEach(
          value,
          [&](const Type& type, const void* key) {
            if (out.back() != '{') out += ',';
            std::string text;
            AppendText(text, type, key);
            WriteText(out, text);
            out += ':';
          },
          [&](const Type& type, const void* item) { Write(out, type, item); });
      out += '}';
      break;
    case Kind::Record: {
      const RecordInfo& record = type.Record();
      out += '{';
      WriteMembers(out, record.Fields, value);
      WriteMembers(out, record.Computed, value);
      out += '}';
      break;
    }
    case Kind::Computed:
      type.Read(value, [&](const Type& type, const void* item) { Write(out, type, item); });
      break;
    default:
      out += "null";
  }
}

// Puts what the parser meets straight into its place.
class Filler final : public nlohmann::json_sax<nlohmann::json> {
 public:
  // With a list of faults it passes over what doesn't fit.
  Filler(const Type& type, void* value, std::vector<std::string>* faults = nullptr) : next_{&type, value}, faults_(faults) {}

  // The word goes along for a value that ends up inside a text, where it is copied as it stands.
  bool null() override { return Take({Token::Null, "null"}); }
  bool boolean(bool value) override { return Take({Token::Bool, value ? "true" : "false"}); }
  bool number_integer(int64_t value) override { return Take({Token::Whole, {}, {static_cast<uint64_t>(value), value < 0}}); }
  bool number_unsigned(uint64_t value) override { return Take({Token::Whole, {}, {value, false}}); }
  // The digits of the document go along, so that a text keeps 1.50 as 1.50.
  bool number_float(double value, const std::string& text) override { return Take({Token::Real, text, {}, value}); }
  bool string(std::string& value) override { return Take({Token::Text, value}); }
  bool binary(nlohmann::json::binary_t&) override { Fail("binary data"); }
  bool start_object(size_t) override { return Open('{'); }
  bool start_array(size_t) override { return Open('['); }
  bool end_object() override { return Close('}'); }
  bool end_array() override { return Close(']'); }

  bool key(std::string& name) override {
    if (textDepth_) {
      AddToText(Quoted(name) + ":");
      return true;
    }
    Level& level = levels_.back();
    // Cleared first: a name that isn't found then leaves a target without a type, and its value is
    // passed over.
    next_ = {};
    if (level.record) {
      if (const Field* field = level.record->Find(name, level.field)) {
        level.field = field;
        next_ = {field->Of, static_cast<char*>(level.place) + field->Offset};
      }
    } else if (level.type) {
      Try([&] {
        next_.place = level.type->Put(level.place, [&](const Type& type, void* key) { ReadText(type, key, name); });
        // Set after Put, so a key that can't be read leaves the type null and its value is dropped
        // with it.
        next_.type = level.type->Item;
      });
    }
    return true;
  }

  bool parse_error(size_t position, const std::string&, const nlohmann::json::exception&) override {
    throw FormatError("JSON: malformed at byte " + std::to_string(position));
  }

 private:
  // One plain value, with the parts filled that suit its kind; text is empty for whole numbers and
  // for reals from BSON. It views a string of the caller, so a token must not outlive the event.
  struct Token {
    enum { Null, Bool, Whole, Real, Text } kind;
    std::string_view text;  // as it stands in the document
    Integer whole{};
    double real{};
  };
  struct Target {
    const Type* type = nullptr;  // null for a value that nobody wants
    void* place = nullptr;
  };
  // An open list or object. With a null type its contents are skipped, but it still stands on the
  // stack, so that each closing bracket takes off its own level.
  struct Level : Target {
    const RecordInfo* record = nullptr;
    const Field* field = nullptr;  // the last one found
    size_t count = 0;              // of a list's items
  };

  [[noreturn]] void Fail(const char* what) const {
    // Joins the fields on the way down, so a member Name inside Owner gives "at Owner.Name". Lists
    // and maps have no field and add nothing.
    std::string where;
    for (const Level& level : levels_)
      if (level.field) where.append(".").append(level.field->Name);
    throw FormatError("JSON: no place for " + std::string(what) + (where.empty() ? "" : " at " + where.substr(1)));
  }

  // False: it didn't fit, and that is noted.
  template <class F>
  bool Try(const F& take) {
    if (!faults_) return take(), true;
    try {
      take();
      return true;
    } catch (const Error& error) {
      faults_->emplace_back(error.what());
      return false;
    }
  }
  // A list has no place for an item that can't be read.
  void TakeBack() {
    // Must run while the failed item is still the last one that Next made room for. In a record or
    // map the place stays, so nothing is taken back.
    if (levels_.empty() || !levels_.back().type || !IsList(*levels_.back().type)) return;
    Level& list = levels_.back();
    list.type->Resize(list.place, --list.count);
  }

  static std::string Quoted(std::string_view text) {
    std::string quoted;
    WriteText(quoted, text);
    return quoted;
  }
  void AddToText(std::string_view part) {
    // A comma is due unless something was just opened or named: in {"a":[1,2]} only the 2 gets
    // one. Close adds its brackets without this method.
    if (const char last = text_.empty() ? '[' : text_.back(); last != '[' && last != '{' && last != ':') text_ += ',';
    text_ += part;
  }

  static std::string TextOf(const Token& token) {
    std::string text(token.text);
    if (token.kind == Token::Whole) WriteWhole(text, token.whole);
    if (token.kind == Token::Real && text.empty()) WriteReal(text, token.real);  // BSON has none
    return text;
  }

  static bool IsList(const Type& type) { return type.Kind == Kind::List || type.Kind == Kind::Bytes; }
  // Where the next value goes.
  Target Next() {
    if (levels_.empty()) return next_;
    Level& list = levels_.back();
    if (!list.type) return {};
    if (!IsList(*list.type)) return next_;
    // Resize may move the items, so the place is worked out anew. It stays valid while a nested
    // item is filled, as this list grows again only after that one is closed.
    char* items = static_cast<char*>(list.type->Resize(list.place, list.count + 1));
    return {list.type->Item, items + list.count++ * list.type->ItemSize};
  }

  bool Take(const Token& token) {
    if (textDepth_) {
      AddToText(token.kind == Token::Text ? Quoted(token.text) : TextOf(token));
    } else if (const Target target = Next(); target.type && !Try([&] { Store(*target.type, target.place, token); })) {
      TakeBack();
    }
    return true;
  }

  void Store(const Type& type, void* place, const Token& token) {
    const bool isText = type.Kind == Kind::Str || type.Kind == Kind::String;
    if (type.Kind == Kind::Reserved) return;
    if (type.Kind == Kind::Computed) {
      // The callback brings the member's real type. Without Write it can't be set, and the value
      // is dropped.
      if (type.Write) type.Write(place, [&](const Type& type, void* place) { Store(type, place, token); });
    } else if (token.kind == Token::Null) {
      // Null empties texts and containers; a number has no state for it.
      if (!isText && !type.IsContainer()) Fail("null");
      type.Reset(place);
    } else if (type.Kind == Kind::Nullable) {
      Store(*type.Item, type.Resize(place, 1), token);
    } else if (type.IsContainer() || type.Record) {
      Fail("a plain value");
    } else if (token.kind == Token::Whole && type.Kind == Kind::Double) {
      *static_cast<double*>(place) =
          token.whole.IsNegative ? static_cast<double>(static_cast<int64_t>(token.whole.Bits)) : static_cast<double>(token.whole.Bits);
    } else if (token.kind == Token::Whole && IsInteger(type.Kind)) {
      if (!SetInteger(type.Kind, place, token.whole)) Fail("a number of this size");
    } else if (token.kind == Token::Real && type.Kind == Kind::Double) {
      *static_cast<double*>(place) = token.real;
    } else if (token.kind == Token::Real && IsInteger(type.Kind)) {
      // 3.0 passes as 3, 2.5 doesn't, and NaN fails as it differs from itself. From 2^63 on the
      // cast to int64_t would be undefined.
      if (token.real != std::trunc(token.real) || std::abs(token.real) >= 0x1p63) Fail("a fraction");
      Store(type, place, {Token::Whole, {}, {static_cast<uint64_t>(static_cast<int64_t>(token.real)), token.real < 0}});
    } else if (token.kind == Token::Text || token.kind == Token::Bool) {
      ReadText(type, place, token.text);
    } else {
      ReadText(type, place, TextOf(token));
    }
  }

  bool Open(char bracket) {
    if (textDepth_) {
      AddToText({&bracket, 1});
      if (++textDepth_ == MaxDepth) Fail("so deep a value");
      return true;
    }
    if (levels_.size() == MaxDepth) Fail("so deep a value");
    Level level{Next()};
    while (level.type && level.type->Kind == Kind::Nullable)
      static_cast<Target&>(level) = {level.type->Item, level.type->Resize(level.place, 1)};
    if (!level.type || level.type->Kind == Kind::Reserved || (level.type->Kind == Kind::Computed && !level.type->Write)) {
      level.type = nullptr;
    } else if (level.type->Kind == Kind::Str || level.type->Kind == Kind::String) {
      // From here the list or object is gathered as JSON text. No level is pushed; next_ keeps the
      // place of the text until Close, since key and Take leave it alone while textDepth_ is above
      // 0.
      textDepth_ = 1;
      text_ = bracket;
      next_ = level;
      return true;
    } else if (level.type->Kind == Kind::Record && bracket == '{') {
      level.record = &level.type->Record();
    } else if (bracket == '{' ? level.type->Kind == Kind::Map : IsList(*level.type)) {
      // Unlike a record, a list or map loses its old content. Resize to 0 then makes it empty
      // rather than absent, which is what [] means.
      level.type->Reset(level.place);
      level.type->Resize(level.place, 0);
    } else if (!Try([&] { Fail(bracket == '{' ? "an object" : "a list"); })) {
      // The failed level isn't pushed yet, so the back of levels_ is still the one that holds it.
      TakeBack();
      level.type = nullptr;
    }
    levels_.push_back(level);
    return true;
  }
  bool Close(char bracket) {
    if (!textDepth_) {
      levels_.pop_back();
      return true;
    }
    text_ += bracket;
    if (--textDepth_ == 0) ReadText(*next_.type, next_.place, text_);
    return true;
  }

  std::vector<Level> levels_;
  Target next_;  // in a list it is the next item instead
  // A list or object on its way into a text.
  std::string text_;
  size_t textDepth_ = 0;
  std::vector<std::string>* faults_;
};

void Fill(std::string_view input, nlohmann::json::input_format_t format, const Type& type, void* value) {
  Filler filler(type, value);
  // It reports malformed input to the filler, but a BSON text that is cut short only here.
  if (!nlohmann::json::sax_parse(input, &filler, format)) throw FormatError("JSON: cut short");
}

}  // namespace

std::string Encode(const Type& type, const void* value) {
  std::string out;
  Write(out, type, value);
  return out;
}

void Decode(std::string_view json, const Type& type, void* value) { Fill(json, nlohmann::json::input_format_t::json, type, value); }
std::vector<std::string> Salvage(std::string_view json, const Type& type, void* value) {
  std::vector<std::string> faults;
  Filler filler(type, value, &faults);
  try {
    if (!nlohmann::json::sax_parse(json, &filler)) faults.emplace_back("JSON: cut short");
  } catch (const Error& error) {
    // Malformed or too deeply nested input ends the reading here, and what was filled before stays
    // in value. Plain values that didn't fit were noted on the way and didn't stop it.
    faults.emplace_back(error.what());
  }
  return faults;
}
void DecodeBson(std::string_view bson, const Type& type, void* value) { Fill(bson, nlohmann::json::input_format_t::bson, type, value); }

std::string ToBson(std::string_view json) {
  std::string bson;
  // ordered_json keeps the members in their order. BSON needs an object at the top, so to_bson
  // throws for a list or a plain value.
  nlohmann::ordered_json::to_bson(nlohmann::ordered_json::parse(json), bson);
  return bson;
}
std::string Indented(std::string_view json) { return nlohmann::ordered_json::parse(json).dump(2); }

std::string PercentEncoded(std::string_view text) {
  std::string out;
  for (const char c : text) {
    const auto byte = static_cast<unsigned char>(c);
    // strchr also finds the zero that ends its string, so a zero byte has to be kept out first.
    if (std::isalnum(byte) || (c && std::strchr("-_.~", c))) {
      out += c;
    } else {
      out += {'%', "0123456789ABCDEF"[byte >> 4], "0123456789ABCDEF"[byte & 15]};
    }
  }
  return out;
}

std::string EncodeQuery(const Type& type, const void* record) {
  const RecordInfo& info = type.Record();
  std::string query;
  for (auto* fields : {&info.Fields, &info.Computed}) {
    for (const Field& field : *fields) {
      const void* value = static_cast<const char*>(record) + field.Offset;
      // Absent values give no part at all, while an empty text gives "name=".
      if (field.Kind == Kind::Str ? static_cast<const Str*>(value)->IsNull() : field.Of->IsContainer() && field.Of->Get(value).IsNull)
        continue;
      std::string text;
      AppendText(text, *field.Of, value);
      query += (query.empty() ? "" : "&") + PercentEncoded(field.Name) + "=" + PercentEncoded(text);
    }
  }
  return query;
}

void DecodeQuery(std::string_view query, const Type& type, void* record) {
  auto decoded = [](std::string_view text) {
    std::string out;
    for (size_t i = 0; i < text.size(); ++i) {
      unsigned byte = 0;
      // Both digits must be there and be hexadecimal, which from_chars shows by ending at i + 3.
      // Otherwise, as in "50%" or "%zz", the percent sign stays.
      if (text[i] == '%' && i + 2 < text.size() &&
          std::from_chars(text.data() + i + 1, text.data() + i + 3, byte, 16).ptr == text.data() + i + 3) {
        out += static_cast<char>(byte);
        i += 2;
      } else {
        out += text[i] == '+' ? ' ' : text[i];
      }
    }
    return out;
  };
  for (const std::string_view part : Split(query, '&', true)) {
    // Split at the first equals sign: "a=b=c" gives a and "b=c". Without one the whole part is the
    // name and the value is empty. Decoding comes after splitting, so %26 and %3D divide nothing.
    const size_t equals = std::min(part.find('='), part.size());
    const Field* field = type.Record().Find(decoded(part.substr(0, equals)));
    if (field) ReadText(*field->Of, static_cast<char*>(record) + field->Offset, decoded(part.substr(std::min(equals + 1, part.size()))));
  }
}

}  // namespace base::Json

/*
 * Builds each text by appending to one string. Write puts the braces round the items and ";"
 * between them, and the item's type picks the overload of Append that writes it; triples and map
 * entries hand their own parts on to further overloads and join them with ":". Lists of Str don't
 * pass through Write but through Join, with ",".
 */
#include "foundation/Util/StringFormatter.h"

#include <string>

#include "base/Numbers.h"
#include "base/Text.h"

namespace Util::StringFormatter {

namespace {

void Append(std::string& out, const Str& text) { out += text.view(); }
void Append(std::string& out, double number) { AppendG15(out, number); }
void Append(std::string& out, Vec2 vector) { out += vector.ToXmlString().view(); }
void Append(std::string& out, Vec3 vector) { out += vector.ToIESFormString().view(); }
template <class T>
void Append(std::string& out, Range<T> range) {
  out += range.ToString().view();
}
void Append(std::string& out, const StringTuple& triple) {
  for (const Str* item : {&triple.Item1, &triple.Item2, &triple.Item3}) {
    // Compares addresses, not contents, so equal items still get their ":" and an empty one keeps
    // its place: "a::c".
    if (item != &triple.Item1) out += ':';
    Append(out, *item);
  }
}
template <class V>
void Append(std::string& out, const std::pair<const Str, V>& entry) {
  Append(out, entry.first);
  out += ':';
  Append(out, entry.second);
}

template <class Items>
Str Write(const Items& items) {
  std::string out = "{";
  for (const auto& item : items) {
    // Longer than the "{" means that an item stands before this one.
    if (out.size() > 1) out += ';';
    Append(out, item);
  }
  return out += '}';
}

}  // namespace

Str ToStringList(std::span<const Str> items) { return "{" + Join(",", items) + "}"; }
Str ToStringList(std::span<const double> items) { return Write(items); }
Str ToStringList(std::span<const int32_t> items) { return Write(items); }
Str ToStringList(std::span<const Vec2> items) { return Write(items); }
Str ToStringList(std::span<const Vec3> items) { return Write(items); }
Str ToStringList(std::span<const Range<int32_t>> items) { return Write(items); }
Str ToStringList(std::span<const Range<double>> items) { return Write(items); }

Str ToIESFormString(const StringTuple& triple) {
  std::string out;
  Append(out, triple);
  return out;
}
Str ToIESFormStringList(std::span<const StringTuple> triples) { return Write(triples); }

Str ToIESFormString(const Dict<Str, Str>& map) { return Write(map); }
Str ToIESFormStringList(const Dict<Str, int32_t>& map) { return Write(map); }
Str ToIESFormStringList(const Dict<Str, double>& map) { return Write(map); }
Str ToIESFormStringList(const Dict<Str, Seq<Str>>& map) {
  // A vector of pairs, since a key can't repeat in a map. A key whose list is empty leaves no
  // entry.
  std::vector<std::pair<const Str, Str>> entries;
  for (const auto& [key, items] : map)
    for (const Str& item : items) entries.emplace_back(key, item);
  return Write(entries);
}

}  // namespace Util::StringFormatter

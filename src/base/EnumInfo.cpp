/*
 * Builds the table of an enumeration's names and values and searches it either way. The
 * constructor runs the listing as declarations, whose slots append their values through a
 * thread-local pointer, then takes the names from the listing's text and pairs the two by
 * position. Sorted indexes over the members, which themselves stay in declaration order, serve
 * both forms of Find, and Text and TryParse build on those.
 */
#include "base/EnumInfo.h"

#include <strings.h>

#include <algorithm>
#include <cctype>
#include <charconv>

#include "base/Errors.h"

namespace base {

namespace {

// Must be set before an EnumSlot is made, since its constructors append here; per thread, so that
// listings run at the same time don't mix.
thread_local std::vector<int64_t>* theValues;  // of the listing that is being run

constexpr std::string_view kBlanks = " \t\r\n\v\f";

int CompareIgnoringCase(std::string_view a, std::string_view b) {
  const int order = strncasecmp(a.data(), b.data(), std::min(a.size(), b.size()));
  return order ? order : a.size() < b.size() ? -1 : a.size() > b.size();
}

}  // namespace

// "A, B = 5, C" gives 0, 5 and 6.
EnumSlot::EnumSlot() noexcept : EnumSlot(theValues->empty() ? int64_t{0} : theValues->back() + 1) {}
// The other constructors delegate to this one, so each enumerator adds exactly one value, an alias
// too.
EnumSlot::EnumSlot(int64_t value) noexcept : value(value) { theValues->push_back(value); }

EnumInfo::EnumInfo(const char* name, const char* listing, void (*declare)()) : name_(Str::Immortal(name)) {
  std::vector<int64_t> values;
  theValues = &values;
  declare();
  members_.reserve(values.size());
  // Each member is an identifier up to the next comma outside brackets.
  int depth = 0;
  bool atStart = true;
  for (const char* at = listing; *at; ++at) {
    if (*at == '(') ++depth;
    if (*at == ')') --depth;
    if (*at == ',' && depth == 0) atStart = true;
    // Once its name is read, a member is skipped up to the next comma: in "A = 0, B" the "= 0" is
    // not taken for a name.
    if (!atStart || *at == ',' || kBlanks.find(*at) != kBlanks.npos) continue;
    const char* end = at;
    while (*end == '_' || std::isalnum(static_cast<unsigned char>(*end))) ++end;
    if (members_.size() == values.size()) throw InvalidOperationError("unreadable enumeration");
    members_.push_back({Str::Immortal({at, static_cast<size_t>(end - at)}), values[members_.size()]});
    atStart = false;
  }
  byValue_.resize(members_.size());
  for (uint32_t i = 0; i < byValue_.size(); ++i) byValue_[i] = i;
  byName_ = byValue_;
  // Stable, so that of equal values the one declared first stays in front, where Find's
  // lower_bound lands.
  std::stable_sort(byValue_.begin(), byValue_.end(), [&](auto a, auto b) { return members_[a].Value < members_[b].Value; });
  std::stable_sort(byName_.begin(), byName_.end(),
                   [&](auto a, auto b) { return CompareIgnoringCase(members_[a].Name, members_[b].Name) < 0; });
}

const EnumInfo::Member* EnumInfo::Find(int64_t value) const noexcept {
  auto at = std::lower_bound(byValue_.begin(), byValue_.end(), value, [&](auto i, int64_t v) { return members_[i].Value < v; });
  return at != byValue_.end() && members_[*at].Value == value ? &members_[*at] : nullptr;
}

const EnumInfo::Member* EnumInfo::Find(std::string_view name, bool ignoreCase) const noexcept {
  auto at = std::lower_bound(byName_.begin(), byName_.end(), name,
                             [&](auto i, std::string_view n) { return CompareIgnoringCase(members_[i].Name, n) < 0; });
  // Names that differ only in case lie side by side: an exact search walks through them, the other
  // takes the first.
  for (; at != byName_.end() && CompareIgnoringCase(members_[*at].Name, name) == 0; ++at)
    if (ignoreCase || members_[*at].Name == name) return &members_[*at];
  return nullptr;
}

Str EnumInfo::Text(int64_t value) const {
  if (const Member* member = Find(value)) return member->Name;
  char text[24];
  return std::string_view(text, static_cast<size_t>(std::to_chars(text, text + sizeof text, value).ptr - text));
}

bool EnumInfo::TryParse(std::string_view text, int64_t& value, bool ignoreCase) const noexcept {
  // For blank text npos is cut to the size here, and npos + 1 wraps to 0 below, so both steps
  // leave it empty.
  text.remove_prefix(std::min(text.find_first_not_of(kBlanks), text.size()));
  text = text.substr(0, text.find_last_not_of(kBlanks) + 1);
  if (const Member* member = Find(text, ignoreCase)) {
    value = member->Value;
    return true;
  }
  // from_chars accepts a minus sign but no plus.
  if (text.starts_with('+')) text.remove_prefix(1);
  int64_t number;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The whole text must be a number that fits, so "5x" fails and leaves value as it was. A number
  // that no member has is accepted.
  if (text.empty() || error != std::errc() || end != text.data() + text.size()) return false;
  value = number;
  return true;
}

}  // namespace base

/*
 * Reads and writes files and replays a parsed XML tree as a stream of start and end calls, also
 * for a text that breaks off or is malformed. The constructor brings the text to UTF-8 first, so
 * that the offsets pugixml gives are positions in source_. Walk, Line and With all rely on that
 * match. A parse error is only stored at first; Walk throws it after the calls for the part before
 * it.
 */
#include "data/IES/Xml/Document.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Text.h"

namespace IES::Xml {
namespace {

std::string AsUtf8(std::string_view text) {
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
  const bool isLittle = text.starts_with("\xFF\xFE"), isBig = text.starts_with("\xFE\xFF");
  if (!isLittle && !isBig) return std::string(text);
  std::u16string units;
  // Starts after the two bytes of the mark; a single byte left over at the end is dropped. In
  // little-endian order 41 00 gives 0x0041, in big-endian order 00 41 does.
  for (size_t i = 2; i + 1 < text.size(); i += 2) {
    const uint8_t first = text[i], second = text[i + 1];
    units += static_cast<char16_t>(isLittle ? first | second << 8 : first << 8 | second);
  }
  return ToUtf8(units);
}

// As much of it as tells which one it is.
std::string_view LineAround(std::string_view text, size_t at) {
  constexpr size_t kMost = 100;
  // Searching from at - 1 keeps a position on a line break with the line it ends. If no break is
  // found, npos + 1 wraps to 0, the start of the text.
  const size_t begin = at ? text.rfind('\n', at - 1) + 1 : 0;
  const std::string_view line = Trim(text.substr(begin, std::min(text.find('\n', at), text.size()) - begin));
  size_t end = std::min(line.size(), kMost);
  while (end < line.size() && (line[end] & 0xC0) == 0x80) --end;  // not within a letter
  return line.substr(0, end);
}

}  // namespace

std::string ReadFile(const Str& fileName) {
  std::ifstream file(fileName.c_str(), std::ios::binary);
  std::ostringstream text;
  // Streaming an empty file inserts nothing and sets the fail bit, so the peek is what lets an
  // empty file through as an empty text.
  if (!file || !(text << file.rdbuf() || file.peek() == EOF)) {
    throw Error(Format("Could not read file '{0}': {1}", fileName, std::strerror(errno)));
  }
  return std::move(text).str();
}

void WriteFile(const Str& fileName, std::string_view text) {
  const std::string draft = Format("{0}.tmp", fileName);
  std::ofstream file(draft, std::ios::binary);
  // The flush comes before the test, so that an error in writing the buffered rest is seen while
  // the old file is still untouched.
  if (!file.write(text.data(), static_cast<std::streamsize>(text.size())).flush()) {
    throw Error(Format("Could not write file '{0}': {1}", draft, std::strerror(errno)));
  }
  file.close();
  std::filesystem::rename(draft, fileName.view());
}

// The members are initialized in the order of their declaration, so source_ must stay declared
// before errorAt_, which takes its size.
Document::Document(std::string_view text) : source_(AsUtf8(text)), errorAt_(source_.size()) {
  const auto result = document_.load_buffer(source_.data(), source_.size(), pugi::parse_default, pugi::encoding_utf8);
  if (result) return;
  // With a wrong end tag, the text before it is valid, also if the error is that the text ends there.
  const bool isWrongEnd = result.status == pugi::status_end_element_mismatch;
  errorAt_ = std::min(static_cast<size_t>(std::max<ptrdiff_t>(result.offset, 0)) + isWrongEnd, source_.size());
  const auto line = 1 + std::count(source_.begin(), source_.begin() + static_cast<ptrdiff_t>(errorAt_), '\n');
  error_ = Format("{0} Line {1}: {2}", result.description(), line, LineAround(source_, errorAt_));
}

size_t Document::TagEnd(pugi::xml_node element) const {
  char quote = 0;
  size_t at = static_cast<size_t>(element.offset_debug());
  for (; at < source_.size(); ++at) {
    const char c = source_[at];
    // A bracket within quotes doesn't end the tag: in <a b="x>y"> the scan passes the first one.
    // Only the same kind of quote closes a value, so an apostrophe may stand within double quotes.
    if (quote ? c == quote : c == '"' || c == '\'') {
      quote = quote ? 0 : c;
    } else if (c == '>' && !quote) {
      break;
    }
  }
  return at;
}

void Document::Walk(const Func<void(pugi::xml_node)>& start, const Func<void(pugi::xml_node)>& end) const {
  size_t at = 0;  // the end of the last tag
  for (pugi::xml_node node = document_.first_child(); node;) {
    const bool isElement = node.type() == pugi::node_element;
    if (isElement) at = TagEnd(node);
    // An element with the error inside its start tag hasn't begun.
    if (isElement && at < errorAt_) start(node);
    if (node.first_child()) {
      node = node.first_child();
      continue;
    }
    while (node) {
      // For an element without children, at is still the end of its own start tag, so the
      // character before it tells <a/> from <a></a>, which look alike in the tree.
      const bool isSelfClosing = !node.first_child() && at > 0 && source_[at - 1] == '/';
      if (node.type() == pugi::node_element && !isSelfClosing) {
        if (!error_.IsNull()) {
          // The tree of a malformed text also holds elements that were never closed, so the end
          // tag is looked up in the source. In <a><a></a> the inner element finds the end tag at 6
          // and moves at to 7; the outer one finds none, and npos counts as beyond the error.
          at = source_.find(std::string("</") + node.name(), at);
          // Where one isn't closed, nor are those around it.
          if (at >= errorAt_) throw FormatError(error_);
          ++at;
        }
        end(node);
      }
      if (node.next_sibling()) {
        node = node.next_sibling();
        break;
      }
      node = node.parent();
    }
  }
  if (!error_.IsNull()) throw FormatError(error_);
}

int32_t Document::Line(pugi::xml_node element) {
  const ptrdiff_t at = element.offset_debug();
  // Counting goes on from the last position asked for; only a step backwards starts again at the
  // top.
  if (at < counted_) counted_ = 0, line_ = 1;
  line_ += static_cast<int32_t>(std::count(source_.begin() + counted_, source_.begin() + at, '\n'));
  counted_ = at;
  return line_;
}

std::string Document::With(pugi::xml_node element, std::string_view tag) const {
  const auto begin = static_cast<size_t>(element.offset_debug()) - 1;  // the name follows the bracket
  size_t end = TagEnd(element);
  // The closing "/>" or ">" is kept from the source, so the new tag brings its opening bracket but
  // not its end: <a b="1"/> with <a b="2" gives <a b="2"/>.
  if (source_[end - 1] == '/') --end;
  return std::string(source_).replace(begin, end - begin, tag);
}

Str Attribute(pugi::xml_node element, const char* name) {
  const pugi::xml_attribute attribute = element.attribute(name);
  return attribute ? Str(attribute.value()) : Str();
}

}  // namespace IES::Xml

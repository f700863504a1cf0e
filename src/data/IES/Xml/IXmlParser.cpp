/*
 * Finds the table files of a folder and hands each parsed table to a callback, and reads a table's
 * id without building the table. The parsing itself is left to the virtual ParseFromFile; the id
 * comes from a Document walk over the whole text.
 */
#include "data/IES/Xml/IXmlParser.h"

#include <algorithm>
#include <filesystem>
#include <vector>

#include "data/IES/IESCallback.h"
#include "data/IES/Xml/Document.h"

namespace IES::Xml {
namespace {

// `open` gives the text.
template <class Open>
Str ReadId(Open open) {
  Str id = "", element;
  try {
    const auto start = [&](pugi::xml_node node) {
      element = node.name();
      if (element == "idspace") id = Attribute(node, "id");
    };
    // The text is fetched inside the try, so a file that can't be read is reported like malformed
    // XML. An id found before the error is still returned.
    Document(open()).Walk(start, [](pugi::xml_node) {});
  } catch (const std::exception& failure) {
    IESCallback::Error("IES.Xml.IXmlParser", "element name : {0}\nattribute name : {1}\r\n{2}", element, "", failure.what());
  }
  return id;
}

// "*" stands for any text, "?" for one character.
bool Matches(std::string_view name, std::string_view pattern) {
  if (pattern.empty()) return name.empty();
  // The star first stands for nothing, then takes one character and tries again: for "a.xml" and
  // "*.xml" it takes the "a", and the rest matches.
  if (pattern[0] == '*') return Matches(name, pattern.substr(1)) || (!name.empty() && Matches(name.substr(1), pattern));
  return !name.empty() && (pattern[0] == '?' || pattern[0] == name[0]) && Matches(name.substr(1), pattern.substr(1));
}

}  // namespace

void IXmlParser::ParseFromDirectory(const Str& folder, std::string_view pattern, bool recursive,
                                    const Func<bool(const Ref<IESTable>&)>& each) {
  namespace fs = std::filesystem;
  if (!fs::is_directory(folder.view())) return;
  std::vector<std::string> files;
  for (fs::recursive_directory_iterator file(folder.view()), end; file != end; ++file) {
    // Must be repeated for each entry, as stepping the iterator turns recursion on again.
    if (!recursive) file.disable_recursion_pending();
    if (file->is_regular_file() && Matches(file->path().filename().string(), pattern)) files.push_back(file->path().string());
  }
  // The order of a directory listing is unspecified; sorting makes the tables come in the same
  // order on each run.
  std::sort(files.begin(), files.end());
  for (const std::string& file : files)
    if (!each(ParseFromFile(file))) return;
}

Str IXmlParser::ParseOnlyTableIdFromFile(const Str& fileName) {
  return ReadId([&] { return ReadFile(fileName); });
}
Str IXmlParser::ParseOnlyTableIdFromString(std::string_view text) {
  return ReadId([=] { return text; });
}

}  // namespace IES::Xml

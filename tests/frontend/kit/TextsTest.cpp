// The numbers of texts in the sources, and the game's table of texts.
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <pugixml.hpp>
#include <regex>
#include <set>

#include "base/Format.h"
#include "base/ProjectDir.h"

namespace {

namespace fs = std::filesystem;

const fs::path kSources = fs::path(ProjectDir) / "src" / "frontend",
               kTables = fs::path(ProjectDir) / "content/clientlib/load_when_boot/ies";

struct Row {
  std::string text;
  int count = 0;
};
std::map<int, Row> ReadTexts() {
  std::map<int, Row> texts;
  for (const auto& file : fs::recursive_directory_iterator(kTables)) {
    pugi::xml_document document;
    if (file.path().extension() != ".xml" || !document.load_file(file.path().c_str())) continue;
    for (const auto& row : document.select_nodes("/idspace[@id='TextDictionary']//class")) {
      Row& text = texts[row.node().attribute("ClassId").as_int()];
      text.text = row.node().attribute("Text").value();
      ++text.count;
    }
  }
  return texts;
}

size_t CountPlaces(const std::string& text) {
  static const std::regex place(R"(\{(\d+)[^}]*\})");
  std::set<std::string> places;
  for (std::sregex_iterator at(text.begin(), text.end(), place), end; at != end; ++at) places.insert((*at)[1]);
  return places.size();
}

// The arguments of a call, from behind its opening parenthesis on.
std::vector<std::string> Arguments(const std::string& source, size_t at) {
  std::vector<std::string> arguments(1);
  bool inText = false;
  for (int depth = 0; at < source.size(); ++at) {
    const char c = source[at];
    if (c == '"' && source[at - 1] != '\\') inText = !inText;
    if (!inText && c == ')' && depth == 0) break;
    if (!inText) depth += (c == '(' || c == '{' || c == '[') - (c == ')' || c == '}' || c == ']');
    if (!inText && c == ',' && depth == 0) {
      arguments.emplace_back();
    } else {
      arguments.back() += c;
    }
  }
  return arguments;
}

TEST(TextsTest, EachNumberInTheSourcesHasItsText) {
  const std::map<int, Row> texts = ReadTexts();
  std::string faults;
  for (const auto& [number, row] : texts)
    if (row.count > 1) faults += Format("{0} has {1} rows\n", number, row.count);

  int checked = 0;
  // Wherever a comment ends the line, what stands there isn't code.
  static const std::regex comment("//[^\n]*"), call(R"(\b(Text|TextOf|TextId)\()"), number(R"(^\s*(\d+)\s*$)"), listed(R"(,\s*(\d+)\s*\})");
  for (const auto& file : fs::recursive_directory_iterator(kSources)) {
    if (!file.is_regular_file()) continue;
    std::ifstream stream(file.path());
    const std::string source = std::regex_replace(std::string(std::istreambuf_iterator<char>(stream), {}), comment, "");
    // Without a count, the text may be filled elsewhere.
    const auto check = [&](const std::string& id, int arguments = -1) {
      ++checked;
      const auto row = texts.find(std::stoi(id));
      const std::string place = file.path().filename().string();
      if (row == texts.end()) {
        faults += Format("{0}: there is no text {1}\n", place, id);
      } else if (const int places = static_cast<int>(CountPlaces(row->second.text)); arguments >= 0 && places != arguments) {
        faults += Format("{0}: text {1} has {2} places for {3} arguments: {4}\n", place, id, places, arguments, row->second.text);
      }
    };
    for (std::sregex_iterator at(source.begin(), source.end(), call), end; at != end; ++at) {
      const std::vector<std::string> arguments = Arguments(source, static_cast<size_t>(at->position() + at->length()));
      std::smatch id;
      if ((*at)[1] != "TextOf") {
        if (std::regex_match(arguments[0], id, number)) check(id[1], (*at)[1] == "Text" ? static_cast<int>(arguments.size()) - 1 : -1);
        continue;
      }
      if (arguments.size() < 2) continue;
      for (std::sregex_iterator pair(arguments[1].begin(), arguments[1].end(), listed); pair != end; ++pair)
        if ((*pair)[1] != "0") check((*pair)[1], 0);
      if (arguments.size() > 2 && std::regex_match(arguments[2], id, number) && id[1] != "0") check(id[1], 0);
    }
  }
  EXPECT_EQ(faults, "");
  EXPECT_GT(checked, 50);
}

}  // namespace

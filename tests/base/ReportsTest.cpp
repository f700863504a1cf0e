// Whoever reads no Korean understands, too, what has gone wrong.
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <regex>
#include <string>

#include "base/Files.h"
#include "base/ProjectDir.h"
#include "base/Text.h"

namespace fs = std::filesystem;

TEST(Reports, HaveAnEnglishSentenceBesideAKoreanOne) {
  // In UTF-8 these lead bytes begin U+A000 to U+DFFF, where the Hangul syllables lie. The
  // parameter is unsigned because a plain char may be negative.
  const auto isKorean = [](unsigned char letter) { return letter >= 0xEA && letter <= 0xED; };
  const std::regex failure(R"((Error|Exception|Warn|Warning|Fatal|Rejected)\()"), sentence(R"("[^"]*[a-z']+ [a-z']+ [a-z']+)");
  int found = 0;
  for (const auto& entry : fs::recursive_directory_iterator(fs::path(ProjectDir) / "src")) {
    if (!entry.is_regular_file()) continue;
    const std::string code = ReadFile(entry.path().string());
    std::string statement;
    for (const std::string_view line : Split(code, '\n')) {
      statement += line;
      // Lines are gathered until one is empty or ends in a semicolon or brace, so a message spread
      // over several lines is judged as a whole.
      if (!line.empty() && line.find_last_of(";{}") != line.size() - 1) continue;
      if (std::ranges::any_of(statement, isKorean) && std::regex_search(statement, failure)) {
        ++found;
        EXPECT_TRUE(std::regex_search(statement, sentence)) << entry.path() << ": " << statement;
      }
      statement.clear();
    }
  }
  // Without this the test would pass unnoticed if the patterns matched nothing.
  EXPECT_GT(found, 50);
}

// The pages lead their readers to files that are there.
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <regex>
#include <string>
#include <vector>

#include "base/Files.h"
#include "base/ProjectDir.h"

namespace fs = std::filesystem;

// Collects the project's files first, then looks in each .md page among them for file names and
// expects every name to be the end of a collected path.
TEST(Pages, NameFilesThatExist) {
  std::vector<std::string> files;  // "/src/base/Str.h"
  for (const char* folder : {"apps", "benchmarks", "content", "src", "tests", "tools"})
    for (const auto& entry : fs::recursive_directory_iterator(fs::path(ProjectDir) / folder))
      if (entry.is_regular_file()) files.push_back("/" + entry.path().lexically_relative(ProjectDir).generic_string());
  // The top folder isn't walked itself, so its two pages are added by hand.
  for (const char* page : {"/README.md", "/ARCHITECTURE.md"}) files.push_back(page);

  // In `code` and as (links); "NAME.xml" and "<layer>/Name.cpp" are patterns.
  const std::regex name(R"([`(]([\w/-]*[\w-]\.(?:h|cpp|def|xml|json|md))[`)])");
  int found = 0;
  for (const std::string& page : files) {
    if (!page.ends_with(".md")) continue;
    const std::string text = ReadFile((std::string(ProjectDir) + page).c_str());
    for (std::sregex_iterator it(text.begin(), text.end(), name), end; it != end; ++it) {
      // The slash in front makes the match start at a whole name: "/Str.h" isn't satisfied by a
      // file like "/MyStr.h".
      const std::string wanted = "/" + (*it)[1].str();
      if (wanted.find("NAME") != wanted.npos) continue;
      ++found;
      EXPECT_TRUE(std::ranges::any_of(files, [&](const std::string& file) { return file.ends_with(wanted); })) << page << ": " << wanted;
    }
  }
  // Without this, a pattern that no longer matches anything would let the test pass.
  EXPECT_GT(found, 50);
}

// Keeps the layers apart, and tells which headers cost the build most.
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "base/ProjectDir.h"

namespace fs = std::filesystem;

namespace {

const std::vector<std::string> layers = {"base",     "foundation", "engine",   "data", "rules",  "wire",
                                         "services", "navigation", "behavior", "zone", "client", "frontend"};

std::string layerOf(const std::string& path) { return path.substr(0, path.find('/')); }

bool mayInclude(const std::string& from, const std::string& to) {
  auto place = [](const std::string& layer) { return std::find(layers.begin(), layers.end(), layer) - layers.begin(); };
  if (to == "engine" && from != "engine") return from == "frontend";
  return place(from) < std::ssize(layers) && place(to) <= place(from);
}

// What each file below src/ includes of the others, named from there.
std::map<std::string, std::vector<std::string>> readIncludes(const fs::path& root) {
  std::map<std::string, std::vector<std::string>> includes;
  for (const auto& entry : fs::recursive_directory_iterator(root)) {
    if (!entry.is_regular_file()) continue;
    auto& list = includes[entry.path().lexically_relative(root).generic_string()];
    std::ifstream file(entry.path());
    for (std::string line; std::getline(file, line);) {
      size_t start = line.find_first_not_of(" \t");
      if (start == line.npos || line[start] != '#' || line.find("include") == line.npos) continue;
      size_t open = line.find('"'), close = line.find('"', open + 1);
      if (open == line.npos || close == line.npos) continue;
      std::string name = line.substr(open + 1, close - open - 1);
      fs::path beside = entry.path().parent_path() / name;
      list.push_back(fs::exists(beside) ? beside.lexically_normal().lexically_relative(root).generic_string() : name);
    }
  }
  return includes;
}

}  // namespace

TEST(Layers, IncludesFollowTheirOrder) {
  EXPECT_TRUE(mayInclude("zone", "base"));
  EXPECT_FALSE(mayInclude("base", "zone"));
  EXPECT_FALSE(mayInclude("zone", "engine"));

  auto includes = readIncludes(fs::path(ProjectDir) / "src");
  ASSERT_FALSE(includes.empty());
  for (const auto& [file, list] : includes)
    for (const auto& included : list)
      EXPECT_TRUE(mayInclude(layerOf(file), layerOf(included))) << "src/" << file << " must not include " << included;
}

TEST(Layers, WidestHeaders) {
  auto includes = readIncludes(fs::path(ProjectDir) / "src");
  std::map<std::string, int> reach;
  int sources = 0;
  for (const auto& [file, list] : includes) {
    if (!file.ends_with(".cpp")) continue;
    ++sources;
    std::set<std::string> seen;
    std::vector<std::string> open = list;
    while (!open.empty()) {
      std::string header = open.back();
      open.pop_back();
      if (!seen.insert(header).second) continue;
      ++reach[header];
      if (auto it = includes.find(header); it != includes.end()) open.insert(open.end(), it->second.begin(), it->second.end());
    }
  }
  EXPECT_FALSE(reach.empty());

  std::vector<std::pair<int, std::string>> widest;
  for (const auto& [header, count] : reach) widest.emplace_back(-count, header);
  std::sort(widest.begin(), widest.end());
  widest.resize(std::min<size_t>(widest.size(), 10));
  std::printf("NOTE Headers that reach most of the %d source files:", sources);
  for (const auto& [count, header] : widest) std::printf(" %s %d", header.c_str(), -count);
  std::printf("\n");
}

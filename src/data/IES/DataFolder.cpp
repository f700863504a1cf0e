#include "data/IES/DataFolder.h"

#include <algorithm>

#include "data/IES/IESCallback.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/NameSource.h"

namespace IES {
namespace fs = std::filesystem;

namespace {

std::vector<fs::path> Sorted(auto&& entries, auto isWanted) {
  std::vector<fs::path> paths;
  for (const auto& entry : entries)
    if (isWanted(entry)) paths.push_back(entry.path());
  std::ranges::sort(paths);
  return paths;
}

// Of the tables read last.
fs::path& Root() {
  static auto& root = *new fs::path;
  return root;
}
// Rows name files without their folder and, mostly, without what stands behind the point.
const NameSource kFiles("file", [](std::string_view folder, std::string_view name) {
  if (Root().empty()) return true;
  const fs::path wanted(name);
  for (const fs::path& part : FoldersIn(Root()))
    for (const fs::path& place : {part / folder, part / "load_when_boot" / folder}) {
      if (!fs::is_directory(place)) continue;
      for (const auto& entry : fs::directory_iterator(place))
        if (entry.path().stem() == wanted.stem()) return true;
    }
  return false;
});

}  // namespace

std::vector<fs::path> XmlFilesBelow(const fs::path& folder) {
  if (!fs::is_directory(folder)) return {};
  return Sorted(fs::recursive_directory_iterator(folder),
                [](const auto& entry) { return entry.is_regular_file() && entry.path().extension() == ".xml"; });
}

std::vector<fs::path> FoldersIn(const fs::path& folder) {
  return Sorted(fs::directory_iterator(folder), [](const auto& entry) { return entry.is_directory(); });
}
void ParseTablesBelow(const fs::path& folder) {
  for (const fs::path& file : XmlFilesBelow(folder)) IESTableManager::Parse(file.string());
}
void CheckTables() {
  IESTableManager::ValidateCheck([](std::string_view fault) { IESCallback::Error("IESValidator", fault); }, {});
}
void ParseDataFolder(const Str& root) {
  Root() = std::string(root);
  for (const fs::path& part : FoldersIn(std::string(root))) ParseTablesBelow(part / "load_when_boot" / "ies");
  CheckTables();
}

}  // namespace IES

#include "data/IES/DataFolder.h"

#include <algorithm>

#include "data/IES/IESCallback.h"
#include "data/IES/IESTableManager.h"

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
  IESTableManager::ValidateCheck([](std::string_view refusal) { IESCallback::Error("IESValidator", refusal); }, {});
}
void ParseDataFolder(const Str& root) {
  for (const fs::path& part : FoldersIn(std::string(root))) ParseTablesBelow(part / "load_when_boot" / "ies");
  CheckTables();
}

}  // namespace IES

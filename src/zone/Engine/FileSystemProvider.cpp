/*
 * Resolves paths against a data root and returns a file's text or a sorted list of files. ReadFile
 * and GetFiles both go through GetAbsPath.
 */
#include "zone/Engine/FileSystemProvider.h"

#include <fnmatch.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

#include "foundation/Util/StreamUtil.h"

namespace fs = std::filesystem;

namespace ZoneServerLib::Modules::Basic {

// Made absolute once, so a later change of the working directory doesn't move the root.
FileSystemProvider::FileSystemProvider(std::string_view dataPath) : dataRoot_(fs::absolute(dataPath).lexically_normal().string()) {}

// With the root "/data", "a.xml" becomes "/data/a.xml", while an absolute "/tmp/a.xml" replaces
// the root and stays as it is.
Str FileSystemProvider::GetAbsPath(std::string_view relative) { return (fs::path(dataRoot_.view()) / relative).string(); }

Str FileSystemProvider::ReadFile(std::string_view relative) {
  std::ifstream file(GetAbsPath(relative).c_str());
  return file ? Str(Util::StreamUtil::StreamToText(file)) : Str();
}

Seq<Str> FileSystemProvider::GetFiles(std::string_view relative, std::string_view pattern, bool withSubfolders) {
  const std::string wanted(pattern);
  std::vector<std::string> files;
  const auto add = [&](const fs::directory_entry& entry) {
    // Only the file name is matched, and case counts: "*.xml" accepts "item.xml" but not
    // "item.XML".
    if (entry.is_regular_file() && fnmatch(wanted.c_str(), entry.path().filename().c_str(), 0) == 0) files.push_back(entry.path().string());
  };
  const fs::path folder = GetAbsPath(relative).c_str();
  // Both iterators throw if the folder doesn't exist, whereas ReadFile returns an absent text for
  // a missing file.
  if (withSubfolders) {
    for (auto& entry : fs::recursive_directory_iterator(folder)) add(entry);
  } else {
    for (auto& entry : fs::directory_iterator(folder)) add(entry);
  }
  std::sort(files.begin(), files.end());  // the same on every machine
  return Seq<Str>(files);
}

}  // namespace ZoneServerLib::Modules::Basic

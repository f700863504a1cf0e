// Watches folders for changed files and hands them over one by one, each once nobody else
// holds it open.
#pragma once

#include <deque>
#include <span>
#include <string>
#include <vector>

#include "base/Func.h"
#include "base/Str.h"

namespace Util {

namespace FileInfoExtensions {
// Whether another program, or another part of this one, has the file open; also true for a
// file that is missing. Throws InvalidOperationError when it may not be read.
bool IsFileLocked(const char* path);
}  // namespace FileInfoExtensions

class FileSystemWatcherGroup {
 public:
  // Gets each file's full path. If it throws, it gets that file again.
  Func<void(std::string_view path)> ResolveAction;

  FileSystemWatcherGroup() = default;
  FileSystemWatcherGroup(const FileSystemWatcherGroup&) = delete;
  ~FileSystemWatcherGroup() { Dispose(); }

  // `filter` may hold * and ?.
  void Init(std::span<const Str> folders, std::string_view filter = "*.xml", bool includeSubfolders = false);
  // Call it often, with the seconds since the last call: there is at most one file per 0.1 s.
  void OnUpdate(double step);
  void Dispose();

 private:
  bool Watch(const std::string& folder);
  void ReadChanges();

  int inotify_ = -1;
  std::string filter_;
  bool includeSubfolders_ = false;
  std::vector<std::pair<int, std::string>> folders_;  // by watch
  std::deque<std::string> changed_;
  double time_ = 0;
};

}  // namespace Util

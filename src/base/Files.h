// Whole files at once. Every error names its file.
#pragma once

#include <string>
#include <string_view>

namespace base {

std::string ReadFile(const std::string& path);
// Replaces the file in one step: whatever ends the program meanwhile leaves the old one. So does a failure of the machine,
// unless the file is written too often to wait for the disk.
void WriteFile(const std::string& path, std::string_view bytes, bool waitsForDisk = true);
// Keeps what can't be read as "NAME.bad", or "NAME.bad2" if there is one, so that it isn't overwritten. Returns the new name.
std::string SetAside(const std::string& path);

// Holds a file for one program at a time; Error if another one has it.
class FileLock {
 public:
  explicit FileLock(const std::string& path);
  FileLock(const FileLock&) = delete;
  ~FileLock();

 private:
  int file_;
};

}  // namespace base

using namespace base;

// The module that reads files below the data root. All paths are relative to it.
#pragma once

#include "base/Seq.h"
#include "base/Str.h"

namespace ZoneServerLib::Contracts {

class IFileSystemProvider {
 public:
  // The whole text, absent if there is no such file.
  virtual Str ReadFile(std::string_view relative) { return {}; }
  virtual Str GetAbsPath(std::string_view relative) { return {}; }
  // The files of a folder whose names match a pattern like "*.xml", with their absolute paths.
  virtual Seq<Str> GetFiles(std::string_view relative, std::string_view pattern, bool withSubfolders = true) { return {}; }

 protected:
  ~IFileSystemProvider() = default;
};

}  // namespace ZoneServerLib::Contracts

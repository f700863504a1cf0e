// Reads files below a data root.
#pragma once

#include "base/Seq.h"
#include "base/Str.h"
#include "zone/Contracts/IServerModule.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Modules::Basic {

class FileSystemProvider final : public IServerModule {
 public:
  explicit FileSystemProvider(std::string_view dataPath);

  // The whole text, absent if there is no such file.
  Str ReadFile(std::string_view relative);
  Str GetAbsPath(std::string_view relative);
  // The files of a folder whose names match a pattern like "*.xml", with their absolute paths.
  Seq<Str> GetFiles(std::string_view relative, std::string_view pattern, bool withSubfolders = true);

 private:
  const Str dataRoot_;
};

// A dedicated server's world name and the address that it listens to.
struct ConfigProvider final : IServerModule {
  const Str WorldName, Host;
  const int32_t Port;

  ConfigProvider(Str worldName, Str host, int32_t port) : WorldName(worldName), Host(host), Port(port) {}
};

}  // namespace ZoneServerLib::Modules::Basic

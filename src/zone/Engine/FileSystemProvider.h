// Reads files below a data root.
#pragma once

#include "zone/Contracts/IFileSystemProvider.h"
#include "zone/Contracts/IServerModule.h"

namespace ZoneServerLib::Modules::Basic {

class FileSystemProvider final : public IServerModule, public IFileSystemProvider {
 public:
  explicit FileSystemProvider(std::string_view dataPath);

  Str ReadFile(std::string_view relative) override;
  Str GetAbsPath(std::string_view relative) override;
  Seq<Str> GetFiles(std::string_view relative, std::string_view pattern, bool withSubfolders = true) override;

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

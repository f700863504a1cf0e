// Loads the data tables of a dedicated server from its data root, and reloads files
// that change while it runs. In the client, the program itself loads the tables.
#pragma once

#include <optional>

#include "base/Event.h"
#include "data/IES/ReportLog.h"
#include "foundation/Util/FileSystemWatcherGroup.h"
#include "zone/Contracts/IServerModule.h"

namespace ZoneServerLib::Modules::Basic {

class FileSystemIESProvider final : public IServerModule {
 public:
  explicit FileSystemIESProvider(bool autoReload = false) : autoReload_(autoReload) {}
  void OnAdded(GameEngine& engine) override;

  // The XML files below "load_when_boot/ies" in each folder of the root.
  void Load(FileSystemProvider& provider);
  void OnFileChanged(std::string_view fullPath);
  // Forgets all tables.
  void Clear();

 private:
  const bool autoReload_;
  Ptr<GameEngine> engine_;
  Util::FileSystemWatcherGroup watcher_;
  Subscription beforeInit_, afterUpdate_, closed_;
  std::optional<IES::ReportLog> reports_;
};

}  // namespace ZoneServerLib::Modules::Basic

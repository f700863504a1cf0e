/*
 * Fills the shared IES tables from XML files before the engine initializes and, if autoReload is
 * set, parses files again when they change. OnAdded only subscribes: BeforeInit runs Load,
 * AfterUpdate drives the watcher, and Closed disposes it.
 */
#include "zone/Engine/FileSystemIESProvider.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <vector>

#include "data/IES/DataFolder.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/FactionTable.h"
#include "rules/ServiceCommon/TableNames.h"
#include "zone/Engine/FileSystemProvider.h"
#include "zone/Engine/GameEngine.h"

namespace fs = std::filesystem;
using Action = IES::IESParseOptions::ResolveAction;

namespace ZoneServerLib::Modules::Basic {

void FileSystemIESProvider::OnAdded(GameEngine& engine) {
  engine_ = &engine;
  // The provider is looked up when the event fires, not here, so the two modules can be added in
  // either order.
  beforeInit_ = engine.BeforeInit.Subscribe([this] { Load(*engine_->ProbeForModule<FileSystemProvider>()); });
  if (autoReload_) afterUpdate_ = engine.AfterUpdate.Subscribe([this](double elapsed) { watcher_.OnUpdate(elapsed); });
  closed_ = engine.Closed.Subscribe([this] {
    watcher_.Dispose();
    engine_ = {};
  });
}

void FileSystemIESProvider::Load(FileSystemProvider& provider) {
  reports_.emplace();
  const auto start = std::chrono::steady_clock::now();
  std::vector<std::string> folders;
  for (auto& entry : fs::directory_iterator(provider.GetAbsPath("").c_str()))
    if (fs::is_directory(entry.path() / "load_when_boot/ies")) folders.push_back((entry.path() / "load_when_boot/ies").string());
  // Directory iteration has no fixed order. Sorting makes the files get parsed in the same order
  // at each start.
  std::sort(folders.begin(), folders.end());
  // These folders are absolute already. GetFiles joins them to the root, which leaves an absolute
  // path as it is.
  for (const std::string& folder : folders)
    for (const Str& file : provider.GetFiles(folder, "*.xml")) IES::IESTableManager::Parse(file, {.TableResolver = Action::Merge});

  IES::CheckTables();
  const std::chrono::duration<double, std::milli> elapsed = std::chrono::steady_clock::now() - start;

  for (const std::string_view table : ServiceCommon::IESNames::TableNamesUtil::GetTablesFromZone()) {
    // Skips virtual tables and names with "event_" anywhere in them. Another missing table is only
    // logged, and loading goes on.
    if (table.find("event_") != table.npos || ServiceCommon::IESNames::VirtualTableUtil::Contains(table) ||
        IES::IESTableManager::Contains(table))
      continue;
    Logger::Log::Error(
        "FileSystemIESProvider",
        "{0} 테이블이 존재하지 않습니다. TableNamesByZone 의 오탈자를 확인하거나 버전 관리 툴의 업데이트 상태나 테이블의 존재 "
        "유무를 담당자에게 확인해주세요. A zone wants this table, and no file has it.",
        table);
  }
  Logger::Log::Info("IESInit", "IESTable Load Elapsed Time : {0}", elapsed.count());
  Logger::Log::Info("IESInit", "IESTable Load Count : {0}", IES::IESTableManager::Tables().size());
  GameCommon::FactionTable::Reload();

  if (!autoReload_) return;
  // Set before Init starts the watch, so no change can arrive without a handler.
  watcher_.ResolveAction = [this](std::string_view path) { OnFileChanged(path); };
  const std::vector<Str> watched(folders.begin(), folders.end());
  watcher_.Init(watched, "*.xml", true);
}

void FileSystemIESProvider::OnFileChanged(std::string_view fullPath) {
  Logger::Log::Info("IES File Reload", "{0}", fs::path(fullPath).filename().string());
  // The file's content is already in the tables from an earlier parse, so unlike Load this also
  // passes Replace as the third option.
  IES::IESTableManager::Parse(fullPath, {Action::Merge, Action::Merge, Action::Replace});
  IES::CheckTables();
  // After Closed the engine is null: the tables are still refreshed, but nobody is notified.
  if (engine_) engine_->OnReloadXmlData(fullPath);
}

void FileSystemIESProvider::Clear() { IES::IESTableManager::Clear(); }

}  // namespace ZoneServerLib::Modules::Basic

#include "zone/Engine/GameEngine.h"

#include <filesystem>

#include "base/Format.h"
#include "base/Text.h"
#include "data/IES/GUID.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/FactionTable.h"
#include "rules/PureFormula/IESCache.h"
#include "rules/ServiceCommon/TextChecker.h"
#include "wire/Packet/PacketList.h"
#include "zone/Contracts/IConnectionProvider.h"
#include "zone/Contracts/IPersistencyProvider.h"
#include "zone/Contracts/IReportLogProvider.h"
#include "zone/Contracts/IScriptProvider.h"

namespace ZoneServerLib {

GameEngine::GameEngine(int32_t daemonId, const std::vector<std::shared_ptr<IServerModule>>& modules)
    : daemonId_(daemonId), modules_(*this) {
  Modules::PushAutoModules(modules_);
  for (auto& module : modules)
    if (module) modules_.Push(module);

  scripts_ = ProbeForModule<IScriptProvider>();
  persistency_ = ProbeForModule<IPersistencyProvider>();
  connections_ = ProbeForModule<IConnectionProvider>();
  reportLog_ = ProbeForModule<IReportLogProvider>();
}

void GameEngine::Init(uint16_t machineId) {
  BeforeInit();
  IES::GUIDGen::Init(machineId);
  Initializing();
  const auto table = IES::IESTableManager::GetTable;
  PureFormula::IESCache::Cache(table("Exp"), table("MaxLevelLimit"), table("Item"), table("CraftCategory"), table("CraftAcquisition"));
  ServiceCommon::TextChecker::Init(table("TextFilter"));
  AfterInit();
  PacketVersion = Format("{0}", Packet::PacketList::PacketHashCode);
}

void GameEngine::UpdateFrame(double elapsedTime) {
  try {
    RunFrame(elapsedTime);
  } catch (const std::exception& e) {
    Logger::Log::Error("GameEngine", "UpdateFrame occur exception.\n{0}", e.what());
  }
  ++UpdateCount;
}

void GameEngine::RunFrame(double elapsedTime) {
  BeforeUpdate(elapsedTime);
  timestamp_ += elapsedTime;
  PromiseTimer.Update(elapsedTime);
  if (persistency_)
    persistency_->PostUpdate();
  else
    WarnWithoutPersistency("ProcessDBPostUpdate");
  if (persistency_)
    persistency_->UpdateQueue(elapsedTime);
  else
    WarnWithoutPersistency("ProcessDBUpdate");
  messages_.Update();
  AfterUpdate(elapsedTime);
}

void GameEngine::WarnWithoutPersistency(std::string_view step) const {
  Logger::Log::Warn("GameEngine", "{0} - IPersistencyProvider를 제공하는 모듈이 없습니다.", step);
}

void GameEngine::Exit() {
  BeforeExit();
  persistency_->Exit();
  connections_->Exit();
  AfterExit();
  // Closed keeps its handlers for Dispose.
  const auto drop = [](auto&... events) { ((std::destroy_at(&events), std::construct_at(&events)), ...); };
  drop(BeforeInit, AfterInit, BeforeUpdate, AfterUpdate, OnZoneChannelListChanged, OnFieldObjectListChanged, OnPlayerEnter, BeforeExit,
       AfterExit);
}

void GameEngine::OnReloadXmlData(std::string_view fullPath) {
  if (EqualsIgnoreCase(std::filesystem::path(fullPath).stem().native(), "faction")) GameCommon::FactionTable::Reload();
}

void GameEngine::ProcessPostMapUpdate() {
  for (size_t i = 0; i < postMapUpdates_.size(); ++i) {
    const Func<void()> action = postMapUpdates_[i];
    action();
  }
  postMapUpdates_.clear();
}

void GameEngine::InvokeOnFieldObjectListChanged(int32_t classId, int32_t channel, std::optional<int32_t> removed,
                                                std::optional<int32_t> added) {
  if (!OnFieldObjectListChanged.IsUsed()) return;
  const auto list = [](std::optional<int32_t> handle) { return handle ? Seq<int32_t>{*handle} : Seq<int32_t>(); };
  OnFieldObjectListChanged(classId, channel, list(removed), list(added));
}

}  // namespace ZoneServerLib

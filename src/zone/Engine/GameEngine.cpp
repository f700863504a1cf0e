#include "zone/Engine/GameEngine.h"

#include <filesystem>

#include "base/Format.h"
#include "base/Text.h"
#include "data/IES/GUID.h"
#include "data/IES/IESTableManager.h"
#include "foundation/ChromeProfileAspect/ChromeProfileManager.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/FactionTable.h"
#include "rules/PureFormula/IESCache.h"
#include "rules/ServiceCommon/TextChecker.h"
#include "wire/Packet/Message/World.h"
#include "wire/Packet/PacketList.h"
#include "zone/Console/CommandHandler.h"
#include "zone/Console/GameQuery.h"
#include "zone/Contracts/IConnectionProvider.h"
#include "zone/Contracts/IPersistencyProvider.h"
#include "zone/Contracts/IScriptProvider.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/ClientManager.h"
#include "zone/Engine/ReportLogProvider.h"
#include "zone/Engine/UpdatePolicies.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Maps/FieldMapManager.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FieldObjectFactory.h"
#include "zone/Objects/FocSynchronize.h"
#include "zone/Objects/LookupModule.h"

namespace ZoneServerLib {

GameEngine::GameEngine(int32_t daemonId, const std::vector<std::shared_ptr<IServerModule>>& modules)
    : daemonId_(daemonId), modules_(*this), factory_(std::make_unique<ZoneServerLib::FieldObjectFactory>(*this)) {
  Modules::PushAutoModules(modules_);
  for (auto& module : modules)
    if (module) modules_.Push(module);

  lookup_ = ProbeForModule<Modules::LookupModule>();
  scripts_ = ProbeForModule<IScriptProvider>();
  persistency_ = ProbeForModule<IPersistencyProvider>();
  connections_ = ProbeForModule<IConnectionProvider>();
  reportLog_ = ProbeForModule<ReportLogger::TestMode::ReportLogProvider>();
  clients_ = std::make_unique<ClientManager>(ProbeForModule<Threading::IUpdatePolicy<ClientManager>>());
  maps_ =
      std::make_unique<ZoneServerLib::FieldMapManager>(*this, ProbeForModule<Threading::IUpdatePolicy<ZoneServerLib::FieldMapManager>>());
  console_ = std::make_unique<ZoneServerLib::CommandHandler>(*this, ProbeForModule<ICommandOutput>());
  query_ = std::make_unique<Accessibility::GameQuery>(*this);
}

GameEngine::~GameEngine() {
  // Pending timers hold objects and clients, which need the modules until their end.
  std::destroy_at(&PromiseTimer);
  std::construct_at(&PromiseTimer);
}

void GameEngine::Init(uint16_t machineId) {
  BeforeInit();
  IES::GUIDGen::Init(machineId);
  Initializing();
  AddCommands(*console_);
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
  const ChromeProfileAspect::ChromeProfileAttribute profile("GameEngine", "RunFrame");
  console_->ProcessInput();
  BeforeUpdate(elapsedTime);
  timestamp_ += elapsedTime;
  PromiseTimer.Update(elapsedTime);
  query_->Update();
  if (persistency_)
    persistency_->PostUpdate();
  else
    WarnWithoutPersistency("ProcessDBPostUpdate");
  clients_->Update(elapsedTime);
  maps_->Update(elapsedTime);
  if (persistency_)
    persistency_->UpdateQueue(elapsedTime);
  else
    WarnWithoutPersistency("ProcessDBUpdate");
  clients_->PostUpdate(elapsedTime);
  messages_.Update();
  AfterUpdate(elapsedTime);
}

void GameEngine::WarnWithoutPersistency(std::string_view step) const {
  Logger::Log::Warn("GameEngine", "{0} - IPersistencyProvider를 제공하는 모듈이 없습니다. No module stores anything.", step);
}

void GameEngine::Exit() {
  BeforeExit();
  Packet::Message::PKS_ZC_SERVER_EXIT exit;
  exit.reason = "서버 운영자가 서버를 종료했습니다.";
  clients_->Broadcast(exit);
  clients_->Clear();
  persistency_->Exit();
  connections_->Exit();
  AfterExit();
  // Closed isn't among them: Dispose still raises it.
  for (EventBase* event : std::initializer_list<EventBase*>{&BeforeInit, &AfterInit, &BeforeUpdate, &AfterUpdate, &OnZoneChannelListChanged,
                                                            &OnFieldObjectListChanged, &OnPlayerEnter, &BeforeExit, &AfterExit})
    event->Clear();
}

void GameEngine::OnReloadXmlData(std::string_view fullPath) {
  if (fullPath.find("load_when_boot/ies/zone_data") != fullPath.npos) maps_->OnReloadXmlData(fullPath);
  if (EqualsIgnoreCase(std::filesystem::path(fullPath).stem().native(), "faction")) GameCommon::FactionTable::Reload();
}

void GameEngine::ProcessPostMapUpdate() {
  for (size_t i = 0; i < postMapUpdates_.size(); ++i) {
    const Func<void()> action = postMapUpdates_[i];
    action();
  }
  postMapUpdates_.clear();
}

void GameEngine::ApplyFrameRate(int32_t fps) {
  const int32_t interval = fps < 10 ? 150 : 50;
  if (interval == std::exchange(msMoveSync_, interval)) return;
  for (const auto& client : clients_->Clients())
    if (const auto player = client->Player())
      if (auto sync = player->Synchronize()) sync->MsMoveSyncInterval = interval;
}

std::shared_ptr<FieldMap> GameEngine::GetFieldMap(int32_t zoneId, int32_t channelNo, bool createIfNeed) const {
  return createIfNeed ? maps_->GetOrInit(zoneId, channelNo) : maps_->TryGetByChannel(zoneId, channelNo);
}

void GameEngine::InvokeOnZoneChannelChanged() {
  if (!OnZoneChannelListChanged.IsUsed()) return;
  Seq<std::pair<int32_t, int32_t>> channels{empty};
  for (const auto& [code, map] : maps_->Maps()) channels.Add({map->ClassId(), map->ChannelId()});
  OnZoneChannelListChanged(channels);
}

void GameEngine::InvokeOnFieldObjectListChanged(int32_t classId, int32_t channel, const Seq<int32_t>& removed, const Seq<int32_t>& added) {
  OnFieldObjectListChanged(classId, channel, removed, added);
}

}  // namespace ZoneServerLib

#include "tests/support/Stage.h"

#include "base/Format.h"
#include "base/ProjectDir.h"
#include "base/Text.h"
#include "data/IES/DataFolder.h"
#include "data/IES/GUID.h"
#include "data/IES/IESObject.h"
#include "foundation/Util/Time.h"
#include "navigation/PathFinder/NavInfo.h"
#include "rules/GameCommon/FactionTable.h"
#include "tests/support/StandInModules.h"
#include "wire/Packet/PacketClass.h"
#include "wire/Packet/PacketList.h"
#include "wire/Packet/Serializer.h"
#include "zone/Engine/ClientSeqLog.h"
#include "zone/Objects/FieldObjectFactory.h"

using namespace ZoneServerLib;

namespace Tests {

namespace {

double appTime = 0;
double AppTime() { return appTime; }

struct NoPersistency : IServerModule, StandInPersistency {};

// The sample map without its monsters.
class EmptyMap final : public FieldMap {
 public:
  using FieldMap::FieldMap;
  Ptr<IESTable> GetGenTable() override { return nullptr; }
};

}  // namespace

ContentTables::ContentTables() {
  TableErrors errors;
  for (const auto& file : IES::XmlFilesBelow(std::string(ProjectDir) + "/content/shared_client_zone/load_when_boot/ies"))
    if (!IES::IESTableManager::Parse(file.string())) throw InvalidOperationError(Format("{0} can't be read", file.string()));
  if (!errors.Texts.empty()) throw InvalidOperationError(Join("\n", errors.Texts));
  GameCommon::FactionTable::Reload();
}

void FakeClient::SendPacket(const Packet::PKS_BASE& msg) {
  SendPacket(Packet::Serializer::Serialize(dynamic_cast<const void*>(&msg), typeid(msg)));
}

void FakeClient::SendPacket(const SocketLib::SocketData& data) {
  if (KeepsPackets) Received.push_back(Packet::Serializer::Parse(data.view(), *Packet::PacketList::Get(data.Msg())));
}

Stage::Stage(std::string_view zone, std::vector<std::shared_ptr<IServerModule>> modules)
    : Engine(0, (modules.push_back(std::make_shared<NoPersistency>()), modules)), clock_(DateTime(2024, 1, 1)) {
  Util::Time::AppTimeSource = Util::Time::BootTimeSource = AppTime;
  ClientSeqLog::Enable = false;
  Packet::MessagePack::PacketListInitializer::Init();
  Engine.Init(0);
  Map = MakeMap(zone);
}

Stage::~Stage() {
  for (const auto& client : clients_) client->Zone->Dispose();
  Map.reset();
  Util::Time::AppTimeSource = Util::Time::BootTimeSource = nullptr;
}

std::shared_ptr<FieldMap> Stage::MakeMap(std::string_view zone, int32_t channel, std::shared_ptr<const Meshwalk::TiledNavMesh> ground,
                                         int32_t agents) {
  const auto row = IES::IESTableManager::GetClass("Zone", zone);
  const auto mesh = Ref<PathFinder::NavInfo>::New();
  const auto file = Format("{0}/content/shared_client_zone/zone_navmesh/{1}.bytes", ProjectDir, row->GetString("Scene"));
  if (!(ground ? mesh->Initialize(ground, agents) : mesh->Initialize(file, agents))) throw InvalidOperationError("no mesh");
  auto map = std::make_shared<EmptyMap>(Engine, mesh, *row, channel);
  map->Init();
  return map;
}

std::shared_ptr<FieldObject> Stage::Make(std::string_view type, std::string_view className, Vec2 position) {
  const auto made =
      Engine.FieldObjectFactory().Create(type, IES::GUIDGroup::CreateHandleTemporary(), IES::IESTableManager::GetClass(type, className));
  auto fo = std::static_pointer_cast<FieldObject>(made);
  fo->SetPacketPropertyCategory(type);
  if (type == "PC") {
    // What its job would give it.
    fo->Set("JobMoveSpeed", 5000);
    fo->Set("JobAttackSpeed", 1000);
    fo->Set("JobMaxTargetRange", 10);
  }
  if (OnMade) OnMade(*fo);
  fo->Position(position);
  return fo;
}

FieldObject& Stage::Add(std::string_view type, std::string_view className, Vec2 position) {
  const auto fo = Make(type, className, position);
  Map->SendMsg(fo.get(), "_entering_map");
  Map->Add(*fo, nullptr);
  return *fo;
}

FakeClient& Stage::AddPlayer(Vec2 position, std::string_view className) {
  auto& client = *clients_.emplace_back(std::make_shared<FakeClient>());
  client.Zone = std::make_shared<Client>(Engine);
  client.Zone->Init(clients_.back());
  const auto player = Make("PC", className, position);
  player->Client(client.Zone.get());
  client.Zone->Player(player);
  Map->SendMsg(player.get(), "_entering_map");
  Map->Add(*player, nullptr);
  return client;
}

void Stage::KeepPackets(bool value) {
  for (const auto& client : clients_) client->KeepsPackets = value;
}

void Stage::Frame(double seconds) {
  appTime += seconds;
  clock_.Advance(TimeSpan::FromSeconds(seconds));
  Engine.UpdateFrame(seconds);
  Map->Update(seconds);
  Map->UpdateNavMesh(seconds);
}

void Stage::Run(double seconds, double frame) {
  for (double end = Map->Time_Total() + seconds; Map->Time_Total() + frame / 2 < end;) Frame(frame);
}

}  // namespace Tests

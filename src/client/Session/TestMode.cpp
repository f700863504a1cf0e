#include "client/Session/TestMode.h"

#include "client/Account/Character.h"
#include "client/Account/ItemInventory.h"
#include "client/Session/Globals.h"
#include "client/Session/Request.h"
#include "client/Session/ZoneConnections.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "wire/Packet/Message/World.h"
#include "zone/Contracts/ILocalServer.h"

namespace ClientLib {
namespace {

constexpr char kToken[] = "TestMode";  // requests need a token, but it isn't checked

void StartDungeon(Client& client, Ptr<IES::IESClass> preset) {
  const auto dungeon = IES::IESTableManager::GetClass("Dungeon", preset->GetStringOrDefault("DungeonName"));
  const auto zone = dungeon ? IES::IESTableManager::GetClass("Zone", dungeon->GetStringOrDefault("ZoneName")) : nullptr;
  if (!zone) return Logger::Log::Error("TestMode", "{0} names no dungeon with a zone.", preset->ClassName());
  ZoneConnections::CreatePrivateDungeon(client, dungeon->ClassName(), Format("0-{0}-1", zone->ClassId()), 1);
}

}  // namespace

void InitWebClient_TestMode(Client& client) {
  Globals::WaitQueueServiceUrl = "";
  client.InitWebClient("", "");
  client.IsTestMode(true);
  client.SetAccessToken(kToken);
}

void ReqEnterTestMode(Client& client) { SendRequest<Packet::Message::PKS_CZ_ENTER_TESTMODE>(client); }

void SetTestCharacterPreset(Client&, Ptr<IES::IESClass>) { throw InvalidCastError("The zone has no test interface."); }
void StartDungeonTest(Client& client, Ptr<IES::IESClass> preset) { SetTestCharacterPreset(client, preset); }
void StartTestDungeonByDungeonPreset(Client& client, Ptr<IES::IESClass> preset) {
  client.SetAccessToken(kToken);
  StartDungeon(client, preset);
}

Str FullDump(const Client& client) {
  const PacketCounts packets = CountPackets(client);
  return Format(
      "** Client **\nm_objList : {0}\nm_packets : {1}\nm_packetHandler : {2}\nItemInventory : {3}\nEquipSlots : {4}\n\n - FieldObject "
      "-\n{5}\n\n"
      " - IESTableManager - \n{6}\n",
      client.GetFieldObjectList().size(), packets.Waiting, packets.Handlers, client.ItemInventory->Count(),
      client.Character->EquipSlots().size(), client.Player ? client.Player->FullDump() : Str(""), IES::IESTableManager::FullDump());
}

}  // namespace ClientLib

// The zone's persistence as a module that stores nothing: it notes what it is asked, and
// the test answers.
#pragma once

#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Contracts/IPersistencyProvider.h"
#include "zone/Contracts/IServerModule.h"

struct FakeService : ZoneServerLib::IServerModule, ZoneServerLib::IPersistencyProvider, ZoneServerLib::IPersistencyClient {
  using PersistencyStatus = ZoneServerLib::PersistencyStatus;

  std::string Calls;
  PersistencyStatus State = PersistencyStatus::Ready;
  Promise<ZoneServerLib::Web::FamilyLoadToZone::Response> Family;
  Promise<ZoneServerLib::Web::EnterZoneByLastId::Response> LastZone;
  Promise<ZoneServerLib::Web::EnterZoneByChannelCode::Response> Channel;
  Promise<ZoneServerLib::Web::DungeonCreateStart::Response> Dungeon;

  // What was asked since the last call.
  std::string Take() { return std::exchange(Calls, ""); }

  // The module.
  Ptr<ZoneServerLib::IPersistencyClient> CreateClient(const Str&, const Str&, const Str&, const Str&,
                                                      const Func<void(const Str&)>&) override {
    State = PersistencyStatus::Ready;
    return this;
  }
  void PostUpdate() override {}
  void UpdateQueue(double) override {}
  void Exit() override { Calls += "exit "; }

  // The client.
  PersistencyStatus Status() override { return State; }
  void Status(PersistencyStatus value) override { State = value; }
  Promise<ZoneServerLib::Web::FamilyLoadToZone::Response> LoadFamilyInfo() override { return Family; }
  Promise<ZoneServerLib::Web::CharacterNotifyEntering::Response> NotifyEnteringChannel() override {
    Calls += "entering ";
    return Promise<ZoneServerLib::Web::CharacterNotifyEntering::Response>::Resolved({});
  }
  Promise<ZoneServerLib::Web::CharacterNotifyEnteringInstance::Response> NotifyEnteringInstance(int32_t dungeonId) override {
    Calls += Format("entering {0} ", dungeonId);
    return Promise<ZoneServerLib::Web::CharacterNotifyEnteringInstance::Response>::Resolved({"0-2001-5"});
  }
  Promise<> NotifyEnteredMap(const Str&, const Str& channelCode, int32_t, float, float,
                             ZoneServerLib::Web::CharacterNotifyEnteredMap::EnterMapType type, bool sameDaemon,
                             int32_t dungeonId) override {
    Calls += Format("entered {0} {1} {2} {3} ", channelCode, type, sameDaemon, dungeonId);
    return Promise<>::Resolved();
  }
  Promise<> NotifyLeaveWorld(int32_t) override {
    Calls += "left ";
    return Promise<>::Resolved();
  }
  Promise<> NotifyReturnBarrack() override {
    Calls += "barrack ";
    return Promise<>::Resolved();
  }
  Promise<ZoneServerLib::Web::EnterZoneByLastId::Response> CharEnterZoneByLastId() override {
    Calls += "last zone ";
    return LastZone;
  }
  Promise<ZoneServerLib::Web::EnterZoneByChannelCode::Response> CharEnterZoneByHandle(const Str&, const Str& channelCode, double,
                                                                                      double) override {
    Calls += Format("channel {0} ", channelCode);
    return Channel;
  }
  Promise<ZoneServerLib::Web::DungeonCreateStart::Response> DungeonCreate(int32_t dungeonId, bool, bool,
                                                                          const Seq<ZoneServerLib::Web::UserChoice>&) override {
    Calls += Format("dungeon {0} ", dungeonId);
    return Dungeon;
  }
};

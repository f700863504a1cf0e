// The zone's persistence as a module that stores nothing: it notes what it is asked, and
// the test answers.
#pragma once

#include "base/Format.h"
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

  Promise<ZoneServerLib::Web::RegularlyDungeonEnd::Response> Reward;
  Promise<ZoneServerLib::Web::RankingDungeonEnd::Response> RankReward;
  // Of hit points and places.
  bool Saves = true;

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
  Promise<ZoneServerLib::Web::RegularlyDungeonStart::Response> DungeonStart(int32_t dungeonId, int32_t, bool isHost, bool, bool,
                                                                            const Seq<ZoneServerLib::Web::UserChoice>&,
                                                                            const Ref<ZoneServerLib::Web::EquipFellow>&,
                                                                            const Ref<ZoneServerLib::Web::EquipVidaru>&) override {
    Calls += Format("start {0} {1} ", dungeonId, isHost);
    return Promise<ZoneServerLib::Web::RegularlyDungeonStart::Response>::Resolved({});
  }
  Promise<ZoneServerLib::Web::RegularlyDungeonEnd::Response> DungeonEnd(int32_t dungeonId, int32_t, double playTime, int8_t, int8_t,
                                                                        int32_t rewardRank, bool, int32_t, DateTime,
                                                                        const Seq<ZoneServerLib::Web::UserChoice>&,
                                                                        const Ref<ZoneServerLib::Web::EquipFellow>&,
                                                                        const Ref<ZoneServerLib::Web::EquipVidaru>&) override {
    Calls += Format("end {0} {1:0} {2} ", dungeonId, playTime, rewardRank);
    return Reward;
  }
  Promise<ZoneServerLib::Web::RegularlyDungeonFail::Response> DungeonFail(int32_t, int32_t, int32_t, DateTime, double,
                                                                          const Seq<ZoneServerLib::Web::UserChoice>&,
                                                                          ZoneServerLib::DungeonEndType endType,
                                                                          const Ref<ZoneServerLib::Web::EquipFellow>&,
                                                                          const Ref<ZoneServerLib::Web::EquipVidaru>&) override {
    Calls += Format("fail {0} ", endType);
    return Promise<ZoneServerLib::Web::RegularlyDungeonFail::Response>::Resolved({});
  }
  Promise<ZoneServerLib::Web::RankingDungeonStart::Response> RankingDungeonStart(int32_t dungeonId, int32_t, bool,
                                                                                 const Ref<ZoneServerLib::Web::EquipFellow>&,
                                                                                 const Ref<ZoneServerLib::Web::EquipVidaru>&) override {
    Calls += Format("start {0} ", dungeonId);
    return Promise<ZoneServerLib::Web::RankingDungeonStart::Response>::Resolved({true, 7});
  }
  Promise<ZoneServerLib::Web::RankingDungeonEnd::Response> RankingDungeonEnd(int32_t dungeonId, int32_t, double, int8_t, int8_t, int32_t,
                                                                             int32_t bossPoint, int32_t, DateTime,
                                                                             const Ref<ZoneServerLib::Web::EquipFellow>&,
                                                                             const Ref<ZoneServerLib::Web::EquipVidaru>&,
                                                                             int32_t seasonIndex) override {
    Calls += Format("end {0} {1} {2} ", dungeonId, bossPoint, seasonIndex);
    return RankReward;
  }
  Promise<ZoneServerLib::Web::QueryOnEndDungeonClearQuest::Response> OnEndDungeonClearQuest(int32_t) override {
    Calls += "quest ";
    return Promise<ZoneServerLib::Web::QueryOnEndDungeonClearQuest::Response>::Resolved({});
  }
  Promise<ZoneServerLib::Web::QueryUpdateCharacterHpMp::Response> UpdateCharacterHpMp(int32_t, int32_t) override {
    using Answer = Promise<ZoneServerLib::Web::QueryUpdateCharacterHpMp::Response>;
    return Saves ? Answer::Resolved({}) : Answer::Rejected(Error("no service"));
  }
  Promise<ZoneServerLib::Web::QueryUpdateCharacterLocation::Response> UpdateCharacterLocation(int32_t zoneId, float, float) override {
    using Answer = Promise<ZoneServerLib::Web::QueryUpdateCharacterLocation::Response>;
    Calls += Format("place {0} ", zoneId);
    return Saves ? Answer::Resolved({}) : Answer::Rejected(Error("no service"));
  }
};

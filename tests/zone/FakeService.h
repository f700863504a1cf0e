// A persistence module that stores nothing: it notes the requests, and
// the test answers.
#pragma once

#include "base/Format.h"
#include "tests/support/StandInModules.h"
#include "tests/zone/StandInClient.h"
#include "zone/Contracts/IServerModule.h"

// One object plays both the module and its client. The constructor registers a handler for each
// request type; most of them add a word with a trailing space to Calls, which a test compares
// through Take(). An answer is either nothing, a fixed response, one of the promises below, or a
// save result that follows Saves.
struct FakeService : ZoneServerLib::IServerModule, Tests::StandInPersistency, StandInClient {
  std::string Calls;
  // The handlers hand out these five promises as their answers, so a test decides through them
  // when and how such a request ends.
  Promise<ZoneServerLib::Web::FamilyLoadToZone::Response> Family;
  Promise<ZoneServerLib::Web::EnterZoneByLastId::Response> LastZone;
  Promise<ZoneServerLib::Web::EnterZoneByChannelCode::Response> Channel;
  Promise<ZoneServerLib::Web::DungeonCreateStart::Response> Dungeon;

  Promise<ZoneServerLib::Web::RegularlyDungeonEnd::Response> Reward;
  Promise<ZoneServerLib::Web::RankingDungeonEnd::Response> RankReward;
  // Whether saves of HP, MP and positions succeed.
  bool Saves = true;

  // The requests since the last call.
  std::string Take() { return std::exchange(Calls, ""); }

  // The module.
  Ptr<ZoneServerLib::IPersistencyClient> CreateClient(const Str&, const Str&, const Str&, const Str&,
                                                      const Func<void(const Str&)>&) override {
    // The client is ready at once, so no connection has to be played before the first request.
    State = PersistencyStatus::Ready;
    return this;
  }
  void Exit() override { Calls += "exit "; }

  // The parameter type of each lambda tells which request it answers. The lambdas hold this
  // object's address, so it must stay where it was built.
  FakeService() {
    namespace Web = ZoneServerLib::Web;
    // Loading a family leaves no note, unlike the other requests that a test answers, so it
    // doesn't show up in Take().
    On([this](const Web::FamilyLoadToZone&) { return Family; });
    On([this](const Web::LocalCharacterNotifyEnter&) { Calls += "entering "; });
    On([this](const Web::CharacterNotifyEnteringInstance& asked) {
      Calls += Format("entering {0} ", asked.DungeonId);
      // The answer is the same for every dungeon; only the note tells which one was asked for.
      return Web::CharacterNotifyEnteringInstance::Response{"0-2001-5"};
    });
    On([this](const Web::CharacterNotifyEnteredMap& asked) {
      Calls += Format("entered {0} {1} {2} {3} ", asked.ChannelCode, asked.Type, asked.SameDaemon, asked.DungeonId);
    });
    On([this](const Web::CharacterNotifyLeave&) {
      Calls += "left ";
      return Web::CharacterNotifyLeave::Response{true};
    });
    On([this](const Web::CharacterNotifyExit&) { Calls += "barrack "; });
    On([this](const Web::EnterZoneByLastId&) {
      Calls += "last zone ";
      return LastZone;
    });
    On([this](const Web::EnterZoneByChannelCode& asked) {
      Calls += Format("channel {0} ", asked.ChannelCode);
      return Channel;
    });
    On([this](const Web::DungeonCreateStart& asked) {
      Calls += Format("dungeon {0} ", asked.DungeonId);
      return Dungeon;
    });
    On([this](const Web::RegularlyDungeonStart& asked) { Calls += Format("start {0} {1} ", asked.DungeonClassId, asked.IsHost); });
    On([this](const Web::RegularlyDungeonEnd& asked) {
      // The play time is written without decimals, so that fractions of a second don't alter the
      // text.
      Calls += Format("end {0} {1:0} {2} ", asked.DungeonClassId, asked.PlayTime, asked.RewardRank);
      return Reward;
    });
    On([this](const Web::RegularlyDungeonFail& asked) { Calls += Format("fail {0} ", asked.EndType); });
    On([this](const Web::RankingDungeonStart& asked) {
      Calls += Format("start {0} ", asked.DungeonClassId);
      return Web::RankingDungeonStart::Response{true, 7};
    });
    On([this](const Web::RankingDungeonEnd& asked) {
      Calls += Format("end {0} {1} {2} ", asked.DungeonClassId, asked.BossPoint, asked.SeasonIndex);
      return RankReward;
    });
    On([this](const Web::QueryOnEndDungeonClearQuest&) { Calls += "quest "; });
    // These three saves are accepted without a note, so exact comparisons of Calls don't depend on
    // when they happen.
    On([](const Web::QuerySaveBuff&) {});
    On([](const Web::QuerySaveSkillCooldown&) {});
    On([](const Web::QuerySaveGroupItemCooldown&) {});
    // Saves of HP and MP leave no note but can fail, whereas a position is noted before its result
    // is chosen.
    On([this](const Web::QueryUpdateCharacterHpMp&) { return Saved(); });
    On([this](const Web::QueryUpdateCharacterLocation& asked) {
      Calls += Format("place {0} ", asked.MapId);
      return Saved();
    });
  }

 private:
  // Saves is read at each request, so a test can switch it between two of them.
  Promise<> Saved() const { return Saves ? Promise<>::Resolved() : Promise<>::Rejected(Error("no service")); }
};

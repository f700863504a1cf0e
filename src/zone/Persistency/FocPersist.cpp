/*
 * Keeps a player's experience, HP, MP and place in step with the web game service. Property events
 * mark experience, or HP and MP, as changed; two clocks in OnUpdate start a save of what is
 * marked, while the place is saved as the player enters or leaves a map. A save clears its mark
 * before it sends, so a change during the save marks it again. The answer for experience moves the
 * confirmed part from addedExp_ to OrgExp. SaveData runs all three kinds of save, after those of
 * experience, HP and MP that are under way.
 */
#include "zone/Persistency/FocPersist.h"

#include <cmath>

#include "base/Numbers.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/PureFormula/IESCache.h"
#include "rules/PureFormula/LocalRewardsLimitation.h"
#include "rules/PureFormula/Pure.h"
#include "rules/ServiceCommon/PropNames.h"
#include "rules/ServiceCommon/TableNames.h"
#include "services/WebGameService/Commands.h"
#include "services/WebGameService/Logging.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/FocLocalRewards.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Maps/FieldMap_Dungeon.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Persistency/Renew.h"

namespace ZoneServerLib::Components::Basic {

namespace Prop = ServiceCommon::IESNames::PropNames;
namespace TableNames = ServiceCommon::IESNames::TableNames;
using IES::IESTableManager::GetTable;
using Logger::Log::Debug;
using Logger::Log::Fatal;
using Logger::Log::Warn;

static constexpr std::string_view kLogger = "FocPersist";

// The callbacks of a save may run after the player has gone, so they hold a weak pointer to the
// player and ask it for the component, instead of keeping `this`.
auto FocPersist::Later() {
  return [player = Parent()->weak_from_this()]() -> Ptr<FocPersist> {
    const auto fo = player.lock();
    return fo ? fo->Persist() : nullptr;
  };
}

Ptr<IPersistencyClient> FocPersist::Service() const {
  const auto client = Parent() ? Parent()->Client() : nullptr;
  return client ? client->PersistencyClient() : nullptr;
}

// Experience.

void FocPersist::AddedExp(int64_t value) {
  // Set before the checks, because Exp() includes it. A negative value is logged but still kept.
  addedExp_ = value;
  if (value < 0) Debug(kLogger, "AddedExp is negative. {0}", value);
  if (Exp() < 0) Debug(kLogger, "AddedExp + OrgExp is negative. {0}, {1}", value, OrgExp);
}

void FocPersist::ShowExp() {
  // The mark expUpdated_ isn't set here: PropertyValueChanged sets it when it hears of a new value
  // of Exp.
  Parent()->Set(Prop::Exp, Exp());
  // Reads the level now: its change has many effects, which mustn't depend on when a formula reads it.
  Parent()->Level();
}

void FocPersist::SyncExpByWeb(int64_t value) {
  OrgExp = value;
  ShowExp();
}

void FocPersist::SyncExpByWeb(int64_t org, int64_t added) {
  // Example: OrgExp is 100 and 50 were sent, then 20 more came in, so addedExp_ is 70. The answer
  // (150, 50) leaves 20 added on top of 150, and the total stays 170. Without sync the passing
  // total of 120 doesn't reach the property.
  AddExpByZone(-added, false);
  SyncExpByWeb(org);
}

void FocPersist::AddExpByZone(int64_t addValue, bool sync) {
  AddedExp(addedExp_ + addValue);
  // Without sync the total isn't cut at the maximum either, and the caller has to see to the
  // property.
  if (!sync) return;
  const int64_t max = PureFormula::IESCache::Player().MaxExp;
  if (Exp() >= max) {
    // Example with a maximum of 1000: OrgExp 900 and 130 added make 1030, so the added part is cut
    // to 100. If OrgExp alone is at the maximum, the added part becomes 0 and the property stays
    // as it is.
    AddedExp(OrgExp < max ? max - OrgExp : 0);
    if (OrgExp >= max) return;
  }
  ShowExp();
}

void FocPersist::AddExpByHunt(int64_t from, int64_t to, int32_t) {
  auto rewards = Parent()->LocalRewards();
  // Unless the engine is local, `limits` is null and the gain isn't cut.
  const auto limits = GetEngine()->IsLocal() ? GetTable(TableNames::LocalRewards) : nullptr;
  if (rewards && limits) {
    to = PureFormula::LocalRewardsLimitation::ClampExp(*limits, *GetTable(TableNames::Exp), static_cast<int32_t>(from),
                                                       static_cast<int32_t>(to), rewards->Exp(), Parent()->Level(),
                                                       Parent()->TokenMulLocalRewardValue())
             .exp;
    rewards->AddExp(static_cast<int32_t>(to - from));
  }
  // `from` must be the present total. A gain worked out from another total is dropped with a
  // warning.
  if (from != Exp()) return Warn(kLogger, "Invalid FromExp");
  AddExpByZone(to - from, true);
}

Promise<> FocPersist::SaveCharacterExp() {
  if (!Parent() || !Parent()->Client()) return Promise<>::Rejected(NullError("m_parent"));
  const auto service = Service();
  // Returning here leaves expUpdated_ set, so a call after the running save, or once there is a
  // service, still finds the change.
  if (!service || expSave_.IsPending() || !expUpdated_) return Promise<>::Resolved();
  expUpdated_ = false;
  if (OrgExp >= PureFormula::IESCache::Player().MaxExp) {
    Warn(kLogger, "SaveCharacterExp - already max level");
    return Promise<>::Resolved();
  }
  if (addedExp_ == 0) return Promise<>::Resolved();
  if (Exp() < 0) {
    Fatal(kLogger, "SaveCharacterExp error - exp never native : {0}", Exp());
    return Promise<>::Resolved();
  }

  using Answer = Web::QueryUpdateCharacterExp::Response;
  const int32_t level = Parent()->Level();
  // The level that the confirmed experience alone gives. If that is 10 and the player is now at
  // 12, the command carries a gain of 2 levels and the level 12.
  const int32_t levelBefore = PureFormula::Pure::CalcLevel(GetTable(TableNames::Exp), OrgExp, "CharExp");
  // The command may wait in a queue before it goes out. This brings it up to date with what the
  // player has gained by then, and holds the player weakly because it may have gone.
  const auto renew = [owner = Parent()->weak_from_this()](Web::QueryUpdateCharacterExp& command) {
    constexpr char kName[] = "UpdateCharacterExp";
    const auto player = owner.lock();
    if (!player)
      return Logger::Log::Error("LocalPersistencyClient", "{0} - not found character. exp:{1}, level:{2}", kName, command.Exp,
                                command.Level);
    if (Persistency::Renew(command.Exp, player->Exp(), kName, "Exp")) command.AddExp = player->Exp() - player->OrgExp();
    // Example: built at level 11 with AddLevel 1 and renewed at level 12, the command gets 12 - 11
    // more, so AddLevel is 2.
    const int32_t before = command.Level;
    if (Persistency::Renew(command.Level, player->Level(), kName, "Level")) command.AddLevel += command.Level - before;
  };
  const auto later = Later();
  // Holds the promise of the whole chain, so the save is pending until its answer has been taken
  // in. A save started before that would send the same addedExp_ twice.
  return expSave_ = service->Send(Web::QueryUpdateCharacterExp{level - levelBefore, level, addedExp_, Exp()}, renew)
                        .Then(
                            [later](const Answer& answer) {
                              auto my = later();
                              if (!my) return;
                              if (!answer.Success) {
                                // addedExp_ still holds the whole gain, so setting the mark is
                                // enough for the next save to send it again.
                                my->expUpdated_ = true;
                                return;
                              }
                              // Experience gained meanwhile is kept.
                              my->SyncExpByWeb(answer.CurExp, answer.AddedExp);
                              if (auto rewards = my->Parent()->LocalRewards(); rewards && answer.LocalRewards)
                                rewards->Sync("Exp", *answer.LocalRewards, static_cast<int32_t>(my->Exp()));
                            },
                            [later](const std::exception&) {
                              if (auto my = later()) my->expUpdated_ = true;
                            });
}

// HP, MP and position.

Promise<> FocPersist::SaveCharacterHpMp(const char* caller) {
  if (!Parent() || !Parent()->Client()) return Promise<>::Rejected(NullError(Parent() ? "Client" : "m_parent"));
  const auto service = Service();
  if (!service || hpMpSave_.IsPending() || !hpMpUpdated_) return Promise<>::Resolved();
  hpMpUpdated_ = false;
  const int32_t hp = ToInt(Parent()->HP()), mp = Parent()->GetIntOrDefault(Prop::MP);
  // The mark tells of a change, not of a difference to the last save: HP that went from 500 to 400
  // and back sets it, but needs no command.
  if (hp == hp_ && mp == mp_) return Promise<>::Resolved();
  hp_ = hp;
  mp_ = mp;
  return hpMpSave_ = service->Send(Web::QueryUpdateCharacterHpMp{hp, mp})
                         .Then([] {},
                               [caller](const std::exception& error) {
                                 Logger::Log::Error(kLogger, "{0} error - {1}, caller : {2}", "SaveCharacterHpMp", error.what(), caller);
                               });
}

Promise<> FocPersist::SaveCharacterPosition() {
  const auto client = Parent() ? Parent()->Client() : nullptr;
  if (!client) return Promise<>::Rejected(NullError(Parent() ? "Client" : "m_parent"));
  // Comes before the look at the current map, so the end of a move can be saved even while the
  // player is on no map.
  if (client->LocationCached) return SavePosition(client->CachedMap, client->CachedPos, "SaveDestPosition");
  const auto map = Parent()->CurrentMap();
  // An instance zone isn't stored as the player's place; the last one saved stays.
  if (!map || map->IsInstanceZone()) return Promise<>::Resolved();
  return SavePosition(map->ClassId(), Parent()->Position(), "SaveCharacterPosition");
}

Promise<> FocPersist::SavePosition(int32_t mapId, Vec2 position, const char* caller) {
  // The place is kept and sent as float, so it is compared as float too. A move of 0.0005 counts
  // as standing still, one of 0.5 is sent.
  const auto isSame = [](float a, float b) { return std::abs(a - b) < 0.001f; };
  const auto x = static_cast<float>(position.X), y = static_cast<float>(position.Y);
  if (place_.mapId == mapId && isSame(place_.x, x) && isSame(place_.y, y)) return Promise<>::Resolved();
  // Set before the answer comes, so that a second call with the same place doesn't send it again
  // meanwhile.
  place_ = {mapId, x, y};
  const auto service = Service();
  if (!service) return Promise<>::Resolved();
  return service->Send(Web::QueryUpdateCharacterLocation{mapId, x, y})
      .Then([] {},
            [caller, later = Later()](const std::exception& error) {
              Logger::Log::Error(kLogger, "{0} - {1}", caller, error.what());
              if (auto my = later()) my->place_ = {};  // so that the next save has it again
            });
}

// Saving everything.

Promise<> FocPersist::SaveData() {
  // A save that is under way lacks the last changes, so another one follows it.
  const auto after = [this](const Promise<>& running, const Func<Promise<>(FocPersist&)>& save) {
    if (!running.IsPending()) return save(*this);
    // Uses Later and not `this`, because the player may go before the running save ends.
    return running.Then([later = Later(), save] {
      auto my = later();
      return my ? save(*my) : Promise<>::Resolved();
    });
  };
  // The position needs no waiting: SavePosition sends a new place even while an earlier one is
  // under way.
  return Promise<>::All({after(hpMpSave_, [](FocPersist& my) { return my.SaveCharacterHpMp("SaveData"); }),
                         after(expSave_, [](FocPersist& my) { return my.SaveCharacterExp(); }), SaveCharacterPosition()});
}

void FocPersist::OnAdded() {
  propertyChanges_ = Parent()->IES()->PropertyValueChanged().Subscribe(
      [this](Sym name, const IESProperty& from, const IESProperty& to) { PropertyValueChanged(name, from, to); });
}
// The handler holds `this`, so the subscription must end when the component is removed.
void FocPersist::OnRemoved() { propertyChanges_.End(); }

void FocPersist::OnUpdate(double elapsedTime) {
  const auto isDue = [elapsedTime](Util::Clock& clock) {
    if (!clock.Update(elapsedTime)) return false;
    clock.Reset();
    return true;
  };
  // Both clocks run on without a client. A save that falls due then is passed over, but its mark
  // stays for the next time.
  const bool isExpDue = isDue(expClock_), isHpMpDue = isDue(hpMpClock_);
  if (!Parent()->Client()) return;
  if (isExpDue) SaveCharacterExp();
  if (isHpMpDue) SaveCharacterHpMp("OnUpdate");
}

void FocPersist::OnReceiveMsg(Ptr<IMessageTarget>, std::string_view msgId, Ptr<MessageBase>) {
  if (msgId != ServerMsg::enteredMap && msgId != ServerMsg::leavingmap) return;
  const auto map = Parent()->CurrentMap();
  // SaveCharacterPosition would reject without a client. The check of the map also holds back a
  // cached destination while the player is in an instance zone.
  if (map && !map->IsInstanceZone() && Parent()->Client()) SaveCharacterPosition();
}

void FocPersist::PropertyValueChanged(Sym name, const IESProperty& from, const IESProperty& to) {
  if (from == to) return;
  // Uses |= so that a change of another property doesn't wipe a mark that still waits for its
  // save.
  expUpdated_ |= name == Prop::Exp;
  hpMpUpdated_ |= name == Prop::HP || name == Prop::MP;
  // Only the step from alive to dead counts: 5 to 0 is logged, 0 to -3 isn't. While one log is
  // being sent, another death isn't logged.
  if (name == Prop::HP && from.GetInt() >= 1 && to.GetInt() <= 0 && !deathLog_.IsPending()) LogDeath();
}

void FocPersist::LogDeath() {
  const auto service = Service();
  if (!service) return;
  Web::PlayerDeadLogging log;
  const auto map = Parent()->CurrentMap();
  // The dungeon and the killer are filled in only where there is one; otherwise the log keeps its
  // defaults.
  if (const auto dungeon = map ? map->AsDungeonMap() : nullptr)
    if (const auto row = dungeon->DungeonClass()) log.DungeonId = row->ClassId();
  if (auto battle = Parent()->Battle())
    if (const auto killer = battle->Killer()) log.Killer = killer->IES()->IdSpace();
  log.X = static_cast<float>(Parent()->Position().X);
  log.Y = static_cast<float>(Parent()->Position().Y);
  // Kept for the IsPending check in PropertyValueChanged. A failed log is dropped, as nothing
  // depends on it.
  deathLog_ = service->Send(log).Catch([] {});
}

}  // namespace ZoneServerLib::Components::Basic

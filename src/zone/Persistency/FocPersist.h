// The state of a player that the web game service has confirmed, and the saves of all changes
// since: experience, HP and MP, and where the player is.
#pragma once

#include "base/Event.h"
#include "base/Promise.h"
#include "base/Sym.h"
#include "foundation/Util/Clock.h"
#include "foundation/Util/Vec2.h"
#include "zone/Contracts/ILeaveWorldProcess.h"
#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocPersist : public FOComponent, public ILeaveWorldProcess {
 public:
  // Experience: the part that the service has confirmed, and the part gained here since. The property "Exp" is their sum.
  int64_t OrgExp = 0;
  int64_t AddedExp() const { return addedExp_; }
  void AddedExp(int64_t value);
  int64_t Exp() const { return OrgExp + addedExp_; }
  // Takes over the service's total; `added` is the part of it that was gained here.
  void SyncExpByWeb(int64_t value);
  void SyncExpByWeb(int64_t org, int64_t added);
  // Adds experience up to the highest level. `sync` also sets the property.
  void AddExpByZone(int64_t addValue, bool sync);
  // In the client the limits of local rewards cut the gain.
  void AddExpByHunt(int64_t from, int64_t to, int32_t added);

  // Each settles when its save is done or there is nothing to save. While a save is under way another one of its kind waits
  // for its end.
  Promise<> SaveCharacterExp();
  Promise<> SaveCharacterHpMp(const char* caller);
  Promise<> SaveCharacterPosition();
  // Saves the place that the client has cached for the end of a move.
  Promise<> SaveDest() { return SaveCharacterPosition(); }
  // Saves everything, also changes since a save that is under way.
  Promise<> SaveData() override;

  void OnAdded() override;
  void OnRemoved() override;
  void OnUpdate(double elapsedTime) override;
  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;

 private:
  // A function that gives this component, or null once the player has gone.
  auto Later();
  void ShowExp();
  // The service; null without a connection.
  Ptr<IPersistencyClient> Service() const;
  Promise<> SavePosition(int32_t mapId, Vec2 position, const char* caller);
  void PropertyValueChanged(Sym name, const IESProperty& from, const IESProperty& to);
  void LogDeath();

  int64_t addedExp_ = 0;
  bool expUpdated_ = false, hpMpUpdated_ = false;
  Promise<> expSave_ = Promise<>::Resolved(), hpMpSave_ = Promise<>::Resolved(), deathLog_ = Promise<>::Resolved();
  Util::Clock expClock_{30}, hpMpClock_{30};
  // The values of the last save.
  struct {
    int32_t mapId = 0;
    float x = 0, y = 0;
  } place_;
  int32_t hp_ = 0, mp_ = 0;
  Subscription propertyChanges_;
};

}  // namespace ZoneServerLib::Components::Basic

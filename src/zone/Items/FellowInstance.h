// A fellow of the family. At most one is summoned: then a character on the player's map
// stands for it, it gains experience and loses stamina.
#pragma once

#include <memory>
#include <optional>

#include "base/Promise.h"
#include "data/IES/MessageTarget.h"
#include "foundation/Util/Clock.h"
#include "services/WebGameService/Fwd.h"
#include "wire/Packet/Message/Partner.h"
#include "zone/Fwd.h"
#include "zone/Items/AwaitsWeb.h"
#include "zone/Items/PossessionBonus.h"

namespace ZoneServerLib::NonFieldObject {

class FellowInstance final : public IMessageTarget, public AwaitsWeb {
 public:
  using FellowData = WebGameService::Contracts::FellowData;
  using FellowInfo = Packet::Message::PKS_ZC_FAMILY_FELLOWS::FellowInfo;

  // The kinds of requests about the fellow that are under way, one bit for each.
  uint32_t Requests = 0;

  FellowInstance(FocFamilyFellowInventory& inventory, IESClass& row, const FellowData& data);
  ~FellowInstance();

  // The experience that the service has confirmed, and the experience gained since.
  int32_t Exp() { return orgExp_ + addedExp_; }
  int32_t AddedExp() const { return addedExp_; }
  int32_t PrevExp() const { return prevExp_; }
  int32_t Level() { return level_; }
  int32_t Rank() { return rank_; }
  int32_t Stamina() const { return stamina_; }
  bool Equipped() const { return equipped_; }
  // The handle of its character; 0 if it isn't summoned.
  int32_t FOHandle() const { return foHandle_; }

  // Whether its possession options apply to the player.
  bool ApplyPossesss() { return applyPossesss_; }
  void AddOption(std::string_view optionName, double value) { possessOptions_[Sym(optionName)] = value; }
  const PossessionBonus::Options& PossessOptions() const { return possessOptions_; }

  // The packet entry for the client; later changes are counted from here.
  FellowInfo PacketInfo();
  bool PacketUpdate() const { return packetUpdate_; }

  // Takes over the service's total, which includes `saved` of the experience gained here.
  void SyncExpByWeb(int32_t exp, int32_t saved = 0);
  void OnAddExp(int32_t addExp, std::string_view caller);
  void RankUp(int32_t rank);
  // Takes over the service's number, which doesn't include the stamina spent here since.
  void SyncStaminaByWeb(int32_t stamina) { Stamina(stamina - spentStamina_); }
  int32_t SpentStamina() const { return spentStamina_; }
  void StaminaSaved(int32_t spent) { spentStamina_ -= spent; }

  // Its character is on the map now. Without `startStaminaClock` the clock runs on.
  void Equip(int32_t foHandle, bool startStaminaClock, int32_t mulConsumeFellowStamina);
  void Unequip();
  // For the summoned fellow.
  bool IsSaveDue(double elapsedTime) { return saveClock_.Update(elapsedTime); }
  // Returns whether it has lost a point of stamina.
  bool LoseStamina(double elapsedTime);

  bool IsAsking() const { return last_.IsPending(); }
  // Sends a request after all earlier ones are answered, because requests carry totals. The function returns a promise.
  template <class Request>
  Promise<> InTurn(Request request) {
    const Promise<> done = last_.Then(request);
    last_ = done.Catch([](const std::exception&) {});
    return done;
  }

 private:
  void Changed();
  template <class T>
  void Assign(T& member, T value) {
    if (std::exchange(member, value) != value) Changed();
  }
  void Stamina(int32_t value);
  void LevelUp();

  FocFamilyFellowInventory& inventory_;
  int32_t level_ = 0, rank_, stamina_ = 0, foHandle_ = 0;
  int32_t orgExp_ = 0, addedExp_ = 0, prevExp_ = 0, spentStamina_ = 0;
  bool equipped_ = false, packetUpdate_ = false;
  const bool locked_, applyPossesss_;
  PossessionBonus::Options possessOptions_;
  Util::Clock saveClock_{5};
  std::optional<Util::Clock> staminaClock_;
  std::unique_ptr<Contracts::Script::IFellowScript> script_;
  Promise<> last_ = Promise<>::Resolved();
};

}  // namespace ZoneServerLib::NonFieldObject

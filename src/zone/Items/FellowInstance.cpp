/*
 * Keeps a fellow's experience, rank, stamina and equipped state, and hands changes on to its
 * inventory and to the character that the inventory finds for it, if there is one. Experience has
 * two parts: the amount the service knows, and what was gained here and is not yet saved. OnAddExp
 * raises the second part, SyncExpByWeb replaces the first and takes the saved share off the
 * second, and both end in LevelUp.
 */
#include "zone/Items/FellowInstance.h"

#include <algorithm>

#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/PureFormula/IESCache.h"
#include "rules/PureFormula/Pure.h"
#include "rules/ServiceCommon/PropNames.h"
#include "services/WebGameService/Partners.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Scripting/IFellowScript.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/FocFamilyFellowInventory.h"
#include "zone/Items/FocFellow.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripting/ScriptProxy.h"

namespace ZoneServerLib::NonFieldObject {

using namespace ServiceCommon::IESNames;

static const Sym kStamina{"Stamina"};

FellowInstance::FellowInstance(FocFamilyFellowInventory& inventory, IESClass& row, const FellowData& data)
    : inventory_(inventory),
      rank_(data.Rank),
      stamina_(data.Stamina),
      locked_(data.Locked),
      applyPossesss_(PossessionBonus::Counts(row, "FellowPossession")) {
  IES(Ref<IESObject>::New(&row));
  // This already calls the inventory, through LevelUp and Changed, before the script exists.
  SyncExpByWeb(static_cast<int32_t>(data.Exp));
  if (const Str script = row.GetStringOrDefault(PropNames::Script); !script.empty())
    script_ = Scripting::NewScript<Script::IFellowScript>(*inventory.GetEngine(), script);
  if (!script_) return;
  script_->Self(this);
  script_->OnPossess();
}
FellowInstance::~FellowInstance() = default;

void FellowInstance::Changed() {
  packetUpdate_ = true;
  inventory_.FellowChanged();
}

FellowInstance::FellowInfo FellowInstance::PacketInfo() {
  // Building the info counts as telling the client, so the mark is taken off until the next
  // change.
  packetUpdate_ = false;
  return {ClassId(), rank_, Exp(), level_, stamina_, locked_, equipped_, foHandle_};
}

// Experience.

void FellowInstance::SyncExpByWeb(int32_t exp, int32_t saved) {
  prevExp_ = Exp();
  orgExp_ = exp;
  // With 100 known to the service and 30 added here, a save of 20 comes back as 120 and leaves 10
  // added: the sum stays 130, and gains made during the request are not lost.
  addedExp_ -= saved;
  LevelUp();
}

void FellowInstance::OnAddExp(int32_t addExp, std::string_view caller) {
  if (!equipped_) return;
  if (addExp < 1)
    return Logger::Log::Fatal(Format("{0}:{1}", "FellowInstance", ClassId()), "{0} fatal - addExp always positive : {1}", caller, addExp);
  const int32_t most = PureFormula::IESCache::Fellow().MaxExp;
  // At the maximum nothing can be added, and a gain still waiting is dropped.
  if (orgExp_ >= most) {
    addedExp_ = 0;
    return;
  }
  prevExp_ = Exp();
  // Summed in 64 bits, so that a large gain cannot overflow, and capped at the room left. With a
  // maximum of 1000, 990 known and 5 added, a gain of 20 gives 10 and not 25.
  addedExp_ = static_cast<int32_t>(std::min<int64_t>(int64_t{addedExp_} + addExp, most - orgExp_));
  LevelUp();
}

void FellowInstance::LevelUp() {
  Set(PropNames::Exp, Exp());
  Changed();
  const int32_t level = PureFormula::Pure::CalcLevel(IES::IESTableManager::GetTable("Exp"), Exp(), "FellowExp");
  // The character hears of it only when the level differs; the property and the update mark above
  // are set each time.
  if (std::exchange(level_, level) == level) return;
  if (const auto character = inventory_.CharacterOf(*this)) character->Fellow()->LevelUp(level);
}

void FellowInstance::RankUp(int32_t rank) {
  if (std::exchange(rank_, rank) == rank) return;
  Changed();
  if (const auto character = inventory_.CharacterOf(*this)) {
    character->Fellow()->RankUp(rank);
    character->RecalcByQueue({ScriptMsg::recalcStat});
  }
  // The same hook as at creation, run again now that the new rank is in place, whether or not a
  // character has the fellow.
  if (script_) script_->OnPossess();
}

// While it is summoned.

void FellowInstance::Stamina(int32_t value) {
  // Never below 0. The character gets a copy of the result as a property of his own.
  Assign(stamina_, std::max(value, 0));
  if (const auto character = inventory_.CharacterOf(*this)) character->Set(kStamina, stamina_);
}

bool FellowInstance::LoseStamina(double elapsedTime) {
  // Without a clock, that is unless Equip started one, no stamina is lost.
  if (!staminaClock_ || !staminaClock_->Update(elapsedTime)) return false;
  if (stamina_ > 0) {
    // Counts only the points lost here, not what other callers set through Stamina.
    ++spentStamina_;
    Stamina(stamina_ - 1);
  }
  // True means that the clock was due, even if no stamina was left to lose.
  return true;
}

void FellowInstance::Equip(int32_t foHandle, bool startStaminaClock, int32_t mulConsumeFellowStamina) {
  Assign(equipped_, true);
  Assign(foHandle_, foHandle);
  // A multiplier below 1 counts as 1: a ConsumeStamina of 10 gives the clock 10 with a multiplier
  // of 0 and 30 with one of 3. Starting replaces a clock that is already there.
  if (startStaminaClock) staminaClock_.emplace(GetIntOrDefault("ConsumeStamina") * double(std::max(mulConsumeFellowStamina, 1)));
}
void FellowInstance::Unequip() {
  // Ends the loss of stamina until the next Equip that asks for a clock.
  staminaClock_.reset();
  saveClock_.Reset();
  Assign(equipped_, false);
  Assign(foHandle_, 0);
}

}  // namespace ZoneServerLib::NonFieldObject

// The scripts of companions, fellows and family items.
#include <algorithm>

#include "base/Numbers.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "rules/PureFormula/Availability.h"
#include "services/WebGameService/Partners.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/ItemCp.h"
#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Scripting/ICompanionScript.h"
#include "zone/Contracts/Scripting/IFamilyItemScript.h"
#include "zone/Contracts/Scripting/IFellowScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Items/CompanionInstance.h"
#include "zone/Items/FamilyItem.h"
#include "zone/Items/FellowInstance.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Scripting::Partners {
namespace {

using Logger::Log::Error;

// The companion's buff is on its owner while the companion is out or ridden.
struct CompanionBase : ICompanionScript {
  void OnLoadCompleted() override { CompanionCP::Bind(*Self()->IES()); }
  void OnEnterMap() override { AddBuffOnOwner(); }
  void OnLeftMap() override { RemoveBuffOnOwner(); }
  void OnSpawn() override {
    Logger::Log::Info("CompanionBase", "{0} - {1}", "OnSpawn", Self()->ClassName());
    AddBuffOnOwner();
  }
  void OnDespawn() override {
    using WebGameService::Contracts::Models::ECompanionStatus;
    // While the owner rides on the companion the buff stays.
    if (Self()->Status() != static_cast<int32_t>(ECompanionStatus::Ride)) RemoveBuffOnOwner();
  }
  void OnRide() override { AddBuffOnOwner(); }
  void OnRideOff() override { RemoveBuffOnOwner(); }
  void OnLevelUp() override {
    const auto owner = Self()->Owner();
    if (!owner) return;
    ChangeBuffMessage message;
    message.Level = Self()->Level();
    owner->ApplyBuffs(owner, ApplyMsg::LevelUpCompanion, &message);
  }

 private:
  Str BuffName() const { return Self()->GetStringOrDefault("AddBuffName"); }
  void AddBuffOnOwner() const {
    const auto owner = Self()->Owner();
    if (!owner || BuffName().empty()) return;
    BuffHelper::AddWithApply(Self(), owner, BuffName(),
                             {.buffLevel = std::max(Self()->GetIntOrDefault("Level"), 1),
                              .applyType = "Force",
                              .casterLevel = owner->Level(),
                              .casterHandle = owner->Handle()});
  }
  void RemoveBuffOnOwner() const {
    if (!BuffName().empty()) BuffHelper::TryRemove(Self()->Owner(), BuffName());
  }
};
SCRIPT(CompanionBase);

struct FellowBaseScript : Contracts::Script::IFellowScript {
  void OnPossess() override {
    constexpr std::string_view kLogger = "FellowBaseScript", kPerRank = "PossessOptionPerRank";
    if (!Self()->ApplyPossesss()) return;
    const auto options = GetStringIntDictionary(*Self(), "PossessOption");
    const auto perRank = GetStringArray(*Self(), kPerRank);
    if (options.size() != perRank.size()) return Error(kLogger, "PossessOption & PossessOptionPerRank must be always same count");
    size_t i = 0;
    for (const auto& [name, base] : options) {
      const Str& text = perRank[i++];
      int32_t value = 0;
      if (!TryParse(text, value)) Error(kLogger, "{0} must be always number - fellow:{1}, value:{2}", kPerRank, Self()->ClassId(), text);
      Self()->AddOption(name, base + value * Self()->Rank());
    }
  }
};
SCRIPT(FellowBaseScript);

// Some rows name a buff for the user.
struct FamilyItemScript : IFamilyItemScript {
  bool OnPreUse() override {
    const auto owner = Self()->Owner();
    if (!owner) return false;
    if (!GivesBuff()) return true;
    const Str name = Self()->GetStringOrDefault("Buff");
    const auto buff = name.empty() ? nullptr : IES::IESTableManager::GetClass("Buff", name);
    return buff && !owner->HasBuffGroup(buff->GetStringOrDefault("BuffGroup"));
  }
  void OnUse() override {
    const auto owner = Self()->Owner();
    if (!owner || !PureFormula::FamilyItemUtil::AbleToUse(*Self()) || !GivesBuff()) return;
    const Str name = Self()->GetStringOrDefault("Buff");
    if (!name.empty()) BuffHelper::AddWithApply(owner, name, {.buffLevel = Self()->GetIntOrDefault("BuffLevel", 1), .applyType = "Force"});
  }

 private:
  bool GivesBuff() const { return Self()->GetStringOrDefault("ConsumeType") == "Buff"; }
};
SCRIPT(FamilyItemScript);

}  // namespace
}  // namespace ZoneServerLib::Scripting::Partners

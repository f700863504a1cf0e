// Plants and ores, and the items that they give to collectors.
#include "base/Errors.h"
#include "base/OrderedMap.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "rules/PureFormula/LocalRewardsLimitation.h"
#include "zone/Combat/DependencyGraphs.h"
#include "zone/Combat/FieldCharCp.h"
#include "zone/Contracts/DropGenerator.h"
#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Contracts/Scripting/ICollectingResourceScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/FocLocalRewards.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripting/FieldMapExtensions.h"

namespace ZoneServerLib::Scripting::CollectingResource {

using IES::IESTableManager::GetClass;

struct CollectingResourceBase : ICollectingResourceScript {
  using ICollectingResourceScript::Owner;
  // Keeps Self, the typed pointer that the other methods use, in step with the owner. An owner of
  // another type throws before anything is stored, and null clears both.
  void Owner(Ptr<IMessageTarget> value) override {
    auto* object = dynamic_cast<FieldObject*>(value.get());
    if (value && !object) throw InvalidCastError();
    ICollectingResourceScript::Owner(value);
    Self = object;
  }

  void OnInitialize() override {
    Self->Set("HP", 1);
    Self->IES()->AddCP("MaxHP", FieldCharCp::Find("MaxHP"));
    using namespace Kv7::CP::DependencyGraphs;
    Install(*Self->IES(), CollectingResource_inner(), CollectingResource_child());
    Self->SetPacketPropertyCategory("CollectingResource");
  }

  void OnReward(Ptr<FieldObject> killer) override {
    const char* column = Self->GetEngine()->IsLocal() ? "DropItem_Local" : "DropItem";
    // A resource without the column gives nothing, and the kill message isn't sent either.
    if (!Self->ContainsKey(column)) return;
    FieldMapExtensions::SetSPKCount(*Self->CurrentMap(), *Self);
    // The resource's engine chooses the column, but the killer's engine decides whether the limits
    // of local rewards apply. Null means no limits.
    Give(*killer, DrawItems(column, killer->GetEngine()->IsLocal() ? killer->LocalRewards() : nullptr));
    killer->SendCollectionResourceKillMessage();
  }

 protected:
  Ptr<FieldObject> Self;

 private:
  // Chances are in 1/10000. Items for which `caps`, the limits of local rewards, leave nothing aren't drawn.
  Seq<Str> DrawItems(const char* column, Ptr<FocLocalRewards> caps) {
    Seq<Str> drawn{empty};
    for (const auto& [name, chance] : IES::GetStringIntDictionary(*Self, column)) {
      if (caps) {
        const auto item = GetClass("Item", name);
        // With limits in force, an item whose row isn't found is skipped as well.
        if (!item || caps->GetLeftValue(PureFormula::LocalRewardsLimitation::GetItemType(*item)) == 0) continue;
      }
      // Each item gets its own draw, so one kill may give several items or none. A chance of 2500
      // succeeds for the numbers 0 to 2499, a quarter of the range.
      if (DropGenerator::RangeInt(0, 10000) < chance) drawn.Add(name);
    }
    return drawn;
  }
  void Give(FieldObject& collector, const Seq<Str>& drawn) {
    SendRewardMessage message;
    message.Items = Dict<int32_t, int32_t>(empty);
    // Only items that were really created enter the message, each with an amount of 1 under its
    // ClassId.
    for (const Str& name : drawn)
      if (collector.CreateItemByHuntAndCollect(name, Self->Position(), false, 1)) message.Items.Set(GetClass("Item", name)->ClassId(), 1);
    // If nothing was drawn or created, the collector gets no reward message.
    if (!message.Items.empty()) collector.SendRewardMessage(Self->Handle(), &message);
  }
};

SCRIPT(CollectingResourceBase);
// The empty bodies are enough, as herbs and ores differ only in the data of their objects, which
// the base reads.
SCRIPT_CLASS(CollectingResourceBase, Resource_Herb) {};
SCRIPT_CLASS(CollectingResourceBase, Resource_Mine) {};

}  // namespace ZoneServerLib::Scripting::CollectingResource

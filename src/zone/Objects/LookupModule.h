// Tables that the zone makes once from the data: which properties are sent to whom,
// which messages can start which quests, whose sight depends on quests.
#pragma once

#include "base/Event.h"
#include "base/OrderedMap.h"
#include "base/Seq.h"
#include "base/Sym.h"
#include "rules/GameCommon/Fwd.h"
#include "zone/Contracts/IServerModule.h"
#include "zone/Objects/Fwd.h"

namespace ZoneServerLib::Components::Quest {
class SubQuestEventChecker;
}

namespace ZoneServerLib::Modules {

class LookupModule final : public IServerModule {
 public:
  // In the order in which they were listed.
  using PropertyIds = OrderedMap<Sym, GameCommon::EPropId>;

  void OnAdded(IGameEngine& engine) override;
  // Once, when the data tables are there.
  void Initialize();

  // Those that achievements watch.
  const Seq<Str>& GetCharProperties_FocAchievement() const { return charProperties_; }
  // Of a category of objects; empty for an unknown one.
  const PropertyIds& GetBroadcastPacketProperties_FocSynchronize(std::string_view category) const;
  const PropertyIds& GetClientSyncPacketProperties_FocSynchronize(std::string_view category) const;
  // Of what a sync cache stands for; null for an unknown key.
  Ptr<const PropertyIds> GetSyncProperties(std::string_view lookUpKey) const;

  // Fills the list with the quests that the message makes ready to start.
  void TryGetStartableSubQuests(Components::Quest::SubQuestEventChecker& checker, std::string_view msgId, Ptr<MessageBase> msgBody,
                                Seq<int32_t>& quests) const;
  // Null if no quest waits for it.
  Str GetTriggerType(std::string_view msgId) const;
  // Whether the object is there for everybody, whatever quests they have done.
  bool IsConstVisibleObject(std::string_view idspace, std::string_view category, int32_t classId) const;

 private:
  Seq<Str> charProperties_{empty};
  OrderedMap<Str, PropertyIds> broadcast_, clientSync_, sync_;
  Subscription afterInit_;
};

}  // namespace ZoneServerLib::Modules

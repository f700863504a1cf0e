// Tables that the zone makes once from the data: which properties are sent to whom,
// which messages can start which quests, whose sight depends on quests.
#pragma once

#include <vector>

#include "base/Event.h"
#include "base/OrderedMap.h"
#include "base/Seq.h"
#include "base/Sym.h"
#include "rules/GameCommon/Fwd.h"
#include "zone/Contracts/IServerModule.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Components::Quest {
class SubQuestEventChecker;
}

namespace ZoneServerLib::Modules {

class LookupModule final : public IServerModule {
 public:
  // In the order in which they are sent.
  using PropertyIds = OrderedMap<Sym, GameCommon::EPropId>;

  LookupModule();
  ~LookupModule();
  void OnAdded(GameEngine& engine) override;
  // Once, when the data tables are there.
  void Initialize();

  // Properties that achievements watch.
  const Seq<Str>& GetCharProperties_FocAchievement() const { return charProperties_; }
  // Of a category of objects; empty for an unknown one.
  const PropertyIds& GetBroadcastPacketProperties_FocSynchronize(std::string_view category) const;
  const PropertyIds& GetClientSyncPacketProperties_FocSynchronize(std::string_view category) const;
  // Of what a sync cache stands for; null for an unknown key.
  Ptr<const PropertyIds> GetSyncProperties(std::string_view lookUpKey) const;

  // The quests that may start now, after this message.
  void TryGetStartableSubQuests(Components::Quest::SubQuestEventChecker& checker, std::string_view msgId, Ptr<MessageBase> msgBody,
                                Seq<int32_t>& quests) const;
  // Null if no quest waits for it.
  Str GetTriggerType(std::string_view msgId) const;
  // Whether the object is there for everybody, whatever quests they have done.
  bool IsConstVisibleObject(std::string_view idspace, std::string_view category, int32_t classId) const;

 private:
  struct Condition;
  struct StartableQuest;

  void InitProperties();
  void InitSubQuestList_FocQuestSub();
  void InitObjectVisibleState();

  Seq<Str> charProperties_{empty};
  OrderedMap<Str, PropertyIds> broadcast_, clientSync_, sync_;
  // By message. A quest with two conditions on one message comes twice.
  OrderedMap<Str, std::vector<StartableQuest>> startableQuests_;
  // Class ids of the objects that no quest hides, by the categories below.
  std::vector<OrderedSet<int32_t>> constVisible_;
  Subscription afterInit_;
};

}  // namespace ZoneServerLib::Modules

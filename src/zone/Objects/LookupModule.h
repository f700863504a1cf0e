// Tables that the zone builds once from the data: the properties that are sent to each client,
// the quests that each message can start, and the objects whose visibility depends on quests.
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
  // Call it once, when the data tables are loaded.
  void Initialize();

  // Properties that achievements watch.
  const Seq<Str>& GetCharProperties_FocAchievement() const { return charProperties_; }
  // The properties of a category of objects; empty for an unknown one.
  const PropertyIds& GetBroadcastPacketProperties_FocSynchronize(std::string_view category) const;
  const PropertyIds& GetClientSyncPacketProperties_FocSynchronize(std::string_view category) const;
  // The properties for the key of a PacketSyncCache; null for an unknown key.
  Ptr<const PropertyIds> GetSyncProperties(std::string_view lookUpKey) const;

  // The quests that can start now, after this message.
  void TryGetStartableSubQuests(Components::Quest::SubQuestEventChecker& checker, std::string_view msgId, Ptr<MessageBase> msgBody,
                                Seq<int32_t>& quests) const;
  // Null if no quest waits for the message.
  Str GetTriggerType(std::string_view msgId) const;
  // Whether all players see the object, whatever quests they have done.
  bool IsConstVisibleObject(std::string_view idspace, std::string_view category, int32_t classId) const;

 private:
  struct Condition;
  struct StartableQuest;

  void InitProperties();
  void InitSubQuestList_FocQuestSub();
  void InitObjectVisibleState();

  Seq<Str> charProperties_{empty};
  OrderedMap<Str, PropertyIds> broadcast_, clientSync_, sync_;
  // By message. A quest with two conditions on one message is listed twice.
  OrderedMap<Str, std::vector<StartableQuest>> startableQuests_;
  // Class ids of the objects that no quest hides, by the categories below.
  std::vector<OrderedSet<int32_t>> constVisible_;
  Subscription afterInit_;
};

}  // namespace ZoneServerLib::Modules

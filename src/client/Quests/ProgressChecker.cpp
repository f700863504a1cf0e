/*
 * Joins a quest's table row with the properties that the zone reports for it, and reads from them
 * what the objective is about. The constructor loads the reported properties; after that the
 * methods here only read. Trigger resolves the subject for the player's class, and WantsCleared
 * builds on it. GetTargetZoneId and GetTriggerType turn names in the row into the zone's id and
 * the kind of step for automatic play.
 */
#include "client/Quests/ProgressChecker.h"

#include <algorithm>

#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "rules/Kv7Quest/Quests.h"
#include "wire/Packet/Message/DataObject.h"

namespace ClientLib {

using Type = Shared::AutoProgressData::AutoProgressType;

// The row must not be null: its quest type is read here, once, and stays fixed whatever is loaded
// later. The client is kept by reference and has to outlive the checker.
ProgressChecker::ProgressChecker(Ptr<IESClass> cls, int32_t handle, const Seq<Packet::Message::PKS_ZC_PROPERTY>& props, Client& client)
    : IESProxy(cls, handle), QuestType(cls->GetStringOrDefault("QuestType")), client_(client) {
  LoadProperties(props);
}

// Reads the base row, not the reported properties. While there is no player, the lookup gets an
// empty class name.
Str ProgressChecker::Trigger() const {
  return Kv7Quest::PropertyLoader::GetTrigger(*BaseClass, client_.Player ? client_.Player->ClassName() : Str());
}

bool ProgressChecker::WantsCleared(const IESClass& dungeon) const {
  return QuestType == "DungeonClear" && Trigger() == dungeon.ClassName();
}

// An objective without a zone, or with one that the table doesn't know, gives none.
std::optional<int32_t> ProgressChecker::GetTargetZoneId() const {
  const Str zone = GetStringOrDefault("Zone");
  const auto row = zone.empty() ? nullptr : IES::IESTableManager::GetClass("Zone", zone);
  return row ? std::optional(row->ClassId()) : std::nullopt;
}

std::optional<Type> ProgressChecker::GetTriggerType() const {
  using enum Type;
  // Several quest types share a kind, such as HaveItem and CraftQuestHaveItem, which both become
  // GatherItem. Whole names are compared, so Kill can't take KillAny and the order of the entries
  // doesn't matter. A type that isn't listed, such as CraftQuestStart, gives none.
  static constexpr std::pair<std::string_view, Type> kTypes[] = {{"Trigger", TriggerNpc},
                                                                 {"BoardQuestStart", TriggerNpc},
                                                                 {"KillAny", KillAny},
                                                                 {"Kill", KillNpc},
                                                                 {"KillGroup", KillGroup},
                                                                 {"KillZone", KillZone},
                                                                 {"GatherStack", GatherStack},
                                                                 {"GatherQuestItem", GatherStack},
                                                                 {"GatherItem", GatherItem},
                                                                 {"GatherEquipItem", GatherItem},
                                                                 {"HaveItem", GatherItem},
                                                                 {"HaveItemShop", GatherItem},
                                                                 {"HaveItemCraft", GatherItem},
                                                                 {"CraftQuestHaveItem", GatherItem},
                                                                 {"CraftGroupHaveItem", GatherItem},
                                                                 {"CollectStack", CollectStack},
                                                                 {"DungeonClear", DungeonClear},
                                                                 {"EnterZone", EnterZone},
                                                                 {"Craft", Craft},
                                                                 {"CraftGroup", CraftGroup},
                                                                 {"ItemLevel", LevelUp},
                                                                 {"ItemLevelUp", LevelUp},
                                                                 {"JobChange", JobChange},
                                                                 {"EnterRegion", EnterRegion},
                                                                 {"EscortNpc", EscortNpc},
                                                                 {"ProtectNpc", EscortNpc},
                                                                 {"WarpRegion", WarpRegion}};
  const Str& idspace = IdSpace();
  // A local step passes because its idspace, such as Quest_AutoCreatedCustomTable, contains
  // CustomTable. Any other idspace throws, even if the quest type is in the table.
  if (idspace != "Quest" && idspace != "CraftQuest" && idspace.view().find("CustomTable") == std::string_view::npos)
    throw InvalidOperationError();
  const auto found = std::ranges::find(kTypes, QuestType.view(), [](const auto& entry) { return entry.first; });
  return found == std::end(kTypes) ? std::nullopt : std::optional(found->second);
}

}  // namespace ClientLib
